// Cloth in the wind. It is drawn a little lower than it is, so that its waves have room.
precision highp float;
varying vec4 v_color;
varying vec2 v_texCoord;
varying vec2 v_place;
uniform sampler2D u_texture;
uniform vec4 u_region;
uniform float u_ctime;

void main() {
  float phase = 7. * v_place.x - 14. * u_ctime;
  float wave = .045 * sin(phase) + .015 * sin(1.7 * phase + 2.);
  vec2 place = vec2(v_place.x, (v_place.y - .5 + wave) * 1.14 + .5);
  vec2 beyond = smoothstep(vec2(-.02), vec2(0.), -abs(place - .5) + .5);
  vec4 picture = texture2D(u_texture, u_region.xy + clamp(place, .005, .995) * u_region.zw) * v_color * beyond.y;
  float fold = .16 * cos(phase);
  gl_FragColor = vec4(picture.rgb * (1. - max(-fold, 0.)) + max(fold, 0.) * (picture.a - picture.rgb), picture.a);
}
