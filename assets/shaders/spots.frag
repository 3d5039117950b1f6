in vec2 pictureUv;
in vec4 tint;

// All lengths are parts of the screen's height. Points count from the lower left of the picture, which is square.
uniform vec4 _Points[50];
uniform float _PointsCount;
uniform float _Radius;
uniform float _Softness;
uniform float _IsOne;
uniform float _Side;  // of the picture

out vec4 result;

void main() {
  vec2 place = vec2(pictureUv.x, 1.0 - pictureUv.y) * _Side;
  // Spots that lie side by side flow into each other, or the notches between them would draw the eye.
  const float sharpness = 90.0;
  float nearness = 0.0;
  for (int i = 0; i < int(_PointsCount); ++i) nearness += exp(-sharpness * distance(place, _Points[i].xy));
  // One light for a band that is lit at its pins: round all of them, with no dark heart.
  if (_IsOne > 0.0) {
    bool isInside = _PointsCount > 2.0;  // then some lie to the right of the way to each
    for (int i = 0; i < int(_PointsCount); ++i) {
      vec2 start = _Points[i].xy;
      bool isOutermost = true;
      for (int j = 0; j < int(_PointsCount); ++j) {
        vec2 way = _Points[j].xy - start, here = place - start;
        float along = clamp(dot(here, way) / max(dot(way, way), 1e-9), 0.0, 1.0);
        nearness = max(nearness, exp(-sharpness * distance(here, along * way)));
        isOutermost = isOutermost && here.x * way.y <= here.y * way.x;
      }
      isInside = isInside && !isOutermost;
    }
    if (isInside) nearness = 1.0;
  }
  float cover = smoothstep(_Radius, _Radius + _Softness, -log(max(nearness, 1e-30)) / sharpness);
  result = vec4(tint.rgb, 1) * (tint.a * cover);
}
