#include "Stage.h"
#include "core/Busy.h"
#include "engine/Keys.h"
#include "ui/Make.h"
#include "ui/popups/Dialogs.h"
#include "ui/popups/PopupManager.h"
#include "ui/popups/PopupTextInput.h"

extern "C" size_t __sanitizer_get_current_allocated_bytes() __attribute__((weak));

namespace {

std::string told;
std::string flush() { return std::exchange(told, {}); }

// Says what happens to it, and has a button in its middle.
struct Panel : PopupBase {
  explicit Panel(std::string name, Fn tap = {}) : name_(std::move(name)), tap_(std::move(tap)) {
    onWillClose([this](PopupBase*) { say("going"); });
    onClose([this](PopupBase*) { say("gone"); });
  }
  ~Panel() override { say("deleted"); }
  void build() override {
    say("built");
    addButton(content(), {.height = .1_h, .name = name_}, "button/close.png", [this] {
      say("tapped");
      engine::fire(tap_);
      say("after");
    });
  }
  void closed() override { say("closed"); }
  void say(const char* what) { told += name_ + " " + what + ", "; }
  std::string name_;
  Fn tap_;
};

struct Popups : Stage {
  Popups() { told.clear(); }
  Panel* open(std::string name, Fn tap = {}) {
    auto* panel = new Panel(std::move(name), std::move(tap));
    panel->openAndForget();
    t.step(10);
    return panel;
  }
  void back() {
    t.key(engine::keycode::back, true);
    t.key(engine::keycode::back, false);
    t.step(10);
  }
  PopupManager& manager = *PopupManager::getInstance();
};

TEST_F(Popups, ARaisedOneKeepsAllItsButtons) {
  auto* panel = open("a");
  static_cast<ButtonImage*>(t.find("a"))->setPriority(panel->popup->priorityForElements());
  open("b");
  panel->open();
  t.step(10);
  flush();
  t.tap(t.find("a"));
  EXPECT_EQ(flush(), "a tapped, a after, ");
}

TEST_F(Popups, AKeptConfirmIsThereAndAnswersEveryTime) {
  auto* question = (new PopupConfirm)->setUp();
  const engine::Weak<PopupConfirm> known = question;
  std::string answers;
  question->onYes([&](PopupConfirm*) { answers += "yes "; });
  question->onNo([&](PopupConfirm*) { answers += "no "; });
  for (const char* button : {"No", "Yes", "No", ""}) {
    question->open();
    t.step(10);
    *button ? t.tap(t.findText(button)) : back();
    EXPECT_TRUE(known) << button;
  }
  EXPECT_EQ(std::exchange(answers, ""), "no yes no no ");
  question->destroy();
  EXPECT_FALSE(known);
  EXPECT_EQ(answers, "");
}

TEST_F(Popups, AnAlertStandsBeforeThePageUntilItIsAnswered) {
  int taps = 0, closed = 0;
  addButton(content(), {.height = .1_h, .name = "page button"}, "button/close.png", [&] { ++taps; });
  t.tap(t.find("page button"));
  EXPECT_EQ(taps, 1);
  DialogSimpleAlert::show("Connection Lost", "The connection to the server was lost.", [&] { ++closed; });
  t.step(20);
  EXPECT_TRUE(t.findText("was lost"));
  t.tap(engine::frame() / 2);  // where the page's button lies
  EXPECT_EQ(taps, 1);
  t.tap(t.findText("Okay"));
  EXPECT_FALSE(t.findText("was lost"));
  EXPECT_EQ(closed, 1);
  EXPECT_TRUE(manager.openStack().empty());
}

TEST_F(Popups, EachTakesTheTouchesThatItCovers) {
  auto* first = open("first");
  auto* second = new Panel("second");
  second->popup->hasOverlay = false;
  second->openAndForget();
  t.step(10);
  EXPECT_EQ(first->popup->priority, -14);
  EXPECT_EQ(first->popup->priorityForElements(), -16);
  EXPECT_EQ(second->popup->priority, -18);
  second->popup->content->pos({.3_h, 0});
  flush();
  t.tap(engine::frame() / 2);  // the first one's button, beneath the second one's shield
  EXPECT_EQ(flush(), "");
  second->close();
  t.step();
  EXPECT_EQ(open("third")->popup->priority, -20);

  first->close();  // beneath the third, and gives back touch levels that are still in use
  auto* fourth = open("fourth");
  EXPECT_LE(fourth->popup->priority, -24);
}

TEST_F(Popups, StayBehindTheMatchMenusHoweverManyThereWere) {
  for (int i = 0; i < 200; ++i) open("page's own")->close();
  EXPECT_GE(open("lower")->popup->priority, -16);
  for (int i = 0; i < 200; ++i) open("upper")->close();
  EXPECT_GE(open("upper")->popup->priority, -22);
}

TEST_F(Popups, WhatOpensBeneathAQuestionDisturbsNoPressOnIt) {
  open("lower");
  auto* question = open("question");
  question->popup->rank(Popup::Rank::awaited);
  for (int i = 0; i < 10; ++i) {
    t.press(t.find("question"));
    t.step();
    auto* late = open("late");
    flush();
    t.release();
    t.step();
    EXPECT_EQ(flush(), "question tapped, question after, ");
    EXPECT_EQ(manager.openStack().back(), question->popup);
    late->close();
  }
  EXPECT_GE(question->popup->priority, -24);
}

// A popup that does something, once, at the chosen event of its life.
struct Meddler : PopupBase {
  Meddler(std::string when, std::function<void(Meddler*)> act) : when_(std::move(when)), act_(std::move(act)) {
    onOpenCompleted([this](PopupBase*) { at("opened"); });
    onWillClose([this](PopupBase*) { at("going"); });
    onClose([this](PopupBase*) { at("gone"); });
    popup->onDestroy([this](Popup*) { at("destroyed"); });
  }
  void build() override {
    addText(content(), {}, "meddler", look(20));
    at("build");
  }
  void step(float) override {
    EXPECT_TRUE(popup->isOpen());
    at("step");
  }
  void closed() override { at("closed"); }
  void at(const std::string& now) {
    if (now == when_) engine::fire(std::exchange(act_, {}), this);
  }
  std::string when_;
  std::function<void(Meddler*)> act_;
};

TEST_F(Popups, MayCloseDestroyOrOpenAnyoneAtEveryTurn) {
  PopupBase* other = nullptr;
  const std::function<void(Meddler*)> acts[] = {[](Meddler* self) { self->close(); },
                                                [](Meddler* self) { self->destroy(); },
                                                [](Meddler* self) { self->open(); },
                                                [&](Meddler*) { other->open(); },
                                                [&](Meddler*) { other->close(); },
                                                [&](Meddler*) { other->destroy(); },
                                                [&](Meddler*) { (new Panel("new"))->openAndForget(); },
                                                [&](Meddler*) { manager.closePopupsOf(&page()); }};
  for (int way = 0; way < 4; ++way)
    for (const char* when : {"build", "opened", "step", "going", "closed", "gone", "destroyed"})
      for (size_t act = 0; act < std::size(acts); ++act) {
        SCOPED_TRACE(sformat("way %d, %s, act %d", way, when, int(act)));
        other = open("other");
        auto* meddler = new Meddler(when, acts[act]);
        engine::Ref<Popup> popup(meddler->popup);
        meddler->popup->animated = way & 1;
        way & 2 ? meddler->open() : void(meddler->openAndForget());
        t.step(10);
        popup->close();
        t.step(2);
        manager.closePopupsOf(&page());
        t.step(2);
        EXPECT_TRUE(manager.openStack().empty());
        EXPECT_EQ(page().root()->children().size(), 1u) << "the page's content alone";
      }
}

TEST_F(Popups, AQuestionThatAsksAgainEndsWithItsPage) {
  int asked = 0;
  Fn ask = [&] {
    ++asked;
    confirm({.title = "Update"}, {}, ask);
  };
  ask();
  t.step(10);
  back();
  EXPECT_EQ(asked, 2);
  manager.closePopupsOf(&page());
  EXPECT_EQ(asked, 3);
  EXPECT_TRUE(manager.openStack().empty());
}

struct Single : OnlyPopup<Single> {};

TEST_F(Popups, ASecondOfAKindClosesTheFirst) {
  openPopup<Single>();
  auto* second = openPopup<Single>();
  EXPECT_EQ(manager.openStack().size(), 1u);
  Single::setVisibleActivePopup(false);
  EXPECT_FALSE(second->popup->visible());
  t.step(2);
  EXPECT_EQ(Single::getActivePopup(), second);
  Single::closeActivePopup();
  EXPECT_FALSE(Single::getActivePopup());
}

TEST_F(Popups, AButtonMayCloseItsOwnAndOpenTheNext) {
  Panel* first = nullptr;
  first = open("first", [&] {
    first->close();
    (new Panel("second"))->openAndForget();
  });
  flush();
  t.tap(t.find("first"));
  EXPECT_EQ(flush(), "first tapped, first going, first closed, first gone, second built, first after, first deleted, ");
  EXPECT_TRUE(t.find("second"));
}

TEST_F(Popups, MayCloseWhileTheyAreBuilt) {
  struct Hasty : Panel {
    Hasty() : Panel("hasty") {}
    void build() override { close(); }
  };
  (new Hasty)->openAndForget();
  EXPECT_TRUE(manager.openStack().empty());
  t.step();
  EXPECT_EQ(flush(), "hasty going, hasty closed, hasty gone, hasty deleted, ");
}

TEST_F(Popups, AKeptOneIsBuiltAnewAtEachOpening) {
  auto* kept = new Panel("kept");
  for (int i = 0; i < 2; ++i) {
    kept->open();
    t.step(10);
    kept->open();  // only raised
    EXPECT_TRUE(t.find("kept"));
    kept->close();
    t.step(2);
    EXPECT_FALSE(t.find("kept"));
    EXPECT_EQ(flush(), "kept built, kept going, kept closed, kept gone, ");
  }
  kept->destroy();
  t.step();
  EXPECT_EQ(flush(), "kept deleted, ");
}

TEST_F(Popups, TheBackKeyTakesTheTopOneButNothingFromUnderASpinner) {
  open("lower");
  auto* upper = open("upper");
  auto busy = std::make_unique<Busy>();
  back();
  EXPECT_EQ(manager.openStack().size(), 3u);
  upper->popup->open();  // raised above the spinner
  back();
  EXPECT_EQ(manager.openStack().size(), 3u);
  busy.reset();
  t.step();
  back();
  EXPECT_FALSE(t.find("upper"));
  EXPECT_TRUE(t.find("lower"));
  back();
  EXPECT_EQ(page().backs, 0);
  back();
  EXPECT_EQ(page().backs, 1);
}

TEST_F(Popups, HideUnderAFullScreenAndWhenTheirOwnerSaysSo) {
  addText(content(), {}, "page", look(20));
  auto* lower = open("lower");
  auto* full = new Panel("full");
  full->popup->fullScreen = full->popup->pageStyle = true;
  full->openAndForget();
  EXPECT_GT(full->popup->container->scale().x, 1);
  t.step(10);
  EXPECT_FALSE(full->popup->overlay);
  EXPECT_FALSE(lower->popup->visible());
  EXPECT_FALSE(t.findText("page"));
  full->popup->setHiddenByOwner(true);
  t.step();
  EXPECT_FALSE(full->popup->visible());
  full->close();
  t.step();
  EXPECT_TRUE(lower->popup->visible());
  EXPECT_TRUE(t.findText("page"));
}

TEST_F(Popups, ASpinnerCoversWhatHasOpenedSinceItCameUp) {
  Busy first;
  auto* full = new Panel("full");
  full->popup->fullScreen = full->popup->pageStyle = true;
  full->openAndForget();
  t.step(10);
  flush();
  t.tap(t.find("full"));
  EXPECT_EQ(flush(), "full tapped, full after, ");
  t.press(t.find("full"));
  Busy second;
  t.release();
  t.step(10);
  t.tap(engine::frame() / 2);
  EXPECT_EQ(flush(), "");
  EXPECT_TRUE(manager.openStack().back()->visible());
}

TEST_F(Popups, ASpinnerDarkensOnlyForSlowAnswersButLeavesNoBrightGap) {
  content()->add<Box>(Color{255, 255, 255}, engine::frame());
  const auto lightness = [&] { return int(t.pixel(engine::frame() * .75f).r); };
  const int dark = 255 - Popup::darkness;
  Busy busy;
  const auto askNext = [&] {
    busy.end();
    busy = Busy();
  };
  t.step(10);
  EXPECT_EQ(lightness(), 255);
  askNext();
  t.step(25);
  EXPECT_EQ(lightness(), dark) << "both answers together are slow";
  askNext();
  t.step();
  EXPECT_EQ(lightness(), dark);
  busy.end();
  t.step();
  EXPECT_EQ(lightness(), 255);
  busy = Busy();
  t.step(10);
  EXPECT_EQ(lightness(), 255) << "the next answer may be quick";
  busy.end();
  t.step(10);

  open("question")->close();
  busy = Busy();
  t.step();
  EXPECT_EQ(lightness(), dark) << "where a dialog has been";
}

TEST_F(Popups, LeaveWithTheirPageAndNoOther) {
  new Panel("kept");
  open("open");
  flush();
  engine::showPage(engine::make<Blank>());
  auto* next = new Panel("next");  // made by the new page, which has the same number
  EXPECT_TRUE(t.until([&] { return told.find("kept deleted") != told.npos; }));
  EXPECT_EQ(flush(), "kept deleted, open deleted, ") << "nothing is said to have been closed";
  next->openAndForget();
  t.step(10);
  EXPECT_TRUE(t.find("next"));
}

TEST_F(Popups, AThousandLeaveNothingBehind) {
  const auto allocated = [] { return __sanitizer_get_current_allocated_bytes ? __sanitizer_get_current_allocated_bytes() : 0; };
  size_t before = 0;
  for (int i = 0; i < 1100; ++i) {
    if (i == 100) before = allocated();
    DialogSimpleAlert::show("Info", "Again");
    t.step();
    manager.closeLastPopup();
    t.step();
  }
  EXPECT_LT(allocated(), before + 20'000);
  EXPECT_TRUE(manager.openStack().empty());
  Popup::onPageChanged();
  EXPECT_EQ(open("next")->popup->priority, -14);
}

TEST_F(Popups, AConfirmationIsAnsweredOnce) {
  for (auto [answer, expected] : {std::pair{"Yes", "yes "}, {"No", "no "}, {"", "no "}, {"page", "no "}}) {
    std::string answers;
    confirm(
        {.title = "Exit Game", .message = "Do you want to exit the game?"}, [&] { answers += "yes "; }, [&] { answers += "no "; });
    t.step(10);
    if (std::string(answer).size() > 1 && t.findText(answer))
      t.tap(t.findText(answer));
    else if (*answer)
      engine::showPage(engine::make<Blank>());
    else
      back();
    t.step(3);
    EXPECT_EQ(answers, expected) << answer;
  }
}

TEST_F(Popups, ATypedLineArrivesOnceItsPopupIsGone) {
  std::string line;
  auto* popup = (new PopupTextInput)->setUp("Password", "This room has a password:", "Join", 16);
  popup->onSubmit = [&](const std::string& text) {
    EXPECT_TRUE(manager.openStack().empty());
    line = text;
  };
  popup->openAndForget();
  t.step(10);
  t.tap(engine::frame() / 2 - Vec2{0, 24_u});  // the field
  t.step(10);
  t.type("s.3cret é, pasted whole");
  t.step();
  t.tap(t.findText("Join"));  // puts the keyboard away and counts, too
  EXPECT_EQ(line, "s.3creté,pasted");
}

TEST_F(Popups, ATypedLineIsSentByTheReturnKeyWhereNoKeyboardIsPutAway) {
  for (bool phone : {true, false}) {
    engine::keyboardOnScreen = phone;
    std::vector<std::string> lines;
    auto* popup = (new PopupTextInput)->setUp("Password", "This room has a password:", "Join", 16);
    popup->onSubmit = [&](const std::string& text) { lines.push_back(text); };
    popup->openAndForget();
    t.step(10);
    t.tap(engine::frame() / 2 - Vec2{0, 24_u});  // the field
    t.step(10);
    t.type("1234\n");
    t.type("\n");
    t.step(10);
    EXPECT_EQ(lines, phone ? std::vector<std::string>{} : std::vector<std::string>{"1234"});
  }
}

}  // namespace
