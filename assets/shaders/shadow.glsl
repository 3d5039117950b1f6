uniform sampler2D shadows;
uniform vec2 thing;  // 1 when shadows fall on it; how often patterns repeat along it

// x: how much of the lamp is hidden from the ground. y: how high the thing stands that hides it.
vec2 ShadowAt(vec3 position) {
  vec2 shadow = texture(shadows, (worldToShadow * vec4(position, 1)).xy * 0.5 + 0.5).xy;
  return vec2(shadow.x * toLight.w * thing.x, shadow.y * 2.0);
}
