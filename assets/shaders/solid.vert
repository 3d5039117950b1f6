// All that stands in the world. A file before this one says how it trembles.

layout(location = 0) in vec3 position;
layout(location = 1) in vec3 normal;
layout(location = 2) in vec2 uv;
layout(location = 3) in vec4 color;

uniform mat4 toWorld;
uniform float inflate;  // for the line round highlighted things

// Centroid: at the rim of a thing they must not be guessed beyond it.
centroid out vec3 worldPosition;
centroid out vec3 worldNormal;
centroid out vec2 meshUv;
centroid out vec4 meshColor;

void main() {
  worldNormal = mat3(toWorld) * normal;
  worldPosition = (toWorld * vec4(position, 1)).xyz + Tremble(uv.x);
  if (inflate > 0.0) {  // also a bit nearer, or the ground would cut it
    worldPosition += (normalize(worldNormal) + 0.5 * ToViewer(worldPosition)) * inflate;
  }
  meshUv = uv;
  meshColor = color;
  gl_Position = worldToScreen * vec4(worldPosition, 1);
}
