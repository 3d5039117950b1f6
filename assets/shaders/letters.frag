in vec2 pictureUv;
in vec4 tint;
in float edge;  // 0.5 is the letter as the font has it, less makes it fatter

uniform sampler2D _MainTex;

out vec4 result;

const float texelsToEdge = 24.0;  // from 0 to 1 in the picture

void main() {
  vec2 texels = fwidth(pictureUv) * vec2(textureSize(_MainTex, 0));  // to one pixel of the screen
  float softness = 0.7 * max(max(texels.x, texels.y), 0.01) / texelsToEdge;
  float cover = smoothstep(edge - softness, edge + softness, texture(_MainTex, pictureUv).r);
  result = vec4(tint.rgb, 1) * (tint.a * cover);
}
