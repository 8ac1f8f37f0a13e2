#include "WheelScreen.h"

#include "FortuneWheelWeekNode.h"
#include "WheelCarousel.h"
#include "WheelPrize.h"
#include "WheelThrow.h"
#include "core/AudioManager.h"
#include "core/Bridge.h"
#include "core/Delegate.h"
#include "core/UserSettings.h"
#include "progress/prizes/Ceremony.h"
#include "store/ads/Api.h"
#include "store/money/Api.h"
#include "ui/Counters.h"
#include "ui/CurrencyBar.h"
#include "ui/Effects.h"
#include "ui/Make.h"
#include "ui/Price.h"
#include "ui/popups/Dialogs.h"
#include "ui/popups/PopupManager.h"

using namespace engine;

namespace {
constexpr Color amber{255, 182, 0};
}

void WheelScreen::setUp() {
  popup->hasOverlay = false;
  popup->silent = true;
  popup->pageStyle = !service_.extraSpinOffered;
  popup->onDestroy([this](Popup*) { destroyed(); });
}

void WheelScreen::build() {
  const bool granted = service_.freeSpecialSpinPending();
  const bool extraSpin = service_.extraSpinOffered && !granted;
  sound("popupOpen.wav");
  dimLayer_ = addDarkLayer(content());
  spinGlowLayer_ = content()->add<Box>(Place{.at = {-.5_w, -.5_h}}, amber, frame());
  spinGlowLayer_->opacity(0);
  carousel_ = content()->add<WheelCarousel>(Place{.at = {0, .25_h}}, service_.freePrizes, service_.specialPrizes,
                                            granted || (!extraSpin && service_.wheelToShow == PopupFortuneWheel::Special));
  carousel_->frontTapped = [this] { spinCurrentWheel(); };
  weekStrip_ = content()->add<FortuneWheelWeekNode>(Place{.at = {-.7_w, 0}, .z = 10}, service_.dailySpinCount);
  addTitles();
  closeButton_ = addButton(content(), {.at = {.5_w - 30_u, .5_h - 30_u}, .height = 42.3_u, .name = "close"}, "popup/zebcup/close.png",
                           [this] { leave(); });
  bottomGroup_ = content()->add<Node>({.at = {0, -.38_h}});
  if (service_.freeSpinsLeft > 0)
    addFreeSpinButton();
  else
    addNextSpin();
  addSpecialSpinButton();
  carousel_->step(1);
  showFrontWheelsParts();

  if (granted)
    zoomWheel(SpinTicket::Granted);
  else if (extraSpin)
    offerExtraSpin();
  else if (std::exchange(service_.openOnSpecialWheel, false))
    carousel_->specialInFront = true;
}

void WheelScreen::addTitles() {
  titleBand_ = content()->add<Node>({.at = {0, .5_h}});
  Sprite* band = titleBand_->add<Sprite>({.anchor = corner::top, .width = 1_w, .height = .2_h}, "popup/fortuneWheel/black.png");
  band->tint({0, 0, 0});
  band->opacity(225);
  const Place title{.at = {0, -.065_h}};
  freeTitle_ = addText(titleBand_, title, tr("Free Wheel"), look(.05_h));
  specialTitle_ = addText(titleBand_, title, tr("Special Wheel"), look(.05_h, amber));
  Label* glow = addText(specialTitle_, {}, tr("Special Wheel"), look(.05_h).plain());
  glow->opacity(0);
  fx::pulse(glow, 0, 150, .5f);
}

void WheelScreen::addFreeSpinButton() {
  ButtonImage* button =
      addButton(bottomGroup_, {.height = 36_u, .name = "freeSpin"}, "button/green-150x50.png", tr("Spin"), [this] { spinCurrentWheel(); });
  fx::glow(button->image);
  button->holder->add<Badge>(Place{.at = button->size() / 2 - Vec2{.01_h, .01_h}}, 24_u * getSceneScale())->show(service_.freeSpinsLeft);
  freeGroup_ = button;
}

void WheelScreen::addNextSpin() {
  carousel_->muteFreeWheelTap();
  refreshAt_ = service_.whenToAskAgain();
  freeGroup_ = bottomGroup_->add<Node>();
  addText(freeGroup_, {.at = {0, .032_h}}, tr("Next Spin"), look(.045_h));
  Label* time = addText(freeGroup_, {.at = {0, -.03_h}}, "", look(.06_h, amber));
  countdown(time, service_.nextSpin, [time](int seconds) {
    fx::jump(time, 1.1f);
    return secondsToString(timeIn::threeUnits, seconds);
  });
}

void WheelScreen::addSpecialSpinButton() {
  ButtonImageWithText* button = addButton(bottomGroup_, {.height = 36_u, .name = "specialSpin"}, "button/orange-150x50.png",
                                          withPrice(tr("Spin"), to_string(service_.specialSpinPrice)), [this] { spinCurrentWheel(); });
  fx::glow(button->image);
  button->label->maxWidth(.2_h);
  button->setLabelOffset({-.02_h, 2.2_u});
  button->holder->add<Sprite>({.at = {button->label->box().right() + .028_h, 2.2_u}, .height = 12_u}, "page/store/diamond.png");
  specialSpinButton_ = button;
}

void WheelScreen::step(float dt) {
  const float k = frames(dt);
  const bool choosingFree = !throw_ && !carousel_->specialInFront;
  const float shown = Bridge::getInstance()->isIPhoneX() ? -.45_w : -.5_w;
  float x = weekStrip_->pos().x;
  approach(x, choosingFree || (prize_ && prize_->weekStripRaised) ? shown : -.5_w - .5_h, .75f, k);
  weekStrip_->pos({x, 0});

  if (throw_) throw_->step(dt);
  carousel_->step(k);
  showFrontWheelsParts();
  if (!spinEnded_ && carousel_->front().motion.hasStopped()) stopped();

  const bool onTop = PopupManager::getInstance()->openStack().back() == popup;
  if (choosingFree && onTop && refreshAt_ && refreshAt_->left() <= 0) {
    dismiss();
    service_.open();
  }
}

void WheelScreen::showFrontWheelsParts() {
  const bool special = carousel_->specialInFront;
  if (special) freeGroup_->stopActions();
  if (!freeGroup_->busy()) freeGroup_->visible(!special);
  freeTitle_->visible(!special);
  specialTitle_->visible(special);
  specialSpinButton_->visible(special);
}

// ---- Leaving

void WheelScreen::dismiss() {
  WheelScreen* screen = getActivePopup();
  if (!screen) return;
  screen->suppressFollowUps_ = true;
  screen->close();
}

void WheelScreen::leave() {
  if (!throw_) return close();
  service_.openWithDataHeld();  // back to the choice
}

void WheelScreen::closed() {
  if (!suppressFollowUps_) service_.followUp();
}

void WheelScreen::destroyed() {
  alive.end();
  if (question_) question_->destroy();
  if (throw_) resumeMenuMusic();
  if (committed_ && !prize_ && delegate()->pageState != pages::Splash) GameManager::fetchProfileData();  // it was closed before the prize
  if (outcome_ && !prize_) takeUnseen(outcome_->prize);
  FortuneWheelButton::updateActiveButton();
}

// ---- The way to a spin

void WheelScreen::spinCurrentWheel() {
  if (throw_) return;
  if (carousel_->specialInFront)
    buySpecialSpin();
  else if (refreshAt_)
    warnOfEmptyWheel();
  else
    zoomWheel(SpinTicket::Free);
}

void WheelScreen::warnOfEmptyWheel() {
  sound("wrong.wav");
  warnedOfEmptyWheel_ = !warnedOfEmptyWheel_;
  if (!warnedOfEmptyWheel_) {
    carousel_->specialInFront = true;
    return;
  }
  freeGroup_->stopActions();
  freeGroup_->visible(true);
  freeGroup_->run(blink(3, .5f));
}

void WheelScreen::buySpecialSpin() {
  if (!payable({service_.specialSpinPrice, true})) return;
  const auto pay = [this] {
    auto& user = *UserSettings::getInstance();
    user.setDiamond(std::max(0, user.getDiamond() - service_.specialSpinPrice));
    CurrencyBar::updateAll();
    sound("purchase.wav");
    zoomWheel(SpinTicket::Diamonds);
  };
  question_ = confirm({.title = tr("Special Wheel"), .message = tr("Do you want to spin the Special Wheel?")}, guard(alive, pay))->popup;
}

void WheelScreen::offerExtraSpin() {
  service_.videoSpinAvailable = false;
  auto* question = (new PopupConfirm)->setUp();
  question->popup->silent = true;
  question->setTitle(tr("Extra Spin"));
  question->setMessage(tr("Do you want to spin again for free?"));
  question->onNo(guard(alive, [this](PopupConfirm*) {
    service_.extraSpinOffered = false;
    close();
  }));
  question->onYes(guard(alive, [this](PopupConfirm*) {
    commit();
    adBreak(alive, true, [this] {
      sound("correct.wav");
      zoomWheel(SpinTicket::Video);
    });
  }));
  question->openAndForget();
  question_ = question->popup;
}

void WheelScreen::zoomWheel(SpinTicket ticket) {
  if (throw_) return;
  ticket_ = ticket;
  if (ticket != SpinTicket::Free) commit();
  popup->closableByBackKey = false;
  carousel_->specialInFront = isForSpecialWheel(ticket);
  carousel_->zoom();
  service_.wheelToShow = carousel_->specialInFront ? PopupFortuneWheel::Special : PopupFortuneWheel::Free;
  bottomGroup_->run(moveTo({0, -.65_h}, .2f, ease::out(3)));
  titleBand_->run(moveBy({0, .2_h}, .2f, ease::out(3)));
  throw_ = content()->add<WheelThrow>(carousel_->front(), [this] { spinInitiated(); });
  AudioManager::getInstance()->stopBackgroundMusic();
}

void WheelScreen::commit() {
  committed_ = true;
  popup->closableByBackKey = false;
  closeButton_->visible(false);
}

// ---- The spin

void WheelScreen::spinInitiated() {
  commit();
  spinGlowLayer_->run(forever(eased(ease::inOut(2.5f), sequence(fadeTo(70, .4f), fadeTo(0, .4f)))));
  service_.spin(ticket_, [this, open = Alive::Token(alive)](std::optional<WheelService::Outcome> outcome) {
    if (!open) {
      if (outcome) takeUnseen(outcome->prize);
      return;
    }
    if (!outcome) return dismiss();
    outcome_ = outcome;
    carousel_->front().motion.changeSpeedForDesiredOutcome(outcome->section);
  });
}

void WheelScreen::stopped() {
  spinEnded_ = true;
  FortuneWheel* wheel = &carousel_->front();
  wheel->endedSpinning(outcome_->section);
  sound("jackpot.wav", .5f);
  after(alive, 2, [this, wheel] {
    spinGlowLayer_->stopActions();
    spinGlowLayer_->run(fadeTo(0, .1f));
    wheel->run(sequence(eased(ease::out(3), together(moveBy({0, -.1_h}, .1f), scaleTo(0, .1f))), call([wheel] { wheel->visible(false); }),
                        delay(.05f), call([this] { reveal(); })));
  });
}

void WheelScreen::reveal() {
  const WheelPrize::Stage stage{this, dimLayer_, carousel_->specialInFront ? nullptr : weekStrip_};
  prize_ = content()->add<WheelPrize>(stage, outcome_->prize, [this] {
    dismiss();
    service_.prizeCollected(ticket_);
  });
}
