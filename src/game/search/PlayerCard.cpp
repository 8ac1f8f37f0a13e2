#include "PlayerCard.h"

#include "core/Delegate.h"
#include "game/figure/PlayerActor.h"
#include "teams/service/Api.h"
#include "ui/Make.h"

namespace {

constexpr int shownResults = 5;

std::string countText(int n) { return n > 0 ? intFormat(n) : "-"; }

const char* resultPicture(char result) {
  switch (result) {
    case '0':
      return "popup/searchmatch/lost.png";
    case '1':
      return "popup/searchmatch/draw.png";
    case '2':
      return "popup/searchmatch/won.png";
    default:
      return "popup/searchmatch/unknown-match.png";
  }
}

}  // namespace

PlayerCard::PlayerCard(bool user) {
  const float inward = user ? 1 : -1;
  add<Sprite>({.height = 143.4_u}, "popup/searchmatch/bg-player.png");
  figure = add<PlayerActor>({.z = 25})->init(user ? 0 : 1, false);
  figure->setPosition({0, -45_u});

  stats = add<Node>({.at = {0, -100_u}});
  const bool league = delegate()->match.teamLeagueMatch;
  stats->add<Sprite>({.height = 90_u}, league ? "popup/searchmatch/bg-stats-team-league.png" : "popup/searchmatch/bg-stats.png");
  countryFlag_ = stats->add<Sprite>({.at = {inward * 52.5_u, 19.5_u}, .z = 3});
  teamFlag_ = stats->add<Sprite>({.at = {-inward * 52.5_u, 19.5_u}, .z = 3});
  const Color shade{15, 15, 15, 125};
  name_ = addText(stats, {.z = 3}, "", look(12_u).shaded(shade, {user ? 0 : 2_u, -2_u}).within(.23_h));
  teamName_ =
      addText(stats, {.at = {0, 13.5_u}, .z = 3}, "", look(10.5_u, ink::gold, "forcetogrobold").shaded(shade, {0, -2_u}).within(.23_h));
  const TextStyle number = look(11_u, {0, 0, 0}, "forcetogrobold").shaded({255, 255, 255, 125}, {1_u, -1_u});
  fans_ = addText(stats, {.at = {-40_u, -22_u}, .anchor = engine::corner::left}, "", number.within(.1_h));
  rank_ = addText(stats, {.at = {21_u, -22_u}, .anchor = engine::corner::left}, "-", number.within(.115_h));

  lastFive_ = stats->add<Node>();
  lastFive_->add<Sprite>({.height = 90_u}, "popup/searchmatch/bg-search3.png");
  for (int i = 0; i < shownResults; ++i) results_.push_back(lastFive_->add<Sprite>({.at = {float(i - 2) * 15_u, -21_u}}));
  setLast5Matches("");
  setCascadeOpacity(lastFive_, 0);
  show({});  // nobody yet
}

void PlayerCard::show(const Player& player) {
  figure->setStyle(player.style);
  figure->setScale(1_h / 350 * player.figureScale);
  name_->text(player.name);
  name_->pos({0, player.team ? 25.5_u : 19.5_u});
  fans_->text(countText(player.fans));
  countryFlag_->picture(GameManager::getCountryTexture(player.country));
  countryFlag_->stretch(28_u, 19_u);

  if (!delegate()->match.teamLeagueMatch)
    showRank(player.rank);
  else if (player.team && player.team->id > 0)
    askTeamRank(player.team->id);

  teamFlag_->visible(player.team.has_value());
  teamName_->visible(player.team.has_value());
  if (!player.team) return;
  teamFlag_->picture(TeamManager::getFlagPathByIndex(player.team->flagIndex));
  teamFlag_->fitHeight(20_u);
  teamName_->text(player.team->name);
}

void PlayerCard::showRank(int rank) { rank_->text(countText(rank)); }

void PlayerCard::askTeamRank(int teamId) {
  if (std::exchange(teamAsked_, true)) return;
  TeamManager::getInstance()->getTeamDetail(alive, teamId, [this](const TeamWithMembers& found) { showRank(found.team.rank); });
}

void PlayerCard::setLast5Matches(const std::string& results) {
  const std::string padded = std::string(shownResults, ' ') + results;
  for (int i = 0; i < shownResults; ++i) {
    results_[i]->picture(resultPicture(padded[results.size() + i]));
    results_[i]->fitHeight(12_u);
  }
}

void PlayerCard::fadeLast5(int opacity) {
  for (Node* part : lastFive_->children()) part->run(engine::fadeTo(opacity, .2f));
}
