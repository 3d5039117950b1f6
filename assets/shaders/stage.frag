#undef main
// What surrounds a board: bright rims, and it fades with the distance.
uniform vec4 _FogColor;  // a: none without it
uniform float _FogStart, _FogEnd, _RimMin;

void main() {
  Toon();
  float facing = dot(normalize(worldNormal), ToViewer(worldPosition));
  result.rgb += (1.0 - result.rgb) * 0.5 * smoothstep(_RimMin, 1.0, 1.0 - facing);
  float behind = distance(cameraPlace.xyz, worldPosition) - HeightOf(cameraPlace.xyz);  // what the camera looks at, is clear
  float fog = clamp((behind - _FogStart) / (_FogEnd - _FogStart), 0.0, 1.0);
  result.rgb = mix(result.rgb, _FogColor.rgb, fog * _FogColor.a);
}
