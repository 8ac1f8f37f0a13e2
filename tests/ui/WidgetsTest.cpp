#include <set>
#include "Stage.h"
#include "core/Delegate.h"
#include "core/LocalizationManager.h"
#include "core/UserSettings.h"
#include "ui/CurrencyBar.h"
#include "ui/Effects.h"
#include "ui/LabelMarqueeNode.h"
#include "ui/LightedSprite.h"
#include "ui/Make.h"
#include "ui/ParallaxBackground.h"
#include "ui/lists/Rows.h"
#include "ui/lists/SliderBar.h"
#include "ui/popups/PopupConfirm.h"

namespace {

struct Widgets : Stage {
  using Stage::Stage;
  void watchNews(float direction) {
    auto* strip = content()->add<LabelMarqueeNode>({.at = {0, -.5_h}})->init({.text = "news", .height = 20_u});
    auto x = [&] { return t.findText("news") ? t.findText("news")->toScreen({}).x : -1; };
    const float wide = 1_w + strip->familyBox().w;
    t.until([&] { return x() > 0 && x() < 1_w; });
    const float start = x();
    t.step(60);
    EXPECT_NEAR(x() - start, direction * 60_u, 1);
    t.press(Vec2{.5_w, 5_u});
    t.drag(Vec2{.5_w + 50_u, 5_u});
    t.step();
    const float dragged = x();
    EXPECT_NEAR(dragged - start, direction * 60_u + 50_u, 1);
    t.step(20);
    EXPECT_EQ(x(), dragged);
    t.release();
    EXPECT_TRUE(t.until([&] { return x() < 0 || x() > 1_w; }, wide / 60_u));
    EXPECT_TRUE(t.until([&] { return x() > 0 && x() < 1_w; }, wide / 60_u)) << "comes in again";
  }
};

TEST_F(Widgets, NewsPassByInTheReadingDirection) { watchNews(-1); }

struct ArabicWidgets : Widgets {
  ArabicWidgets() : Widgets({.language = "ar"}) {}
};

TEST_F(ArabicWidgets, NewsPassByInTheReadingDirection) { watchNews(1); }

TEST_F(ArabicWidgets, ASentenceKeepsItsDirectionWhenAForeignNameBeginsIt) {
  LocalizationManager::getInstance()->translations["%s won"] = "%s فاز";
  auto* label = addText(content(), {}, tr("%s won", "Ada"), look(20_u));
  EXPECT_GT(label->caret(0).x, 0) << "begins on the right";
}

TEST_F(ArabicWidgets, APriceStandsBesideItsDiamond) {
  auto* question = (new PopupConfirm)->setUp();
  question->teamStyle = true;
  question->diamondPrice = 5;
  question->openAndForget();
  t.step();
  const Label* label = static_cast<ButtonImageWithText*>(t.find("Yes"))->label;
  const auto before = characters(label->text().substr(0, label->text().find('5')));
  EXPECT_GT(label->caret(int(before.size())).x, 0) << "on the right";
}

TEST_F(Widgets, BalancesStayCurrentOnEveryBar) {
  auto* user = UserSettings::getInstance();
  CurrencyBar* bars[2];
  for (auto& bar : bars) bar = content()->add<CurrencyBar>()->setup(28_u, CurrencyBar::Gold);
  user->setGold(1234567);
  CurrencyBar::updateAll();
  for (auto* bar : bars) {
    EXPECT_EQ(bar->button->label->text(), "1.234.567");
    EXPECT_LE(bar->button->label->box().w, .55f * bar->button->size().x + .1f);
  }
}

TEST_F(Widgets, AKnobFollowsTheFingerThatGrabsIt) {
  auto* slider = content()->add<SliderBar>(200_u, 10_u);
  std::string heard;
  slider->onChanged([&](float v) { heard += sformat("%.2f ", v); });
  slider->onReleased([&](float v) { heard += sformat("released %.2f ", v); });
  const Vec2 middle = engine::frame() / 2;
  t.press(middle);
  t.drag(middle + Vec2{300_u, 50_u});
  t.release();
  t.step();
  EXPECT_EQ(heard, "0.50 1.00 released 1.00 ");
  t.tap(middle + Vec2{0, 16_u});  // beyond the grip
  EXPECT_EQ(slider->value(), 1);
  slider->setValue(-3);
  EXPECT_EQ(slider->value(), 0);
}

TEST_F(Widgets, BackgroundsDriftAgainstTheTilt) {
  delegate()->pageState = pages::Modes;
  auto* back = content()->add<ParallaxBackground>()->setup("page/splash/bgBlue.jpg");
  back->nearLayer = back->add<Node>();
  t.tilt(.1f, -.5f, 0);  // how it is held counts as level
  t.step(60);
  EXPECT_EQ(back->background->pos().x, 0);
  t.tilt(.3f, -.5f, 0);
  t.step(60);
  EXPECT_NEAR(back->background->pos().x, -.015_h, .5f);
  EXPECT_NEAR(back->nearLayer->pos().x, -.01_h, .5f);
  t.tilt(9, 9, 0);
  t.step(60);
  const Rect seen = back->background->box();
  EXPECT_LE(seen.x, -.5_w + 1) << "no edge comes into view";
  EXPECT_GE(seen.right(), .5_w - 1);
}

TEST_F(Widgets, EffectsEndAtFullSize) {
  auto* node = content()->add<Sprite>({.scale = 2, .hidden = true}, "button/close.png");
  fx::throb(node, .5f, 1.5f, .2f);
  t.step(7);
  fx::jump(node);
  t.step(3);
  fx::popIn(node, 2);
  t.step(2);
  EXPECT_LT(node->scale().x, 2);
  t.step(60);
  EXPECT_TRUE(node->visible());
  EXPECT_EQ(node->scale().x, 2);

  fx::throb(node, .5f, 1.5f, .2f);
  node->stopActions();
  node->scale(3);
  fx::jump(node);
  t.step(60);
  EXPECT_EQ(node->scale().x, 3);
}

TEST_F(Widgets, TheHeadingsOfABoardHaveOneSizeWhateverTheLanguage) {
  const auto headings = addBoardHeadings(content(), {"Fans", "Sammenligning", "Win Ratio"});
  for (const Label* heading : headings) {
    EXPECT_NEAR(heading->size().y / float(heading->lines()), headings[0]->size().y, 1) << heading->text();
    EXPECT_LE(heading->size().x, 40.5_u) << heading->text();
  }
  EXPECT_EQ(headings[2]->lines(), 2);
}

TEST_F(Widgets, AGlintGoesOnWhenItsPictureStopsMoving) {
  auto* sprite = content()->add<LightedSprite>({.height = .5_h}, "button/close.png");
  sprite->stopActions();
  std::set<int> brightness;
  for (int i = 0; i < 40; ++i) {
    t.step(1, .1f);
    brightness.insert(t.pixel({.42_w, .5_h}).g);
  }
  EXPECT_GT(brightness.size(), 1u);
}

}  // namespace
