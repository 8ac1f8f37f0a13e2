// What the two lists of rooms share: the screen around the row of cards, the live counts, and the way into a match.
#pragma once

#include <map>
#include <vector>

#include "RoomCard.h"
#include "core/Ask.h"
#include "store/offers/Api.h"
#include "ui/lists/CardRow.h"
#include "ui/popups/PopupBase.h"

class PopupRooms : public PopupBase {
 public:
  void setUp(Fn willClose);

 protected:
  // What a list remembers until it is opened again.
  struct Memory {
    float backgroundX = 0;
    std::map<int, PlayerCounts> countsByLeague{};
  };
  enum class Counts { fresh, kept };  // kept: shows the last known counts, even those of the last opening, until new ones arrive
  PopupRooms(Memory& memory, Counts counts) : memory_(memory), counts_(counts) {}

  virtual void enter(int position) = 0;

  void addScreen(const char* backdrop, const char* infoTitle, const std::string& infoFromServer);
  void fetchLeagues(int command, const Body& body, std::function<void(const Json& result)> show);
  void showRooms(std::vector<RoomCard*> cards);  // which are children of the row's strip
  bool canPay(const RoomTerms& terms, bool offerFreeRoom) const;
  void askToEnter(const RoomCard& card, const char* reportAction, std::string reportLabel);
  static void start(MatchSetup setup, const char* reportAction, const std::string& reportLabel, float wait);

  std::vector<RoomCard*> rooms;
  CardRow* row = nullptr;

 private:
  void step(float dt) override;
  void takeCounts(const Json& result);
  void showCounts();

  FreeCorners corners_;  // for the info button
  Memory& memory_;
  const Counts counts_;
  Sprite* background = nullptr;
};
