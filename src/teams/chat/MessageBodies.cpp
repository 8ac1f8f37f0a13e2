#include "MessageBodies.h"

#include <algorithm>

#include "core/GameManager.h"
#include "platform/Device.h"

namespace {

// Limits for what is read, all far above what the game itself writes.
constexpr size_t longestName = 48;
constexpr size_t longestChatText = 400;
constexpr size_t longestAnnouncement = 2000;
constexpr size_t mostReportRows = 200;

std::string oneLine(std::string_view text, size_t bytes) {
  std::string line = cut(text, bytes);
  std::ranges::replace_if(
      line, [](unsigned char c) { return c < ' '; }, ' ');
  return line;
}

std::string shortName(std::string_view text) { return oneLine(text, longestName); }

std::vector<Json> reportRows(const Json& report) {
  std::vector<Json> rows = report.array("users");
  rows.resize(std::min(rows.size(), mostReportRows));
  return rows;
}

}  // namespace

TeamMember readWallMember(const Json& json) {
  TeamMember member;
  member.fromJson(json);
  member.userName = shortName(member.userName);
  member.userId = shortName(member.userId);
  return member;
}

void ChatStruct::fromJson(const Json& json) {
  value = oneLine(json.text("value"), longestChatText);
  type = json.number("type");
}

Body ChatStruct::ToJson() const { return {{"value", value}, {"type", type}}; }

void InfoMessageStruct::fromJson(const Json& json) {
  userId = shortName(json.text("userId"));
  userName = shortName(json.text("userName"));
  type = InfoMessageType(json.number("type"));
}

Body InfoMessageStruct::ToJson() const { return {{"userName", userName}, {"userId", userId}, {"type", type}}; }

void AnnouncementStruct::fromJson(const Json& json) { type = AnnouncementType(json.number("type")); }

Body AnnouncementStruct::ToJson() const { return {{"type", type}}; }

void MatchResultInfoStruct::fromJson(const Json& json) {
  opponentInfo = readWallMember(json.object("opponentInfo"));
  myScore = json.number("myScore");
  opponentScore = json.number("opponentScore");
  isClanMatch = json.flag("isClanMatch");
}

Body MatchResultInfoStruct::ToJson() const {
  return {{"opponentInfo", opponentInfo.ToJson()}, {"myScore", myScore}, {"opponentScore", opponentScore}, {"isClanMatch", isClanMatch}};
}

void MatchInviteStruct::fromJson(const Json& json) { goldValue = std::max(0, json.number("goldValue")); }

Body MatchInviteStruct::ToJson() const { return {{"goldValue", goldValue}}; }

void PurchaseInfoStruct::fromJson(const Json& json) {
  packetName = shortName(json.text("packetName"));
  diamondEarned = json.number("diamondEarned");
}

Body PurchaseInfoStruct::ToJson() const { return {{"packetName", packetName}, {"diamondEarned", diamondEarned}}; }

void BagResultInfoStruct::fromJson(const Json& json) {
  prizeName = shortName(json.text("prizeName"));
  prizeValue = json.number("prizeValue");
  bagType = json.number("bagType");
  bagTypeNew = BagTypeNew(json.number("bagTypeNew"));
}

Body BagResultInfoStruct::ToJson() const { return {{"prizeName", prizeName}, {"prizeValue", prizeValue}, {"bagType", bagType}}; }

void GlobalAnnouncementStruct::fromJson(const Json& json) {
  const Json all = json.object("text");
  text = cut(all.text(platform::deviceLanguage(), all.text("en", all.text("tr"))), longestAnnouncement);
}

void EndOfDayStruct::fromJson(const Json& json) {
  for (const Json& row : reportRows(json))
    users.push_back({.userName = shortName(row.text("userName")),
                     .userId = shortName(row.text("userId")),
                     .winCount = row.number("winCount"),
                     .loseCount = row.number("loseCount"),
                     .matchCount = row.number("matchCount"),
                     .gainedSupporterCount = row.number("gainedSupporterCount"),
                     .style = GameManager::createStyleFromJSON(row.object("style"))});
}

void MatchesInfoStruct::fromJson(const Json& json) {
  infoType = MatchesInfoType(json.number("infoType"));
  totalCount = json.number("totalCount");
  teamRank = json.number("teamRank");
}

void TeamMatchReportBody::fromJson(const Json& json) {
  for (const Json& row : reportRows(json)) {
    TeamMatchReportUserInfo& user = users.emplace_back();
    user.fromJson(row);
    user.userName = shortName(user.userName);
  }
}
