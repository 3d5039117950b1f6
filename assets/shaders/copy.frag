in vec2 pictureUv;
uniform sampler2D shadows;
out vec4 result;

void main() { result = vec4(texture(shadows, pictureUv).rgb, 1); }
