// A band of light crosses the picture while u_ctime goes from 0 to .8 times u_gtime; before and after there is none.
precision highp float;
varying vec4 v_color;
varying vec2 v_texCoord;
varying vec2 v_place;
uniform sampler2D u_texture;
uniform float u_ctime;
uniform float u_gtime;
uniform vec4 u_color;

void main() {
  vec4 picture = texture2D(u_texture, v_texCoord) * v_color;
  float middle = 2.2 * u_ctime / max(u_gtime, .01) - .2;
  float off = abs(v_place.x + .35 * (v_place.y - .5) - middle);
  float light = .75 * smoothstep(.16, 0., off) + .25 * smoothstep(.035, .02, abs(off - .2));
  gl_FragColor = vec4(picture.rgb + u_color.rgb * u_color.a * light * picture.a, picture.a);
}
