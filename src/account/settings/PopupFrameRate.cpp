#include "PopupFrameRate.h"

#include <algorithm>
#include <cmath>

#include "core/Bridge.h"
#include "core/Delegate.h"
#include "core/FrameRate.h"
#include "core/Stored.h"
#include "engine/Clock.h"
#include "ui/Make.h"
#include "ui/popups/Dialogs.h"

namespace {

constexpr Color trackColor{26, 26, 26, 140}, accentColor{255, 171, 0}, stepColor{38, 140, 38};

void switchPerformanceMode() {
  const bool enable = delegate()->isHD();
  Bridge::getInstance()->reportGAIEvent("performanceMode", enable ? "enable" : "disable", "");
  Stored<bool>("performanceModeEnabled") = enable;
  if (enable)
    delegate()->disableRetina();
  else
    delegate()->enableRetina();
  engine::after(engine::page()->alive, .1f, [] { delegate()->page("Splash", true); });
}

void confirmPerformanceMode() {
  if (delegate()->isHD())
    confirm({tr("Enable Performance Mode"), tr("Game will restart with better performance, are you sure?")}, switchPerformanceMode);
  else
    confirm({tr("Disable Performance Mode"), tr("Game will restart, are you sure?")}, switchPerformanceMode);
}

}  // namespace

void PopupFrameRate::build() {
  content()->scale(getSceneScale());
  content()->add<Sprite>({.z = -1, .height = 219_u}, "popup/com/bg-400x219.png");
  addText(content(), {.at = {0, 77_u}}, "FPS", look(20_u, ink::peach));
  valueLabel = addText(content(), {.at = {0, 38_u}}, "", look(.06_h));
  sliderNode = content()->add<engine::Shapes>();
  addText(content(), {.at = minusCentre, .z = 1, .name = "slower"}, "-", look(.07_h).plain());
  addText(content(), {.at = plusCentre, .z = 1, .name = "faster"}, "+", look(.07_h).plain());
  setValue(FrameRate::get(), false);
  addCheckbox();
  sliderNode->onTouch({.began = [this](const Touch& touch) { return touchBegan(touch.in(*content())); },
                       .moved =
                           [this](const Touch& touch) {
                             if (dragging) setValue(valueAt(touch.in(*content()).x), false);
                           },
                       .ended = [this](const Touch&) { touchEnded(); },
                       .cancelled = [this](const Touch&) { touchEnded(); },
                       .swallow = true});
  addButtons();
}

void PopupFrameRate::addCheckbox() {
  const float gap = 8_u;
  auto* label = addText(content(), {.anchor = engine::corner::left}, tr("Show FPS"), look(.045_h));
  checkboxCentre = {-(gap + label->box().w) / 2, -18_u};
  label->pos(checkboxCentre + Vec2{checkboxHalfSize + gap, 0});
  checkboxHitRight = label->box().right();
  checkboxNode = content()->add<engine::Shapes>({.at = checkboxCentre});
  drawCheckbox();
}

void PopupFrameRate::addButtons() {
  const bool switchable = delegate()->hdCapable;
  addButton(content(), {.at = {switchable ? 85_u : 0, -62_u}, .height = 50_u}, "button/green-150x50.png", tr("Okay"), [this] { close(); });
  if (!switchable) return;
  auto* button = addButton(content(), {.at = {-85_u, -62_u}, .height = 50_u, .name = "performance"}, "button/orange-150x50.png",
                           tr("Performance Mode") + (delegate()->isHD() ? "" : " ✓"), confirmPerformanceMode);
  button->labelFitH(.045_h);
  button->label->maxWidth(.8f * button->size().x);
}

void PopupFrameRate::setValue(int fps, bool store) {
  value = std::clamp(fps, FrameRate::lowest, FrameRate::highest);
  valueLabel->text(sformat("%d FPS", value));
  drawSlider();
  if (store) FrameRate::set(value);
}

int PopupFrameRate::valueAt(float x) const {
  const float share = std::clamp((x - sliderLeft) / (sliderRight - sliderLeft), 0.f, 1.f);
  return int(std::lround(share * (FrameRate::highest - FrameRate::lowest) + FrameRate::lowest));
}

void PopupFrameRate::drawSlider() {
  const float length = sliderRight - sliderLeft;
  const float filled = length * float(value - FrameRate::lowest) / (FrameRate::highest - FrameRate::lowest);
  const Vec2 knob{sliderLeft + filled, sliderY};
  sliderNode->clear();
  sliderNode->rect({sliderLeft, sliderY - 5_u, length, 10_u}, trackColor);
  sliderNode->rect({sliderLeft, sliderY - 5_u, filled, 10_u}, accentColor);
  sliderNode->disc(knob, knobRadius, accentColor);
  sliderNode->disc(knob, .75f * knobRadius, ink::white);
  sliderNode->disc(minusCentre, stepButtonRadius, stepColor);
  sliderNode->disc(plusCentre, stepButtonRadius, stepColor);
}

void PopupFrameRate::drawCheckbox() {
  const float half = checkboxHalfSize;
  const Rect square{-half, -half, 2 * half, 2 * half};
  checkboxNode->clear();
  checkboxNode->rect(square, trackColor);
  checkboxNode->outline(square, 2, ink::white);
  if (!FrameRate::counterShown()) return;
  const Vec2 foot = Vec2{-.15f, -.5f} * half;
  checkboxNode->segment(Vec2{-.6f, 0} * half, foot, .22f * half, accentColor);
  checkboxNode->segment(foot, Vec2{.65f, .55f} * half, .22f * half, accentColor);
}

bool PopupFrameRate::touchBegan(Vec2 at) {
  const bool onCheckbox = at.x > checkboxCentre.x - 1.5f * checkboxHalfSize && at.x < checkboxHitRight &&
                          std::abs(at.y - checkboxCentre.y) < 1.8f * checkboxHalfSize;
  const bool onSlider = at.x > sliderLeft - knobRadius && at.x < sliderRight + knobRadius && std::abs(at.y - sliderY) < 1.6f * knobRadius;
  if (distance(at, minusCentre) < 1.4f * stepButtonRadius) {
    setValue(value - 1, true);
  } else if (distance(at, plusCentre) < 1.4f * stepButtonRadius) {
    setValue(value + 1, true);
  } else if (onCheckbox) {
    FrameRate::showCounter(!FrameRate::counterShown());
    drawCheckbox();
  } else if (onSlider) {
    dragging = true;
    setValue(valueAt(at.x), false);  // applied only when the finger lifts, because at ten frames a second nobody could drag on
  } else {
    return false;
  }
  return true;
}

void PopupFrameRate::touchEnded() {
  if (std::exchange(dragging, false)) setValue(value, true);
}
