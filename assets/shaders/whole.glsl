vec3 Cracked(vec3 color, vec2 uv, float patterns) { return color; }
