uniform sampler2D shadows;
uniform float receivesShadows;

// x: how much of the lamp is hidden from the ground. y: how high the thing stands that hides it.
vec2 ShadowAt(vec3 position) {
  vec2 shadow = texture(shadows, (worldToShadow * vec4(position, 1)).xy * 0.5 + 0.5).xy;
  return vec2(shadow.x * toLight.w * receivesShadows, shadow.y * 2.0);
}
