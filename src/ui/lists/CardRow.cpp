#include "CardRow.h"

#include <algorithm>
#include <cmath>

#include "core/AudioManager.h"
#include "core/Delegate.h"
#include "core/GameManager.h"
#include "core/UserSettings.h"
#include "ui/ButtonImageWithText.h"
#include "ui/Make.h"
#include "ui/ParallaxBackground.h"
#include "ui/lists/SlideAxis.h"

namespace {
float cardPlace(int i) { return 380_u * float(i); }
float swipeReach() { return 50_u; }  // how far the row can be pulled past its ends, and how far a swipe must go to change the card
}  // namespace

CardRow::CardRow(Tap tap) : tap_(std::move(tap)), strip_(add<Node>()) {
  scale(getSceneScale());
  onTouch({.began = [this](const Touch& touch) { return began(touch); },
           .moved = [this](const Touch& touch) { moved(touch); },
           .ended =
               [this](const Touch& touch) {
                 if (touch.id == finger_) ended();
               },
           .cancelled =
               [this](const Touch& touch) {
                 if (touch.id == finger_) letGo();
               }});
  hearWheel([this, turned = 0.f](float amount, Vec2) mutable {
    if (cards_.empty() || finger_ >= 0) return;
    glideTo(std::clamp(selected_ + wholeNotches(turned, amount), 0, last()));
  });
  updates(true);
}

void CardRow::addCard(Node* card) {
  cards_.push_back(card);
  card->pos({cardPlace(last()), -20_u});
  card->scale(.1f);
}

void CardRow::select(int i) {
  selected_ = std::max(0, std::min(i, last()));
  place(-cardPlace(selected_));
}

void CardRow::glideTo(int i) {
  if (i >= 0 && i <= last()) selected_ = i;
}

void CardRow::slide(Sprite* backdrop) {
  backdrop_ = backdrop;
  place(strip_->pos().x);
}

void CardRow::letGo() { finger_ = pressed_ = held_ = -1; }

bool CardRow::began(const Touch& touch) {
  const bool onTheButtons = touch.at.y > 1_h - 50_u;
  if (cards_.empty() || finger_ >= 0 || onTheButtons || delegate()->pageSwitching) return false;
  finger_ = touch.id;
  pending_ = 0;
  if (hitRect.contains(touch.in(*strip_) - cards_[selected_]->pos())) {
    sound("but3.wav");
    pressed_ = held_ = selected_;
  }
  return true;
}

void CardRow::moved(const Touch& touch) {
  if (touch.id != finger_) return;
  pending_ += (touch.at.x - touch.before.x) / scale().x;
  if (std::abs(touch.at.x - touch.start.x) > 25_u) pressed_ = -1;
}

void CardRow::ended() {
  const int tapped = pressed_;
  letGo();
  const float pulled = strip_->pos().x + cardPlace(selected_);
  int next = selected_;
  if (pulled < -swipeReach()) ++next;
  if (pulled > swipeReach()) --next;
  next = std::clamp(next, 0, last());
  if (next != selected_) sound("kix.wav");
  selected_ = next;
  if (tapped < 0) return;
  sound("but2.wav");
  engine::fire(tap_, tapped);
}

void CardRow::update(float dt) {
  if (cards_.empty()) return;
  const float k = engine::frames(dt);
  float x = strip_->pos().x;
  if (finger_ >= 0) {
    const float wanted = x + engine::spend(pending_, .5f, k);
    x = std::clamp(wanted, -cardPlace(last()) - swipeReach(), swipeReach());
    if (x != wanted) pending_ = 0;
  } else {
    engine::approach(x, -cardPlace(selected_), .8f, k);
  }
  place(x);
  for (int i = 0; i <= last(); ++i) {
    float size = cards_[i]->scale().x;
    engine::approach(size, i == pressed_ ? .9f : .8f, i == pressed_ ? .5f : .8f, k);
    cards_[i]->scale(size);
  }
}

void CardRow::place(float x) {
  strip_->pos({x, 0});
  if (!backdrop_) return;
  const float along = std::clamp(-x / cardPlace(std::max(1, last())), 0.f, 1.f);
  const float margin = std::max(0.f, backdrop_->box().w / 2 - .5_w - .1_h);
  backdrop_->pos({(1 - 2 * along) * margin, backdrop_->pos().y});
}

CardRow* addCardRow(Node* in, int count, std::function<Node*(Node* in, int i)> card, CardRow::Tap tap) {
  auto* row = in->add<CardRow>(std::move(tap));
  for (int i = 0; i < count; ++i) row->addCard(card(row->strip(), i));
  return row;
}

Sprite* addSlidingBackdrop(Node* in, const std::string& file, float height) {
  auto* picture = in->add<ParallaxBackground>({.z = -1})->setup()->background->add<Sprite>({.height = height}, file);
  if (picture->box().w < 1_w + .4_h) picture->fitWidth(1_w + .4_h);
  picture->blend(engine::Blend::Copy);
  return picture;
}

namespace {

ButtonImage* addBalancePlate(Node* in, float x, const char* picture, int (UserSettings::*balance)() const) {
  const float height = 55_u;
  auto* plate = in->add<ButtonImageWithText>({.at = {x, .5_h - height / 2 + 9_u}}, picture, "", "forcetogrobold");
  plate->fitH(height);
  plate->setLabelOffset({14_u, 1.5_u});
  plate->label->style(look(14_u, ink::white, "forcetogrobold").shaded({20, 20, 20}, {1_u, -1_u}).within(.2_h));
  auto refresh = [plate, balance, shown = -1](float) mutable {
    const int amount = (UserSettings::getInstance()->*balance)();
    if (std::exchange(shown, amount) != amount) plate->setText(intFormat(amount));
  };
  refresh(0);
  plate->run(engine::eachFrame(refresh));
  return plate;
}

}  // namespace

Node* addGoldPlate(Node* in) {
  ButtonImage* plate = addBalancePlate(in, -.5_w + 65_u, "page/store/bg-gold.png", &UserSettings::getGold);
  GameManager::goldOpensMarket(plate);
  return plate;
}

Node* addDiamondPlate(Node* in, const Node* goldPlate) {
  ButtonImage* plate =
      addBalancePlate(in, goldPlate->pos().x + goldPlate->box().w + 4_u, "page/store/bg-diamond.png", &UserSettings::getDiamond);
  plate->disable();
  return plate;
}
