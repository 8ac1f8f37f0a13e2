// What lies farther than u_radius from the middle is cut away.
precision highp float;
varying vec4 v_color;
varying vec2 v_texCoord;
varying vec2 v_place;
uniform sampler2D u_texture;
uniform float u_radius;

void main() {
  float inside = smoothstep(u_radius, u_radius - .015, distance(v_place, vec2(.5)));
  gl_FragColor = texture2D(u_texture, v_texCoord) * v_color * inside;
}
