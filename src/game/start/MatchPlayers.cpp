#include "MatchPlayers.h"

#include <algorithm>

#include "core/GameManager.h"
#include "core/Sums.h"
#include "core/UserSettings.h"
#include "game/figure/PlayerActor.h"
#include "game/hud/ScoreBoard.h"
#include "game/online/Commands.h"
#include "game/page/Match.h"
#include "game/search/PopupSearchMatch.h"
#include "game/skills/Api.h"
#include "ui/CurrencyBar.h"

void applyBonus(MatchSetup& setup, int factor) {
  setup.bonusMatchFactor = factor;
  setup.prize = saturated(int64_t(setup.prizeAtStart) * factor);
}

void takeProfileBalances(const Json& profile) {
  auto& user = *UserSettings::getInstance();
  user.setGold(profile.number("user.gold", user.getGold()));
  user.setDiamond(profile.number("user.diamond", user.getDiamond()));
  user.setSupporters(profile.number("user.supporters", user.getSupporters()));
  CurrencyBar::updateAll();
}

FPlayerStyle MatchPlayers::Player::style() const { return GameManager::createStyleFromJSON(data.object("preferences")); }

float MatchPlayers::Player::figureScale() const {
  return PlayerSkillManager::getScaleFactorForLevel(skillLevelsFrom(data.object("skill")).scale);
}

void MatchPlayers::matchDataCall(const Json& list) {
  constexpr int highestBonus = 100;
  reset();
  if (!takeSides(list)) return match_.search.opponentDisconnectDuringSearch();

  MatchSetup& setup = match_.context.setup;
  if (!setup.multiplayerMatch) applyBonus(setup, std::clamp(list.array("users")[0].number("bonusmatchfactor", 1), 1, highestBonus));
  if (auto& screen = match_.search.popupSearchMatch; screen && setup.bonusMatchFactor != 1 && setup.stakeMatch) screen->foundBonusMatch();

  for (int side : {1, 2}) fetchData(side, 3);
}

void MatchPlayers::fetchData(int side, int tries) {
  match_.link.ask(command::playerData, {{"id", (*this)[side].id}}, [=, this](const Reply& reply) { dataCame(side, reply, tries); });
}

// False unless the list names a player for each side, and the user is one of them or watches.
bool MatchPlayers::takeSides(const Json& list) {
  const std::vector<Json> users = list.array("users");
  if (users.size() < 2) return false;
  int mySide = match_.context.setup.spectating ? 1 : 0;
  for (const Json& user : {users[0], users[1]}) {
    const int side = user.number("no");
    if (side != 1 && side != 2) return false;
    (*this)[side].id = user.isInteger("id") ? std::to_string(user.id("id")) : user.text("id");
    if (user.flag("me")) mySide = side;
  }
  if (mySide == 0 || users[0].number("no") == users[1].number("no")) return false;
  match_.context.mySide = mySide;
  for (int side : {1, 2}) match_.stage.player(side)->body.own = side == mySide;
  return true;
}

void MatchPlayers::dataCame(int side, const Reply& reply, int tries) {
  const auto& screen = match_.search.popupSearchMatch;
  if (!screen || match_.search.calledOff() || match_.context.leaving) return;
  const Json& data = reply.result;
  if (data.text("user.username").empty()) {
    // Tries again, because the entry is paid by now and would be lost. Silence counts as two tries, because it has lasted long.
    const int left = tries - (reply.silent ? 2 : 1);
    if (!undecided(reply) || left <= 0) return match_.link.connectionFailedExit();
    engine::after(screen->alive, 2, [=, this] { fetchData(side, left); });
    return;
  }
  (*this)[side].data = data;
  (*this)[side].dataReady = true;
  dress(side, data);
  showOnSearchScreen(side, data);
  if (side == match_.context.mySide && !match_.context.setup.spectating) takeProfileBalances(data);
  if (known()) match_.start.onAllPlayersFetched();
}

void MatchPlayers::dress(int side, const Json& data) {
  MatchSetup& setup = match_.context.setup;
  ScoreBoard& board = *match_.stage.scoreBoard;
  const std::string name = data.text("user.username"), country = data.text("user.country");
  const bool bundle = data.number("user.specialBundle") != 0;
  if (side == 1) {
    board.setName1(name);
    board.setCountry1(country);
    setup.player1SpecialBundle = bundle;
  } else {
    board.setName2(name);
    board.setCountry2(country);
    setup.player2SpecialBundle = bundle;
  }
  match_.stage.player(side)->setStyle((*this)[side].style());

  auto& skills = *PlayerSkillManager::getInstance();
  const bool robot = setup.robotMatch && side != match_.context.mySide;
  skills.setSkillLevels(side, robot ? skills.createNewRobotSkillConfig(data.number("user.id")) : skillLevelsFrom(data.object("skill")));
}

void MatchPlayers::showOnSearchScreen(int side, const Json& data) {
  PopupSearchMatch& screen = *match_.search.popupSearchMatch.get();
  const bool mine = side == match_.context.mySide;
  PlayerCard::Player& card = mine ? screen.user : screen.opponent.emplace();
  const Player& player = (*this)[side];
  card = {.style = player.style(),
          .name = data.text("user.username"),
          .country = data.text("user.country"),
          .rank = data.number("stats.rank"),
          .fans = player.supporters(),
          .figureScale = player.figureScale()};
  if (data.flag("clan.hasclan")) card.team = {data.number("clan.icon"), data.text("clan.name"), data.number("clan.clanid")};
  screen.setLast5Matches(data.text("user.lastmatches"), mine);
  screen.onChanged();
  if (match_.context.setup.teamLeagueMatch) screen.animateTeamLeagueVS();
}
