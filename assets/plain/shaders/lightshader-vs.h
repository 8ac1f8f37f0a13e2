varying vec4 v_color;
varying vec2 v_texCoord;
varying vec2 v_place;  // on the picture, from its top left, 0 to 1

void main() {
  gl_Position = onScreen(a_position);
  v_color = a_color;
  v_texCoord = a_texCoord;
  v_place = (a_texCoord - u_region.xy) / u_region.zw;
}
