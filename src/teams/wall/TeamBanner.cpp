#include "TeamBanner.h"

#include <algorithm>

#include "teams/service/Api.h"
#include "ui/LightedSprite.h"

using namespace engine;

namespace {
float cornerButtonSize() { return 41_u * getSceneScale() * getSceneScale(); }
float cornerButtonX(int index) { return .5_w - 10_u - cornerButtonSize() * (float(index) + .5f); }
}  // namespace

ButtonImage* TeamBanner::addCornerButton(Art picture, Fn tap) {
  return addButton(this, {.at = {cornerButtonX(headerButtonCount_++), .5_h - 30_u}, .z = 1, .height = cornerButtonSize()},
                   std::move(picture), std::move(tap));
}

void TeamBanner::unroll(std::string title, Fn tapOnTitle) {
  headerWidth = cornerButtonX(headerButtonCount_) + .7_w;
  Node* left = add<Node>({.at = {-.5_w, .4_h}});
  auto* bar = left->add<Sprite>({.at = {-.15f * headerWidth, 0}, .anchor = corner::left, .width = headerWidth}, "popup/team/header.png");
  // On a narrow frame the picture alone would be too low for three lines of text.
  headerHeight = std::clamp(bar->box().h, .17_h, .2_h);
  bar->stretch(headerWidth, headerHeight);
  bar->opacity(190);
  const Vec2 unrolled = bar->scale();
  bar->scale({.01f, unrolled.y});
  bar->run(sequence(delay(.1f), scaleTo(unrolled, .3f, ease::backOut)));

  headerContent = left->add<Node>();
  const float crestSize = .53f * headerHeight;
  crest_ = headerContent->add<LightedSprite>({.at = {.03_h, 0}, .anchor = corner::left, .height = crestSize},
                                             TeamManager::getInstance()->getFlagPath());
  showCrest();
  titleLabel = addText(headerContent, {.at = {.03_h + crestSize + .025f * headerWidth, 0}, .anchor = corner::bottomLeft}, std::move(title),
                       look(.25f * headerHeight, ink::gold).within(.25f * headerWidth));
  popIn(crest_);
  popIn(titleLabel);
  addButton(
      headerContent,
      {.anchor = corner::left, .width = titleLabel->pos().x + .25f * headerWidth, .height = .8f * headerHeight, .name = "bannerTitle"},
      "nothing.png", std::move(tapOnTitle));
}

ButtonImageWithText* TeamBanner::addCounter(float x, Art picture, float share, std::string text, Fn tap) {
  auto* button = addButton(headerContent, {.at = {titleLabel->pos().x + x, 0}, .anchor = corner::left, .height = share * headerHeight},
                           std::move(picture), std::move(text), std::move(tap));
  const float pictureWidth = button->size().x;
  const float longest = .13f * headerWidth;
  button->label->style(look(.18f * headerHeight).within(longest));
  button->label->scale(1);
  button->label->anchor(corner::left);
  button->setLabelOffset({pictureWidth + .013_h, 0});
  button->extraHitNode = button->add<Node>({.anchor = corner::left});
  button->extraHitNode->size({pictureWidth + longest, .8f * headerHeight});
  popIn(button->image);
  popIn(button->label);
  return button;
}

void TeamBanner::popIn(Node* part) {
  const Vec2 full = part->scale();
  part->scale({full.x, .3f * full.y});
  part->opacity(0);
  part->run(sequence(delay(.2f), together(scaleTo(full, .3f, ease::backOut), fadeTo(255, .3f))));
}

void TeamBanner::showCrest() {
  crest_->picture(TeamManager::getInstance()->getFlagPath());
  crest_->setProperties({1, 1, 1, .8f}, 5);
  crest_->uniform("u_gtime", 3.2f);
}
