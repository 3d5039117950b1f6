in vec2 pictureUv;
in vec4 tint;

uniform sampler2D _MainTex;

out vec4 result;

void main() { result = texture(_MainTex, pictureUv) * vec4(tint.rgb, 1) * tint.a; }
