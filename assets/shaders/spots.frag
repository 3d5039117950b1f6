in vec2 pictureUv;
in vec4 tint;

// All lengths are parts of the picture, which is square. Points count from its lower left.
uniform vec4 _Points[50];
uniform float _PointsCount;
uniform float _Radius;
uniform float _Softness;
uniform float _IsOne;

out vec4 result;

float Side(vec2 place, vec2 start, vec2 end) {
  return (end.x - start.x) * (place.y - start.y) - (end.y - start.y) * (place.x - start.x);
}
bool IsInside(vec2 place, vec2 a, vec2 b, vec2 c) {
  float first = Side(place, a, b), second = Side(place, b, c), third = Side(place, c, a);
  return min(min(first, second), third) > 0.0 || max(max(first, second), third) < 0.0;
}

void main() {
  vec2 place = vec2(pictureUv.x, 1.0 - pictureUv.y);
  // Spots that lie side by side flow into each other, or the notches between them would draw the eye.
  const float sharpness = 90.0;
  float nearness = 0.0;
  for (int i = 0; i < int(_PointsCount); ++i) nearness += exp(-sharpness * distance(place, _Points[i].xy));
  // One light for a band that is lit at its pins: round all of them, with no dark heart.
  if (_IsOne > 0.0)
    for (int i = 0; i < int(_PointsCount); ++i)
      for (int j = 0; j < i; ++j) {
        vec2 start = _Points[i].xy, way = _Points[j].xy - start;
        float along = clamp(dot(place - start, way) / max(dot(way, way), 1e-9), 0.0, 1.0);
        nearness = max(nearness, exp(-sharpness * distance(place, start + along * way)));
        for (int k = 0; k < j; ++k)
          if (IsInside(place, start, _Points[j].xy, _Points[k].xy)) nearness = 1.0;
      }
  float cover = smoothstep(_Radius, _Radius + _Softness, -log(max(nearness, 1e-30)) / sharpness);
  result = vec4(tint.rgb, 1) * (tint.a * cover);
}
