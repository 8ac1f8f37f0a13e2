#include "PopupVideoForExtraGold.h"

#include "core/Delegate.h"
#include "engine/Clock.h"
#include "net/SocketTCP.h"
#include "ui/Effects.h"
#include "ui/Make.h"

namespace {

struct RewardWords {
  std::string title;
  std::string message;
  const char* picture;
};

RewardWords wordsFor(RewardedVideoManager::RewardedVideoRewardType type) {
  const int value = RewardedVideoManager::getInstance()->valueOf(type);
  if (type == RewardedVideoManager::X2Gold)
    return {tr("Earn Double Gold"), tr("Do you want to earn extra %s gold for free?", intFormat(value)),
            "popup/videoForExtraGold/gold.png"};
  if (type == RewardedVideoManager::X2Point)
    return {tr("Earn Double Points"), tr("Do you want to earn extra %s points for free?", intFormat(value)),
            "popup/videoForExtraGold/puan.png"};
  return {tr("Recover Fans"), tr("You lost %i fans. Do you want to earn back?", value), "popup/videoForExtraGold/taraftar.png"};
}

}  // namespace

void PopupVideoForExtraGold::setUp(RewardedVideoManager::RewardedVideoRewardType type, RewardedVideoManager::Outcome outcome) {
  type_ = type;
  outcome_ = std::move(outcome);
}

void PopupVideoForExtraGold::build() {
  Node* in = content();
  const RewardWords words = wordsFor(type_);
  in->add<Sprite>({.height = 180_u}, "popup/videoForExtraGold/bg.png");
  auto* picture = in->add<Sprite>({.at = {-160_u, 10_u}, .height = 100_u}, words.picture);
  if (picture->box().w > 135_u) picture->fitWidth(135_u);
  addText(in, {.at = {70_u, 50_u}}, words.title, look(20_u, ink::gold).within(290_u));
  addMessage(in, {.at = {70_u, 0}}, words.message, 16_u, {290_u, 75_u});
  auto* yes = addButton(in, {.at = {-100_u, -75_u}, .height = 50_u}, "button/green-150x50.png", tr("Yes"), [this] { accept(); });
  fx::glow(yes->image, 175);
  addButton(in, {.at = {100_u, -75_u}, .height = 50_u}, "button/orange-150x50.png", tr("No"), [this] { decline(); });
  in->scale(getSceneScale() * getSceneScale());
}

void PopupVideoForExtraGold::accept() {
  using Videos = RewardedVideoManager;
  if (!delegate()->mainSocket->connected()) return decline();
  close();
  if (!outcome_) return;
  Videos::getInstance()->watchVideoForReward(type_, [type = type_, outcome = outcome_] {
    outcome(type == Videos::X2Gold, type == Videos::RestoreSupporter, type == Videos::X2Point);
  });
}

void PopupVideoForExtraGold::decline() {
  close();
  engine::after(engine::page()->alive, 1, [outcome = outcome_] { engine::fire(outcome, false, false, false); });
}
