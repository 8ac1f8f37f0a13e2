#include "BagNode.h"

#include "core/ShaderManager.h"
#include "teams/service/Api.h"
#include "teams/service/Emblems.h"
#include "ui/Effects.h"
#include "ui/Make.h"

BagNode::BagNode(BagTypeNew type, const BagDataNew& bags, float size, Fn tap) {
  const bool current = !bags.allBagsCompleted && type == bags.bagType;
  auto* circle = add<Sprite>({.height = 1.3f * size}, "popup/team/bag/bg-circle.png");
  circle->tint({0, 49, 71});
  auto* button = addButton(this, {.height = size}, bagPicture(type), std::move(tap));
  picture_ = button->image;
  nameLabel_ = addText(button->holder, {.at = {0, .62f * circle->box().h}}, TeamManager::getBagNameFromType(type),
                       look(.25f * size).within(1.6f * size));
  button->extraHitNode = nameLabel_;
  if (type != BagTypeNew::bronze)
    fx::sparkle(picture_, size / 2, {.area = {.1f, .3f, .8f, .6f}, .pause = .5f, .opacity = current ? 255 : 150});
  if (current)
    animateBag();
  else
    fadeBag();
  if (isBagFull(type, bags)) button->holder->add<Sprite>({.z = 2, .height = .8f * size, .name = "bagFull"}, "popup/team/tick-green.png");
}

void BagNode::animateBag() {
  scale(1.3f);
  ShaderManager::addLightShader(picture_, 3.84f);
  picture_->uniform("u_gtime", 4.8f);  // 3.84 / .8, so that the next sweep of light begins when one ends
  fx::throb(picture_, 1, 1.1f, .7f);
}

void BagNode::fadeBag() {
  nameLabel_->opacity(130);
  picture_->tint({130, 130, 130});
}
