in vec2 pictureUv;
in vec4 tint;
in float isSilhouette;

uniform sampler2D _MainTex;

out vec4 result;

void main() {
  vec4 picture = texture(_MainTex, pictureUv);
  picture.rgb = mix(picture.rgb, vec3(picture.a), isSilhouette);
  result = picture * vec4(tint.rgb, 1) * tint.a;
}
