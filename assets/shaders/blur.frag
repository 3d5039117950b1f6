// Nine texels of a bell curve by five reads: a read between two texels mixes them.

in vec2 pictureUv;
uniform sampler2D shadows;
uniform vec2 stride;
out vec4 result;

void main() {
  vec2 near = stride * 1.3846, far = stride * 3.2308;
  result = texture(shadows, pictureUv) * 0.2270 +
           (texture(shadows, pictureUv + near) + texture(shadows, pictureUv - near)) * 0.3162 +
           (texture(shadows, pictureUv + far) + texture(shadows, pictureUv - far)) * 0.0703;
}
