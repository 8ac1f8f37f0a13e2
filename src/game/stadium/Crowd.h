#pragma once

#include <optional>
#include <vector>

#include "CrowdMotion.h"
#include "core/Words.h"

struct StadiumSide;

inline constexpr int jerseyColors = 11;
inline int jerseyColor(int jersey) { return jersey >= 0 && jersey < jerseyColors ? jersey : 0; }

// The fans of one side with their seats, drums, torches and flags. `StandardCrowd` and `SupportersNode` decide who sits where.
// Fans and seats come from one sheet and items from another, so that all of it takes two draw calls.
class Crowd : public Node {
 public:
  void step(float dt);
  void newExcitement();  // all cheer

 protected:
  enum class Item { drum, torch, flag };
  enum class Pose { any, drumming, drummingWithAHandFree, holding };
  struct Seat {
    Vec2 at{};
    float fanHeight = 0;
    int z = 0;
    Color light{};
  };

  Crowd(int jersey, float longestStep);
  static std::vector<Item> heldItems(const StadiumSide& side);  // in the order in which they are handed out

  Sprite* addSeats(Node* in, int count) const;  // a strip of empty ones, up to eight
  void addFan(const Seat& seat, Pose pose, std::optional<Item> item = {});
  virtual float reach(const Seat& /*seat*/) const { return 1; }  // scales how far from him a fan holds torch or flag

  Node* const fanLayer = add<Node>({.name = "fans"});

 private:
  struct Fan {
    Sprite* sprite = nullptr;
    float restY = 0;
    FanMotion motion{};
    Sprite* item = nullptr;
    Vec2 itemOffset{};
  };
  void giveItem(Fan& fan, Item item, const Seat& seat);
  static void placeItem(const Fan& fan);

  Node* const itemLayer_ = add<Node>({.name = "fanItems"});
  engine::TextureRef fanSheet_, itemSheet_;
  float sheetUnit_;
  float longestStep_;  // seconds; longer frames are cut to this, or fans would jump through the roof
  std::vector<Fan> fans_;
};
