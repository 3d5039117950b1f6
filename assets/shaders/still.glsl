vec3 Tremble(float along) { return vec3(0); }
