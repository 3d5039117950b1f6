// Place in a part of the sky that is as wide as high, and size. Those above 0.01 have four points.
const vec3 stars[10] = vec3[10](
  vec3(0.08, 0.12, 0.003), vec3(0.34, 0.31, 0.004), vec3(0.62, 0.08, 0.003), vec3(0.91, 0.42, 0.004), vec3(0.17, 0.57, 0.004),
  vec3(0.49, 0.66, 0.003), vec3(0.78, 0.74, 0.005), vec3(0.29, 0.91, 0.004), vec3(0.74, 0.27, 0.022), vec3(0.19, 0.79, 0.03));

float StarsAt(vec2 place) {
  float light = 0.0;
  for (int i = 0; i < 10; ++i) {
    vec2 away = abs(fract(place) - stars[i].xy);
    float size = stars[i].z;
    float far = size > 0.01 ? pow(sqrt(away.x) + sqrt(away.y), 2.0) : length(away);
    light += 1.0 - smoothstep(size * 0.7, size, far);
  }
  return light;
}
