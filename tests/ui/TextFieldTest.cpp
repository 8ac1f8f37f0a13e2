#include "Stage.h"
#include "core/Busy.h"
#include "core/Delegate.h"
#include "engine/Keys.h"
#include "ui/Make.h"
#include "ui/fields/GenericTextField.h"
#include "ui/fields/MyTextField.h"
#include "ui/popups/PopupBase.h"

namespace {

enum Key { Backspace = 7, Tab = 8, Home = 21, Delete = 23, End = 24, Left = 26, Right = 27 };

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
  for (const std::string text : {"abcd", "çığö", "дуга", "سلام", "a👍b✓"}) {
    const auto letters = characters(text);
    const bool toLeft = text == "سلام";  // an arrow key moves the cursor the way it points
    auto* field = box();
    field->asciiFilter = false;
    field->maxLength = 40;
    t.tap(field);
    type(text);
    press(toLeft ? Right : Left);
    press(Backspace);
    EXPECT_EQ(field->input->getString(), letters[0] + letters[1] + letters[3]);
    press(Home);
    press(Delete);
    EXPECT_EQ(field->input->getString(), letters[1] + letters[3]);
    type(letters[0]);
    press(End);
    press(toLeft ? Left : Right);
    type(letters[2]);
    EXPECT_EQ(field->input->getString(), letters[0] + letters[1] + letters[3] + letters[2]);
    field->remove();
  }
}

TEST_F(TextFields, TakeWhatTheirFilterAllows) {
  struct Case {
    bool generic;
    int maxLength;
    bool ascii, cut;
    std::vector<std::string> typed;
    std::string expected;
  };
  for (const Case& c : std::vector<Case>{
           {true, 5, true, true, {"abcd", "ef", "g"}, "abcde"},      // as much of a paste as fits
           {true, 5, false, true, {"ab", "ğış", "c", "d"}, "abğc"},  // bytes count
           {true, 9, true, true, {"a.b", ".", ",", "é", "c d"}, "abc d"},
           {false, 3, true, false, {"a", "b", "c", "d", "e"}, "abcd"},
           {false, 3, true, false, {"abcdefg", "h"}, "abcdefg"},  // like a long server address
           {false, 3, true, true, {"abcdefg"}, "abcd"},
           {false, 5, false, true, {"ağışş"}, "ağı"},  // never half a letter
           {false, 9, true, false, {" ", "a b", "."}, "ab"},
       }) {
    TextField* field = box();
    if (c.generic) field->remove(), field = over("hint");
    field->maxLength = c.maxLength;
    field->asciiFilter = c.ascii;
    field->cutToLength = c.cut;
    field->input->attachWithIME();
    for (const auto& text : c.typed) type(text);
    EXPECT_EQ(field->input->getString(), c.expected) << c.typed.front();
    field->remove();
    content()->removeChildren();
  }
}

TEST_F(TextFields, OpenTheKeyboardByATapAndCloseItByTheNext) {
  auto *left = box(-.5_h), *right = box(.5_h);
  left->input->setPlaceHolder("Your name");
  t.tap(left);
  EXPECT_TRUE(left->input->isAttached());
  EXPECT_TRUE(delegate()->keyboardOpen);
  EXPECT_FALSE(t.findText("Your name"));
  t.step(20);
  EXPECT_GT(page().root()->pos().y, .5_h);
  t.tap(right);  // the input moves to the other field at once
  EXPECT_TRUE(right->input->isAttached());
  EXPECT_FALSE(left->input->isAttached());
  EXPECT_TRUE(t.findText("Your name"));
  t.tap(right);
  EXPECT_FALSE(right->input->isAttached());
  t.step(20);
  EXPECT_EQ(page().root()->pos().y, .5_h);
  t.tap(right);
  type("é\n");  // refused as a whole
  EXPECT_TRUE(right->input->isAttached());
  type("ab\ncd");  // a line break ends the input
  EXPECT_EQ(right->input->getString(), "ab");
  EXPECT_FALSE(delegate()->keyboardOpen);

  int returns = 0;
  left->returnCallback = [&] { ++returns; };
  t.tap(left);
  type("x\n");
  EXPECT_EQ(returns, 1);
  EXPECT_TRUE(left->input->isAttached());
  left->remove();
  EXPECT_FALSE(delegate()->keyboardOpen);
}

TEST_F(TextFields, GoOnAtAClickWhereNoKeyboardIsPutAway) {
  engine::keyboardOnScreen = false;
  auto* framed = box();
  auto* bare = over("Search");
  for (auto [field, place] : {std::pair<TextField*, Node*>{framed, framed}, {bare, bare->label}}) {
    t.tap(place);
    type("ab");
    t.tap(place);
    type("c");
    EXPECT_EQ(field->input->getString(), "abc");
    t.tap(Vec2{9, 9});
    EXPECT_FALSE(field->input->isAttached());
  }
}

TEST_F(TextFields, EndByTheBackKeyBeforeTheirPopupDoes) {
  engine::keyboardOnScreen = false;
  struct Form : PopupBase {
    void build() override {
      field = content()->add<MyTextField>();
      field->setFormSize(150_u, 30_u);
    }
    MyTextField* field = nullptr;
  };
  const engine::Weak<Form> form = openPopup<Form>();
  t.key(engine::keycode::enter, true);
  t.step();
  form->field->input->attachWithIME();
  type("ada");
  t.key(engine::keycode::back, true);
  t.key(engine::keycode::enter, false);
  t.key(engine::keycode::back, true);  // held down
  t.step();
  ASSERT_TRUE(form);
  EXPECT_FALSE(form->field->input->isAttached());
  EXPECT_EQ(form->field->input->getString(), "ada");
  t.key(engine::keycode::back, false);
  press(engine::keycode::back);
  EXPECT_FALSE(form);
}

TEST_F(TextFields, GoOnToTheNextOfThePopupByTheTabKey) {
  struct Form : PopupBase {
    void build() override {
      for (auto*& field : fields) {
        field = content()->add<Node>()->add<MyTextField>();  // each in a line of its own
        field->setFormSize(150_u, 30_u);
      }
      fields[1]->parent()->visible(false);
    }
    std::array<MyTextField*, 3> fields{};
  };
  auto* behind = box();
  const auto [name, hidden, password] = openPopup<Form>()->fields;
  name->input->attachWithIME();
  type("ada");
  press(Tab);
  type("secret");
  EXPECT_EQ(name->input->getString(), "ada");
  EXPECT_EQ(password->input->getString(), "secret");
  press(Tab);
  EXPECT_TRUE(name->input->isAttached());
  EXPECT_TRUE(delegate()->keyboardOpen);
  EXPECT_EQ(hidden->input->getString() + behind->input->getString(), "");
}

TEST_F(TextFields, AButtonAnswersTheTapThatClosesTheKeyboard) {
  int taps = 0;
  auto* field = box();
  auto* button = addButton(content(), {.at = {0, -.2_h}, .height = .1_h}, "button/green-150x50.png", [&] { ++taps; });
  t.tap(field);
  t.step(20);
  t.press(button);
  t.step(20);  // a slow finger
  t.release();
  t.step(10);
  EXPECT_EQ(taps, 1);
  EXPECT_FALSE(field->input->isAttached());
}

TEST_F(TextFields, TakeNothingBehindAPopup) {
  int sent = 0;
  std::unique_ptr<Busy> busy;
  auto* field = box();
  field->returnCallback = [&] {
    ++sent;
    busy = std::make_unique<Busy>();
  };
  t.tap(field);
  type("name\n");
  type("s\n");
  EXPECT_EQ(sent, 1);
  EXPECT_EQ(field->input->getString(), "name");
}

TEST_F(TextFields, KeepTheCursorInTheBox) {
  auto* field = box();
  field->maxLength = 99;
  t.tap(field);
  type("averylongtextthatnobodycouldseeatonce");
  const float half = field->touchRect.w / 2;
  auto cursor = [&] { return field->cursorMark->pos().x; };
  EXPECT_NEAR(cursor(), .9f * half, 1);
  for (int i = 0; i < 50; ++i) {
    press(Left);
    EXPECT_LE(std::abs(cursor()), half) << i;
  }
  EXPECT_NEAR(cursor(), -.9f * half, 1);
  press(End);
  EXPECT_NEAR(cursor(), .9f * half, 1);
}

TEST_F(TextFields, HideWhatIsSecret) {
  auto* field = box();
  field->input->setSecureTextEntry(true);
  t.tap(field);
  type("pass");
  EXPECT_EQ(field->input->getString(), "pass");
  EXPECT_EQ(field->input->text(), "••••");
  EXPECT_FALSE(t.findText("pass"));
}

TEST_F(TextFields, WriteIntoALabelAndBringBackItsHint) {
  auto* field = over("Search");
  field->maxLength = 16;
  std::string heard;
  field->onKeyBoardShown([&] { heard += "shown "; });
  field->onTyped([&] { heard += "[" + field->getText() + "] "; });
  field->onKeyBoardDismissed([&] { heard += "dismissed "; });
  t.tap(field->label);
  type("  bob ");
  EXPECT_EQ(field->label->text(), "  bob ");
  EXPECT_EQ(field->getText(), "bob");
  t.tap(Vec2{9, 9});
  t.step(5);
  EXPECT_EQ(heard, "shown [] [bob] dismissed ");
  EXPECT_EQ(field->label->text(), "  bob ");

  field->focus();
  for (int i = 0; i < 6; ++i) press(Backspace);
  type(" ");
  t.tap(Vec2{9, 9});
  t.step(5);
  EXPECT_EQ(field->label->text(), "Search");
  EXPECT_EQ(field->input->getString(), "");
}

}  // namespace
