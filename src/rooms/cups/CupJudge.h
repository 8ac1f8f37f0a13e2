// Draws the room features and objectives of the cups, puts them into words, and judges the final score.
#pragma once

#include <set>
#include <string>
#include <vector>

#include "Api.h"

ZebCupObjective drawObjective(int cup, int level);
ZebCupObjective customObjective(int constraint, int goal);  // their places in the two lists below, from 1; 0: none
std::vector<std::string> describeCustomConstraints();
std::vector<std::string> describeCustomGoals();
bool scoreFailsObjective(const ZebCupObjective& objective, int userGoals, int opponentGoals);

std::set<RoomFeature> featuresWith(int feature);  // the feature and any that it implies; -1: none
std::set<RoomFeature> cupLevelFeatures(int cup, int level, const ZebCupObjective& objective);
std::string describeFeatures(const std::set<RoomFeature>& features);  // the one that matters most
