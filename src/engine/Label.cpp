#include "Label.h"

#include <algorithm>

#include "engine/text/TextPicture.h"

namespace engine {

struct Label::Content {
  TextLayout layout{};
  TextPicture picture{};
  TextPicture::Colors colors{};
};

TextStyle TextStyle::shaded(Color c) const { return shaded(c, shadow); }

TextStyle TextStyle::shaded(Color c, Vec2 offset) const {
  TextStyle s = *this;
  s.shadowColor = c;
  s.shadow = offset;
  return s;
}

TextStyle TextStyle::plain() const { return shaded({0, 0, 0, 0}); }

TextStyle TextStyle::outlined(float px, Color c) const {
  TextStyle s = *this;
  s.outline = px;
  s.outlineColor = c;
  return s;
}

TextStyle TextStyle::within(float width) const {
  TextStyle s = *this;
  s.maxWidth = width;
  return s;
}

TextStyle TextStyle::boxed(Vec2 size, Align across, Align down) const {
  TextStyle s = *this;
  s.box = size;
  s.h = across;
  s.v = down;
  return s;
}

Label::Label(std::string text, TextStyle style) : text_(std::move(text)), style_(std::move(style)), content_(std::make_unique<Content>()) {
  anchor(corner::center);
  shape();
}

Label::~Label() = default;

void Label::text(std::string s) {
  if (!content_->colors.empty()) {
    content_->colors.clear();
    content_->picture.change();
  }
  if (s == text_) return;
  text_ = std::move(s);
  shape();
}

void Label::style(TextStyle s) {
  if (s == style_) return;
  const bool otherFont = s.font != style_.font;
  style_ = std::move(s);
  if (otherFont)
    shape();
  else
    fit();
}

void Label::fontSize(float px) {
  if (px == style_.size) return;
  style_.size = px;
  fit();
}

void Label::maxWidth(float w) {
  if (w == style_.maxWidth) return;
  style_.maxWidth = w;
  fit();
}

int Label::lines() const { return content_->layout.lines(); }
float Label::lineHeight() const { return content_->layout.lineHeight(); }
Vec2 Label::caret(int letters) const { return content_->layout.caret(letters) - anchor() * size(); }

void Label::letterColor(int first, int count, Color c) {
  const int all = content_->layout.letters(), from = std::clamp(first, 0, all);
  content_->colors.resize(size_t(all));
  std::fill_n(content_->colors.begin() + from, std::clamp(count, 0, all - from), c);
  content_->picture.change();
}

void Label::draw(Renderer& r) { content_->picture.draw(r, *this, content_->layout, style_, content_->colors); }

void Label::shape() {
  content_->layout.shape(text_, style_.font);
  fit();
}

void Label::fit() {
  content_->layout.fit(style_);
  size(content_->layout.size());
  content_->picture.change();
}

}  // namespace engine
