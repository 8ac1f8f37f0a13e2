#include "MatchControls.h"

#include "GameButtons.h"
#include "KeyBindings.h"
#include "Match.h"
#include "core/Stored.h"
#include "game/figure/PlayerActor.h"
#include "game/hud/MenuInGameUseItem.h"
#include "game/hud/SmileyNode.h"
#include "rooms/cups/Api.h"

namespace {

bool isDirection(Button button) { return button == Button::left || button == Button::right; }

Button opposite(Button direction) { return direction == Button::left ? Button::right : Button::left; }

}  // namespace

// ---- The buttons

void MatchControls::createGameButtons() {
  // The large stadium zooms the world. This layer undoes the zoom, so that the buttons stay in their usual places.
  Node* world = match_.stage.world;
  const float plainY = (getSceneScale() - 1) * .5_h;
  layer_ = world->add<Node>({.at = {0, (plainY - world->pos().y) / world->scale().y}, .scale = 1 / match_.context.setup.stadiumScale});
  layer_->visible(!match_.context.setup.spectating);
  buttons = ::createGameButtons(layer_, getSceneScale());
  for (Sprite* button : buttons.all()) {
    const double shiftByUser = Stored<double>("buttonConfig_" + button->name());  // in widths of the frame
    button->pos(button->pos() + Vec2{float(shiftByUser) * 1_w, 0});
  }
  measureAreas();
}

// Makes the touch areas much larger than the pictures, because players look at the ball.
void MatchControls::measureAreas() {
  auto widen = [this](Button button, float left, float right, float below) {
    const Rect box = sprite(button)->box();
    control(button).area = {box.x - left, box.y - below, box.w + left + right, box.h + 125_u};
  };
  const float half = buttons.left->box().w / 2;
  widen(Button::left, half, half, 50_u);
  widen(Button::right, half, half, 50_u);
  widen(Button::jump, 5_u, 25_u, 30_u);
  widen(Button::kick, 5_u, 5_u, 30_u);
  widen(Button::lowKick, 55_u, 5_u, 30_u);
}

bool MatchControls::active() const { return buttons.left->opacity() == 255; }

bool MatchControls::allowed(Button button) const {
  const ZebCupObjective& objective = match_.context.objective();
  if (button == Button::jump) return !objective.constantJump;
  if (button == Button::kick) return !objective.onlyLowKick;
  return button != Button::lowKick || !objective.onlyHighKick;
}

void MatchControls::dim() {
  for (Sprite* button : buttons.all()) {
    button->stopActions();
    button->opacity(dimmedButton);
  }
}

void MatchControls::light() {
  const bool wereDim = !active();
  for (Button button : allButtons)
    if (allowed(button)) sprite(button)->opacity(255);
  if (!wereDim) return;
  // A direction key that was pressed before the whistle, and is still held, works from now on.
  for (Button direction : {Button::left, Button::right})
    if (control(direction).keyHeld) press(direction);
}

void MatchControls::fadeOut() {
  for (Sprite* button : buttons.all()) button->run(engine::fadeTo(0, 1));
}

void MatchControls::faceGoal() {
  for (Sprite* button : {buttons.jump, buttons.kick, buttons.lowKick}) button->flip(match_.context.mySide == 2);
}

void MatchControls::mirrorDirections(bool reversed) {
  buttons.left->flip(reversed);
  buttons.right->flip(reversed);
}

void MatchControls::listen() {
  if (match_.context.setup.spectating) return;
  Node* surface = match_.page.root()->add<Node>();
  surface->touchLevel(2);  // touches reach it after every button and popup
  auto ended = [this](const Touch& touch) { onTouchEnded(touch); };
  surface->onTouch({.began = [this](const Touch& touch) { return onTouchBegan(touch); },
                    .moved = [this](const Touch& touch) { onTouchMoved(touch); },
                    .ended = ended,
                    .cancelled = ended});
  surface->hearKeys(engine::guard(match_.alive, [this](int code, bool pressed) { onKey(code, pressed); }));
}

// ---- Fingers

float MatchControls::middle() const { return (buttons.left->box().right() + buttons.right->box().x) / 2; }

bool MatchControls::onTouchBegan(const Touch& touch) {
  if (!active()) return true;
  const Vec2 at = touch.in(*layer_);
  for (Button button : {Button::right, Button::left, Button::kick, Button::lowKick, Button::jump}) {
    if (!allowed(button) || !control(button).area.contains(at)) continue;
    if (button == Button::right && control(Button::left).area.contains(at) && at.x < middle()) continue;
    control(button).finger = touch.id;
    press(button);
    break;
  }
  return true;
}

// A thumb may slide from one direction to the other.
void MatchControls::onTouchMoved(const Touch& touch) {
  if (!active()) return;
  for (Button button : {Button::jump, Button::kick, Button::lowKick})
    if (control(button).finger == touch.id) return;
  const Vec2 at = touch.in(*layer_);
  const Button button = at.x < middle() ? Button::left : Button::right;
  if (at.x == middle() || direction_ == button || !control(button).area.contains(at)) return;
  control(opposite(button)).finger.reset();
  control(button).finger = touch.id;
  press(button);
}

void MatchControls::onTouchEnded(const Touch& touch) {
  for (Button button : allButtons) {
    if (control(button).finger != touch.id) continue;
    control(button).finger.reset();
    onButton(button, false);
  }
}

// ---- Keys

void MatchControls::onKey(int code, bool pressed) {
  const MatchStage& stage = match_.stage;
  if (pressed && match_.chat.chatOpen) return;
  const std::optional<int> digit = KeyBindings::digitOn(code);
  if (pressed && digit && stage.smileyNode->panelOpen) return stage.smileyNode->sendAt(*digit == 0 ? 9 : *digit - 1);  // 0 is the tenth

  const KeyAction action = KeyBindings::actionFor(code);
  if (action == KeyAction::none) return;
  if (action <= KeyAction::lowKick) return controlKey(Button(action), pressed);
  if (!pressed) return;
  if (action == KeyAction::chat) {
    if (!match_.chat.keyCameLate()) match_.chat.openChat();
    return;
  }
  if (match_.chat.mayStillType()) return;  // or a digit in the line would use up a power
  if (action == KeyAction::smileys) {
    if (stage.smileyNode->visible()) stage.smileyNode->toggle();
    return;
  }
  if (match_.context.endShown || !stage.useItemMenu->visible()) return;
  if (action == KeyAction::superPowers)
    stage.useItemMenu->pressButton();
  else
    stage.useItemMenu->useSlot(int(action) - int(KeyAction::topPower));
}

void MatchControls::controlKey(Button button, bool pressed) {
  bool& held = control(button).keyHeld;
  if (std::exchange(held, pressed) == pressed) return;
  if (pressed) {
    if (active() && allowed(button)) press(button);
    return;
  }
  const bool wasInEffect = direction_ == button;
  onButton(button, false);
  if (wasInEffect && control(opposite(button)).keyHeld) press(opposite(button));
}

// ---- What a press does

void MatchControls::press(Button button) {
  if (isDirection(button)) onButton(opposite(button), false);
  onButton(button, true);
}

void MatchControls::onButton(Button button, bool pressed) {
  sprite(button)->picture(gameButtonPicture(button, pressed));
  if (isDirection(button) && pressed) direction_ = button;
  if (!pressed && direction_ == button) direction_.reset();

  if (match_.context.onlineRunning) return match_.online.netButton(button, pressed);
  PlayerActor* figure = match_.stage.myPlayer();
  if (!pressed || figure->isComa()) return;
  MatchBody& body = figure->body;
  if (button == Button::kick) body.input.kick = body.kickRequest = true;
  if (button == Button::lowKick) body.input.kick2 = body.lowKickRequest = true;
  if (button == Button::jump && !figure->isFrozen()) {
    const bool aboutToLand = body.y != standY && body.vy < -match::lateFallSpeed;
    if (aboutToLand)
      scheduledJump = true;
    else
      body.input.jump = true;
  }
}

// Sets the direction anew at every step, because whistles, ice and reversed controls come and go while a button is held.
void MatchControls::steer() {
  PlayerActor* figure = match_.stage.myPlayer();
  std::optional<Button> way = direction_;
  if (figure->isFrozen() || figure->isComa()) way.reset();
  if (way && figure->isMoveReverse()) way = opposite(*way);
  figure->body.input.left = way == Button::left;
  figure->body.input.right = way == Button::right;
}
