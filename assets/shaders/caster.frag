centroid in vec3 worldPosition;
out vec4 result;

// Heights up to 2 fit. What is sunk into the ground shades nothing.
void main() {
  float height = HeightOf(worldPosition);
  if (height < 0.0) discard;
  result = vec4(1, height * 0.5, 0, 1);
}
