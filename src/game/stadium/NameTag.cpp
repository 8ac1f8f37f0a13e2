#include "NameTag.h"

#include <algorithm>
#include <cmath>
#include <numbers>

#include "Crowd.h"
#include "engine/Random.h"
#include "ui/Make.h"

namespace {

constexpr Color letterColors[jerseyColors] = {{0, 0, 0},    {139, 13, 13}, {28, 28, 28}, {139, 13, 13}, {10, 74, 126}, {159, 0, 45},
                                              {28, 28, 28}, {244, 144, 0}, {96, 181, 0}, {0, 104, 181}, {113, 0, 0}};
constexpr size_t longestNameTag = 64;                     // bytes
constexpr float ropeArc = std::numbers::pi_v<float> / 6;  // from end to end

bool isRightToLeft(const std::string& letter) { return letter >= "\u0590" && letter < "\u0800"; }  // Hebrew, Arabic and their kin

// Puts the letters into the order in which they hang, left to right. In a right-to-left name, numbers and Latin words keep theirs.
void arrange(std::vector<std::string>& letters) {
  if (!isRightToLeft(letters.front())) return;
  std::ranges::reverse(letters);
  for (auto from = letters.begin(); from != letters.end();) {
    from = std::find_if_not(from, letters.end(), isRightToLeft);
    const auto to = std::find_if(from, letters.end(), isRightToLeft);
    std::reverse(from, to);
    from = to;
  }
}

}  // namespace

void addNameTag(Node* in, const Stand& stand, const std::string& name, int jersey, float sign) {
  std::vector<std::string> letters = characters(toUpper(stringReplace(cut(name, longestNameTag), " ", "")));
  if (letters.empty()) return;
  arrange(letters);
  const Vec2 middle = stand.at(sign * .2125f, .8f);
  in->add<Sprite>({.at = middle, .scale = stand.scale}, "game/rope.png");

  const float halfSpan = .1425f * stand.width;
  const float radius = halfSpan / std::sin(ropeArc / 2);
  const Vec2 centre = middle + Vec2{0, radius * std::cos(ropeArc / 2)};
  const float gaps = float(letters.size() - 1);
  const float card = std::min(.1f * stand.height, radius * ropeArc / std::max(gaps, 1.f));
  const float arc = gaps * card / radius;
  // In a stadium at full size the cards hang closer together and further out, to stay clear of the score board.
  const bool crowded = getSceneScaleForStadium() >= 1;
  const float first = (crowded && sign > 0 ? -.3f : -.5f) * arc;
  const float stride = (crowded ? .8f : 1) * card / radius;

  for (size_t k = 0; k < letters.size(); ++k) {
    const float angle = first + stride * (float(k) + .1f * engine::random01());
    auto* paper = in->add<Sprite>({.width = card, .height = card}, "game/nameTagCard.png");
    Label* letter = addText(in, {}, letters[k], look(.8f * card, letterColors[jerseyColor(jersey)]).plain());
    letter->opacity(170);
    const Vec2 at = centre + Vec2{std::sin(angle), -std::cos(angle)} * (radius + .4f * letter->box().h);
    for (Node* part : std::initializer_list<Node*>{paper, letter}) {
      part->pos(at);
      part->turn(-angle * 180 / std::numbers::pi_v<float>);
    }
  }
}
