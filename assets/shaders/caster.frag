in vec3 worldPosition;
out vec4 result;

// Heights up to 2 fit.
void main() { result = vec4(1, HeightOf(worldPosition) * 0.5, 0, 1); }
