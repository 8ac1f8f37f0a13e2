#include "TimedBagReveal.h"

#include <algorithm>

#include "Api.h"
#include "BagPicture.h"
#include "BagService.h"
#include "Commands.h"
#include "core/AudioManager.h"
#include "core/Delegate.h"
#include "engine/App.h"
#include "engine/Random.h"
#include "progress/events/Api.h"
#include "progress/missions/Api.h"
#include "progress/prizes/Ceremony.h"
#include "progress/prizes/OutOfStep.h"
#include "store/catalogue/Api.h"
#include "ui/Make.h"

using namespace engine;

namespace {

Weak<Popup> timedBagPopup;

std::vector<Prize> prizesIn(const Reply& reply) {  // empty unless the reply names all of them
  constexpr size_t prizesInABag = 3;
  std::vector<Prize> named;
  for (const Json& entry : reply.result.array("bag"))
    if (named.size() < prizesInABag && entry.has("type")) named.push_back({entry.text("type"), entry.number("amount")});
  if (!reply.ok || named.size() < prizesInABag) named.clear();
  return named;
}

void creditMission() { DailyMissionManager::getInstance()->handleEvent(DailyMissionEventType::CompleteBag, 1); }

}  // namespace

bool PopupTimedBagOpen::isActive() { return timedBagPopup && timedBagPopup->isOpen(); }

void TimedBagReveal::setUp(Fn gone) {
  timedBagPopup = popup;
  popup->onDestroy([this, gone](Popup*) {
    BagService::get().clock = {};
    reportToMissions();
    std::for_each(prizes.begin() + shown_, prizes.end(), takeUnseen);
    resumeMenuMusic();
    gone();
  });
}

void TimedBagReveal::build() {
  BagReveal::build();
  auto answered = [this, open = Alive::Token(alive), page = Alive::Token(engine::page()->alive)](const Reply& reply) {
    std::vector<Prize> named = prizesIn(reply);
    if (named.empty()) {
      if (open) close();
      if (reply.ok) GameManager::fetchProfileData();  // the server has opened the bag all the same
      outOfStep(reply.ok ? Reply{.silent = true} : reply, tr("Surprise Bag"), page);
    } else if (open) {
      prizes = std::move(named);
      shuffle(prizes);
      unreported_ = true;
    } else {
      creditMission();
      std::ranges::for_each(named, takeUnseen);
    }
  };
  ask(account, command::openBag, {}, answered, {.spends = true});
}

ButtonImage* TimedBagReveal::addBag() {
  ButtonImage* button =
      addButton(content(), {.at = {-.35_w, -.04_h}, .width = .4_h, .height = .25_h, .scale = .85f, .name = "bagToOpen"}, "nothing.png", {});
  picture_ = button->holder->add<BagPicture>(Place{.at = {0, -.1_h}}, .25_h);
  picture_->disable();
  picture_->showCount(BagService::get().clock);
  button->run(together(scaleTo(1.25f, .25f, ease::in(3)), moveTo({0, -.24_h}, .25f, ease::in(2.5f))));
  return button;
}

void TimedBagReveal::showBagOpen() { picture_->open(); }

Sprite* TimedBagReveal::bagImage() const { return picture_->image; }

BagReveal::Item TimedBagReveal::newItem(Node* holder, size_t slot) {
  const Prize& prize = prizes[slot];
  shown_ = int(slot) + 1;
  const GameManager::RewardKind kind = GameManager::fetchDataForReward(prize.type, prize.value);
  const bool worn = kind == GameManager::CosmeticReward;
  flareSpeed = 10;
  sound(sformat("bonusRise%i.wav", slot + 1));

  Sprite* flash = holder->add<Sprite>({.height = .5_h, .hidden = !worn}, "popup/searchmatch/goldFlash.png");
  flash->opacity(0);
  flash->run(fadeTo(200, .1f));
  if (worn) addPriceTag(holder, prize);
  addPrizePicture(holder, {}, prize, worn || kind == GameManager::DiamondReward ? .24_h : .3_h);
  const bool counted = kind <= GameManager::SuperPowerReward;
  Label* caption = addText(holder, {.at = {0, -.2_h}, .hidden = true},
                           counted ? intFormat(prize.value) : itemCaption(prize.type, prize.value), amountLook().within(.28_w));

  const auto land = [flash] {
    flash->visible(true);
    flash->run(fadeTo(0, .25f));
  };
  const auto showAmount = [caption] {
    sound("gather.wav");
    caption->visible(true);
    caption->scale(2);
    caption->run(scaleTo(1, .1f));
  };
  const Action landing = worn ? delay(.25f) : sequence(call(land), delay(.25f), call(showAmount));
  holder->run(scaleTo(1, .15f));
  holder->run(sequence(moveTo({(float(slot) - 1) * .3_w, .25_h}, .15f, ease::in(2.5f)), landing, call([this] { tapReady = true; })));
  return {holder, kind, caption};
}

void TimedBagReveal::allArrived() { GameManager::fetchProfileData(); }

void TimedBagReveal::reportToMissions() {
  if (std::exchange(unreported_, false)) creditMission();
}

void TimedBagReveal::closed() {
  if (prizes.empty()) return;
  reportToMissions();
  // Opens the missions' board only after an event's reward, because it would cover that.
  EventManager::getInstance()->checkIfCompletedEvent(EventManager::OpenBag, [] {
    if (DailyMissionManager::getInstance()->isNewMissionAchived()) openMissions();
  });
}
