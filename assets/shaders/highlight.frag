uniform vec4 highlight;
out vec4 result;

void main() { result = highlight; }
