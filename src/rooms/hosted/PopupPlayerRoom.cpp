#include "PopupPlayerRoom.h"

#include <algorithm>

#include "Api.h"
#include "core/Ask.h"
#include "core/AudioManager.h"
#include "core/GameManager.h"
#include "core/LocalizationManager.h"
#include "engine/Clock.h"
#include "game/figure/Api.h"
#include "ui/ClipShape.h"
#include "ui/Make.h"
#include "ui/fields/MyTextField.h"
#include "ui/popups/Dialogs.h"

namespace {

constexpr Color goodNews{120, 230, 90}, badNews{255, 120, 90};
constexpr const char* greenKey = "button/green-150x50.png";
constexpr const char* orangeKey = "button/orange-150x50.png";
constexpr const char* blueKey = "button/blue-150x50.png";

float keyHeight() { return .068_h; }

ButtonImageWithText* addKey(Node* in, Vec2 at, const char* picture, const char* words, Fn tap, float height = keyHeight()) {
  auto* button = addButton(in, {.at = at, .height = height, .name = words}, picture, tr(words), std::move(tap));
  button->labelFitH(.42f * height);
  button->label->maxWidth(.85f * button->size().x);
  return button;
}

Color colorOf(const ChatLine& line) {
  switch (line.kind) {
    case ChatLine::Chat:
      return line.mine ? Color{255, 220, 90} : ink::white;
    case ChatLine::Left:
      return badNews;
    case ChatLine::Result:
      return ink::gold;
    default:
      return goodNews;
  }
}

}  // namespace

void openPlayerRoom() { openPopup<PopupPlayerRoom>(); }

void PopupPlayerRoom::build() {
  addFrame();
  addChatArea();
  for (const ChatLine& line : state.lines) addChat(line);
  content()->scale(std::min(1.09f, .96_w / (panelSize.x + 30_u)));

  state.onChanged.connect(alive, [this] { show(); });
  state.onChat.connect(alive, [this](const ChatLine& line) {
    addChat(line);
    soundFor(line);
  });
  show();
  // The request ends with the screen, because a late reply would bring back a room that the player has left.
  ask(alive, command::currentRoom, Body::literal("{}"), [this, asked = drawnRoom_](const Reply& reply) {
    if (drawnRoom_ != asked) return;  // a push has brought newer data meanwhile
    PlayerRooms::getInstance()->takeRoom(reply);
    state.onChanged.emit();
  });
}

void PopupPlayerRoom::addFrame() {
  auto* ground = content()->add<Sprite>({.z = -5, .height = .82_h}, "popup/team/smiley-bg.png");
  ground->scale(ground->scale() * Vec2{1.15f, 1});
  panelSize = {ground->box().w, ground->box().h};
  content()->add<Sprite>({.z = 100}, "popup/selectCountry/bgBorder.png")->scale(ground->scale());
  content()->add<Sprite>({.at = {0, panelSize.y / 2}, .z = -1, .anchor = engine::corner::top, .width = panelSize.x, .height = .18_h},
                         "popup/taraftar/topBg.png");
  addButton(content(), {.at = panelSize / 2 - Vec2{10_u, 12_u}, .z = 105, .height = 47_u, .name = "close"}, "button/close.png",
            [this] { leave(); });
}

void PopupPlayerRoom::addChatArea() {
  const float left = .02_h;
  const float right = panelSize.x / 2 - .05_h;
  const float top = panelSize.y / 2 - .205_h;
  const float bottom = -panelSize.y / 2 + .135_h;
  const Vec2 size{right - left, top - bottom};
  const Vec2 middle{(left + right) / 2, (top + bottom) / 2};
  content()->add<Box>({.at = middle, .z = -2, .anchor = engine::corner::center}, Color{0, 0, 0, 90}, size);
  chatList = content()->add<CustomScrollNode>({.at = middle, .z = -1})->init(clipShape(size.x, size.y));

  const float fieldWidth = size.x - 3 * keyHeight() - .015_h;
  messageField = content()->add<MyTextField>({.at = {left + fieldWidth / 2, bottomLine()}, .name = "message"});
  messageField->asciiFilter = false;
  messageField->allowSpaces = true;
  messageField->maxLength = 120;
  messageField->cutToLength = true;
  messageField->returnCallback = [this] { send(); };
  messageField->setFormSize(fieldWidth, .06_h);
  messageField->input->setPlaceHolder(tr("Write a message"));
  messageField->alignLeft();
  addKey(content(), {right - 1.5f * keyHeight(), bottomLine()}, blueKey, "Send", [this] { send(); });
}

// ---- The room

void PopupPlayerRoom::show() {
  if (!state.inRoom()) {
    close();
    DialogSimpleAlert::show(tr("Info"), tr(state.kicked ? "You were kicked from the room." : "You are no longer in the room."));
    return;
  }
  const Json& room = state.room();
  if (room.dump() == drawnRoom_) return;  // a new panel would drop the button that is being pressed
  drawnRoom_ = room.dump();
  if (panel) panel->remove();
  panel = content()->add<Node>();

  const bool ready = room.flag("ready");
  const bool wasSeenUnready = lastReady && !*lastReady;
  if (ready && wasSeenUnready) sound("correct.wav");
  lastReady = ready;
  showTitle(room);
  showSeat(room, Seat::owner);
  showSeat(room, Seat::guest);
  addText(panel, {.at = betweenSeats()}, "VS", look(.05_h));
  showSeries(room);
  showButtons(room);
}

Vec2 PopupPlayerRoom::betweenSeats() const { return {(-panelSize.x / 2 + .025_h) / 2, panelSize.y / 2 - .36_h}; }

void PopupPlayerRoom::showTitle(const Json& room) {
  Vec2 at{-panelSize.x / 2 + .055_h, panelSize.y / 2 - .1_h};
  if (room.flag("locked")) {
    panel->add<Sprite>({.at = at + Vec2{.02_h, 0}, .height = .05_h, .name = "lock"}, "popup/team/lock.png");
    at.x += .05_h;
  }
  addText(panel, {.at = at, .anchor = engine::corner::left}, room.text("name"), look(.065_h, ink::gold).within(.6f * panelSize.x));
}

void PopupPlayerRoom::showSeat(const Json& room, Seat seat) {
  const bool guest = seat == Seat::guest;
  const bool own = state.owner() != guest;
  const Json player = room.object(guest ? "guest" : "owner");
  Node* place = panel->add<Node>({.at = betweenSeats() + Vec2{guest ? .19_h : -.19_h, 0}});
  if (!player.isObject()) {
    addMessage(place, {}, tr("Waiting for an opponent..."), .032_h, {.26_h, .16_h})->opacity(170);
    return;
  }

  auto* plate = place->add<Sprite>({.height = .165_h}, own ? "popup/team/green-bg.png" : "popup/team/red-bg.png");
  const Json outfit = player.object("preferences");
  const FPlayerStyle style = GameManager::createStyleFromJSON(outfit);
  addHeadFigure(place, outfit.isObject() ? &style : nullptr, .76f * plate->box().w, {}, guest, player.text("username"))
      ->name(guest ? "guestHead" : "ownerHead");
  addText(place, {.at = {0, -.11_h}}, player.text("username"), look(.04_h, ink::gold).within(.26_h));
  if (const std::string country = player.text("country"); !country.empty())
    place->add<Sprite>({.at = {0, -.16_h}, .height = .04_h}, GameManager::getCountryTexture(country));

  const auto addStanding = [place](const char* words, Color color) {
    addText(place, {.at = {0, .12_h}}, tr(words), look(.032_h, color).within(.28_h));
  };
  if (!guest) return addStanding("Owner", {255, 210, 60});
  if (room.flag("ready"))
    addStanding("Ready", goodNews);
  else
    addStanding("Not ready", badNews);
  const auto kick = [] { PlayerRooms::getInstance()->kickGuest(); };
  if (state.owner() && !room.flag("playing")) addKey(place, {0, -.23_h}, orangeKey, "Kick", kick, .058_h);
}

void PopupPlayerRoom::showSeries(const Json& room) {
  const std::vector<Json> wins = room.array("series");
  if (room.number("rules.matches") <= 1 || wins.size() != 2) return;
  addText(panel, {.at = betweenSeats() - Vec2{0, .06_h}}, sformat("%i - %i", wins[0].number(""), wins[1].number("")),
          look(.045_h, ink::gold).within(.16_h));
}

void PopupPlayerRoom::showButtons(const Json& room) {
  const Vec2 middle{betweenSeats().x, bottomLine()};
  const Vec2 next{3 * keyHeight() + .011_h, 0};
  const bool ready = room.flag("ready");
  addKey(panel, middle - next, orangeKey, "Leave", [this] { leave(); });
  addKey(panel, middle, blueKey, "Settings", [] { openRoomSettings(RoomSettingsMode::edit); });
  if (!state.owner()) {
    addKey(panel, middle + next, ready ? orangeKey : greenKey, ready ? "Not Ready" : "Ready",
           [ready] { PlayerRooms::getInstance()->setReady(!ready); });
  } else if (ready && room.isObject("guest")) {
    addKey(panel, middle + next, greenKey, "Start", [this] { start(); });
  } else {
    addKey(panel, middle + next, orangeKey, "Start", [] {
      DialogSimpleAlert::show(tr("Info"), tr("Your opponent is not ready."));
    })->image->opacity(120);
  }
}

// The match itself comes by a push, which closes this screen.
void PopupPlayerRoom::start() {
  auto answered = [](const Reply& reply) {
    if (reply.silent || !reply.error.empty()) refused(reply, tr("Info"));
  };
  ask(alive, command::startRoomMatch, Body::literal("{}"), answered, {.once = true});
}

void PopupPlayerRoom::leave() {
  PlayerRooms::getInstance()->leave();
  close();
}

// ---- The chat

void PopupPlayerRoom::addChat(const ChatLine& line) {
  constexpr size_t mostLabels = 100;
  const float width = .95f * chatList->viewWidth;
  const float gap = .008_h;
  const float margin = chatList->viewHeight / 2 - .01_h;
  Node* lines = chatList->content;
  const bool atNewest = lines->pos().y >= chatList->maxY - .02_h || lines->children().empty();
  // With these marks, the name at the beginning doesn't decide whether the line runs from right to left.
  const char* direction = LocalizationManager::getInstance()->arabic ? "\u200f" : "";
  const std::string text = line.kind == ChatLine::Chat ? "\u2068" + line.username + "\u2069: " + line.text : direction + line.text;
  const TextStyle letters =
      look(.032_h, colorOf(line)).shaded({0, 0, 0, 120}, {.002_h, -.002_h}).boxed({width, 0}, engine::Align::Start, engine::Align::Start);
  chatHeight += gap;
  const Label* label = addText(lines, {.at = {-width / 2, -chatHeight}, .anchor = engine::corner::topLeft}, text, letters);
  chatHeight += label->size().y;
  if (lines->children().size() > mostLabels) lines->children().front()->remove();

  const float oldest = -lines->children().front()->pos().y - gap;
  chatList->maxY = chatHeight - margin;
  chatList->minY = std::min(oldest + margin, chatList->maxY);
  if (atNewest) lines->pos({0, chatList->maxY});
}

void PopupPlayerRoom::soundFor(const ChatLine& line) {
  if (line.kind == ChatLine::Joined) sound("popupOpen.wav");
  if (line.kind == ChatLine::Left) sound("delete.wav");
  if (line.kind != ChatLine::Chat || engine::seconds() - lastChatSoundTime <= .4) return;
  lastChatSoundTime = engine::seconds();
  sound("smileyOpen.wav");
}

void PopupPlayerRoom::send() {
  const std::string text = trimmed(messageField->input->getString());
  if (text.empty()) return;
  PlayerRooms::getInstance()->say(text);
  messageField->input->setString("");
  messageField->updateCursor();
}
