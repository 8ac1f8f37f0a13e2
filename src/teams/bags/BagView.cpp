#include "BagView.h"

#include "BagNode.h"
#include "MissionStrip.h"
#include "TeamMission.h"
#include "teams/service/Emblems.h"
#include "ui/Effects.h"
#include "ui/Make.h"

using namespace engine;

namespace {

std::vector<const char*> possibleRewards(BagTypeNew type) {
  if (type == BagTypeNew::bronze) return {"iconDiamond", "iconGold", "iconDrummer", "iconTorch", "iconKrampon", "iconKuyruk", "iconForma"};
  if (type == BagTypeNew::silver)
    return {"iconHead",  "iconDiamondV2", "iconGoldV2", "iconFlag",    "iconNameBanner",
            "iconSapka", "iconx2Gold",    "iconx2Fan",  "icon4thPower"};
  return {"iconMask", "iconDiamondV3", "iconGoldV3", "iconGozluk", "iconStadium", "iconx2Point", "iconFreeEntrance"};
}

}  // namespace

BagView::BagView(Rect ground, BagTypeNew type, const BagDataNew& bags) : ground_(ground) {
  const std::string mission = bags.bagType < type ? tr("Complete the previous bag to learn this mission") : seenMissionText(type).get();
  if (!mission.empty()) addMission(mission, isBagFull(type, bags));

  auto* bag = add<Sprite>({.at = {-.275f * ground.w, -.345f * ground.h}, .height = .385f * ground.h}, bagPicture(type));
  if (type != BagTypeNew::bronze) fx::sparkle(bag, bag->box().h / 2, {.area = {.1f, .3f, .7f, .4f}, .pause = .5f});
  addPossibleRewards(possibleRewards(type));

  const bool thirdRow = type == BagTypeNew::silver;
  pos({0, (.26f - (thirdRow ? 0 : .06f) + (mission.empty() ? .06f : 0)) * ground.h});
}

void BagView::addMission(std::string text, bool done) {
  const float height = .1f * ground_.h;
  Label* label = addMissionStrip(this, {}, height, std::move(text));
  if (!done) return;
  label->maxWidth(label->style().maxWidth - height);
  add<Sprite>({.at = {label->box().x - .5f * height, 0}, .height = .8f * height, .name = "bagFull"}, "popup/team/tick-green.png");
}

void BagView::addPossibleRewards(const std::vector<const char*>& icons) {
  constexpr size_t inARow = 4;
  const float size = .11_h;
  const float step = 1.15f * size;
  const float inside = .792f * size;
  const Vec2 first{.03f * ground_.w, -.288f * ground_.h};
  addText(this, {.at = first + Vec2{1.5f * step, .1_h}}, tr("Possible Rewards"), look(.03_h).within(.41f * ground_.w))->opacity(150);
  for (size_t i = 0; i < icons.size(); ++i) {
    const Vec2 at = first + Vec2{float(i % inARow), -float(i / inARow)} * step;
    auto* circle = add<Sprite>({.at = at, .height = size}, "popup/team/bag/bg-circle.png");
    circle->tint({72, 164, 203});
    circle->opacity(200);
    auto* icon = add<Sprite>({.at = at, .height = inside}, sformat("popup/fortuneWheel/%s.png", icons[i]));
    if (icon->box().w > inside) icon->fitWidth(inside);
    icon->opacity(200);
  }
}
