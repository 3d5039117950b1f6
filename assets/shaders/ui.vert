layout(location = 0) in vec3 position;
layout(location = 1) in vec3 extra;  // x: where the edge of a letter is; y: 1 for a silhouette
layout(location = 2) in vec2 uv;
layout(location = 3) in vec4 color;

uniform mat4 toWorld;

out vec2 pictureUv;
out vec4 tint;
out float edge;
out float isSilhouette;

void main() {
  pictureUv = uv;
  tint = color;
  edge = extra.x;
  isSilhouette = extra.y;
  gl_Position = worldToScreen * (toWorld * vec4(position, 1));
}
