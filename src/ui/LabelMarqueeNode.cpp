#include "LabelMarqueeNode.h"

#include "ButtonImage.h"
#include "Make.h"
#include "core/LocalizationManager.h"

using namespace engine;

LabelMarqueeNode* LabelMarqueeNode::init(LabelMarqueeConfig config, bool withLabel) {
  scrolling_ = config.scrolling;
  stripHeight_ = config.height;
  auto* strip = add<Box>({.at = {-.5_w, 0}}, config.stripColor, Vec2{1_w, stripHeight_});
  strip->opacity(150);
  runner_ = add<Node>({.at = {.5_w, stripHeight_ / 2}});
  if (withLabel)
    createMarqueeWithLabel(config);
  else
    updateNode(std::move(config.node));
  onTouch({.began = [this](const Touch& t) { return began(t); },
           .moved =
               [this](const Touch& t) {
                 if (t.id == finger_) runner_->pos({t.in(*this).x - grabbedAt_, runner_->pos().y});
               },
           .ended =
               [this](const Touch& t) {
                 if (t.id == finger_) finger_ = -1;
               }});
  updates(true);
  return this;
}

void LabelMarqueeNode::createMarqueeWithLabel(const LabelMarqueeConfig& config) {
  auto style = look(.55f * stripHeight_, config.textColor, "sourcesans.ttf").shaded({66, 36, 20, 125}, {1_h / 360, -1_h / 360});
  label_ = addText(runner_, {.anchor = corner::left}, config.text, style);
}

void LabelMarqueeNode::setString(std::string text) {
  if (label_) label_->text(std::move(text));
}

void LabelMarqueeNode::updateNode(Ref<Node> node) {
  runner_->removeChildren();
  label_ = nullptr;
  node->anchor(corner::left);
  runner_->add(std::move(node));
}

bool LabelMarqueeNode::began(const Touch& touch) {
  const Vec2 p = touch.in(*this);
  if (p.y >= stripHeight_) return false;
  finger_ = touch.id;
  grabbedAt_ = p.x - runner_->pos().x;
  return true;
}

void LabelMarqueeNode::update(float dt) {
  if (!scrolling_) return;
  float x = runner_->pos().x;
  if (finger_ < 0) x += (LocalizationManager::getInstance()->arabic ? 60_u : -60_u) * dt;
  const float before = x, width = runner_->familyBox().w;
  if (x < -width - .5_w)
    x = .5_w;
  else if (x > .5_w)
    x = -width - .5_w;
  grabbedAt_ += before - x;
  runner_->pos({x, runner_->pos().y});
}
