centroid in vec3 worldPosition;
centroid in vec3 worldNormal;
centroid in vec2 meshUv;
centroid in vec4 meshColor;

uniform vec4 _Color;
uniform vec4 _Color2;  // where the pattern is opaque
uniform vec4 _HColor;  // tints in full light and in shade: a hue keeps shaded colours fresh, grey makes them dirty
uniform vec4 _SColor;
uniform sampler2D _MainTex;
uniform vec4 _MainTexPlace;
uniform sampler2D _MainTex2;  // laid over all that
uniform vec4 _MainTex2Place;
uniform sampler2D _MatCap;  // what is mirrored, as a ball that faces the viewer
uniform sampler2D _BumpMap;
uniform vec4 _BumpMapPlace;
uniform float _BumpScale;
uniform float _Glow;  // shines by itself: 0 to 1

out vec4 result;

#ifdef HAS_BumpMap
// The picture lies along the directions in which uv grows, whatever the mesh.
vec3 Bumped(vec3 normal, vec2 uv) {
  vec3 px = dFdx(worldPosition), py = dFdy(worldPosition);
  vec2 ux = dFdx(uv), uy = dFdy(uv);
  vec3 across = cross(py, normal), along = cross(normal, px);
  vec3 u = across * ux.x + along * uy.x, v = across * ux.y + along * uy.y;
  float size = inversesqrt(max(dot(u, u), dot(v, v)) + 1e-12);
  vec3 bump = texture(_BumpMap, uv * _BumpMapPlace.xy + _BumpMapPlace.zw).xyz * 2.0 - 1.0;
  return normalize(normal + (u * bump.x + v * bump.y) * size * _BumpScale);
}
#endif

void main() {
  vec3 normal = normalize(worldNormal);
  vec2 uv = meshUv * vec2(thing.y, 1);
#ifdef HAS_BumpMap
  normal = Bumped(normal, uv);
#endif
  float height = HeightOf(worldPosition);

  // Turned a little to the viewer: otherwise the rim of a thin thing darkens within one pixel, and looks jagged.
  float light = smoothstep(0.0, 0.95, dot(normalize(normal + 0.4 * ToViewer(worldPosition)), toLight.xyz));
  if (toLight.w > 0.0) {
    // In the shadow of something that stands clearly higher; less than a band's thickness is the thing itself.
    vec2 shadow = ShadowAt(worldPosition);
    light *= 1.0 - 0.7 * smoothstep(0.2, 0.34, shadow.y - height) * min(shadow.x * 4.0, 1.0);
    // Little light gets down to the ground.
    light *= mix(0.75, 1.0, smoothstep(0.0, 0.4, height));
  }

  vec3 base = _Color.rgb * meshColor.rgb;
#ifdef HAS_MainTex
  vec4 pattern = texture(_MainTex, uv * _MainTexPlace.xy + _MainTexPlace.zw);
  base = base * (1.0 - pattern.a) + _Color2.rgb * pattern.rgb;
#endif
#ifdef HAS_MainTex2
  vec4 over = texture(_MainTex2, uv * _MainTex2Place.xy + _MainTex2Place.zw);
  base = base * (1.0 - over.a) + over.rgb;
#endif
  base = Cracked(base, meshUv, thing.y);
  vec3 color = base * mix(mix(_SColor.rgb, _HColor.rgb * lightColor.rgb, light), vec3(1), _Glow);

#ifdef HAS_MatCap
  vec3 seen = normalize(mat3(worldToView) * normal);
  vec4 mirrored = texture(_MatCap, vec2(seen.x, -seen.y) * 0.49 + 0.5);
  color = color * (1.0 - mirrored.a) + mirrored.rgb;
#endif
  result = vec4(color, 1);
}
