// What each kind of wall message says. Any member can forge one, so reading cuts the texts, and takes values of a wrong type as 0 or "".
#pragma once

#include "core/Json.h"
#include "teams/service/MatchRecords.h"
#include "teams/service/Records.h"

struct ChatStruct {
  static constexpr const char* key = "chatDetail";
  enum Type { text = 1, smiley };
  std::string value{};  // the text, or the smiley's number
  int type = text;
  void fromJson(const Json& json);
  Body ToJson() const;
};

enum class InfoMessageType { Joined = 1, Left, Kicked, AssistantAssigned, AssistantRemoved, CaptainAssigned };

struct InfoMessageStruct {
  static constexpr const char* key = "infoDetail";
  std::string userId{};
  std::string userName{};
  InfoMessageType type{};
  void fromJson(const Json& json);
  Body ToJson() const;
};

enum class AnnouncementType { teamCreated = 1, diamondGift };

struct AnnouncementStruct {
  static constexpr const char* key = "announcementDetail";
  AnnouncementType type{};
  void fromJson(const Json& json);
  Body ToJson() const;
};

struct MatchResultInfoStruct {
  static constexpr const char* key = "matchResult";
  int myScore = 0;
  TeamMember opponentInfo{};
  int opponentScore = 0;
  bool isClanMatch = false;  // between two members
  void fromJson(const Json& json);
  Body ToJson() const;
};

struct MatchInviteStruct {
  static constexpr const char* key = "matchRequest";
  static constexpr bool mayBeMissing = true;
  int goldValue = 0;  // the bet
  void fromJson(const Json& json);
  Body ToJson() const;
};

struct PurchaseInfoStruct {
  static constexpr const char* key = "purchaseDetail";
  std::string packetName{};
  int diamondEarned = 0;  // by each member
  void fromJson(const Json& json);
  Body ToJson() const;
};

struct BagResultInfoStruct {
  static constexpr const char* key = "bagResultDetail";
  std::string prizeName{};
  int prizeValue = 0;
  int bagType = 0;  // of the single bag: 1 is the ordinary one
  BagTypeNew bagTypeNew = BagTypeNew::single;
  void fromJson(const Json& json);
  Body ToJson() const;
};

struct TakeRewardStruct : BagResultInfoStruct {};  // never leaves the device

struct GlobalAnnouncementStruct {
  static constexpr const char* key = "announcementDetail";
  std::string text{};  // in the device's language
  void fromJson(const Json& json);
};

struct EndOfDayStruct {
  static constexpr const char* key = "endOfDayDetail";
  std::vector<UserDayInfo> users{};
  void fromJson(const Json& json);
};

enum class MatchesInfoType { started = 1, missed, ranked, goingOn };

struct MatchesInfoStruct {
  static constexpr const char* key = "matchesInfo";
  MatchesInfoType infoType{};
  int totalCount = 0;
  int teamRank = 0;
  void fromJson(const Json& json);
};

struct TeamMatchReportBody {
  static constexpr const char* key = "teamMatchReport";
  TeamMatchReportStruct users{};
  void fromJson(const Json& json);
};

TeamMember readWallMember(const Json& json);
