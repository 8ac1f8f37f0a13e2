#include "PopupRateGame.h"

#include "core/Addresses.h"
#include "core/AudioManager.h"
#include "core/Bridge.h"
#include "core/LocalizationManager.h"
#include "core/Stored.h"
#include "platform/Device.h"
#include "ui/Effects.h"
#include "ui/Make.h"
#include "ui/popups/DialogSimpleAlert.h"

namespace {

using Stars = std::array<Sprite*, 5>;

Rect addRatingPanel(PopupBase* popup, std::string title) {
  Node* in = popup->popup->content;
  in->scale(getSceneScale());
  const Rect panel = in->add<Sprite>({.z = -1, .height = 219_u}, "popup/com/bg-400x219.png")->box();
  addButton(in, {.at = {.48f * panel.w, .45f * panel.h}, .height = 47_u, .name = "close"}, "button/close.png", [popup] { popup->close(); });
  addText(in, {.at = {0, 73_u}}, std::move(title), look(20_u, ink::peach).within(.75f * panel.w));
  return panel;
}

Stars addStars(Node* in, float y, float height) {
  Stars stars;
  for (int i = 0; i < 5; ++i)
    stars[i] = in->add<Sprite>({.at = {float(i - 2) * 1.1f * height, y}, .height = height, .name = "star" + to_string(i + 1)},
                               "popup/rateGame/star.png");
  return stars;
}

void lightUpTo(const Stars& stars, int last) {
  for (int i = 0; i < 5; ++i) stars[i]->tint(i <= last ? ink::white : Color{100, 100, 100});
}

}  // namespace

void PopupRateGame::build() {
  const Rect panel = addRatingPanel(this, tr("Rate The Game"));
  addMessage(content(), {.at = {0, 25_u}}, tr("How would you rate Online Brisko?"), 15_u, {.9f * panel.w, 40_u});
  stars = addStars(content(), -.08_h, .15_h);
  starScale = stars[0]->scale().x;
  selected = -1;
  lightUpTo(stars, selected);
  for (Sprite* star : stars)
    star->run(engine::forever(engine::sequence(engine::scaleTo(1.05f * starScale, .2f), engine::scaleTo(.95f * starScale, .2f))));
  voteButton = addButton(content(), {.at = {0, -.292_h}, .height = 50_u, .hidden = true}, "button/green-150x50.png", tr("Submit"),
                         [this] { onVote(); });
  content()->add<Node>()->onTouch({.began = [this](const Touch& touch) { return onTouchBegan(touch.in(*content())); },
                                   .moved = [this](const Touch& touch) { onTouchMoved(touch.in(*content())); },
                                   .ended = [this](const Touch&) { onTouchEnded(); }});
}

bool PopupRateGame::onTouchBegan(Vec2 at) {
  for (int i = 0; i < 5; ++i) {
    if (!stars[i]->box().contains(at)) continue;
    if (i == selected) return true;
    for (Sprite* star : stars) {
      star->stopActions();
      star->scale(starScale);
    }
    choose(i);
    return true;
  }
  return false;
}

void PopupRateGame::onTouchMoved(Vec2 at) {
  for (int i = 0; i < 5; ++i)
    if (const Rect box = stars[i]->box(); i != selected && at.x > box.x && at.x < box.right()) return choose(i);
}

void PopupRateGame::choose(int star) {
  if (star > selected)
    sound("gather.wav", .2f * float(star + 1));
  else
    sound("but3.wav");
  selected = star;
  lightUpTo(stars, selected);
}

void PopupRateGame::onTouchEnded() {
  if (voteButton->visible()) return;
  voteButton->visible(true);
  voteButton->scale(0);
  voteButton->run(engine::scaleTo(1, .1f));
  fx::glow(voteButton->image, 200, .3f);
  sound(pleased() ? "correct.wav" : "popupOpen.wav");
  for (Sprite* star : stars) star->run(engine::moveBy({0, .03_h}, .2f));
}

void PopupRateGame::onVote() {
  Stored<bool>("isGameRated") = true;
  close();
  Bridge::getInstance()->reportGAIEvent("RateGame", "", intFormat(selected));
  if (pleased())
    openPopup<PopupRateGameMarket>(selected);
  else
    DialogSimpleAlert::show(tr("Voted Successfully"), tr("Thanks for rating Online Brisko."));
}

void PopupRateGameMarket::build() {
  const Rect panel = addRatingPanel(this, tr("Thank You"));
  const auto& language = *LocalizationManager::getInstance();
  addMessage(content(), {.at = {0, -.08_h}}, tr("You can also rate Online Brisko on the market."),
             language.russian || language.french ? 16_u : 18_u, {(language.german ? .9f : .85f) * panel.w, .3_h});
  const Stars stars = addStars(content(), 28_u, .1_h);
  lightUpTo(stars, rating);
  for (Sprite* star : stars) star->opacity(200);
  auto* storeButton = addButton(content(), {.at = {0, -.292_h}, .height = 50_u}, "button/green-150x50.png", tr("Go to Play Store"), [this] {
    platform::openUrl(webAddress("store"));
    close();
  });
  storeButton->labelFitH(13.75_u);
  storeButton->label->maxWidth(.8f * storeButton->size().x);
}
