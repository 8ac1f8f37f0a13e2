#include "PopupVideoForGold.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <optional>

#include "Api.h"
#include "Commands.h"
#include "core/Ask.h"
#include "core/AudioManager.h"
#include "core/Bridge.h"
#include "core/Delegate.h"
#include "core/LocalizationManager.h"
#include "core/Sums.h"
#include "core/UserSettings.h"
#include "store/money/Api.h"
#include "ui/Counters.h"
#include "ui/Effects.h"
#include "ui/Make.h"

namespace {

constexpr int ringSteps = 25;
constexpr int goldCoins = 25;
constexpr int mostFlyingDiamonds = 200;

std::optional<engine::Deadline> nextVideo;  // when it may be watched; empty = ask the server
engine::Weak<Badge> videoBadge;

std::string videoPicture(const std::string& name) { return "popup/videoForGold/" + name; }

Rect ringFrame(int step) { return {75.f * float(step % 5), 75.f * float(step / 5), 75, 75}; }

void addBadge(ButtonImage* button) {
  if (!nextVideo || nextVideo->left() > 0) return;
  const float s = getSceneScale();
  const bool home = delegate()->pageState == pages::Modes;
  videoBadge = button->holder->add<Badge>({.at = home ? Vec2{12_u, 14_u} * (s * s) : Vec2{15_u, 16_u} * s}, (home ? 14_u : 20_u) * s);
  videoBadge->show(1);
}

}  // namespace

Ref<ButtonImage> PopupVideoForGold::createVideoForGoldButton(float height, bool animated) {
  using namespace engine;
  auto button = make<ButtonImage>(videoPicture("videoGoldButton1.png"));
  button->fitH(height);
  if (animated) {
    auto* lit = button->holder->add<Sprite>({.height = height}, videoPicture("videoGoldButton2.png"));
    lit->opacity(0);
    lit->run(forever(sequence(delay(1), fadeTo(255, .15f), delay(1), fadeTo(0, .15f))));
  }
  if (delegate()->offline) return button;
  if (nextVideo) {
    addBadge(button.get());
    return button;
  }
  ask(page()->alive, command::videoForGoldOffer, Body::literal("{}"), [button = Weak<ButtonImage>(button.get())](const Reply& reply) {
    if (!reply.ok) return;
    nextVideo = Deadline::in(reply.result.number("timeleft"));
    if (button && delegate()->pageState == pages::Modes) addBadge(button.get());
  });
  return button;
}

void PopupVideoForGold::forget() { nextVideo.reset(); }

void PopupVideoForGold::setUp() {
  popup->animated = false;
  popup->closableByBackKey = false;
}

void PopupVideoForGold::build() {
  popup->setHiddenByOwner(true);
  auto answered = [this](const Reply& reply) {
    if (reply.ok)
      showOffer(reply);
    else
      close();
  };
  ask(alive, command::videoForGoldOffer, Body::literal("{}"), answered, {.overlay = true, .limit = 5});
}

void PopupVideoForGold::showOffer(const Reply& reply) {
  const int wait = reply.result.number("timeleft");
  gold_ = reply.result.text("rewardType") == "gold";
  reward_ = std::max(0, reply.result.number("reward"));
  nextVideo = engine::Deadline::in(wait);
  popup->closableByBackKey = true;

  Node* in = content();
  in->scale(std::pow(getSceneScale(), 1.35f));
  const Rect panel = in->add<Sprite>({.z = -1, .height = .9_h}, videoPicture("bg.png"))->box();
  const Place corner{.at = {panel.right() - 10_u, panel.top() - 12_u}, .height = 47_u, .name = "close"};
  closeButton_ = addButton(in, corner, videoPicture("closeButton.png"), [this] { close(); });
  addHeading(panel.w);
  addVideoButton(wait <= 0);
  if (wait > 0) {
    addWaitingTime(wait, panel.w);
  } else {
    addCounter();
    if (delegate()->pageState == pages::Game) return watchVideo();
  }
  popup->setHiddenByOwner(false);
}

void PopupVideoForGold::addHeading(float width) {
  auto* line = content()->add<Node>();
  auto* title = addText(line, {}, tr("Watch a Video and Get:"), look(23_u).within(.7f * width));
  auto* amount = addText(line, {}, intFormat(reward_), look(23_u));
  auto* icon = line->add<Sprite>({.height = .9f * amount->box().h}, gold_ ? "page/store/goldBig.png" : "page/store/diamond.png");
  const bool rightToLeft = LocalizationManager::getInstance()->arabic;
  float x = 0;
  for (Node* piece : rightToLeft ? std::array<Node*, 3>{amount, icon, title} : std::array<Node*, 3>{title, amount, icon}) {
    piece->pos({x + piece->box().w / 2, 0});
    x += piece->box().w + 5_u;
  }
  const float fit = std::min(1.f, .82f * width / x);
  line->scale(fit);
  line->pos({-x * fit / 2, 95_u});
}

void PopupVideoForGold::addWaitingTime(int seconds, float width) {
  const int minutes = seconds / 60 + 1;
  const std::string words = minutes <= 1 ? tr("You can watch again after 1 minute") : tr("You can watch again after %i minutes", minutes);
  fx::pulse(addText(content(), {.at = {0, 47_u}}, words, look(16_u, {254, 202, 63}).within(.8f * width)), 150, 255, .3f);
  engine::after(alive, 30, [this] { reopen(); });
}

void PopupVideoForGold::addVideoButton(bool ready) {
  holder_ = content()->add<Node>({.at = {0, ready ? -25_u : -38_u}, .scale = ready ? 1.35f : 1.2f});
  videoButton_ = addButton(holder_, {.height = .3_h, .name = "video"}, videoPicture("videoButton.png"), {});
  videoButton_->holder->add<Sprite>({.z = -1, .height = .36_h}, videoPicture("videoButtonBg.png"));
  if (!ready) {
    videoButton_->image->opacity(150);
    return videoButton_->disable();
  }
  const Art ring{videoPicture("roundSheet.png"), ringFrame(0)};
  ring_ = videoButton_->holder->add<Sprite>({.height = .36_h}, ring);
  ring_->tint({249, 159, 10});
  flashRing_ = videoButton_->holder->add<Sprite>({.height = .36_h}, ring);
  flashRing_->opacity(0);
  fx::pulse(flashRing_, 0, 150, .2f);
  fx::throb(videoButton_, 1, 1.05f, .25f);
  videoButton_->onTap([this](ButtonImage*) { watchVideo(); });
}

void PopupVideoForGold::addCounter() {
  shownBalance_ = balance();
  const Place place{.at = {0, -60_u}, .z = 1, .height = 33_u, .hidden = true};
  counter_ = addButton(content(), place, gold_ ? "page/main/altin.png" : "page/main/diamond.png", intFormat(shownBalance_), {});
  counter_->label->style(look(14_u).within(.16_h));
  counter_->setLabelOffset({10_u, 1_u});
  counter_->disable();
  const Place beside{.at = {55_u, 0}, .anchor = engine::corner::left};
  rewardLabel_ = addText(counter_, beside, sformat("+%i", reward_), look(15_u, {254, 202, 62}));
  rewardLabel_->visible(false);
}

void PopupVideoForGold::watchVideo() {
  if (videoBadge) videoBadge->remove();
  nextVideo.reset();
  closeButton_->visible(false);
  videoButton_->disable();
  videoButton_->stopActions();
  holder_->run(engine::scaleTo(1, .1f, engine::ease::in(.5f)));
  popup->closableByBackKey = false;
  engine::after(alive, .5f, [this] { adBreak(account, true, [self = engine::Weak<PopupVideoForGold>(this)] { claim(self); }); });
}

// Claims the reward even if the popup was closed during the video.
void PopupVideoForGold::claim(engine::Weak<PopupVideoForGold> self) {
  auto answered = [self](const Reply& reply) {
    if (reply.ok) takeBalances(reply.result);
    Bridge::getInstance()->reportGAIEvent("Watch Rewarded Video", "", "");
    if (!self) return;
    if (reply.ok) return self->celebrate();
    self->close();
    refused(reply, tr("Video"));
  };
  ask(account, command::claimVideoForGold, Body::literal("{}"), answered, {.overlay = bool(self), .spends = true});
}

void PopupVideoForGold::celebrate() {
  using namespace engine;
  popup->setHiddenByOwner(false);
  after(alive, .25f, [this] {
    sound("correct.wav");
    holder_->run(moveTo({}, .1f, ease::in(.5f)));
    videoButton_->run(scaleTo(1, .1f));
    counter_->visible(true);
    counter_->run(moveTo({0, -100_u}, .1f, ease::in(.5f)));
    after(alive, 1, [this] { launchCoins(); });
  });
}

void PopupVideoForGold::launchCoins() {
  const int coins = gold_ ? goldCoins : std::clamp(reward_, 1, mostFlyingDiamonds);
  auto launched = [this, coins, count = std::make_shared<int>(0)] {
    ++*count;
    if (*count % 2 == 1 || !gold_) sound("gather.wav");
    for (Sprite* ring : {ring_, flashRing_}) ring->region(ringFrame(ringSteps * *count / coins));
  };
  auto done = [this] {
    counter_->setText(intFormat(balance()));
    engine::after(alive, reward_ > 0 ? 1.5f : 0, [this] {
      sound("but1.wav");
      reopen();
    });
  };
  fly(content(), {.picture = gold_ ? "page/purchase/goldParticle.png" : "page/purchase/diamond.png",
                  .to = counter_->pos(),
                  .coins = coins,
                  .amount = reward_,
                  .every = gold_ ? 1 / 15.f : .4f / float(coins),
                  .landed = [this](int part) { coinLanded(part); },
                  .done = done,
                  .launched = launched,
                  .height = 50_u});
}

void PopupVideoForGold::coinLanded(int part) {
  if (!rewardLabel_->visible()) {
    rewardLabel_->visible(true);
    rewardLabel_->opacity(0);
    rewardLabel_->run(engine::fadeTo(255, .5f));
  }
  shownBalance_ += std::clamp(saturatedDifference(balance(), shownBalance_), 0, part);
  counter_->setText(intFormat(shownBalance_));
  popup->closableByBackKey = true;
  sound("but3.wav");
}

int PopupVideoForGold::balance() const {
  return gold_ ? UserSettings::getInstance()->getGold() : UserSettings::getInstance()->getDiamond();
}

// Opens a new popup, because that asks the server again.
void PopupVideoForGold::reopen() {
  close();
  openPopup<PopupVideoForGold>();
}
