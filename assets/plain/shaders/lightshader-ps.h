// A slanting glint that crosses the picture while u_ctime goes from 0 to 3 / u_gtime; its colour's alpha is its strength.
precision mediump float;
varying vec4 v_color;
varying vec2 v_texCoord;
varying vec2 v_place;
uniform sampler2D u_texture;
uniform float u_ctime;
uniform float u_gtime;
uniform vec4 u_color;

void main() {
  vec4 own = texture2D(u_texture, v_texCoord) * v_color;
  float middle = u_ctime * u_gtime / 3.0 * 1.8 - 0.4;
  float across = abs(v_place.x * 0.8 + v_place.y * 0.3 - middle);
  float light = smoothstep(0.2, 0.0, across) * 0.35 + smoothstep(0.07, 0.03, across) * 0.45;
  gl_FragColor = vec4(mix(own.rgb, u_color.rgb * own.a, light * u_color.a), own.a);
}
