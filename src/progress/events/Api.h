#pragma once

#include "core/Words.h"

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
  void loggedOut();
  void fetchEvents(bool force, Fn done = {});
  bool checkShowCampaign();
  void checkIfCompletedEvent(EventType kind, Fn done = {});
  void fetchEventDataForVarnholtIfRequired(Fn done);

  bool eventRoomOnlyRealPlayers = false;
};
