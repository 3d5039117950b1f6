layout(std140) uniform Frame {
  mat4 worldToScreen;
  mat4 worldToView;
  mat4 worldToShadow;
  vec4 toLight;      // w: how dark shadows are
  vec4 lightColor;
  vec4 ground;       // its normal; w: how far along it the ground lies
  vec4 cameraPlace;  // w: seconds
  vec4 screen;       // its size in pixels
};

vec3 ToViewer(vec3 position) { return normalize(cameraPlace.xyz - position); }
float HeightOf(vec3 position) { return dot(position, ground.xyz) - ground.w; }
