#include "SpeechBubble.h"

#include <algorithm>
#include <cmath>

#include "MatchBody.h"
#include "core/AudioManager.h"
#include "core/LocalizationManager.h"
#include "engine/Clock.h"
#include "engine/Random.h"
#include "engine/Shapes.h"
#include "ui/Make.h"

std::string emotePicture(int emote) {
  if (emote < firstWordEmote) return sformat("game/smiley/smiley%i.png", emote);
  return sformat("game/smiley/text%i%s.png", emote - firstWordEmote, LocalizationManager::getInstance()->getFilenameExtension());
}

SpeechBubble::SpeechBubble(const MatchBody& body) : body_(body) {
  pop_ = add<Node>();
  container_ = pop_->add<Sprite>({.anchor = engine::corner::bottomLeft}, "game/smiley/smileyContainer.png");
  icon_ = pop_->add<Node>();
  visible(false);
  updates(true);
}

float SpeechBubble::figureScale() const { return std::max(std::abs(parent()->scale().y), .001f); }

void SpeechBubble::setIcon(Ref<Node> icon) {
  container_->fitHeight(.2_h / figureScale());  // no bigger on screen for a giant
  const Vec2 at = icon_->pos();
  icon_->remove();
  icon_ = pop_->add(std::move(icon), {.at = at});
}

void SpeechBubble::setEmote(int emote) {
  setIcon(engine::make<Sprite>(emotePicture(emote)));
  const Rect room = container_->box();
  const bool word = emote >= firstWordEmote;
  if (word) icon_->tint({0, 0, 0});
  icon_->fitHeight((word ? .45f : .55f) * room.h);
  if (icon_->box().w > .8f * room.w) icon_->fitWidth(.75f * room.w);
}

// The text is laid out in the screen's pixels, so that it is sharp at any size of the figure.
void SpeechBubble::setText(const std::string& text) {
  setIcon(engine::make<Node>());
  const Vec2 box = Vec2{.8f * container_->box().w, .5f * container_->box().h} * figureScale();
  TextStyle style = look(.34f * box.y, {0, 0, 0}).plain().boxed(box);
  style.shrink = true;
  addText(icon_, {.scale = 1 / figureScale()}, text, style);
}

void SpeechBubble::setDots() {
  using namespace engine;
  setIcon(make<Node>());
  const float radius = .055f * container_->box().h;
  for (int i = 0; i < 3; ++i) {
    auto* dot = icon_->add<Shapes>({.at = {float(i - 1) * 3 * radius, 0}});
    dot->disc({}, radius, {77, 77, 77});
    const float wait = .15f * float(i);
    dot->run(forever(sequence(delay(wait), moveBy({0, 1.3f * radius}, .2f, ease::sineOut), moveBy({0, -1.3f * radius}, .2f, ease::sineIn),
                              delay(.6f - wait))));
  }
}

void SpeechBubble::open(bool onLeft, float seconds, bool wobble, bool withSound) {
  using namespace engine;
  if (withSound && engine::seconds() - lastSound_ > .4) {
    lastSound_ = engine::seconds();
    sound("smileyOpen.wav");
  }
  onLeft_ = onLeft ? body_.x >= -100 : body_.x > 100;
  container_->flip(onLeft_);
  container_->pos({onLeft_ ? -15 - container_->box().w : 15, 40});
  const Rect room = container_->box();
  icon_->stopActions();
  icon_->pos({room.center().x, room.y + .65f * room.h});
  icon_->turn(0);
  if (wobble) {
    const float angle = float(4 + roll(7)) * (roll(2) ? 1.f : -1.f);
    icon_->run(eased(ease::inOut(2), sequence(turnTo(angle, .6f), turnTo(-angle, 1.3f))));
  }

  pos({});
  framesToFollow_ = 0;
  visible(true);
  pop_->stopActions();
  pop_->pos({});
  pop_->scale(0);
  const Action grow = scaleTo(1, .2f, ease::backOut);
  pop_->run(seconds < 0 ? grow : sequence(grow, delay(seconds), call([this] { shrink(); })));
}

void SpeechBubble::shrink() {
  using namespace engine;
  pop_->stopActions();
  const Action intoItsMiddle = eased(ease::backIn, together(scaleTo(0, .2f), moveTo(container_->box().center(), .2f)));
  pop_->run(sequence(intoItsMiddle, call([this] { close(); })));
}

void SpeechBubble::close() {
  pop_->stopActions();
  visible(false);
}

void SpeechBubble::update(float dt) { framesToFollow_ += engine::frames(dt); }

void SpeechBubble::follow(Vec2 moved, bool jumped) {
  Vec2 offset = jumped ? Vec2{} : pos() - moved / figureScale();
  const float frames = std::exchange(framesToFollow_, 0);
  engine::approach(offset.x, pushFromEdge(), .8f, frames);
  engine::approach(offset.y, 0, .8f, frames);
  pos(offset);
}

float SpeechBubble::pushFromEdge() const {
  const bool outwards = onLeft_ == (body_.x < 0);
  const float limit = body_.stadiumExtra + (outwards ? 130 : 213);  // match units from the middle
  const float beyond = std::abs(body_.x) - limit;
  if (beyond <= 0 || body_.x == 0) return 0;
  return -beyond * parent()->pos().x / (std::abs(body_.x) * figureScale());
}
