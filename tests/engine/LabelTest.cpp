#include "engine/Label.h"

#include <gtest/gtest.h>
#include <unistd.h>

#include <cstdlib>
#include <filesystem>
#include <fstream>

#include "Drawn.h"
#include "engine/Sprite.h"
#include "engine/text/Font.h"
#include "engine/text/GlyphSheet.h"

using namespace engine;
namespace fs = std::filesystem;

namespace {

void nameFonts() {
  fontFile("title", "grobold.ttf");
  fontFile("text", "sourcesans.ttf");
  fontFile("board", "open24dismay.ttf");
}

class LabelLayout : public testing::Test {
 protected:
  LabelLayout() { nameFonts(); }
  static float width(const char* text) { return Label(text, {.font = "title", .size = 100}).size().x; }
};

TEST_F(LabelLayout, GrowsExactlyWithTheSize) {
  Label label("Fenerbahçe 3 - 2 Игрок", {.font = "title", .size = 10});
  const Vec2 at10 = label.size();
  EXPECT_GT(at10.x, 100);
  for (const float size : {0.f, 3.3f, 17.28f, 100.f}) {
    label.fontSize(size);
    EXPECT_NEAR(label.size().x, at10.x * size / 10, 1e-3f * size);
    EXPECT_NEAR(label.size().y, at10.y * size / 10, 1e-3f * size);
  }
}

TEST_F(LabelLayout, KeepsALineForNoText) {
  Label label("", {.font = "title", .size = 30});
  EXPECT_EQ(label.size(), (Vec2{0, label.lineHeight()}));
  EXPECT_EQ(label.lines(), 1);
  label.text("\n");
  EXPECT_EQ(label.lines(), 2);
}

TEST_F(LabelLayout, BreaksLinesAtSpaces) {
  const struct {
    const char *text, *widest;
    int lines;
  } cases[] = {
      {"one two three", "one two three", 1},
      {"one two three", "one two", 2},
      {"one  two   three", "three", 3},        // spaces at the end of a line take no room
      {"one\ntwo three", "one two three", 2},  // line feeds stay
      {"one twothree", "twoth", 3},            // a word that is too long for a line is split
      {"  one two", "  one", 2},
  };
  for (const auto& c : cases) {
    const Label label(c.text, {.font = "title", .size = 100, .box = {width(c.widest), 0}});
    EXPECT_EQ(label.lines(), c.lines) << c.text;
    EXPECT_EQ(label.size().x, width(c.widest));
    EXPECT_FLOAT_EQ(label.size().y, float(c.lines) * label.lineHeight());
  }
}

TEST_F(LabelLayout, LeavesNoWordAloneOnTheLastOfCentredLines) {
  const Label label("one two three four five", {.font = "title", .size = 100, .box = {width("one two three four"), 0}, .h = Align::Center});
  EXPECT_EQ(label.lines(), 2);
  EXPECT_NEAR(label.caret(0).x, -width("one two three") / 2, .5f);
}

TEST_F(LabelLayout, ShrinksUntilTheBoxHoldsIt) {
  const std::string words = "The quick brown fox jumps over the lazy dog";
  Label label(words, {.font = "title", .size = 60, .box = {300, 100}, .shrink = true});
  const int lines = label.lines();
  EXPECT_LE(float(lines) * label.lineHeight(), 100.1f);
  EXPECT_GT(float(lines + 1) * label.lineHeight(), 100);  // and no further than that
  label.text("Unhyphenated");                             // a word is shrunk, not split
  EXPECT_EQ(label.lines(), 1);
  label.text("Fox");
  EXPECT_EQ(label.lineHeight(), Label("Fox", {.font = "title", .size = 60}).lineHeight());
}

TEST_F(LabelLayout, DrawsWiderTextSmallerUntilItIsShortAgain) {
  Label label("A name far too long for its plate", {.font = "title", .size = 40, .maxWidth = 200});
  EXPECT_FLOAT_EQ(label.size().x, 200);
  EXPECT_LT(label.lineHeight(), 20);
  label.text("Short");
  EXPECT_FLOAT_EQ(label.size().x, width("Short") * 0.4f);
  label.maxWidth(10);
  EXPECT_FLOAT_EQ(label.size().x, 10);
}

TEST_F(LabelLayout, PutsTheCaretWhereWritingGoesOn) {
  Label latin("ab c", {.font = "title", .size = 100});
  const float left = -latin.size().x / 2;
  EXPECT_EQ(latin.caret(0), (Vec2{left, 0}));
  EXPECT_NEAR(latin.caret(3).x, left + width("ab "), 0.01f);
  EXPECT_NEAR(latin.caret(99).x, -left, 0.01f);

  Label arabic("من 10", {.font = "title", .size = 100});
  const float right = arabic.size().x / 2, digit = width("1");
  EXPECT_NEAR(arabic.caret(0).x, right, 0.01f);
  EXPECT_LT(arabic.caret(2).x, arabic.caret(1).x);
  EXPECT_NEAR(arabic.caret(3).x, -right + width("10"), 0.01f);  // behind the space
  EXPECT_NEAR(arabic.caret(4).x, -right + digit, 0.5f);         // digits run to the right all the same
  EXPECT_LT(arabic.caret(1).x, right);

  Label lines("ab\nc", {.font = "title", .size = 100});
  EXPECT_GT(lines.caret(2).y, lines.caret(3).y);
  EXPECT_NEAR(lines.caret(3).x, -lines.size().x / 2, 0.01f);

  Label arabicLines("محمد\nمن", {.font = "title", .size = 100});
  EXPECT_NEAR(arabicLines.caret(5).x, arabicLines.caret(0).x, 0.01f);  // the shorter line begins on the right, too
}

TEST_F(LabelLayout, BorrowsFromTheSystemFont) {
  fontFile("lost", "no such file.ttf");
  const auto widthIn = [](const char* font, const char* text) { return Label(text, {.font = font}).size().x; };
  const char *greek = "Ωμέγα", *latin = "Omega";
  EXPECT_EQ(widthIn("title", greek), widthIn("", greek));
  EXPECT_EQ(widthIn("lost", latin), widthIn("", latin));
  EXPECT_NE(widthIn("text", latin), widthIn("", latin));
  EXPECT_EQ(widthIn("text", "s\u0336"), widthIn("text", "s")) << "a stroke through the letter";
  fontFile("", "sourcesans.ttf");
  EXPECT_EQ(widthIn("text", latin), widthIn("", latin));
  EXPECT_EQ(TestApp::missing(), std::vector<std::string>{"no such file.ttf"});
}

TEST_F(LabelLayout, BorrowsFromTheMachineWhatNoPackagedFontHas) {
  const fs::path machine = fs::temp_directory_path() / ("fonts-" + std::to_string(getpid()));
  fs::create_directory(machine);
  fs::copy(findFile("grobold.ttf"), machine);
  std::ofstream(machine / "fonts.conf") << "<fontconfig><dir>" << machine.string() << "</dir></fontconfig>";
  setenv("FONTCONFIG_FILE", (machine / "fonts.conf").c_str(), 1);
  const auto widths = [](const char* letter) { return std::pair(Label(letter, {.size = 100}).size().x, width(letter)); };
  EXPECT_NE(widths("\ufd3e").first, widths("\ufd3e").second);
  useMachineFonts();
  EXPECT_EQ(widths("\ufd3f").first, widths("\ufd3f").second);
  fs::remove_all(machine);
}

TEST_F(LabelLayout, ShowsASignForWhatIsNoText) {
  const char* broken[] = {
      "a\xff"
      "b",
      "a\xc3"
      "b",
      "a\xe2\x82"
      "b",
      "a\xed\xa0"
      "b",
      "a\xf0\x80"
      "b",
      "a\x80"
      "b"};
  const float expected = width(
      "a\ufffd"
      "b");
  for (const char* text : broken) EXPECT_GE(width(text), expected) << text;
  EXPECT_EQ(width("a\xc3"), width("a\ufffd"));
  EXPECT_EQ(width(std::string("a\0b\r", 4).c_str()), width("a"));
  Label zero(std::string("a\0b\x07", 4), {.font = "title", .size = 100});
  EXPECT_FLOAT_EQ(zero.size().x, width("ab"));
}

// What a label leaves on a dark page.
class LabelPicture : public testing::Test {
 protected:
  LabelPicture() {
    nameFonts();
    ground = page()->add<Box>(Color{30, 50, 80}, frame());
  }
  Label* put(Vec2 at, std::string words, TextStyle style) {
    return page()->add<Label>({.at = at, .anchor = corner::left}, std::move(words), std::move(style));
  }
  // The columns of the label's box, from the left, in which it shows; a margin around the box counts too.
  static std::vector<int> inkColumns(const Shot& shot, const Label& label, int margin = 0) {
    std::vector<int> columns;
    const Rect r = label.box();
    for (int x = int(r.x) - margin; x < int(r.right()) + margin; ++x) {
      for (int y = int(r.y) - margin; y < int(r.top()) + margin; ++y) {
        if (apart(shot.at({float(x), float(y)}), {30, 50, 80}) < 60) continue;
        columns.push_back(x - int(r.x));
        break;
      }
    }
    return columns;
  }
  TestApp t;
  Box* ground;
};

TEST_F(LabelPicture, OnePageOfText) {
  const TextStyle title{.font = "title", .size = 20}, text{.font = "text", .size = 20};
  const TextStyle shaded = title.shaded({0, 0, 0, 125}, {.003f * 720, -.003f * 720});
  const TextStyle outlined = title.outlined(2, {174, 71, 8}).shaded({0, 0, 0, 125}, {2, -2});
  std::vector<Label*> labels;
  const auto line = [&](std::string words, const TextStyle& style) {
    const float top = labels.empty() ? 710 : labels.back()->box().y - 12;
    labels.push_back(put({40, top}, std::move(words), style));
    labels.back()->anchor(corner::topLeft);
    return labels.back();
  };
  line("İstanbul'da ığüşöç, ĞÜŞİÖÇ", title);
  line("Съешь же ещё этих мягких булок", text);
  line("مجموعة من 10", title);
  line("Mixed: مجموعة من and 10 more", text);
  line("7/20", title)->letterColor(0, 1, {255, 174, 0});
  line("Βασίλης Ωμέγα გია", title);  // letters of the system font
  line("The quick brown fox jumps over the lazy dog and on into the evening", text.boxed({260, 0}));
  line("هذا نص طويل يجب أن يلتف على عدة أسطر داخل الصندوق", text.boxed({260, 0}));
  line("Half a pixel off", title)->pos({40.5f, labels.back()->pos().y - 0.5f});
  line("Gölge altında", shaded);
  line("Outline with a shadow", outlined);
  line("مجموعة الأصدقاء", outlined);
  line("-12:34", {.font = "board", .size = 30});
  float y = 690;
  for (const float size : {11.f, 14.f, 17.28f, 20.f, 27.f, 40.f, 60.f}) {
    for (const char* font : {"text", "title"}) {
      put({560, y}, size < 40 ? "Hamburgefonstiv 0123456789 Ödül Игрок" : "Hamburgefonstiv", {.font = font, .size = size});
      y -= 1.3f * size + 4;
    }
  }
  ASSERT_TRUE(t.png("looks/text.png"));
  EXPECT_LE(t.drawn.drawCalls, 2);

  const Shot shot(t);
  for (const Label* label : labels) {
    if (label->lines() > 1 || label->style().outline > 0 || label->style().font == "board") continue;
    const auto ink = inkColumns(shot, *label, 8);
    ASSERT_FALSE(ink.empty()) << label->text();
    EXPECT_NEAR(ink.front(), 0, 2) << label->text();
    EXPECT_NEAR(ink.back() + 1, label->size().x, 2) << label->text();
  }
}

TEST_F(LabelPicture, JoinsArabicLettersFromTheRight) {
  Label* name = put({100, 300}, "محمد", {.font = "title", .size = 60});
  name->letterColor(0, 1, {255, 0, 0});
  const Shot shot(t);
  const auto ink = inkColumns(shot, *name);
  ASSERT_FALSE(ink.empty());
  EXPECT_EQ(int(ink.size()), ink.back() - ink.front() + 1);  // no gap
  int red = 0;
  for (const int x : {ink.front() + 3, ink.back() - 3}) {
    for (float y = name->box().y; y < name->box().top(); ++y) red += shot.at({name->box().x + float(x), y}) == Color{255, 0, 0} ? x : 0;
  }
  EXPECT_EQ(red % (ink.back() - 3), 0);
  EXPECT_GT(red, 0);
}

TEST_F(LabelPicture, MultipliesLetterColourTintAndOpacity) {
  Label* bars = put({100, 300}, "▮▮", {.font = "title", .size = 100, .color = {200, 200, 200}});
  bars->letterColor(1, 5, {0, 100, 200});
  bars->tint({255, 128, 128});
  const auto at = [&](float x) { return Shot(t).at({100 + bars->size().x * x, 300}); };
  EXPECT_LE(apart(at(0.25f), {200, 100, 100}), 1);
  EXPECT_LE(apart(at(0.75f), {0, 50, 100}), 1);
  bars->opacity(0);
  EXPECT_EQ(at(0.25f), (Color{30, 50, 80}));
}

TEST_F(LabelPicture, RestsOnWholePixelsAndGlidesBetweenThem) {
  Label* label = put({100, 300.2f}, "Sharp", {.font = "text", .size = 16});
  const auto shotAt = [&](float y) {
    label->pos({100, y});
    t.step();
    return Shot(t);
  };
  const Shot still(t), between = shotAt(300.4f);
  EXPECT_GT(apart(still, between), 20);
  EXPECT_EQ(apart(still, shotAt(300.4f)), 0);
  shotAt(310);
  shotAt(290);
  EXPECT_LE(apart(between, shotAt(300.4f)), 1);  // by whatever way it comes there
}

TEST_F(LabelPicture, OutlivesTheLettersThatGoForLackOfRoom) {
  put({100, 500}, "Still here", {.font = "text", .size = 30});
  const Shot before(t);
  const int edition = GlyphSheet::get().edition();
  Node* crowd = page()->add<Node>();
  for (int i = 0; i < 30; ++i) crowd->add<Label>({.at = frame() / 2}, "ABCDEFGHMOQW", TextStyle{.font = "title", .size = 250 - float(i)});
  t.pixel({});
  crowd->remove();
  t.step(2);
  EXPECT_GT(GlyphSheet::get().edition(), edition);
  EXPECT_EQ(apart(before, Shot(t)), 0);
}

}  // namespace
