// The card of a room with a rule of its own.
#pragma once

#include "RoomCard.h"

struct SpecialKind {
  int leagueId;
  const char *name, *rule, *picture;
  const char* reportedAs;
  static const SpecialKind* of(const Json& league);  // null: this game has no such room
};

class SpecialRoom : public RoomCard {
 public:
  SpecialRoom(const Json& league, const SpecialKind& kind);
  MatchSetup match() const override;

  const SpecialKind& kind;

 private:
  std::set<RoomFeature> features;
};
