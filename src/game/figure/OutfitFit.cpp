#include "OutfitFit.h"

#include <algorithm>
#include <climits>
#include <optional>
#include <vector>

#include "Api.h"

namespace {

using engine::Rect, engine::Vec2;

struct IdRange {
  IdRange(int id) : first(id), last(id) {}
  IdRange(int first, int last) : first(first), last(last) {}
  int first, last;
};
using Ids = std::vector<IdRange>;  // {{1, 6}, 42}

bool among(const Ids& ids, int id) {
  return std::ranges::any_of(ids, [id](IdRange r) { return id >= r.first && id <= r.last; });
}
Ids fromTo(int first, int last) { return {IdRange(first, last)}; }
constexpr Rect cutTop(float share, float kept) { return {0, share, 1, kept}; }
constexpr Rect cutTop(float share) { return cutTop(share, 1 - share); }

const Ids anyId = fromTo(INT_MIN, INT_MAX);
const Ids caps = fromTo(1, 4);
const Ids coveringHats{{1, 6}, {11, 18}, {29, 33}, 35, 36};  // nothing may stick out above their brim

struct FitRule {
  Ids hats;
  Ids glasses = anyId;
  Ids heads = anyId;
  std::optional<Rect> crop{};
  Vec2 hat{};
  float hatTurn = 0;
};

// In both tables the first rule that matches applies.
const std::vector<FitRule> hatOnMask{
    {.hats = {30}, .glasses = {115}, .hat = {0, -7}},
    {.hats = caps, .glasses = {102, 108, 110, 125, 133}, .hat = {4, 6}},
    {.hats = caps, .glasses = {139, 140, 143}, .hat = {4, 3}},
    {.hats = caps, .glasses = {103, 107, 111, 112, 131, 137, 138, 142, {144, 146}, 151, 153, 154, 157, 161}, .crop = cutTop(.325f)},
    {.hats = {5, 6}, .glasses = {103, 104, 106, 107, 110, 112, 128, 131, 145, 157}, .crop = cutTop(.4f), .hat = {1.5f, 0}},
    {.hats = {5, 6}, .glasses = {146}, .crop = cutTop(.4f), .hat = {4, 0}},
    {.hats = {5, 6}, .glasses = {151}, .crop = cutTop(.4f), .hat = {4.5f, 0}},
    {.hats = {5, 6}, .glasses = {153}, .crop = cutTop(.4f), .hat = {5, 0}},
    {.hats = {5, 6}, .glasses = {165}, .crop = cutTop(.4f), .hat = {2, 0}},
    {.hats = {13, 14}, .glasses = {127}, .crop = Rect{.22f, .325f, .78f, .675f}, .hat = {-2, 1}, .hatTurn = 8},
    {.hats = {13, 14}, .glasses = {{137, 139}, {141, 145}, 148, 162, 165}, .crop = cutTop(.3f), .hat = {-2, 5}, .hatTurn = 11},
    {.hats = {29}, .glasses = {104, 106, {108, 112}, 116, 117, 125, 128}, .hat = {-2.25f, 3}},
    {.hats = {32}, .glasses = {{102, 114}, 116, 117, {121, 126}, {128, 144}, {146, 174}}, .crop = cutTop(.3f)},
    // Masks whose eyes sit high wear the hat higher: robot, clown, frog, dragon, ghost.
    {.hats = coveringHats, .glasses = {105, 108}, .hat = {0, 9}},
    {.hats = coveringHats, .glasses = {109}, .hat = {0, 25}},
    {.hats = coveringHats, .glasses = {114}, .hat = {0, 13}},
    {.hats = coveringHats, .glasses = {116}, .hat = {0, 20}},
    {.hats = coveringHats, .glasses = {127}, .crop = Rect{.22f, .325f, .78f, .675f}},
};

const std::vector<FitRule> hatOnHead{
    {.hats = {30}},
    {.hats = {13, 14}, .heads = fromTo(8, 10), .crop = cutTop(.34f), .hat = {0, 3}, .hatTurn = 5},
    {.hats = {29}, .heads = fromTo(8, 10), .crop = cutTop(.4f), .hat = {0, -2}, .hatTurn = -4},
    {.hats = fromTo(1, 6), .heads = {13}, .crop = cutTop(.38f, .63f), .hat = {1, -4.6f}, .hatTurn = 2},
    {.hats = {{1, 6}, {15, 18}}, .heads = {20}, .crop = cutTop(.3f), .hat = {-2, 0}},
    {.hats = {32}, .glasses = fromTo(-1, 100), .crop = cutTop(.3f)},
    {.hats = {39}, .glasses = fromTo(-1, 101), .crop = cutTop(.35f), .hatTurn = 3},
    {.hats = {42}, .glasses = fromTo(-1, 100), .crop = cutTop(.4f), .hatTurn = 5},
    {.hats = {12}},                                                                  // the party hat is narrow: the hair shows around it
    {.hats = coveringHats, .heads = {5, 10, 18}},                                    // ponytails and dreadlocks stay whole
    {.hats = coveringHats, .heads = {22, 26, 27, 29, 79}, .crop = cutTop(1 / 3.f)},  // hair that would stand out above the hat
    {.hats = {5, {11, 18}}, .heads = {11}, .crop = cutTop(1 / 3.f)},
};

struct EyePlace {
  Ids heads;
  Vec2 offset;
};
const std::vector<EyePlace> eyePlaces{
    {{7}, {-1.2f, 0}}, {{12}, {1.2f, 0}},     {{13, 16, 27}, {0, -1.5f}}, {{14, 15}, {0, -.7f}},
    {{17}, {4, -1}},   {{18}, {3, -2}},       {{19}, {3.5f, 1.5f}},       {{22}, {-2, -3}},
    {{23}, {0, -3}},   {{28}, {-.5f, -2.5f}}, {{29}, {-.5f, -1.5f}},      {{30}, {5, -2}},
};

const FitRule* ruleFor(const std::vector<FitRule>& rules, int head, int hat, int glasses) {
  const auto rule = std::ranges::find_if(
      rules, [&](const FitRule& r) { return among(r.hats, hat) && among(r.glasses, glasses) && among(r.heads, head); });
  return rule == rules.end() ? nullptr : &*rule;
}

void fitByDefault(int head, int hat, int glasses, OutfitFit& fit) {
  const bool covered = among(coveringHats, hat);
  const bool hairStaysBelow = head > 21 || head == 11 || head == 15;
  if (covered && !hairStaysBelow) fit.head = head == 8 ? cutTop(.34f) : cutTop(1 / 3.f, .665f);
  if (glasses == 107 && (covered || hat == 42)) fit.mask = cutTop(.27f);
  if (glasses == 115) {
    if (covered && hat != 30 && hat != 32) fit.mask = cutTop(hat == 29 ? .41f : .4f);
    fit.hat = {0, -7};
  }
}

}  // namespace

bool headShowsUnder(int glasses) { return glasses <= firstMask || (glasses >= 118 && glasses <= 120); }

bool maskTakesNoHat(int glasses) { return glasses == 113 || glasses == 120; }

OutfitFit fitOutfit(int head, int hat, int glasses, bool headShown) {
  const FitRule* onMask = ruleFor(hatOnMask, head, hat, glasses);
  const FitRule* onHead = headShown ? ruleFor(hatOnHead, head, hat, glasses) : nullptr;
  const bool hairCovered = glasses == 120;  // by a half mask
  OutfitFit fit;
  if (hairCovered) fit.head = cutTop(.3f);
  if (onMask) fit.mask = onMask->crop.value_or(fit.mask);
  if (onHead) fit.head = onHead->crop.value_or(fit.head);
  if (const FitRule* rule = onHead ? onHead : onMask) {
    fit.hat = rule->hat;
    fit.hatTurn = rule->hatTurn;
  } else if (!hairCovered) {
    fitByDefault(head, hat, glasses, fit);
  }
  if (glasses >= 1 && glasses <= noGlasses)
    for (const EyePlace& eyes : eyePlaces)
      if (among(eyes.heads, head)) fit.glasses = eyes.offset;
  return fit;
}
