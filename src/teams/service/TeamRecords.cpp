#include <algorithm>
#include <limits>

#include "TeamManager.h"
#include "core/Delegate.h"
#include "core/GameManager.h"
#include "core/Json.h"
#include "core/UserSettings.h"

namespace {

// Ids and ports come as text from one server and as a number from the next.
std::string digitsOrText(const Json& value, std::string_view key) {
  return value.isInteger(key) ? std::to_string(value.id(key)) : value.text(key);
}

engine::Deadline secondsFrom(const Json& value, std::string_view key) { return engine::Deadline::in(value.real(key)); }

bool isOwnUserId(const std::string& id) { return !id.empty() && id == UserSettings::getInstance()->getUserID(); }

TeamMatchLeadersItem readStanding(const Json& value) {
  return {.teamId = value.number("teamId"),
          .name = value.text("name"),
          .rank = value.number("rank"),
          .flagIndex = value.number("flagIndex"),
          .point = value.number("point"),
          .supporter = value.number("supporter"),
          .win = value.number("win"),
          .lose = value.number("lose")};
}

}  // namespace

Team TeamManager::createTeamFromJSON(const Json& value, const Team& known) {
  const int id = value.number("clanid");
  const int matchesLeft = value.number("matchLeftCount", known.matchLeftCount);
  return {.clanId = id,
          .name = value.text("name"),
          .description = value.text("description"),
          .icon = value.number("icon"),
          .memberApproved = value.number("member_approved"),
          .totalSupporter = value.number("total_supporter"),
          .minSupporter = value.number("min_supporter"),
          .rank = value.number("rank"),
          .memberAwaiting = value.number("member_awaiting"),
          .memberMax = value.number("member_max"),
          .isMyTeam = id == getInstance()->team_.clanId,
          .isPublic = value.text("type") == "public",
          .warsRemainingTime = value.has("warsRemainingTime") ? secondsFrom(value, "warsRemainingTime") : known.warsRemainingTime,
          .matchLeftCount = matchesLeft < 0 ? delegate()->number("teamBeginMatchCount") : matchesLeft,
          .chestRewards = known.chestRewards,
          .chatIp = value.text("chat_ip", known.chatIp),
          .chatPort = value.has("chat_port") ? digitsOrText(value, "chat_port") : known.chatPort};
}

TeamMember TeamManager::createMemberFromJSON(const Json& value) {
  const std::string id = std::to_string(value.id("userid"));
  return {.userName = value.text("username"),
          .style = GameManager::createStyleFromJSON(value.object("type")),
          .userId = id,
          .role = getMemberTypeFromString(value.text("role")),
          .supporters = value.number("supporters"),
          .bagStep = value.number("multibagstep"),
          .bagLimit = value.number("multibaglimit"),
          .isMe = isOwnUserId(id)};
}

CaptainType TeamManager::getMemberTypeFromString(std::string_view text) {
  if (text == "member") return CaptainType::member;
  if (text == "captain") return CaptainType::captain;
  if (text == "assistant") return CaptainType::assistant;
  return CaptainType::none;
}

void TeamMember::fromJson(const Json& value) {
  const int spare = style.spare;
  const int roleNumber = value.number("captainType");
  style = GameManager::createStyleFromJSON(value.object("style"));
  style.spare = spare;
  userName = value.text("userName");
  if (value.has("userId")) userId = digitsOrText(value, "userId");
  role = roleNumber >= 0 && roleNumber <= int(CaptainType::assistant) ? CaptainType(roleNumber) : CaptainType::none;
  isMe = isOwnUserId(userId);
  bagStep = value.number("bagStep", bagStep);
  bagLimit = value.number("bagLimit", bagLimit);
  supporters = value.number("supporterCount", supporters);
}

Body TeamMember::ToJson() const {
  const Body outfit{{"headid", style.head},     {"yakaid", style.yaka},     {"kramponid", style.krampon}, {"sapkaid", style.sapka},
                    {"gozlukid", style.gozluk}, {"kuyrukid", style.kuyruk}, {"kombinid", style.kombin}};
  return {{"userName", userName}, {"style", outfit}, {"userId", userId}, {"captainType", role}, {"supporterCount", supporters}};
}

BagData TeamManager::createSingleBagFromJson(const Json& value) {
  BagData bag{.remainingTime = value.real("remainingtime"),
              .bagStep = std::min(value.number("bagstep"), value.number("bagmax")),
              .bagMax = value.number("bagmax"),
              .bagType = value.number("bagtype") == 1 ? 1 : 2};
  if (const Json reward = value.object("reward"); reward.isObject() && !reward.has("error")) {
    bag.rewardPending = !reward.flag("collected");
    bag.rewardName = reward.text("reward");
    bag.rewardValue = reward.number("value");
  }
  return bag;
}

BagDataNew TeamManager::createBagDataFromJson(const Json& value) {
  BagDataNew bags{.timeLeftNextWeek = secondsFrom(value, "timeLeftNextWeek"),
                  .timeLeftDeadline = secondsFrom(value, "timeLeftDeadline"),
                  .bagStep = value.number("bagstep"),
                  .bagMax = value.number("bagmax"),
                  .userStep = value.number("userstep"),
                  .userMax = value.has("userstep") ? value.number("usermax") : 0,
                  .bagType = BagTypeNew(value.number("bagtype")),
                  .missionId = value.number("missionId")};
  for (const Json& reward : value.array("rewards"))
    bags.rewards.push_back(
        {BagTypeNew(reward.number("bagtype")), !reward.flag("isCollected"), reward.text("reward"), reward.number("value")});
  bags.deadlineBeforeNextWeek = value.real("timeLeftDeadline") < value.real("timeLeftNextWeek");
  bags.allBagsCompleted = bags.bagType == BagTypeNew::gold && bags.bagStep >= bags.bagMax;
  if (bags.allBagsCompleted) bags.bagMax = bags.bagStep;
  return bags;
}

std::string TeamManager::getFlagPathByIndex(int index) {
  constexpr int lastLogo = 57;
  return sformat("popup/team/logo/%i.png", std::clamp(index, 1, lastLogo));
}

void TeamMatchesPageData::fromJson(const Json& result) {
  constexpr int endless = -1;
  const int secondsLeft = result.number("season.timeLeft");
  *this = {
      .timeLeft = secondsLeft == endless ? engine::Deadline{std::numeric_limits<double>::infinity()} : engine::Deadline::in(secondsLeft),
      .seasonName = result.text("season.name"),
      .seasonNumber = result.number("season.number"),
      .totalGoldCount = result.number("team.totalGoldCount"),
      .timeLeftToCallTeam = secondsFrom(result, "user.timeLeftToCallTeam"),
      .matchLeftCount = result.number("user.matchLeftCount"),
      .diamondToPlayMatch = result.number("config.diamondToPlayMatch"),
      .diamondToIncreaseMatchCount = result.number("config.diamondToIncreaseMatchCount"),
      .increaseMatchCount = result.number("config.increaseMatchCount"),
      .moreMatch = result.number("user.moreMatch"),
      .myRankDetail = readStanding(result.object("team.myRankDetail"))};
  for (const Json& match : result.array("specialMatches"))
    specialMatches.push_back({.ID1 = digitsOrText(match, "ID1"),
                              .ID2 = digitsOrText(match, "ID2"),
                              .username1 = match.text("username1"),
                              .username2 = match.text("username2"),
                              .score1 = match.number("score1"),
                              .score2 = match.number("score2"),
                              .player1TeamFlagIndex = match.number("player1TeamFlagIndex"),
                              .player2TeamFlagIndex = match.number("player2TeamFlagIndex")});
  for (const Json& reward : result.array("season.rewards"))
    rewards.push_back({reward.number("rankLimit"), reward.text("rewardType"), reward.number("rewardValue"), reward.number("index")});
  for (const Json& team : result.array("topTeams")) topTeams.push_back(readStanding(team));
}

void TeamMatchesLeaderBoard::fromJson(const Json& result) {
  *this = {.count = result.number("pager.count"),
           .page = result.number("pager.page"),
           .pages = result.number("pager.pages"),
           .perpage = result.number("pager.perpage")};
  for (const Json& team : result.array("list")) list.push_back(readStanding(team));
}

void TeamMatchReportUserInfo::fromJson(const Json& value) {
  *this = {.userName = value.text("userName"),
           .userId = digitsOrText(value, "userId"),
           .winCount = value.number("winCount"),
           .loseCount = value.number("loseCount"),
           .gainedPointCount = value.number("gainedPointCount"),
           .gainedGoldCount = value.number("gainedGoldCount"),
           .style = GameManager::createStyleFromJSON(value.object("style"))};
}
