#include "SmileyNode.h"

#include <charconv>
#include <sstream>

#include "HudParts.h"
#include "core/Bridge.h"
#include "core/Delegate.h"
#include "core/LocalizationManager.h"
#include "core/Stored.h"
#include "game/figure/SpeechBubble.h"
#include "progress/missions/Api.h"
#include "ui/ClipShape.h"
#include "ui/Make.h"

namespace {

constexpr int aheadOfAllButtons = -5000;
constexpr int mostUses = 1'000'000'000;

Stored<std::string> storedEmoteCounts() { return Stored<std::string>(Of::Account, "SmileyUseCounts", "null"); }  // "3/0/12/.../"

}  // namespace

SmileyNode::SmileyNode() {
  const MatchSetup& match = delegate()->match;
  disabled = match.alone() || match.spectating;
  visible(!disabled);
  if (disabled) return;

  touchLevel(hudTouchLevel);
  smileyButton_ = addButton(this, {.height = 51_u, .name = "emotes"}, "game/smiley/smileyButton.png", {});
  smileyButton_->image->flip(true);
  smileyButton_->pos({.5_w + smileyButton_->size().x / 2, 124_u});
  smileyButton_->setOpacity(120);
  smileyButton_->onPress([this](ButtonImage*) {
    if (ready() && !panelOpen) openSmileyPanel();
  });
  addPanel();
  getUseCounts();
  addRow();
  setPressFilters();
}

void SmileyNode::addPanel() {
  panelHolder_ = add<Node>({.hidden = true});
  panelSprite_ = panelHolder_->add<Sprite>({.anchor = engine::corner::top, .height = .25_h}, "game/smiley/panel.png");
  panelSprite_->scale(panelSprite_->scale() * Vec2{getSceneScale(), 1});
  panelSprite_->opacity(225);
  const Rect panel = panelSprite_->box();
  panelHolder_->pos({0, .5_h + panel.h});

  auto window = clipShape(.95f * panel.w, .85f * panel.h);
  window->anchor(engine::corner::top);
  strip_ = panelHolder_->add<Clip>(window)->add<Node>();

  Node* ear = panelHolder_->add<Node>();
  ear->touchLevel(aheadOfAllButtons);
  const auto letGo = [this](const Touch&) { scroll_.release(); };
  ear->onTouch({.began = [this](const Touch& touch) { return touchBegan(touch); },
                .moved =
                    [this](const Touch& touch) {
                      if (scroll_.drag(touch.at.x - touch.before.x)) strip_->dropTouches();
                    },
                .ended = letGo,
                .cancelled = letGo});
  ear->hearWheel([this](float notches, Vec2 at) {
    if (panelSprite_->box().contains(panelHolder_->toLocal(at))) scroll_.wheel(notches);
  });
}

void SmileyNode::addRow() {
  const Rect panel = panelSprite_->box();
  const float y = -.53f * panel.h;
  ButtonImage* last = addItem("popup/settings/keyboard.png", .13_h);
  last->name("write");
  writeIcon_ = last->holder->child("face");
  last->pos({-.37f * panel.w, y});
  last->onTap([this](ButtonImage*) {
    if (ready() && panelOpen) engine::fire(write_);
  });

  float marginBefore = .015_h;
  for (int emote : mostUsedFirst(useCounts_)) {
    if (isDisabled(emote)) continue;
    row_.push_back(emote);
    const float margin = emote >= firstWordEmote ? .025_h : .015_h;
    const float left = last->box().right() + marginBefore + margin;
    marginBefore = margin;
    last = addEmote(emote);
    last->pos({left + last->size().x / 2, y});
  }
  scroll_.feel = {.slack = .075_h};
  scroll_.lo = std::min(0.f, .37f * panel.w - last->pos().x);
}

// A button as high as the panel, with the picture in its middle.
ButtonImage* SmileyNode::addItem(const std::string& picture, float height) {
  ButtonImage* button = addButton(strip_, {}, "nothing.png", {});
  const auto* face = button->holder->add<Sprite>({.height = height, .name = "face"}, picture);
  button->fitWH(face->box().w, panelSprite_->box().h);
  return button;
}

ButtonImage* SmileyNode::addEmote(int emote) {
  const bool word = emote >= firstWordEmote;
  ButtonImage* button = addItem(emotePicture(emote), word ? .13_h : .15_h);
  button->name(sformat("emote%i", emote));
  button->noTapSound = true;
  button->onTap([this, emote](ButtonImage*) { send(emote); });
  if (!word) return button;

  Node* face = button->holder->child("face");
  face->fitWidth(std::min(face->box().w, .15_h));
  button->width(face->box().w);
  auto* shadow = button->holder->add<Sprite>({.at = {.005_h, -.005_h}, .z = -1, .width = face->box().w}, emotePicture(emote));
  shadow->tint({0, 0, 0});
  shadow->opacity(150);
  return button;
}

// What is cut off by an end of the panel can't be pressed.
void SmileyNode::setPressFilters() {
  for (Node* item : strip_->children())
    static_cast<ButtonImage*>(item)->onPressFilter([this](ButtonImage* button) {
      return std::abs(strip_->pos().x + button->pos().x) + button->size().x / 2 <= .47f * panelSprite_->box().w;
    });
}

void SmileyNode::getUseCounts() {
  std::istringstream stored(storedEmoteCounts().get());
  std::string digits;
  for (int& count : useCounts_) {
    if (!std::getline(stored, digits, '/')) return;
    std::from_chars(digits.data(), digits.data() + digits.size(), count);
    count = std::clamp(count, 0, mostUses);
  }
}

void SmileyNode::saveUseCounts() const {
  std::string text;
  for (int count : useCounts_) text += to_string(count) + "/";
  storedEmoteCounts().set(text);
}

bool SmileyNode::isDisabled(int emote) { return emote == 9 && LocalizationManager::getInstance()->arabic; }

void SmileyNode::dimWriting(bool on) { writeIcon_->opacity(on ? 100 : 255); }

bool SmileyNode::ready() const { return !disabled && !panelHolder_->busy(); }

// ---- The panel

void SmileyNode::openSmileyPanel() {
  if (disabled) return;
  if (std::exchange(firstOpen_, false)) {  // the row glides to its start, which shows that it can be scrolled
    scroll_.at = (scroll_.lo - scroll_.feel.over) / 2;
    scroll_.pending = .08_h;
    strip_->pos({scroll_.at, 0});
  }
  panelHolder_->visible(true);
  panelHolder_->stopActions();
  panelHolder_->run(engine::moveTo({0, .55_h}, .1f, engine::ease::backOut));
  panelOpen = true;
  smileyButton_->setOpacity(255);
  engine::fire(opened_);
}

void SmileyNode::closeSmileyPanel() {
  using namespace engine;
  if (disabled) return;
  panelHolder_->stopActions();
  panelHolder_->run(sequence(moveTo({0, .5_h + panelSprite_->box().h}, .1f, ease::backIn), call([this] { panelHolder_->visible(false); })));
  panelOpen = false;
  smileyButton_->setOpacity(120);
  fire(closed_);
}

void SmileyNode::toggle() {
  if (!ready()) return;
  if (panelOpen)
    closeSmileyPanel();
  else
    openSmileyPanel();
}

bool SmileyNode::touchBegan(const Touch& touch) {
  if (scroll_.held) return false;
  if (panelSprite_->box().contains(touch.in(*panelHolder_))) {
    scroll_.grab();
    return true;
  }
  if (panelOpen && touch.at.y > .35_h) closeSmileyPanel();  // not for touches further down, because the controls are there
  return false;
}

void SmileyNode::scrollUpdate(float dt) {
  if (disabled) return;
  scroll_.step(engine::frames(dt));
  strip_->pos({scroll_.at, 0});
}

void SmileyNode::send(int emote) {
  if (!ready() || !panelOpen || std::ranges::find(row_, emote) == row_.end()) return;
  Bridge::getInstance()->reportGAIEvent("Smiley Send", to_string(emote), "");
  if (std::exchange(missionPending, false)) DailyMissionManager::getInstance()->handleEvent(DailyMissionEventType::SendSmileys, 1);
  closeSmileyPanel();
  ++useCounts_[emote];
  engine::fire(selected_, emote);
  saveUseCounts();
}

void SmileyNode::sendAt(int position) {
  if (position >= 0 && position < int(row_.size())) send(row_[position]);
}

// ---- The button

void SmileyNode::buttonToLeft() { placeButton(true, 70_u); }  // below the settings button
void SmileyNode::buttonToRight() { placeButton(false, 124_u); }

void SmileyNode::placeButton(bool onLeft, float y) {
  if (disabled) return;
  buttonOnLeft = onLeft;
  smileyButton_->stopActions();
  smileyButton_->image->flip(!onLeft);
  smileyButton_->pos({buttonSide() * (.5_w - 8_u), y});
}

float SmileyNode::buttonSide() const { return buttonOnLeft ? -1 : 1; }

void SmileyNode::showButton() {
  if (disabled) return;
  smileyButton_->visible(true);
  slideTo(smileyButton_, buttonSide() * (.5_w - 8_u));
}

void SmileyNode::hideButton() {
  using namespace engine;
  if (disabled) return;
  slideTo(smileyButton_, buttonSide() * (.5_w + smileyButton_->size().x / 2));
  smileyButton_->run(sequence(delay(.1f), call([this] { smileyButton_->visible(false); })));
}

void SmileyNode::setButtonVisible(bool on) {
  if (!disabled) smileyButton_->visible(on);
}
