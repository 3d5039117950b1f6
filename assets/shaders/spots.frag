in vec2 pictureUv;
in vec4 tint;

// All lengths are parts of the picture, which is square. Points count from its lower left.
uniform vec4 _Points[50];
uniform float _PointsCount;
uniform float _Radius;
uniform float _Softness;

out vec4 result;

void main() {
  vec2 place = vec2(pictureUv.x, 1.0 - pictureUv.y);
  // Spots that lie side by side flow into each other, or the notches between them would draw the eye.
  const float sharpness = 90.0;
  float nearness = 0.0;
  for (int i = 0; i < int(_PointsCount); ++i) nearness += exp(-sharpness * distance(place, _Points[i].xy));
  float cover = smoothstep(_Radius, _Radius + _Softness, -log(max(nearness, 1e-30)) / sharpness);
  result = vec4(tint.rgb, 1) * (tint.a * cover);
}
