// Rings of light spread from the middle, one in u_gtime seconds.
precision highp float;
varying vec4 v_color;
varying vec2 v_texCoord;
varying vec2 v_place;
uniform sampler2D u_texture;
uniform float u_time;
uniform float u_gtime;
uniform vec4 u_color;

void main() {
  float far = distance(v_place, vec2(.5));
  float ring = fract(2. * far - u_time / max(u_gtime, .01));
  float light = smoothstep(.6, 1., ring) * smoothstep(1., .96, ring) * smoothstep(.75, .3, far);
  vec4 picture = texture2D(u_texture, v_texCoord) * v_color;
  gl_FragColor = vec4(picture.rgb + u_color.rgb * u_color.a * light * picture.a, picture.a);
}
