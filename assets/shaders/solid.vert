// All that stands in the world. A file before this one says how it trembles.

layout(location = 0) in vec3 position;
layout(location = 1) in vec3 normal;
layout(location = 2) in vec2 uv;
layout(location = 3) in vec4 color;

uniform mat4 toWorld;
uniform float inflate;  // for the line round highlighted things

out vec3 worldPosition;
out vec3 worldNormal;
out vec2 meshUv;
out vec4 meshColor;

void main() {
  worldNormal = mat3(toWorld) * normal;
  worldPosition = (toWorld * vec4(position, 1)).xyz + Tremble(uv.x);
  if (inflate > 0.0) worldPosition += normalize(worldNormal) * inflate;
  meshUv = uv;
  meshColor = color;
  gl_Position = worldToScreen * vec4(worldPosition, 1);
}
