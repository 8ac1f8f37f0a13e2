#include "PopupGameEnd.h"

#include <cmath>

#include "Commands.h"
#include "EndActions.h"
#include "EndView.h"
#include "RewardSequence.h"
#include "core/Ask.h"
#include "core/Delegate.h"
#include "core/UserSettings.h"
#include "progress/missions/Api.h"
#include "store/ads/Api.h"
#include "teams/service/Api.h"
#include "ui/CurrencyBar.h"
#include "ui/popups/PopupManager.h"

UserMatchResult sharedSide(const SideResult& side) {
  return {.userId = side.userId,
          .userName = side.username,
          .country = side.country,
          .score = side.goals,
          .fans = side.supporters,
          .style = side.style};
}

PopupGameEnd* PopupGameEnd::setUp() {
  popup->closableByBackKey = false;
  return this;
}

void PopupGameEnd::open(const EndRecord& result) {
  record_ = &result;
  PopupBase::open();
}

void PopupGameEnd::build() {
  const MatchSetup& match = delegate()->match;
  if (!match.multiplayerMatch) AdManager::getInstance()->checkShowNativeAdGameEnd();
  content()->scale(.9f * std::pow(getSceneScale(), 1.35f));
  view_ = content()->add<EndView>(record(), match);
  actions_ = view_->content->add<EndActions>(*this);
  if (match.multiplayerMatch && match.stakeMatch)
    fetchMatchHistory(record().ownResult.userId, record().opponentResult.userId,
                      [this](int own, int opponent) { view_->showAllWins(own, opponent); });

  auto showMissions = [this] {
    hideEmotes();
    openMissions();
    Label* gold = view_->gold.value;  // kept up to date, because missions pay gold
    if (!gold || delegate()->match.prizeInDiamonds) return;
    CurrencyBar::balancesChanged.connect(gold->alive, [gold] { gold->text(intFormat(UserSettings::getInstance()->getGold())); });
  };
  view_->add<RewardSequence>(*view_, showMissions)->start();
}

void PopupGameEnd::step(float) {
  if (emotePanel && PopupManager::getInstance()->openStack().back() == popup) emotePanel->visible(true);
}

void PopupGameEnd::updateRanks() {
  if (view()) view()->updateRanks();
}

void PopupGameEnd::updateButtons() {
  if (view()) actions_->updateButtons();
}

void PopupGameEnd::hideEmotes() {
  if (emotePanel) emotePanel->visible(false);
}

PlayerActor* PopupGameEnd::ownFigure() const { return view() ? view()->own.figure : nullptr; }
PlayerActor* PopupGameEnd::opponentFigure() const { return view() ? view()->opponent.figure : nullptr; }

void PopupGameEnd::shareCurrentMatch(bool isClanMatch) {
  TeamManager::getInstance()->shareMatchResult(sharedSide(record().ownResult), sharedSide(record().opponentResult), isClanMatch, {});
}

void PopupGameEnd::fetchMatchHistory(const std::string& userId, const std::string& opponentId, std::function<void(int, int)> done) {
  ask(alive, command::matchHistory, {{"userid", userId}, {"opponentId", opponentId}}, [=](const Reply& reply) {
    if (reply.silent) return;
    const Json wins = reply.result.object("matches");
    done(wins.number(userId), wins.number(opponentId));
  });
}
