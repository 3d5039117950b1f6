uniform vec4 _VibrationMap[32];  // how far a band is pushed aside, at equal steps along its length

// A smooth curve through the steps; straight lines between them would show as kinks.
vec3 Tremble(float along) {
  float place = along * 32.0, t = fract(place);
  int k = int(place);
  vec3 a = _VibrationMap[(k + 31) & 31].xyz, b = _VibrationMap[k & 31].xyz, c = _VibrationMap[(k + 1) & 31].xyz,
       d = _VibrationMap[(k + 2) & 31].xyz;
  return b + 0.5 * t * (c - a + t * (2.0 * a - 5.0 * b + 4.0 * c - d + t * (3.0 * (b - c) + d - a)));
}
