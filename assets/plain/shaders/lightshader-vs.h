varying vec4 v_color;
varying vec2 v_texCoord;
varying vec2 v_place;  // within the picture, from its upper left corner

void main() {
  gl_Position = onScreen(a_position);
  v_color = a_color;
  v_texCoord = a_texCoord;
  v_place = (a_texCoord - u_region.xy) / u_region.zw;
}
