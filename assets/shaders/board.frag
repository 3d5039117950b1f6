// The ground under a level: a calm gradient over the screen with a faint pattern, a lamp's warm spot, and all shadows.

centroid in vec3 worldPosition;
centroid in vec2 meshUv;

uniform vec4 _Color;   // at the top of the screen
uniform vec4 _Color2;  // at its bottom
uniform vec4 _SColor;  // tint of shadows
uniform sampler2D _MainTex;
uniform vec4 _MainTexPlace;
uniform float _Pattern;  // how much lighter it makes the ground
uniform float _Lamp;
uniform float _Shade;  // of its corners

out vec4 result;

void main() {
  vec2 place = gl_FragCoord.xy / screen.xy * 2.0 - 1.0;
  vec3 color = mix(_Color2.rgb, _Color.rgb, place.y * 0.5 + 0.5);
  color += texture(_MainTex, meshUv * _MainTexPlace.xy + _MainTexPlace.zw).a * _Pattern;

  // The corners sink into a deeper blue; the lamp warms the upper left one.
  color = mix(color, color * vec3(0.62, 0.72, 0.95), dot(place, place) * 0.25 * _Shade);
  float lamp = max(0.0, 1.0 - 0.6 * distance(place, vec2(-0.8, 0.8)));
  color += vec3(0.16, 0.10, 0.0) * lamp * lamp * _Lamp;

  result = vec4(color * mix(vec3(1), _SColor.rgb, ShadowAt(worldPosition).x), 1);
}
