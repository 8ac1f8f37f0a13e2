#include "PopupSearchMatch.h"

#include <algorithm>

#include "BonusMatchParallax.h"
#include "ExpandSearch.h"
#include "SeasonFlag.h"
#include "StakePot.h"
#include "Vault.h"
#include "core/AudioManager.h"
#include "core/Delegate.h"
#include "core/Sums.h"
#include "core/UserSettings.h"
#include "game/figure/PlayerActor.h"
#include "game/stadium/StadiumLook.h"
#include "teams/service/Api.h"
#include "ui/LightedSprite.h"
#include "ui/Make.h"
#include "ui/popups/PopupConfirm.h"

using namespace engine;

namespace {

constexpr int emblemZ = 100;

TextStyle searchTitleStyle(Color color, Color shadow) {
  return look(25_u, color).outlined(1.5_u, {20, 33, 61}).shaded(shadow, {2_u, -2_u}).within(1_w - 110_u);
}

// Shows 900 for 901, because the server's ranges begin with such numbers.
int roundedRange(int fans) { return fans % 10 == 1 ? fans - 1 : fans; }

}  // namespace

PopupSearchMatch::PopupSearchMatch() = default;

PopupSearchMatch* PopupSearchMatch::setUp() {
  popup->animated = popup->hasOverlay = popup->closableByBackKey = false;
  popup->onDestroy([this](Popup*) {
    if (expandSearchConfirm) expandSearchConfirm->close();
  });
  return this;
}

void PopupSearchMatch::build() {
  const bool sponsored = isSponsoredMatch();
  background_ = content()->add<Sprite>({.z = -10}, sponsored ? "VARNHOLT/searchmatch-bg-varnholt.jpg" : "page/com/bgEuro.jpg");
  cover(background_);
  flag_ = content()->add<SeasonFlag>(sponsored);
  titleLabel_ = addText(content(), {.at = {0, .5_h - 25_u}}, "",
                        sponsored ? searchTitleStyle(ink::white, {0, 0, 0, 125}) : searchTitleStyle(ink::gold, {20, 20, 20, 125}));
  titleLabel_->opacity(0);

  root_ = content()->add<Node>({.scale = getSceneScale()});
  userCard_ = root_->add<PlayerCard>({.at = {-480_u, 20_u}, .z = 4, .hidden = true}, true);
  opponentCard_ = root_->add<PlayerCard>({.at = {480_u, 20_u}, .z = 4, .hidden = true}, false);
  if (delegate()->match.stakeMatch)
    pot_ = root_->add<StakePot>();
  else
    addEmblem(sponsored);
  addSearchPanel();
  onChanged();
  userCard_->figure->animateForUI(true, false);

  const auto& settings = *UserSettings::getInstance();
  if (settings.fullSearchOffered || settings.isFullSearch()) showFullSearchButton();
}

void PopupSearchMatch::addEmblem(bool sponsored) {
  const char* picture = delegate()->match.teamLeagueMatch ? "popup/searchmatch/team-vs.png" : "popup/searchmatch/vs.png";
  if (sponsored) picture = "VARNHOLT/searchmatch-varnholt-vs.png";
  emblem_ = root_->add<Node>({.at = {0, sponsored ? -30_u : 0}, .z = emblemZ, .scale = .1f});
  emblem_->add<Sprite>({.height = 112.5_u}, picture);
  if (sponsored) emblem_->add<Sprite>({.at = {0, 100_u}, .height = 40_u}, "VARNHOLT/searchmatch-varnholt-logo.png");
}

void PopupSearchMatch::addSearchPanel() {
  searchPanel_ = opponentCard_->stats->add<Node>({.z = 4});
  searchPanel_->add<Sprite>({.height = 90_u}, "popup/searchmatch/bg-search.png");
  addText(searchPanel_, {.at = {0, 19_u}}, tr("Searching"), look(12_u).shaded({15, 15, 15}, {2_u, -2_u}).within(120_u));

  auto* range = searchPanel_->add<Node>({.at = {0, -22_u}, .hidden = delegate()->randomMatchmaking});
  const TextStyle number = look(10_u, {0, 0, 0}, "forcetogrobold").shaded({255, 255, 255, 125}, {1_u, -1_u}).within(.1_h);
  minLabel_ = addText(range, {.at = {-5_u, 0}, .anchor = corner::right}, "0", number);
  addText(range, {}, "-", number);
  maxLabel_ = addText(range, {.at = {5_u, 0}, .anchor = corner::left}, "0", number);
}

void PopupSearchMatch::onChanged() {
  if (!popup->isOpen()) return;
  titleLabel_->text(title_);
  userCard_->show(user);
  if (opponent) opponentCard_->show(*opponent);
  searchPanel_->visible(ranked_ && !playersKnown_);
  minLabel_->text(to_string(minRange_));
  maxLabel_->text(to_string(maxRange_));
}

void PopupSearchMatch::setTitle(std::string text) {
  title_ = std::move(text);
  onChanged();
}

void PopupSearchMatch::setSearchMinRange(int fans) {
  minRange_ = roundedRange(std::max(fans, 0));
  onChanged();
}

void PopupSearchMatch::setSearchMaxRange(int fans) {
  maxRange_ = roundedRange(std::min(fans, 999'999));
  onChanged();
}

void PopupSearchMatch::activate() {
  for (bool ofUser : {true, false}) {
    card(ofUser)->visible(true);
    card(ofUser)->run(moveTo({ofUser ? -160_u : 160_u, card(ofUser)->pos().y}, .3f));
  }
  after(alive, .4f, [this] { titleLabel_->run(forever(sequence(fadeTo(255, .5f), fadeTo(50, .5f)))); });
  if (pot_) pot_->vault->appear();
  if (emblem_ && !teamFlagsShown_) emblem_->run(scaleTo(1, .3f));
}

void PopupSearchMatch::step(float dt) {
  constexpr float framesAFace = 9;
  if (expandSearch_ && countdown_.at > 0) expandSearch_->showSecondsLeft(int(std::max(0., countdown_.left())));
  if (playersKnown_) return;
  shuffleClock += frames(dt);
  if (shuffleClock < framesAFace) return;
  shuffleClock -= framesAFace;
  sound("kix.wav");
  opponentCard_->figure->rand();
}

void PopupSearchMatch::showFullSearchButton() {
  if (expandSearch_ || delegate()->match.multiplayerMatch || delegate()->randomMatchmaking) return;
  expandSearch_ = root_->add<ExpandSearch>({.z = 1010}, expandSearchConfirm);
  expandSearch_->slideIn();
}

void PopupSearchMatch::hideFullSearchButton() {
  if (expandSearchConfirm) expandSearchConfirm->close();
  if (expandSearch_) std::exchange(expandSearch_, nullptr)->slideOut();
}

// ---- Found

void PopupSearchMatch::foundStep1() {
  hideFullSearchButton();
  if (!bonusShown_) setTitle(delegate()->match.multiplayerMatch ? tr("Opponent is Connected") : tr("Opponent Found"));
}

void PopupSearchMatch::foundStep2() {
  hideFullSearchButton();
  playersKnown_ = true;
  titleLabel_->opacity(255);
  if (pot_) pot_->collect();
  onChanged();
  opponentCard_->figure->animateForUI(false, false);
  switchFansToLast5(1.5f);
}

void PopupSearchMatch::switchFansToLast5(float wait) {
  if (delegate()->hideLast5Matches) return;
  for (PlayerCard* side : {userCard_, opponentCard_}) {
    after(alive, wait, [side] { side->fadeLast5(255); });
    after(alive, 2 * wait, [side] { side->fadeLast5(0); });
  }
}

void PopupSearchMatch::animateTeamLeagueVS() {
  if (teamFlagsShown_ || !user.team || !opponent || !opponent->team) return;
  teamFlagsShown_ = true;
  swingInTeamFlag(user.team->flagIndex, true);
  swingInTeamFlag(opponent->team->flagIndex, false);
  if (!emblem_) return;
  emblem_->stopActions();
  emblem_->scale(1);
  emblem_->run(scaleTo(.5f, .4f, ease::out(2)));
}

void PopupSearchMatch::swingInTeamFlag(int flagIndex, bool ofUser) {
  const float outward = ofUser ? -1 : 1;
  const float wait = ofUser ? 0 : .5f;
  const float swing = ofUser ? 2.5f : 2;
  auto* flag = root_->add<LightedSprite>({.at = {outward * 52.5_u, 0}, .z = emblemZ - 1, .height = 87.5_u},
                                         TeamManager::getFlagPathByIndex(flagIndex));
  const Vec2 size = flag->scale();
  flag->scale(0);
  flag->turn(outward * 20);
  flag->run(forever(sequence(turnTo(outward * 20 + 5, swing, ease::inOut(2)), turnTo(outward * 20 - 5, swing, ease::inOut(2)))));
  flag->run(sequence(delay(wait), scaleTo(size, .4f, ease::backOut)));
  after(alive, wait + .25f, [] { sound("sword.wav"); });
}

// ---- Bonus match

void PopupSearchMatch::foundBonusMatch() {
  if (std::exchange(bonusShown_, true)) return;
  background_->remove();
  flag_->remove();
  background_ = content()->add<Sprite>({.z = -5}, "popup/searchmatch/bonusbg.jpg");
  cover(background_);
  content()->add<BonusMatchParallax>({.z = -3});
  content()->add<Box>({.anchor = corner::center}, ink::white, frame())->run(sequence(delay(.25f), fadeTo(0, 1), removeSelf()));

  if (pot_) pot_->removeGlow();
  Vault* vault = pot_ ? pot_->vault : createBank();
  vault->showMultiplier(delegate()->match.bonusMatchFactor);
  titleLabel_->style(searchTitleStyle(ink::white, {0, 0, 0, 125}));
  setTitle(tr("Bonus Match"));
  if (!UserSettings::getInstance()->isMuted()) sound("jackpot.wav");
}

// For matches without stakes: the vault takes the emblem's place and counts up to the prize.
Vault* PopupSearchMatch::createBank() {
  constexpr int ticks = 10;
  std::exchange(emblem_, nullptr)->remove();
  auto* vault = root_->add<Vault>({.at = {0, -15_u}, .z = 1});
  vault->standFull();
  vault->heap->run(sequence(delay(1), scaleTo(1.05f, 1)));
  const int plain = delegate()->match.prizeAtStart, multiplied = delegate()->match.prize;
  vault->showAmount(plain);
  for (int tick = 1; tick <= ticks; ++tick) {
    const int amount = tick < ticks ? saturated(plain + int64_t(plain / ticks) * tick) : multiplied;
    after(alive, 1 + .1f * float(tick), [vault, amount] {
      sound("kix.wav");
      vault->showAmount(amount);
    });
  }
  return vault;
}
