uniform vec4 _FissureMap[16];  // how hard others press on a band, at 64 equal steps along it: 0.5 not at all
uniform float _FissureIndex;   // 1 while it is shown

/// Dark zigzags round the band where others lie on it.
vec3 Cracked(vec3 color, vec2 uv, float patterns) {
  if (_FissureIndex < 0.5) return color;
  float place = uv.x * 64.0;
  int k = int(place) & 63, next = (k + 1) & 63;
  float red = mix(_FissureMap[k >> 2][k & 3], _FissureMap[next >> 2][next & 3], fract(place));
  float press = pow(abs(red * 2.0 - 1.0), 4.0);
  float along = uv.x * patterns * 1.6, zigzag = abs(fract(uv.y * 5.0) - 0.5) * 0.6 + abs(fract(uv.y * 2.0) - 0.5) * 0.5;
  float crack = abs(fract(along + zigzag) - 0.5);
  return mix(color, vec3(0.28, 0.22, 0.45), 0.85 * smoothstep(0.0, 0.05, press * 0.4 - crack));
}
