#pragma once

#include "core/Words.h"

class EventManager {
 public:
  static EventManager* getInstance();
  void fetchEvents(bool force, Fn done = {});
  bool checkShowCampaign();
};
