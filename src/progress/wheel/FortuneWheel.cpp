#include "FortuneWheel.h"

#include <algorithm>
#include <map>

#include "core/AudioManager.h"
#include "game/items/Api.h"
#include "ui/Make.h"

using namespace engine;

namespace {

struct SectionIcon {
  const char* name;
  float height;            // in frame heights
  float radius = .29f;     // likewise
  float amountRadius = 0;  // 0: no amount, and the icon stands upright above the pointer
};

SectionIcon iconFor(const std::string& type) {
  static const std::map<std::string, SectionIcon> icons{
      {"gold", {"Gold", .046f, .316f, .286f}},
      {"diamond", {"Diamond", .046f, .316f, .286f}},
      {"spin", {"Wheel", .06f, .305f, .262f}},
      {"head", {"Head", .1f}},
      {"sapka", {"Sapka", .1f}},
      {"forma", {"Forma", .1f}},
      {"yaka", {"Forma", .1f}},
      {"gozluk", {"Gozluk", .115f}},
      {"krampon", {"Krampon", .1f}},
      {"kuyruk", {"Kuyruk", .1f}},
      {"mask", {"Mask", .1f}},
  };
  const auto among = [&](const std::vector<FGameItemInfo>& items) { return std::ranges::count(items, type, &FGameItemInfo::key); };
  if (among(gameItems())) return {"SpecialPower", .1f};
  if (among(boosterItems())) return {"2x", .1f};
  if (among(stadiumStoreItems())) return {"Stadium", .1f};
  return icons.at(icons.contains(type) ? type : "head");
}

}  // namespace

FortuneWheel::FortuneWheel(bool special, const WheelPrizes& prizes) : isSpecial(special) {
  if (special) {
    goldFlash = add<Sprite>({.height = 1.3_h}, "popup/searchmatch/goldFlash.png");
    goldFlash->opacity(200);
    goldFlash->run(forever(sequence(fadeTo(100, .75f, ease::inOut(2)), fadeTo(200, .75f, ease::inOut(2)))));
  }
  bottom_ = add<Sprite>(file("Bottom"));
  disc = add<Node>();
  Sprite* face = disc->add<Sprite>({.height = .8_h}, file("Top"));
  bottom_->scale(face->scale() * (special ? 1.02f : 1.03f));
  cap_ = add<Sprite>({.anchor = {.5f, .45f}, .height = .125_h}, file("Center"));
  pointer_ = add<Sprite>({.at = {0, -.645_h}, .anchor = {.5f, .25f}, .height = .1_h, .hidden = true}, file("Tick"));
  for (int i = 0; i < WheelMotion::sections; ++i) addSection(i, prizes[size_t(i)]);
  motion.ticked = [] { sound("kix.wav"); };
  setCustomRotation(0);
}

std::string FortuneWheel::file(const char* part, bool lit) const {
  return sformat("popup/fortuneWheel/wheel%s%s%s.png", part, isSpecial ? "" : "Silver", lit ? "2" : "");
}

Action FortuneWheel::flicker(Sprite* lamp, float seconds) const {
  const auto show = [&](bool lit) { return call([lamp, picture = texture(file("Center", lit))] { lamp->picture(picture); }); };
  return forever(sequence(show(true), delay(seconds), show(false), delay(seconds)));
}

void FortuneWheel::addSection(int i, const Prize& prize) {
  Node* content = disc->add<Node>();
  sectionContents[size_t(i)] = content;
  content->turn(30.f * float(i) - 15);
  const SectionIcon icon = iconFor(prize.type);
  Sprite* picture = content->add<Sprite>({.at = {icon.radius * 1_h, 0}, .height = icon.height * 1_h},
                                         sformat("popup/fortuneWheel/icon%s.png", icon.name));
  if (icon.amountRadius == 0)
    picture->turn(-90);
  else
    addText(content, {.at = {icon.amountRadius * 1_h, 0}, .anchor = corner::right}, intFormat(prize.value),
            look(.05_h, {20, 33, 61}, "forcetogrobold").plain().within(.14_h));

  Sprite* bulb = disc->add<Sprite>({.at = toward(-30.f * float(i)) * .38_h, .z = 1, .height = .06_h}, file(isSpecial ? "Center" : "Piece"));
  if (isSpecial) bulb->run(sequence(delay(i % 2 ? .4f : 0), flicker(bulb, .4f)));
  bulbs[size_t(i)] = bulb;
}

void FortuneWheel::showMotion() {
  disc->turn(motion.rotation);
  for (Sprite* bulb : bulbs) bulb->turn(-motion.rotation);
  pointer_->turn(motion.pointerAngle);
}

void FortuneWheel::setCustomRotation(float tilt) {
  const float k = tilt / fullTilt;
  leanBack(tilt);
  bottom_->standOut(-.055_h * k);
  bottom_->pos({0, (k - 1) * .015_h});
  cap_->standOut(.005_h * k);
  for (Sprite* bulb : bulbs) bulb->standOut(.005_h * k);
}

void FortuneWheel::selected() {
  motion.pointerActive = true;
  pointer_->visible(true);
  pointer_->run(moveTo({0, -.445_h}, .25f, ease::out(3)));
  if (!goldFlash) return;
  goldFlash->stopActions();
  std::exchange(goldFlash, nullptr)->run(sequence(fadeTo(0, .1f), removeSelf()));
}

void FortuneWheel::startedSpinning() { cap_->run(flicker(cap_, .2f)); }

void FortuneWheel::endedSpinning(int section) {
  cap_->stopActions();
  cap_->picture(file("Center", true));
  sectionContents[size_t(section)]->run(blink(8, 2));
}
