// Text on the screen, and how it looks.
#pragma once

#include <memory>
#include <string>

#include "Node.h"

namespace engine {

enum class Align : uint8_t { Start, Center, End };  // left or top, centre, right or bottom

struct TextStyle {
  std::string font{};
  float size = 20;
  Color color{};
  Vec2 shadow{};
  Color shadowColor{0, 0, 0, 0};  // alpha 0 = none
  float outline = 0;
  Color outlineColor{0, 0, 0, 255};
  Vec2 box{};  // 0 = free
  Align h = Align::Start, v = Align::Start;
  bool wrap = true, shrink = false;  // shrink: the size falls until the box holds the text
  float lineGap = 0;
  float maxWidth = 0;  // wider text is drawn smaller; 0 = free

  // Changed copies.
  TextStyle shaded(Color c) const;
  TextStyle shaded(Color c, Vec2 offset) const;
  TextStyle plain() const;  // without a shadow
  TextStyle outlined(float px, Color c = {0, 0, 0}) const;
  TextStyle within(float maxWidth) const;
  TextStyle boxed(Vec2 size, Align h = Align::Center, Align v = Align::Center) const;
  friend bool operator==(const TextStyle&, const TextStyle&) = default;
};

class Label : public Node {
 public:
  explicit Label(std::string text = {}, TextStyle style = {});
  ~Label() override;
  void text(std::string s);  // drops letter colours
  const std::string& text() const { return text_; }
  void style(TextStyle s);
  const TextStyle& style() const { return style_; }
  void fontSize(float px);
  void maxWidth(float w);
  int lines() const;
  float lineHeight() const;
  void letterColor(int first, int count, Color c);  // by code point
  Vec2 caret(int letters) const;                    // after this many letters, in own space, at half the line's height

 protected:
  void draw(Renderer& r) override;

 private:
  struct Content;
  void shape();
  void fit();
  std::string text_;
  TextStyle style_;
  std::unique_ptr<Content> content_;
};

void fontFile(std::string name, std::string file);  // under an empty name: for texts that name no font

}  // namespace engine
