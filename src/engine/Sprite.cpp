#include "Sprite.h"

namespace engine {
Sprite::Sprite() { anchor(corner::center); }

Sprite::Sprite(Art art) : Sprite() { picture(std::move(art)); }

Sprite::Sprite(Art art, Rect region) : Sprite() {
  art.region = region;
  picture(std::move(art));
}

void Sprite::picture(Art art) {
  texture_ = art.texture || art.file.empty() ? std::move(art.texture) : engine::texture(art.file);
  region(art.region);
}

void Sprite::region(Rect r) {
  const bool whole = r == Rect{} && texture_;
  region_ = whole ? Rect{0, 0, texture_->size().x, texture_->size().y} : r;
  size({region_.w, region_.h});
}

void Sprite::flip(bool x, bool y) {
  flipX_ = x;
  flipY_ = y;
}

void Sprite::shader(ShaderRef s) { shader_ = std::move(s); }

void Sprite::uniform(std::string_view name, float v) { uniform(name, {v, 0, 0, 0}); }

void Sprite::uniform(std::string_view name, const float (&v)[4]) {
  values_.insert_or_assign(std::string(name), std::array{v[0], v[1], v[2], v[3]});
}

Rect Sprite::part() const {
  const Vec2 all = texture_ ? texture_->size() : Vec2{1, 1};  // the shape of a clip may have no picture
  return {region_.x / all.x, region_.y / all.y, region_.w / all.x, region_.h / all.y};
}

Rect Sprite::shownPart() const {
  Rect uv = part();
  if (flipX_) uv = {uv.right(), uv.y, -uv.w, uv.h};
  if (flipY_) uv = {uv.x, uv.top(), uv.w, -uv.h};
  return uv;
}

void Sprite::draw(Renderer& r) {
  if (texture_) r.quad(*this, content(), shownPart(), {texture_.get(), blend_, shader_ ? this : nullptr});
}

Box::Box(Color c, Vec2 size) {
  tint(c);
  opacity(c.a);
  this->size(size);
}

void Box::draw(Renderer& r) { r.quad(*this, content(), {}, {nullptr, blend_}); }

}  // namespace engine
