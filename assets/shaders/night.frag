// A night sky with a moon and stars, and a town at the lower edge of the screen. All of it stays where it is on the screen; only the
// shadows lie on the board.

centroid in vec3 worldPosition;

uniform vec4 _Color;   // of the sky, at its top
uniform vec4 _Color2;  // over the town
uniform vec4 _SColor;  // tint of shadows
uniform sampler2D _MainTex;  // the town, as wide as what is played on
uniform vec4 _MainTexPlace;

out vec4 result;

void main() {
  float width = min(screen.x, screen.y * 0.5625);
  // From the middle of the lower edge; 1 is the width that is played on.
  vec2 place = vec2(gl_FragCoord.x - screen.x * 0.5, gl_FragCoord.y) / width;
  float top = screen.y / width;

  float height = clamp((place.y - 0.33) / (top - 0.33), 0.0, 1.0);
  vec3 color = mix(_Color2.rgb, _Color.rgb, sqrt(height));
  color += StarsAt(place) * mix(0.1, 0.45, height) * vec3(0.8, 0.8, 1.0);
  float moon = distance(place, vec2(0.16, top * 0.62));
  color = mix(color, vec3(0.78, 0.75, 1.0), 0.09 * (1.0 - smoothstep(0.297, 0.3, moon)) + 0.05 * (1.0 - smoothstep(0.2, 0.55, moon)));

  // Wide windows see its mirror image on both sides.
  float across = abs(mod(place.x + 1.5, 2.0) - 1.0);
  vec2 uv = vec2(across, max(1.0 - place.y * 1.5, 0.001));
  vec4 town = texture(_MainTex, uv * _MainTexPlace.xy + _MainTexPlace.zw);
  color = color * (1.0 - town.a) + town.rgb;

  result = vec4(color * mix(vec3(1), _SColor.rgb, ShadowAt(worldPosition).x), 1);
}
