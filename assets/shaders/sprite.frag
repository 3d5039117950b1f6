centroid in vec2 meshUv;
centroid in vec4 meshColor;

uniform vec4 _Color;
uniform sampler2D _MainTex;
uniform vec4 _MainTexPlace;

out vec4 result;

void main() {
  vec4 tint = meshColor * _Color;
  result = texture(_MainTex, meshUv * _MainTexPlace.xy + _MainTexPlace.zw) * vec4(tint.rgb, 1) * tint.a;
}
