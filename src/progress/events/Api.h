// The one timed event that the server announces, its campaign and its reward.
#pragma once

#include "core/Ask.h"
#include "core/Words.h"
#include "engine/Clock.h"

class EventManager {
 public:
  enum EventType {
    NoEvent,
    EventRoom,
    PlayMatch,
    PlayTeamMatch,
    OpenBag,
    SpinFreeWheel,
    SpinSpecialWheel,
    PurchaseDiamond2X,
    PurchaseDiamond,
    PurchaseGold,
    PurchaseItem,
    CompleteMissions,
    OpenNews,
  };

  static EventManager* getInstance();
  void fetchEvents(bool force, Fn done = {});  // without `force` at most every 15 minutes; `done` runs whatever the answer
  void loggedOut();

  bool isEventActive() const;
  bool isEventActive(EventType kind) const;
  double getSecondsLeft() const;  // negative once it is over

  // `done` runs once the reward has been taken, or when there is none; never after a page change. With a
  // `done`, the loading overlay is up until the server answers.
  void checkIfCompletedEvent(EventType kind, Fn done = {});
  void checkIfCompletedCurrentEvent(Fn done = {});
  void showEventCompletedPopup(const std::string& rewardType, int rewardValue, Fn done = {});

  void showSeasonCampaign();
  void showEventCampaign();
  bool checkShowSeasonCampaign();  // these show it when it is due, and tell whether they did
  bool checkShowEventCampaign();
  bool checkShowCampaign();

  // No sponsor runs a campaign at present.
  int getActiveVarnholtCampaign() const { return 0; }
  void fetchEventDataForVarnholtIfRequired(Fn done) { engine::fire(done); }
  int sponsorProgressCurrent = 0;
  int sponsorProgressTotal = 15;

  // Use these only while an event is active.
  EventType type = NoEvent;
  bool eventCompleted = false;
  std::string eventProgress;  // as the server writes it
  bool showButton = false;
  std::string buttonText;
  Fn buttonAction;
  std::string eventRoomSide;
  Color eventRoomColor1{0, 0, 0};  // the face of its card
  Color eventRoomColor2{0, 0, 0};  // the edge
  Color eventRoomColor3{0, 0, 0, 0};
  Color eventRoomColor4{0, 0, 0, 0};
  bool eventRoomOnlyRealPlayers = false;

 private:
  void takeReply(const Json& result);
  void takeEvent(const Json& result);
  void takeEventRoom(const Json& result);

  JoinedFetch<> fetch_;
  bool skipNextForcedFetch = false;
  bool eventActive = false;
  bool rewardNamed_ = false;  // the running event's reward is known; don't ask again, because the server might name it twice, but pays once
  engine::Deadline endTime;
  std::string eventCampaignPicture;
  std::string seasonCampaignPicture;
  double lastFetchMinutes = 0;  // since the epoch, like the next three
  double lastSeasonCampaignCheck = 0;
  double lastEventCampaignCheck = 0;
  double lastEventCampaignShow = 0;
};
