// The ground of the map by night: terraces, one below the other, each with the land's little town and a hill behind it.

centroid in vec3 worldPosition;
centroid in vec2 meshUv;
centroid in vec4 meshColor;  // over the roofs

uniform vec4 _SColor;  // tint of shadows
uniform vec4 _Mist;    // over lands that nobody has reached yet; its alpha tells how thick
uniform sampler2D _MainTex;  // the town; it begins with nothing, and ends with its ground

out vec4 result;

const float groundHeight = 60.0, terrace = 4.5, townWidth = 5.3;  // in units of the world

void main() {
  float down = meshUv.y * groundHeight / terrace, number = floor(down), part = down - number;
  vec2 place = vec2(worldPosition.z / townWidth + 0.5, 1.0 - (1.0 - part) * terrace / townWidth * 1.5);

  vec3 ground = texture(_MainTex, vec2(0.5, 0.99)).rgb;
  vec3 color = mix(ground, meshColor.rgb, smoothstep(0.0, 0.75, part));
  color += StarsAt(place + number * 0.37) * 0.3 * smoothstep(0.05, 0.2, part) * vec3(0.8, 0.8, 1.0);
  // Every second one is its mirror image, and so are those on both sides of a wide window.
  float across = abs(mod(place.x + number + 1.0, 2.0) - 1.0);
  vec4 town = textureGrad(_MainTex, vec2(across, max(place.y, 0.001)), dFdx(worldPosition.zy) / townWidth, dFdy(worldPosition.zy) / townWidth);
  color = color * (1.0 - town.a) + town.rgb;

  color = mix(color, _Mist.rgb, _Mist.a);
  float shadow = texture(shadows, (worldToShadow * vec4(worldPosition, 1)).xy * 0.5 + 0.5).x * toLight.w;
  result = vec4(color * mix(vec3(1), _SColor.rgb, shadow), meshColor.a);
}
