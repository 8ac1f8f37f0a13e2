// Keeps the player's own team, and makes every request about teams. Each group of functions is in the file named above it.
#pragma once

#include "MatchRecords.h"
#include "Records.h"
#include "TeamBadge.h"
#include "core/Changes.h"
#include "core/Words.h"
#include "ui/lists/PageOf.h"

class ChatHandler;

// The owner of a request's callbacks, which run only while it lives. Pass an `alive`, or `behindOverlay(alive)` if the player has to wait.
// Then he is also told if the request fails.
struct TeamAsker {
  TeamAsker(Alive::Token owner, bool waits = false) : owner(std::move(owner)), waits(waits) {}
  TeamAsker(const Alive& owner) : owner(owner) {}
  Alive::Token owner;
  bool waits = false;
};
inline TeamAsker behindOverlay(Alive::Token owner) { return {std::move(owner), true}; }

// Values that the server's configuration can change. With another server they begin at these defaults again.
struct TeamConfig {
  int clanGiftPercent = 5;        // how much of a purchase of diamonds each teammate gets
  int clanBagOpenUserCount = 10;  // members that it takes to fill bags
  int clanListViewUserCount = 5;  // members that it takes to be ranked
  int clanCreateDiamond = 50;
  int clanCreateMinSupporters = 50;
  int clanMemberCountMax = 24;
  int maxDelayForServerRequest = 2000;  // milliseconds; spreads the requests for lists
};

class TeamManager : public TeamConfig {
 public:
  template <class T>
  using Got = std::function<void(const T&)>;
  static TeamManager* getInstance();

  // ---- TeamRecords
  static Team createTeamFromJSON(const Json& value, const Team& known = {});  // `known` fills in what `value` may leave out
  static TeamMember createMemberFromJSON(const Json& value);
  static CaptainType getMemberTypeFromString(std::string_view text);
  static BagData createSingleBagFromJson(const Json& value);
  static BagDataNew createBagDataFromJson(const Json& value);
  static std::string getFlagPathByIndex(int index);
  std::string getFlagPath() const { return getFlagPathByIndex(team_.icon); }

  // ---- TeamState
  void fetchTeamData(bool force, Fn done = {});          // unless forced, at most every five minutes; `done` runs in any case
  void updateTeamData(const TeamAsker& asker, Fn done);  // fetches it only if one of its deadlines has passed
  void getTeamDetail(const TeamAsker& asker, int teamId, Got<TeamWithMembers> done);  // `done` runs only on success
  bool hasTeam() const { return hasTeamFlag_; }
  bool fetchFailed() const { return fetchFailed_; }  // true if the last fetch failed: then `hasTeam` may be wrong
  const Team& getTeamData() const { return team_; }
  CaptainType getMyRole() const { return myRole_; }
  std::string getHighestRankMember() const;
  bool hasEnoughSupporters() const;
  bool hasEnoughDiamond() const;
  bool canCreateTeam() const;
  bool teamMatchesRun() const { return team_.warsRemainingTime.left() < 1; }
  bool teamMatchesHoldMembers() const;  // true while nobody may leave or be kicked
  void checkTeamStatus(bool hasTeamNow);
  void getBadgeCount(std::function<void(int)> answer);
  void eraseAllData();
  void putAccountAside();  // clears all that memory holds of the account

  // ---- TeamEntry
  void openTeamPopup(bool openMatches = false);  // the wall, or the entry screen without a team
  void showTeamInfo(int teamId, const std::string& highlightUserId = {});
  void checkShowWarning();  // tells the player that he was accepted or kicked

  // ---- TeamMembership
  void approveJoinRequest(const std::string& userId);
  void disapproveJoinRequest(const std::string& userId);
  void kickMember(const std::string& userId);
  void removeMember(const std::string& userId, int clanId);
  void upgradeMember(const std::string& userId);
  void downgradeMember(const std::string& userId);
  void inviteToTeam(const std::string& userId);
  void applyToTeam(const TeamAsker& asker, int clanId, std::function<void(bool banned)> done);  // any other refusal calls `openTeamPopup`
  void quitTeam(const TeamAsker& asker, Got<Reply> done);
  void createTeam(const TeamAsker& asker, const std::string& name, const std::string& description, int icon, bool isPublic,
                  std::function<void(bool created)> done);  // shows an alert after silence, but none after a refusal
  void updateTeam(const TeamAsker& asker, int clanId, const std::string& description, int icon, int minSupporter, bool isPublic,
                  Got<Reply> done);
  void getAwaitingRequests(const TeamAsker& asker, Got<std::vector<TeamMember>> done);  // `done` runs only on success

  // ---- TeamLists. After a failure the page is empty and not `ok`. If the player waits and the server is silent, he gets an alert instead.
  void getTeamRankList(const TeamAsker& asker, int clanId, Got<PageOf<Team>> done);  // the page with that team, else the first
  void getTeamRankPage(const TeamAsker& asker, int page, Got<PageOf<Team>> done);
  void getTeamOffer(const TeamAsker& asker, Got<PageOf<Team>> done);  // invitations, then suggestions
  void searchTeam(const TeamAsker& asker, const std::string& term, Got<PageOf<Team>> done);

  // ---- TeamMatchRequests. `done` runs only if the answer is ok, except for `buyMoreMatch`.
  const TeamMatchesPageData& getTeamMatchesData() const { return teamMatchesPage_; }
  int teamMatchPoints() const { return teamMatchesPage_.myRankDetail.point; }
  void fetchTeamMatchesData(const TeamAsker& asker, Got<TeamMatchesPageData> done, Fn failed = {});
  void fetchTeamMatchesReport(const TeamAsker& asker, Got<TeamMatchReportStruct> done);
  void fetchTeamMatchesLeaderBoard(const TeamAsker& asker, int clanId, int page, Got<TeamMatchesLeaderBoard> done, Fn failed = {});
  void fetchTeamTopFive(const TeamAsker& asker, bool old, Got<TeamMatchesLeaderBoard> done);
  void buyMoreMatch(const TeamAsker& asker, Got<Reply> done);
  void callTeamToMatches(const TeamAsker& asker, Fn done);

  // ---- TeamOnline
  void updateOnline(const TeamAsker& asker, std::vector<TeamMember> members, Got<std::vector<TeamMember>> done);
  void getOnlineCount(const TeamAsker& asker, std::function<void(int)> done);  // `done` runs only on success

  // ---- teams/chat/TeamChat
  ChatHandler* getChatHandler();
  void shareMatchResult(const UserMatchResult& a, const UserMatchResult& b, bool isClanMatch, Fn done = {});  // to the wall via the lobby

  // ---- TeamBags
  const BagData& getBagData() const { return bagData_; }
  const BagDataNew& getBagDataNew() const { return bagDataNew_; }
  static std::string getBagNameFromType(BagTypeNew type);
  bool isBagCompleted() const { return bagData_.bagStep == bagData_.bagMax; }
  std::vector<BagRewardStruct> rewardsWaiting() const;  // not collected yet: first those of the bags, then of the chest
  std::vector<BagRewardStruct> rewardsWaiting(BagTypeNew kind) const;
  void collectBagReward(const TeamAsker& asker, BagTypeNew kind, std::function<void(bool collected)> done);

  // ---- What screens note here
  TeamBadge badge;
  bool teamScreenOpened = false;
  bool lastTeamMatchWon = false;
  double lastMatchInviteTime = 0;  // seconds since the epoch

 private:
  TeamManager() = default;
  void takeOwnTeam(const Json& result);
  void loseTeam();
  void expectChange(const engine::Deadline& change);
  void memberAction(const std::string& userId, int clanId, const char* action);
  void askForTeams(const TeamAsker& asker, const Body& body, bool spread, std::function<PageOf<Team>(const Json&)> read,
                   Got<PageOf<Team>> done);
  void openWall(bool openMatches);
  void storeTeamStatus(bool hasTeamNow);

  Team team_;
  bool hasTeamFlag_ = false;
  bool fetchFailed_ = false;
  CaptainType myRole_ = CaptainType::none;
  std::vector<std::string> memberIds_;
  Changes memberChanges_;
  BagData bagData_;
  BagDataNew bagDataNew_;
  TeamMatchesPageData teamMatchesPage_;
  int inviteCount_ = 0;
  bool noticeWaits_ = false;  // that the player was accepted or kicked
  engine::Deadline nextTeamFetch_;
  engine::Deadline nextChange_;  // the earliest deadline that the server has sent
};
