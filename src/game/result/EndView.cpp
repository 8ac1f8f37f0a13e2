#include "EndView.h"

#include <algorithm>
#include <tuple>

#include "core/MatchSetup.h"
#include "core/Sums.h"
#include "engine/App.h"
#include "game/figure/PlayerActor.h"
#include "teams/service/Api.h"
#include "ui/Make.h"
#include "ui/lists/Rows.h"

namespace {

constexpr Color gainInk{233, 238, 0};
constexpr Color lossInk{239, 52, 41};
constexpr int dimmedScore = 80;

TextStyle resultLook(float size, Color color = ink::white, std::string font = "grobold.ttf") {
  const float offset = std::min(2_u, size / 12);  // a deep shadow would smear the small lines
  return look(size, color, std::move(font)).shaded({20, 20, 20, 125}, {offset, -offset});
}

std::string rankText(int rank) { return rank < 1 ? "-" : intFormat(rank); }

}  // namespace

EndView::EndView(const EndRecord& ended, const MatchSetup& match)
    : record(ended), pot(Pot::of(ended, match)), teamLeague_(match.teamLeagueMatch) {
  background = add<Sprite>({.height = 1_h}, teamLeague_ ? "popup/com/bg-430x320-team.png" : "popup/com/bg-430x320.png");
  background->scale(background->scale() * Vec2{1.05f, 1});
  figuresGroup = add<Node>({.at = {0, -24_u}});
  content = figuresGroup->add<Node>();
  content->add<Sprite>({.height = 210.5_u}, teamLeague_ ? "popup/gameend/inner-team.png" : "popup/gameend/inner.png");
  content->add<Sprite>({.at = {0, .01_h}, .width = .56_h, .height = .004_h}, "popup/gameend/line.png");

  addTitle(match);
  addScore(match);
  addPlayer(own, true);
  addPlayer(opponent, false);
  updateRanks();
  if (!match.multiplayerMatch)
    addStats(match);
  else
    addSeries(match.stakeMatch);
  if (match.stakeMatch) addRewardArea();
}

void EndView::addTitle(const MatchSetup& match) {
  auto title = [&](std::string words, float size, Color color, float width) {
    titleLabel = addText(content, {.at = {0, 138_u}}, std::move(words), resultLook(size, color).shaded({0, 0, 0, 120}).within(width));
  };
  switch (record.outcome) {
    case GameEndOutcome::Won:
      return title(tr("You Won"), 40_u, gainInk, .6_h);
    case GameEndOutcome::Lost:
      return title(tr("You Lost"), 40_u, lossInk, .6_h);
    case GameEndOutcome::Draw:
      return title(record.withoutPoints ? tr("Canceled") : tr("Tie"), 40_u, {254, 132, 4}, .6_h);
    case GameEndOutcome::Normal:
      break;
  }
  const int toWin = record.matchesToWin;
  const std::string series = toWin <= 1 ? tr("%i match to win", toWin) : tr("%i matches to win", toWin);
  title(match.multiplayerMatch ? series : "", 24_u, ink::peach, .9_h);
}

void EndView::addScore(const MatchSetup& match) {
  float y = match.multiplayerMatch ? 60_u : 50_u;
  if (match.stakeMatch) y = 75_u;  // above the prize
  // A score of two digits is smaller, to stay clear of the dash. The other side's gets the same size.
  const bool twoDigits = std::max(record.ownResult.goals, record.opponentResult.goals) > 9;
  const TextStyle style = resultLook(match.stakeMatch ? 40_u : twoDigits ? 44_u : 60_u, ink::white, "forcetogrobold").within(54_u);
  auto figure = [&](float x, std::string words) {
    Label* label = addText(content, {.at = {x, y}}, std::move(words), style);
    if (record.withoutPoints) label->opacity(dimmedScore);
    return label;
  };
  own.score = figure(-50_u, to_string(record.ownResult.goals));
  figure(0, "-");
  opponent.score = figure(50_u, to_string(record.opponentResult.goals));
  own.score->name("ownGoals");
  opponent.score->name("opponentGoals");
}

void EndView::addPlayer(Side& side, bool isOwn) {
  const SideResult& player = record.side(isOwn);
  const SideResult& other = record.side(!isOwn);
  const float out = isOwn ? -1 : 1;
  Node* in = figuresGroup;
  in->add<Sprite>({.at = {out * 148_u, 92_u}, .anchor = engine::corner::top, .height = 126_u},
                  player.goals < other.goals ? "popup/gameend/pbg-red.png" : "popup/gameend/pbg-green.png")
      ->flip(!isOwn);

  side.figure = in->add<PlayerActor>()->init(isOwn ? 0 : 1, false);
  side.figure->setStyle(player.style);
  side.figure->setScale((isOwn ? record.ownFigureScale : record.opponentFigureScale) * .6_u);
  side.figure->setPosition({out * 150_u, 15_u});
  side.figure->animateForUI(true, !isOwn);

  in->add<Sprite>({.at = {out * 115_u, -2_u}, .height = 13_u}, GameManager::getCountryTexture(player.country));
  addText(in, {.at = {out * 159_u, -2_u}}, player.username, resultLook(12_u).within(.2_h));
  side.secondLine = addText(in, {.at = {out * 148_u, -18_u}}, "", resultLook(12_u).within(.11_h));
  if (!teamLeague_ || player.teamName.empty()) return;
  in->add<Sprite>({.at = {out * 115_u, -18_u}, .height = 16_u}, TeamManager::getFlagPathByIndex(player.teamLogo));
  side.secondLine->text(player.teamName);
  side.secondLine->pos({out * 159_u, -18_u});
  side.secondLine->maxWidth(.2_h);
}

void EndView::updateRanks() {
  if (teamLeague_) return;
  own.secondLine->text(rankText(record.ownResult.rank));
  opponent.secondLine->text(rankText(record.opponentResult.rank));
}

void EndView::addSeries(bool withHistory) {
  Node* block = content->add<Node>({.at = {0, withHistory ? -12_u : -36_u}});
  auto standing = [block](float y, Color color, std::string ownWins, std::string opponentWins) {
    const TextStyle style = resultLook(20_u, color).within(70_u);
    addText(block, {.at = {0, y}}, "-", style);
    return std::pair{addText(block, {.at = {-20_u, y}, .anchor = engine::corner::right}, std::move(ownWins), style),
                     addText(block, {.at = {20_u, y}, .anchor = engine::corner::left}, std::move(opponentWins), style)};
  };
  addText(block, {.at = {0, 3_u}}, tr("Current Status"), resultLook(13_u, ink::peach).within(180_u));
  standing(-20_u, ink::white, intFormat(record.ownResult.seriesWins), intFormat(record.opponentResult.seriesWins));
  if (!withHistory) return;
  addText(block, {.at = {0, -50_u}}, tr("All Matches Between You"), resultLook(13_u, {75, 211, 167}).within(180_u));
  std::tie(own.allWins, opponent.allWins) = standing(-73_u, {167, 255, 235}, "", "");
}

void EndView::showAllWins(int ownWins, int opponentWins) {
  own.allWins->text(to_string(ownWins));
  opponent.allWins->text(to_string(opponentWins));
}

void EndView::addStats(const MatchSetup& match) {
  const char* picture = teamLeague_ ? "popup/gameend/stats-team.png" : "popup/gameend/stats.png";
  const Rect plate = content->add<Sprite>({.at = {0, -50_u}, .height = 88.5_u}, picture)->box();
  if (match.prizeInDiamonds) {
    const Vec2 coin{plate.x + 21_u, -19_u};
    content->add<Sprite>({.at = coin, .height = 29_u}, "popup/gameend/coinCover.png");
    content->add<Sprite>({.at = coin, .height = 24_u}, "page/store/diamond.png");
  }
  auto badge = [&](bool on, float share) {
    if (!on) return;
    const Vec2 at{plate.x + 8_u, plate.center().y + share * plate.h};
    content->add<Sprite>({.at = at, .height = .05_h, .name = "doubled"}, "popup/gameend/2x.png");
  };
  badge(record.doubleGoldOn, .35f);
  badge(record.doubleFansOn, 0);
  badge(record.doublePointsOn, -.35f);
  addRow(gold, -19_u);
  addRow(fans, -50_u);
  addRow(points, -81_u);
  showValue(gold, record.goldStat, 0);
  showValue(fans, record.fansStat, 0);
  showValue(points, record.pointsStat, 0);
  showDeltas(match);
}

void EndView::addRow(Row& row, float y) {
  row.value = addText(content, {.at = {-8_u, y}}, "", resultLook(20_u).within(.25_h));
  row.deltaGroup = content->add<Node>({.at = {56_u, y}, .hidden = true});
  row.arrow = row.deltaGroup->add<Sprite>({.at = {-13_u, 0}, .anchor = engine::corner::left, .scale = .5_u, .name = "trend"});
  row.delta = addText(row.deltaGroup, {.at = {0, .5_u}, .anchor = engine::corner::left}, "", resultLook(12_u).within(32_u));
}

EndView::Trend EndView::trend(int delta) const {
  if (delta > 0 || record.isWon()) return Trend::Up;
  return delta < 0 ? Trend::Down : Trend::Level;
}

void EndView::showDeltas(const MatchSetup& match) {
  showDelta(gold, teamLeague_ ? Trend::Level : trend(record.goldStat.delta), record.goldStat.delta);
  showDelta(fans, trend(record.fansStat.delta), record.fansStat.delta);
  showDelta(points, trend(record.pointsStat.delta), record.pointsStat.delta);
  gold.delta->visible(!match.stakeMatch);  // the prize has a plate of its own
  // Hides a change that no single match can bring, because it comes from a new season.
  if (record.pointsStat.delta < -3 || record.pointsStat.delta > 12) points.delta->text("");
}

void EndView::showDelta(Row& row, Trend trend, int delta) {
  constexpr const char* arrows[] = {"popup/gameend/green.png", "popup/gameend/red.png", "popup/gameend/blue.png"};
  row.arrow->picture(arrows[int(trend)]);
  recolor(row.delta, trend == Trend::Down ? lossInk : gainInk);
  const int64_t shown = trend == Trend::Down ? -int64_t(delta) : delta;  // without a minus, because the arrow shows it
  row.delta->text(trend == Trend::Level ? "" : std::to_string(shown));
}

void EndView::showValue(const Row& row, const StatRow& stat, int counted) { row.value->text(intFormat(saturatedSum(stat.base, counted))); }

int EndView::prizeShown() const { return record.potIsShared() ? pot.amount / 2 : pot.amount; }

void EndView::addRewardArea() {
  content->add<Sprite>({.at = {0, 32_u}, .width = 190_u}, "popup/gameend/forGoldRewardArea.png");
  rewardLabel = addText(content, {.at = {0, 23.5_u}}, intFormat(prizeShown()), resultLook(20_u, {254, 217, 47}).within(90_u));
}
