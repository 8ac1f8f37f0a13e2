#include "Stage.h"
#include "core/Delegate.h"
#include "ui/GenericTextField.h"
#include "ui/Make.h"
#include "ui/MyTextField.h"

namespace {

enum Key { Backspace = 7, Home = 21, Delete = 23, End = 24, Left = 26, Right = 27 };

struct TextFields : Stage {
  MyTextField* box(float x = 0) {
    auto* field = content()->add<MyTextField>({.at = {x, 0}});
    field->setFormSize(150_u, 30_u);
    return field;
  }
  GenericTextField* over(std::string hint) {
    auto* label = addText(content(), {.at = {0, .2_h}}, std::move(hint), look(20_u));
    return content()->add(engine::make<GenericTextField>())->init(label);
  }
  void press(int key) {
    t.key(key, true);
    t.key(key, false);
    t.step();
  }
  void type(std::string_view text) {
    t.type(text);
    t.step();
  }
};

TEST_F(TextFields, EditByCharactersInEveryScript) {
  for (const char* text : {"abcd", "çığö", "дуга", "سلام", "a👍b✓"}) {
    const auto letters = characters(text);
    auto* field = box();
    field->asciiFilter = false;
    field->maxLength = 40;
    t.tap(field);
    type(text);
    press(Left);
    press(Backspace);
    EXPECT_EQ(field->input->getString(), letters[0] + letters[1] + letters[3]);
    press(Home);
    press(Delete);
    EXPECT_EQ(field->input->getString(), letters[1] + letters[3]);
    type(letters[0]);
    press(End);
    press(Right);
    type(letters[2]);
    EXPECT_EQ(field->input->getString(), letters[0] + letters[1] + letters[3] + letters[2]);
    field->remove();
  }
}

}  // namespace
