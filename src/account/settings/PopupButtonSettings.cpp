#include "PopupButtonSettings.h"

#include "Pieces.h"
#include "core/AudioManager.h"
#include "core/Delegate.h"
#include "core/LocalizationManager.h"
#include "core/Stored.h"
#include "core/UserSettings.h"
#include "engine/Random.h"
#include "ui/Make.h"

namespace {

Stored<bool> smileyOnLeft() { return Stored<bool>("isSmileyButtonOnLeft", true); }
Stored<bool> neverEdited() { return Stored<bool>("firstTimeButtonSettings", true); }

const char* themeIcon() {
  return UserSettings::getInstance()->isSpecialButtonsEnabled() ? "button/specialButtonsEnabled.png" : "button/specialButtonsDisabled.png";
}

}  // namespace

void PopupButtonSettings::setUp() {
  popup->fullScreen = popup->pageStyle = true;
  popup->onDestroy([this](Popup*) { save(); });  // also when the page goes
}

void PopupButtonSettings::build() {
  addBackdrop();
  addHeader();
  smileyOnLeft_ = smileyOnLeft();
  smiley_ = addButton(content(), {.height = 51_u, .name = "smiley"}, "game/smiley/smileyButton.png", [this] {
    showSaving();
    smileyOnLeft_ = !smileyOnLeft_;
    setSmileyButtonPosition();
  });
  setSmileyButtonPosition();
  const Vec2 corner = addCornerClose(this)->pos();
  saving_ = content()->add<Sprite>({.at = {-corner.x, corner.y}, .height = 32.9_u, .hidden = true}, "loading.png");
  addControls();

  firstTime_ = neverEdited();
  reset_->visible(!firstTime_);
  swap_->visible(!firstTime_);
  if (firstTime_) vibrate();
  step(0);
}

void PopupButtonSettings::addBackdrop() {
  const float scale = getSceneScale();
  stadium_ = content()->add<Stadium>();
  stadium_->createStadium();
  content()->add<Sprite>({.at = {0, 61_u * scale}, .width = 1_w, .height = 1_h}, "popup/zebcup/ZebCupBgOverlay.png");
  auto* shade = content()->add<Sprite>({.at = {0, 68_u * scale}, .width = 1_w, .height = 1_h}, "empty.png");
  shade->tint({0, 0, 0});
  shade->opacity(125);
}

void PopupButtonSettings::addHeader() {
  Node* header = content()->add<Node>({.scale = 1.2f * getSceneScale()});
  addText(header, {.at = {0, 65_u}}, tr("Customize Buttons"), look(25_u, ink::gold).within(290_u));
  const bool russian = LocalizationManager::getInstance()->russian;
  addMessage(header, {.at = {0, russian ? 15_u : 25_u}}, tr("Drag buttons and change their positions as you wish."), russian ? .05_h : 14_u,
             {290_u, 75_u});
  addTools(header);
}

void PopupButtonSettings::addTools(Node* header) {
  const bool themed = delegate()->specialBundleOwned;
  float x = themed ? -60_u : -30_u;
  auto addTool = [&](const char* name, const char* picture, Fn change) {
    auto* tool = addButton(header, {.at = {x, -30_u}, .height = 42.3_u, .name = name}, picture, [this, change] {
      showSaving();
      change();
    });
    x += 60_u;
    return tool;
  };
  reset_ = addTool("reset", "button/reset.png", [this] { layout_->resetPositions(); });
  reset_->onPressFilter([this](ButtonImage*) { return !layout_->atDefaults(); });
  swap_ = addTool("swap", "button/swap.png", [this] { layout_->reverse(); });
  if (themed) theme_ = addTool("theme", themeIcon(), [this] { toggleTheme(); });
}

void PopupButtonSettings::addControls() {
  controls_ = content()->add<Node>({.at = {0, -getSceneOffset()}, .scale = getSceneScale()});
  buttons_ = createGameButtons(controls_, getSceneScale());
  for (Sprite* button : buttons_.all()) button->opacity(255);
  layout_.emplace(buttons_, ctns(0), ctns(1_w));
  layout_->loadPositions();
  auto ended = [this](const Touch& touch) { onTouchEnded(touch); };
  controls_->onTouch({.began = [this](const Touch& touch) { return onTouchBegan(touch); },
                      .moved = [this](const Touch& touch) { onTouchMoved(touch); },
                      .ended = ended,
                      .cancelled = ended});
}

float PopupButtonSettings::ctns(float screenX) const { return (screenX - .5_w) / controls_->scale().x; }

void PopupButtonSettings::save() {
  if (!layout_) return;
  StoreTogether together;
  layout_->savePositions();
  smileyOnLeft() = smileyOnLeft_;
}

void PopupButtonSettings::step(float dt) {
  stadium_->step(dt);
  saving_->turn(saving_->turn() + 600 * dt);
  const uint8_t grey = layout_->atDefaults() ? 150 : 250;
  reset_->image->tint({grey, grey, grey});
  if (firstTime_) return;
  if (drag_) follow(dt);
  for (const auto& slot : layout_->slots()) slot.button->pos({slot.x, slot.button->pos().y});
}

// ---- Dragging

bool PopupButtonSettings::onTouchBegan(const Touch& touch) {
  saving_->stopActions();
  saving_->visible(false);
  const Vec2 at = touch.in(*controls_);
  for (Sprite* button : buttons_.all()) {
    if (!button->box().contains(at)) continue;
    if (firstTime_) endVibration();
    drag_ = Drag{.button = button, .finger = touch.id, .grabOffset = at.x - layout_->xOf(button), .fingerX = at.x};
    sound("but3.wav");
    return true;
  }
  return false;
}

void PopupButtonSettings::onTouchMoved(const Touch& touch) {
  if (!drag_ || drag_->finger != touch.id) return;
  const float x = touch.in(*controls_).x;
  drag_->moved = true;
  drag_->movingRight = drag_->fingerX < x;
  drag_->fingerX = x;
}

void PopupButtonSettings::onTouchEnded(const Touch& touch) {
  if (!drag_ || drag_->finger != touch.id) return;
  if (drag_->moved) showSaving();
  drag_.reset();
}

void PopupButtonSettings::follow(float dt) {
  if (!drag_->moved) return;
  float x = layout_->xOf(drag_->button);
  engine::approach(x, drag_->fingerX - drag_->grabOffset, .7f, engine::frames(dt) * (drag_->movingRight ? 1 : 2));
  layout_->moveTo(drag_->button, x);
}

// ---- The tools

void PopupButtonSettings::toggleTheme() {
  auto* user = UserSettings::getInstance();
  user->enableSpecialButtons(!user->isSpecialButtonsEnabled());
  theme_->changeTexture(themeIcon());
  if (user->isSpecialButtonsEnabled())
    enableSpecialButtons(buttons_);
  else
    disableSpecialButtons(buttons_);
}

void PopupButtonSettings::setSmileyButtonPosition() {
  const float edge = .5_w - 8_u;
  smiley_->pos({smileyOnLeft_ ? -edge : edge, 70_u});
  smiley_->image->flip(!smileyOnLeft_);
}

void PopupButtonSettings::showSaving() {
  drag_.reset();
  saving_->stopActions();
  saving_->visible(true);
  saving_->opacity(255);
  saving_->run(engine::sequence(engine::delay(.3f), engine::fadeTo(0, .2f), engine::call([this] { saving_->visible(false); })));
}

// ---- The hint for newcomers

void PopupButtonSettings::vibrate() {
  constexpr float beat = .08f;
  for (const auto& slot : layout_->slots()) {
    const float stray = (engine::random01() - .5f) * .1f * slot.button->box().h;
    slot.button->run(engine::moveTo({slot.defaultX + stray, slot.button->pos().y}, beat));
  }
  controls_->run(engine::sequence(engine::delay(beat), engine::call([this] { vibrate(); })));
}

void PopupButtonSettings::endVibration() {
  controls_->stopActions();
  for (Sprite* button : buttons_.all()) button->stopActions();
  layout_->resetPositions();
  reset_->visible(true);
  swap_->visible(true);
  firstTime_ = false;
  neverEdited() = false;
}
