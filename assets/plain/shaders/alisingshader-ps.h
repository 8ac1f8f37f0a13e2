// A line whose upper and lower edge fade out instead of showing steps.
precision highp float;
varying vec4 v_color;
varying vec2 v_texCoord;
varying vec2 v_place;
uniform sampler2D u_texture;

void main() {
  gl_FragColor = texture2D(u_texture, v_texCoord) * v_color * smoothstep(0., .2, min(v_place.y, 1. - v_place.y));
}
