// The base of the season rooms' and special rooms' cards. It shows a league's terms, and sets up the match for them.
#pragma once

#include <optional>
#include <string>

#include "RoomCounts.h"
#include "core/MatchSetup.h"

// A league of the server's lists, with the effects of the player's running boosters.
struct RoomTerms {
  int leagueId = 0;
  std::string name{};  // translated
  int seconds = 0;
  int entryPrice = 0;
  bool entryDiamond = false;
  int prize = 0;
  bool prizeDiamond = false;
  bool prizeDoubled = false;
  std::optional<int> points{};

  enum class Money { gold, asListed };
  static RoomTerms read(const Json& league, Money money);
  static bool entryIsWaived();
  std::string entryText() const;
};

class RoomCard : public Node {
 public:
  explicit RoomCard(RoomTerms shown) : terms(std::move(shown)) {}
  virtual MatchSetup match() const;
  void setCounts(PlayerCounts now) { counts->set(now); }

  const RoomTerms terms;

 protected:
  void addFrame(const char* picture);  // with the counts, and entry, points and time at its foot
  void addPrize(float y, float size);

  Sprite* frame = nullptr;

 private:
  void addTerm(float x, Vec2 anchor, const char* caption, std::string value);

  RoomCounts* counts = nullptr;
};
