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
  float cover = 1.0;
  for (int i = 0; i < int(_PointsCount); ++i)
    cover = min(cover, smoothstep(_Radius, _Radius + _Softness, distance(place, _Points[i].xy)));
  result = vec4(tint.rgb, 1) * (tint.a * cover);
}
