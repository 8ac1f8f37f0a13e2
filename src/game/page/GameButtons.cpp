#include "GameButtons.h"

#include <algorithm>

#include "Api.h"
#include "Atlas.h"
#include "core/Delegate.h"
#include "core/UserSettings.h"

namespace {

struct ButtonPictures {
  const char* themed;
  Rect normal, pressed;
};
constexpr std::array<ButtonPictures, 5> buttonPictures{{{"left", {158, 45, 45, 44}, {158, 135, 45, 44}},
                                                        {"right", {158, 0, 45, 44}, {158, 90, 45, 44}},
                                                        {"jump", {345, 0, 67.5, 44}, {345, 45, 67.5, 44}},
                                                        {"kick1", {275, 0, 67.5, 44}, {275, 45, 67.5, 44}},
                                                        {"kick2", {205, 0, 67.5, 44}, {205, 45, 67.5, 44}}}};

Art buttonPicture(Button button, bool pressed, bool themed) {
  const ButtonPictures& pictures = buttonPictures[size_t(button) - 1];
  if (themed) return sformat("game/ramadan-theme/buttons/%s%s.png", pictures.themed, pressed ? "Pressed" : "");
  return atlas(pressed ? pictures.pressed : pictures.normal);
}

void changeTheme(const GameButtons& buttons, bool themed) {
  const float height = buttons.left->box().h;
  for (Button button : allButtons) {
    Sprite* sprite = buttons.all()[size_t(button) - 1];
    sprite->picture(buttonPicture(button, false, themed));
    sprite->fitHeight(height);
  }
}

}  // namespace

Art gameButtonPicture(Button button, bool pressed) {
  return buttonPicture(button, pressed, delegate()->specialBundleOwned && UserSettings::getInstance()->isSpecialButtonsEnabled());
}

GameButtons createGameButtons(Node* layer, float sceneScale) {
  auto add = [layer](Button button, Vec2 anchor, const char* name) {
    Sprite* sprite = layer->add<Sprite>({.anchor = anchor, .height = 44_u, .name = name}, gameButtonPicture(button, false));
    sprite->opacity(dimmedButton);
    return sprite;
  };
  const GameButtons buttons{.left = add(Button::left, engine::corner::bottomLeft, "left"),
                            .right = add(Button::right, engine::corner::bottomLeft, "right"),
                            .jump = add(Button::jump, engine::corner::bottom, "jump"),
                            .kick = add(Button::kick, engine::corner::bottom, "kick"),
                            .lowKick = add(Button::lowKick, engine::corner::bottom, "kick2")};
  setGameButtonPositions(buttons, sceneScale);
  return buttons;
}

void setGameButtonPositions(const GameButtons& buttons, float sceneScale) {
  const float shrunk = 1 - sceneScale;
  // Rounds to whole units, not pixels, so that the margin is the same share of a small frame as of a large one.
  const float margin = std::max(0, int((1_w - 1.5_h) / 1_u * .1f)) * 1_u;
  const float left = -.5_w / sceneScale + margin;
  const float right = -left - 20_u * shrunk;
  const float y = shrunk * .5_h - .5_h / sceneScale + 8_u + 15_u * shrunk;
  buttons.left->pos({left + 20_u, y});
  buttons.right->pos({left + 110_u, y});
  buttons.lowKick->pos({right - 190_u, y});
  buttons.kick->pos({right - 115_u, y});
  buttons.jump->pos({right - 40_u, y});
}

void enableSpecialButtons(const GameButtons& buttons) { changeTheme(buttons, true); }

void disableSpecialButtons(const GameButtons& buttons) { changeTheme(buttons, false); }
