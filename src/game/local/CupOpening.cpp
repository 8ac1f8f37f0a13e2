#include "CupOpening.h"

#include "core/Busy.h"
#include "core/LocalizationManager.h"
#include "core/UserSettings.h"
#include "engine/Random.h"
#include "game/figure/PlayerActor.h"
#include "game/page/Match.h"
#include "game/skills/Api.h"
#include "game/stadium/Stadium.h"
#include "game/start/MatchSettings.h"
#include "rooms/cups/Api.h"
#include "store/ads/Api.h"
#include "ui/Make.h"
#include "ui/popups/DialogSimpleAlert.h"

namespace {

// The more fans a rival has, the more they bring along.
StadiumSide rivalStand(int fans, int side) {
  const float supporters = float(fans) / 10;
  auto brings = [supporters](float eagerness) { return float(engine::roll(100)) < eagerness * supporters; };
  return {.supporters = supporters,
          .drum = brings(.9f),
          .torch = brings(.7f),
          .flag = brings(side == 1 ? .6f : .8f),
          .banner = brings(1),
          .jersey = brings(.6f) ? 1 + engine::roll(10) : 0};
}

const char* cupLogoPicture() {
  const auto* language = LocalizationManager::getInstance();
  if (language->turkish) return "popup/zebcup/logo-tr.png";
  if (language->danish) return "popup/zebcup/logo-da.png";
  return "popup/zebcup/logo-en.png";
}

void addCupLogo(Node* in) {
  using namespace engine;
  Sprite* curtain = in->add<Sprite>("popup/zebcup/ZebCupBgOverlay.png");
  cover(curtain);
  curtain->blend(Blend::Normal);  // the stadium shows through its middle
  Node* holder = in->add<Node>({.at = {0, .05_h}, .scale = .5f});
  Sprite* logo = holder->add<Sprite>({.height = 140_u}, cupLogoPicture());
  logo->opacity(0);
  logo->run(fadeTo(255, .25f));
  holder->run(scaleBy(2.5f, .25f, ease::in(.3f)));
}

std::pair<std::string, std::string> cupNotice(const ZebCupManager& cups) {
  const int cup = cups.selectedCup;
  if (cups.getCurrentCupLevel() == 0)
    return {tr("%s Cup", cups.getCupName(cup)),
            tr("Defeat %i opponents and win %s gold!", cups.getNumberOfLevelsForCup(cup), intFormat(cups.getRewardForCup(cup)))};
  if (cups.objective.available) return {tr("Special Objective"), cups.objective.alertText()};
  std::string message = cups.objective.roomFeature;
  if (cups.customMatch) message += (message.empty() ? "" : "\n\n") + cups.customMatchText();
  return {tr("Special Match"), message};
}

}  // namespace

DialogSimpleAlert* showCupAlert(std::string title, std::string message, Fn closed) {
  auto* alert = new DialogSimpleAlert;
  alert->blueStyle = true;
  alert->setUp();
  alert->setTitle(std::move(title));
  alert->setMessage(std::move(message));
  alert->onClose([closed](PopupBase*) { closed(); });
  alert->openAndForget();
  return alert;
}

void CupOpening::prepare() {
  MatchContext& context = match_.context;
  nativeAdAtStart_ = AdManager::getInstance()->checkShowNativeAdGameStart();
  context.mySide = 1 + engine::roll(2);
  if (context.customMatch()) context.localRules = ZebCupManager::getInstance()->customRules;
  setSkills();
  match_.local.begin();
  dressPlayers();
  decorateStadium();
  showIntro();
}

void CupOpening::setSkills() {
  const MatchContext& context = match_.context;
  auto* skills = PlayerSkillManager::getInstance();
  skills->setSkillLevels(context.mySide, skills->getSkillLevels());
  skills->setSkillLevels(context.opponentSide(), context.customMatch() ? skills->getSkillLevels() : SkillLevels{});
  if (!context.customMatch() || !ZebCupManager::getInstance()->customSkills) return;
  skills->setSkillFactors(context.mySide, context.localRules.skills[0]);
  skills->setSkillFactors(context.opponentSide(), context.localRules.skills[1]);
}

void CupOpening::dressPlayers() {
  const MatchStage& stage = match_.stage;
  auto* cups = ZebCupManager::getInstance();
  if (cups->customMatch) cups->newCustomRivalStyle();
  stage.myPlayer()->setStyle(UserSettings::getInstance()->getStyle());
  stage.opponent()->setStyle(cups->getRivalStyleForCupLevel(cups->selectedCup, cups->getCurrentCupLevel()));
  for (PlayerActor* figure : {stage.player1, stage.player2}) {
    figure->updateScale();
    if (match_.context.has(RoomFeature::bigPlayers)) figure->sizeUp(10);
  }
}

void CupOpening::decorateStadium() {
  const MatchContext& context = match_.context;
  const auto* settings = UserSettings::getInstance();
  BySide<StadiumSide> stands;
  StadiumSide& own = stands[context.mySide];
  own = boughtDecoration(settings->getUsername());
  own.supporters = float(settings->getSupporters()) / 10;
  addOwnTeam(own);
  stands[context.opponentSide()] = rivalStand(supportersOf(match_, context.opponentSide()), context.opponentSide());
  match_.stage.stadium->createStadium(stands[1], stands[2]);
}

void CupOpening::showIntro() {
  const bool firstLevel = ZebCupManager::getInstance()->getCurrentCupLevel() == 0;
  Node* intro = match_.stage.uiRoot->add<Node>();
  if (firstLevel) addCupLogo(intro);
  match_.after(firstLevel ? 1.25f : .75f, [this, intro] {
    intro->remove();
    showNotice();
  });
}

void CupOpening::showNotice() {
  const auto [title, message] = cupNotice(*ZebCupManager::getInstance());
  auto closed = engine::guard(match_.alive, [this] {
    if (nativeAdAtStart_ || !AdManager::getInstance()->canShowExtremeAds()) return goOnToPick();
    adBreak(match_.alive, false, [this] { goOnToPick(); });
  });
  showCupAlert(title, message, closed)->setButtonTitle(tr("Start"));
}

void CupOpening::goOnToPick() {
  match_.after(.6f, [this, loading = Busy()]() mutable {
    loading.end();
    match_.start.openPick();
  });
}
