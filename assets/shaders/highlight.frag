// The inside of a thing's far sides, blown up: what is seen of it is the line round the thing, or its glow, which fades towards
// the rim.

centroid in vec3 worldPosition;
centroid in vec3 worldNormal;

uniform vec4 highlight;
uniform float glows;

out vec4 result;

void main() {
  float facing = abs(dot(normalize(worldNormal), ToViewer(worldPosition)));
  float soft = min(facing * 4.0, 1.0);  // or thin lines would have steps
  result = highlight * mix(soft, facing * facing, glows);
}
