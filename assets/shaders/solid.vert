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

#ifdef HAS_FORMS
uniform highp sampler2D forms;  // how far each corner moves, and its normal turns, for each other form of the mesh
uniform float weights[8];
uniform ivec2 corners;  // how many the mesh has, and how many forms
#endif

void main() {
  vec3 place = position, facing = normal;
#ifdef HAS_FORMS
  for (int i = 0; i < corners.y; ++i) {
    if (weights[i] == 0.0) continue;
    int texel = 2 * (i * corners.x + gl_VertexID);
    place += weights[i] * texelFetch(forms, ivec2(texel & 1023, texel >> 10), 0).xyz;
    facing += weights[i] * texelFetch(forms, ivec2((texel + 1) & 1023, texel >> 10), 0).xyz;
  }
#endif
  worldNormal = mat3(toWorld) * facing;
  worldPosition = (toWorld * vec4(place, 1)).xyz + Tremble(uv.x);
  if (inflate > 0.0) {  // also a bit nearer, or the ground would cut it
    worldPosition += (normalize(worldNormal) + 0.5 * ToViewer(worldPosition)) * inflate;
  }
  meshUv = uv;
  meshColor = color;
  gl_Position = worldToScreen * vec4(worldPosition, 1);
}
