// Knows how long each booster and each decoration of the stand has left to run.
#pragma once

#include <array>

#include "core/Words.h"
#include "engine/Clock.h"

class Json;
class PopupBase;

// In the order of their catalogues.
enum class Booster { doubleGold, doubleFans, doublePoints, combinedTicket, extraPower };
enum class StadiumItem { drums, torches, flags, banners, nameTag, jersey, bundle };

class SpecialProductManager {
 public:
  static constexpr int boosters = 5;
  static constexpr int decorations = 6;  // without the bundle, which is all of them together

  static SpecialProductManager* getInstance();
  void getSpecialProductData(bool force);  // keeps the old data until the answer comes
  void onDataReceived(Alive::Token owner, Fn fn);
  void loggedOut();

  double getX2TimeLeft(Booster booster) const;  // seconds; 0 when it doesn't run
  double getStadiumTimeLeft(StadiumItem item) const;
  bool isStadiumPermanent(StadiumItem item) const;
  int getStadiumColor() const { return owned_.stadiumColor; }

  void addX2ItemBadges(PopupBase* popup);  // the running boosters, along its lower edge

 private:
  struct Owned {
    std::array<engine::Deadline, boosters> boosterEnds{};
    std::array<engine::Deadline, decorations> stadiumEnds{};
    std::array<bool, decorations> stadiumPermanent{};
    int stadiumColor = 0;
  };
  void apply(const Json& result);

  Owned owned_;
  bool dataFetched_ = false;
  Fn onDataCallback_;
  Alive request_;
};
