#pragma once

#include "core/Words.h"

class DailyMissionManager {
 public:
  static DailyMissionManager* getInstance();
  void fetchMissionData(Fn done, bool assignIfNone);
};
