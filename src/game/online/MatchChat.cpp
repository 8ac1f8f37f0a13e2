#include "MatchChat.h"

#include <algorithm>

#include "Commands.h"
#include "core/Delegate.h"
#include "engine/Random.h"
#include "game/bot/OfflineAI.h"
#include "game/figure/PlayerActor.h"
#include "game/hud/HudParts.h"
#include "game/hud/ScoreBoard.h"
#include "game/hud/SmileyNode.h"
#include "game/page/Match.h"
#include "game/result/PopupGameEnd.h"
#include "game/search/PopupSearchMatch.h"
#include "ui/Make.h"
#include "ui/fields/MyTextField.h"

namespace {

constexpr int longestChatLine = 60;
constexpr float robotEmotesAfterMatch = 15;  // seconds

std::vector<int> robotEmotesFor(GameEndOutcome outcome) {
  switch (outcome) {
    case GameEndOutcome::Won:
      return {6, 5, 1, 4, 7};
    case GameEndOutcome::Lost:
      return {7, 5, 0, 2, 3, 8};
    case GameEndOutcome::Draw:
      return {7, 6, 5, 9};
    default:
      return {};
  }
}

}  // namespace

void MatchChat::step(float dt) {
  const MatchContext& context = match_.context;
  robotEmoteClock_ += dt;
  lateKeyTime_ -= dt;
  if (!context.matchOver) endSmileyTimer = 0;
  if (context.setup.robotMatch) letRobotEmote(dt);
  if (chatOpen && !takesLines()) cancelChat();
}

// ---- The line

bool MatchChat::takesLines() const {
  const MatchContext& context = match_.context;
  return match_.start.players.known() && !context.matchOver && !context.endShown;
}

void MatchChat::openChat() {
  SmileyNode& emotes = *match_.stage.smileyNode;
  if (chatOpen || emotes.disabled || !emotes.visible() || !takesLines()) return;
  if (!chatPanel) buildLine();
  if (emotes.panelOpen) emotes.closeSmileyPanel();
  chatOpen = true;
  chatPanel->visible(true);
  chatField->input->setString("");
  chatField->input->attachWithIME();
  showTyping(match_.context.mySide, true);
  sendMatchChat({{"typing", true}});
}

void MatchChat::buildLine() {
  const MatchStage& stage = match_.stage;
  const float height = .075_h, width = .75_h, gap = .015_h, buttonWidth = 3 * height;
  const float below = stage.uiRoot->toLocal(stage.scoreBoard->toScreen({0, stage.scoreBoard->shownBottom()})).y;
  const float y = below - gap - height / 2;
  chatPanel = stage.uiRoot->add<Node>({.z = 2001});
  // A click into the line must not buy the power beneath it.
  chatPanel->touchLevel(hudTouchLevel + 2);
  chatPanel->onTouch(
      {.began = [this](const engine::Touch& touch) { return chatField->touchRect.contains(touch.in(*chatField)); }, .swallow = true});

  chatField = chatPanel->add<MyTextField>({.at = {-(buttonWidth + gap) / 2, y}});
  chatField->asciiFilter = false;
  chatField->allowSpaces = true;
  chatField->maxLength = longestChatLine;
  chatField->cutToLength = true;
  chatField->setFormSize(width, height);
  chatField->input->setPlaceHolder(tr("Write a message"));
  chatField->alignLeft();
  chatField->setPriority(hudTouchLevel + 1);
  chatField->returnCallback = engine::guard(match_.alive, [this] { sendChat(); });
  chatField->detachCallback = engine::guard(match_.alive, [this] {
    if (chatOpen) cancelChat();
  });
  addButton(chatPanel, {.at = {(width + gap) / 2, y}, .height = height}, "button/blue-150x50.png", tr("Send"), [this] {
    if (chatOpen) sendChat();
  })->setPriority(hudTouchLevel - 2);
}

void MatchChat::sendChat() {
  const std::string text = trimmed(chatField->input->getString());
  if (text.empty()) return cancelChat();
  closeChat();
  showChat(match_.context.mySide, text);
  sendMatchChat({{"text", text}});
}

void MatchChat::closeChat() {
  if (!std::exchange(chatOpen, false)) return;
  chatPanel->visible(false);
  chatField->input->detachWithIME();
}

void MatchChat::cancelChat() {
  closeChat();
  showTyping(match_.context.mySide, false);
  sendMatchChat({{"typing", false}});
}

void MatchChat::kickOff() {
  if (!chatOpen) return;
  sendChat();
  lateKeyTime_ = 3;
}

bool MatchChat::keyCameLate() { return std::exchange(lateKeyTime_, 0) > 0; }

void MatchChat::sendMatchChat(const Body& body) {
  if (!match_.context.setup.localSimulation()) match_.link.tell(command::matchChat, body);
}

void MatchChat::chatReceived(const Json& message) {
  constexpr size_t longestShown = 400;  // bytes
  const int index = message.isInteger("side") ? message.number("side") : -1;
  if (index != 0 && index != 1) return;
  if (const std::string text = message.text("text"); !text.empty())
    showChat(index + 1, cut(text, longestShown));
  else if (message.has("typing"))
    showTyping(index + 1, message.flag("typing"));
  else if (message.isInteger("smiley") && match_.context.setup.spectating)
    showSmiley(message.number("smiley"), index == 0);
}

// ---- Bubbles

std::vector<MatchChat::Speaker> MatchChat::chatActors(int side) const {
  const bool mine = side == match_.context.mySide;
  std::vector<Speaker> speakers;
  if (!mine && match_.context.opponentGone) return speakers;
  if (const auto& screen = match_.search.popupSearchMatch) speakers.push_back({screen->figure(mine), !mine});
  if (match_.start.players.known()) speakers.push_back({match_.stage.player(side), side == 1});
  return speakers;
}

void MatchChat::showChat(int side, const std::string& text) {
  const float seconds = std::min(2 + .06f * float(characters(text).size()), 6.f);
  bool withSound = true;  // once, however many figures show it
  for (auto [figure, onLeft] : chatActors(side)) {
    figure->setChatText(text);
    figure->showSmiley(onLeft, seconds, false, withSound);
    withSound = false;
  }
}

void MatchChat::showTyping(int side, bool typing) {
  for (auto [figure, onLeft] : chatActors(side)) {
    if (typing) {
      figure->setChatTyping();
      figure->showSmiley(onLeft, 20, false, false);
    } else if (std::exchange(figure->typingBubble, false) && figure->hasSmiley()) {
      figure->hideSmiley();
    }
  }
}

// ---- Emotes

void MatchChat::sendSmiley(int emote) {
  SocketTCP* line = delegate()->matchSocket;
  if (line && !match_.context.setup.localSimulation()) tellBytes(command::emote, std::string(1, char(emote)), {.via = line});
  showSmiley(emote, true);
}

void MatchChat::showSmiley(int emote, bool mine) {
  constexpr float robotPause = 4;
  const MatchContext& context = match_.context;
  if (emote < 0 || emote >= emoteCount || SmileyNode::isDisabled(emote)) return;
  if (mine) {
    if (auto& computer = match_.computer.offlineAI) computer->smileyAnswerToPlayer(emote);
    match_.hints.hideArrow();
  } else {
    if (context.opponentGone || (context.setup.robotMatch && robotEmoteClock_ < robotPause)) return;
    robotEmoteClock_ = 0;
  }

  std::vector<Speaker> speakers = chatActors(mine ? context.mySide : context.opponentSide());
  if (const auto& result = match_.stage.popupGameEnd; result && result->popup->isOpen())
    speakers = {{mine ? result->ownFigure() : result->opponentFigure(), !mine}};
  for (auto [figure, onLeft] : speakers) {
    figure->setSmiley(emote);
    figure->showSmiley(onLeft, 1.5f, true, true);
  }
}

void MatchChat::offlineAISmiley(int emote, bool hesitates) {
  constexpr float midAir = -20;
  const MatchSetup& setup = match_.context.setup;
  if (setup.alone() || !delegate()->botMessages || endSmileyTimer > robotEmotesAfterMatch) return;
  if (match_.stage.opponent()->isInvisible()) return;
  if (const auto& computer = match_.computer.offlineAI; computer && (computer->silent || match_.stage.myPlayer()->body.y > midAir)) return;
  if (!hesitates) return showSmiley(emote, false);
  match_.after(float(2 + engine::roll(2)), [this, emote] {
    if (match_.context.setup.robotMatch && match_.context.allPlayersFetched) showSmiley(emote, false);
  });
}

// For the search screen and the result, because the computer opponent has emotes of its own only in play.
void MatchChat::letRobotEmote(float dt) {
  auto onceIn = [dt](float frames) { return engine::random01() * frames < engine::frames(dt); };
  const auto& result = match_.stage.popupGameEnd;
  if (match_.search.popupSearchMatch && match_.context.allPlayersFetched) {
    if (onceIn(2000)) offlineAISmiley(engine::pick({2, 9}, 2), false);
  } else if (result && result->popup->isOpen()) {
    endSmileyTimer += dt;
    if (onceIn(1000)) offlineAISmiley(engine::pick(robotEmotesFor(match_.end.record.outcome), -1), false);
  }
}
