#include "WallEntryRow.h"

#include <algorithm>

#include "PopupSelectSmiley.h"
#include "WallNode.h"
#include "core/Ask.h"
#include "core/Bridge.h"
#include "core/Delegate.h"
#include "core/LocalizationManager.h"
#include "core/UserSettings.h"
#include "engine/Clock.h"
#include "game/request/Api.h"
#include "teams/chat/Api.h"
#include "teams/chat/ChatHandler.h"
#include "teams/service/Api.h"
#include "ui/Effects.h"
#include "ui/fields/GenericTextField.h"

using namespace engine;

namespace {

constexpr float smileyPause = 2;  // seconds
constexpr float invitationPause = 10;

void rest(ButtonImage* button, float seconds) {
  button->onPressFilter([until = Deadline::in(seconds)](ButtonImage*) { return until.left() <= 0; });
  button->image->tint({100, 100, 100});
  button->stopActions();
  button->run(sequence(delay(seconds), call([button] { button->image->tint(ink::white); })));
}

MessageDetail ownHeader(MessageKind kind, MessageAlignment alignment) {
  const UserSettings& user = *UserSettings::getInstance();
  const TeamMember me{.userName = user.getUsername(),
                      .style = user.getStyle(),
                      .userId = user.getUserID(),
                      .role = TeamManager::getInstance()->getMyRole(),
                      .supporters = kind == MessageKind::matchRequest ? user.getSupporters() : 0};
  return {.playerInfo = me, .sendTimestamp = 100, .alignment = alignment, .messageType = kind};  // the server's time replaces it
}

void sendToWall(const MessageItemBase& item, std::function<void(bool taken)> done) {
  TeamManager::getInstance()->getChatHandler()->sendMessage(item.seriliazeJson(), std::move(done));
}

}  // namespace

WallEntryRow::WallEntryRow(WallNode& list) : list_(list), leftToRight_(!LocalizationManager::getInstance()->arabic) {
  const float width = .75f * list.viewWidth;
  const float height = .105_h;
  area_ = {.08f * list.viewWidth - width / 2, -.44_h - height / 2, width, height};
  textArea_ = add<Sprite>({.at = {area_.center().x, area_.y}, .anchor = corner::bottom}, "popup/team/text-area1.png");
  addField();
  addButtons();
  fitToText();
  list.setDisabledSpaceFromBottom(area_.top() - (list.pos().y - list.viewHeight / 2));
  list.onScrollBegin([this](CustomScrollNode*) { slide(true); });
  list.onScrollEnd([this](CustomScrollNode*) { slide(false); });
}

void WallEntryRow::addField() {
  const TextStyle style{.size = .04_h * getSceneScale(), .color = {0, 0, 0}};
  const float left = area_.x + .04_h;
  const float right = area_.right() - .12_h;
  const float y = area_.center().y;
  if (leftToRight_) {
    messageLabel_ = addText(this, {.at = {left, y}, .anchor = corner::left}, tr("Enter Your Message"),
                            style.boxed({right - left, 0}, Align::Start, Align::Center));
    caretLabel_ = addText(this, {.hidden = true}, "l", style);
    fx::pulse(caretLabel_, 30, 150, .3f);
    caretLabel_->visible(false);
  } else {
    messageLabel_ = addText(this, {.at = {right, y}, .anchor = corner::right}, tr("Enter Your Message"), style.within(right - left));
  }
  messageLabel_->opacity(150);

  messageField_ = add<GenericTextField>({.name = "messageField"})->init(messageLabel_, {area_.x, area_.y, right - area_.x, area_.h});
  messageField_->asciiFilter = false;
  messageField_->ownCaret = leftToRight_;
  messageField_->maxLength = leftToRight_ ? 125 : 75;
  messageField_->input->onReturn = [this] { sendTapped(); };
  messageField_->onTyped([this] {
    fitToText();
    if (!list_.atEnd) list_.scrollToBottom();  // brings the row back, because a list that is scrolled up hides it
  });
  messageField_->onKeyBoardShown([this] {
    if (keyboardOnScreen) list_.disableScrolling();
  });
  messageField_->onKeyBoardDismissed([this] {
    if (visible() && !messageField_->input->isAttached()) list_.enableScrolling();
    fitToText();
  });
}

void WallEntryRow::addButtons() {
  const float s = getSceneScale();
  const float y = area_.center().y;
  sendButton_ = addButton(this, {.at = {area_.right() - .06_h, y}, .height = 25_u * s, .name = "send"}, "popup/team/send-gray.png",
                          [this] { sendTapped(); });
  sendButton_->extraHitNode = sendButton_->add<Node>({.at = {.02_h, -.01_h}, .anchor = corner::center});
  sendButton_->extraHitNode->size({50_u, 50_u});

  const float size = std::min(36_u, .076_w);
  smileyButton_ = addButton(this, {.at = {-.42_w, y}, .height = size, .name = "smileys"}, "popup/team/smiley-but.png",
                            [this] { openPopup<PopupSelectSmiley>(guard(alive, [this](int number) { sendSmiley(number); })); });
  actionButton_ =
      addButton(this, {.at = {-.34_w, y}, .height = size, .name = "invitation"}, "popup/team/action.png", [this] { startInvitation(); });
  const double sinceLast = secondsSince(TeamManager::getInstance()->lastMatchInviteTime);
  if (sinceLast < invitationPause) rest(actionButton_, invitationPause - float(sinceLast));
}

void WallEntryRow::showLoading(bool loading) {
  visible(!loading);
  if (!loading) return slide(false);
  messageField_->input->detachWithIME();
  openField();
  stopActions();
  pos({0, -.14_h});
}

void WallEntryRow::slide(bool away) {
  list_.atEnd = !away;
  stopActions();
  run(away ? moveTo({0, -.14_h - (textArea_->box().h - area_.h)}, .3f, ease::sineOut) : moveTo({}, .3f, ease::sineIn));
  list_.arrowLayer->stopActions();
  list_.arrowLayer->run(moveTo({0, away ? -.11_h : 0}, .3f, ease::sineOut));
}

// ---- Typing

void WallEntryRow::fitToText() {
  const int lines = std::max(1, messageLabel_->lines());
  const float height = area_.h + float(lines - 1) * messageLabel_->lineHeight();
  const float middle = area_.y + height / 2;
  textArea_->picture(sformat("popup/team/text-area%i.png", std::min(lines, 3)));
  textArea_->stretch(area_.w, height);
  for (Node* part : std::initializer_list<Node*>{sendButton_, messageLabel_, messageField_}) part->pos({part->pos().x, middle});
  messageField_->touchRect.h = height;
  showSendReady(!sendingMessage_ && !messageField_->getText().empty());
  if (!caretLabel_) return;
  caretLabel_->pos(messageLabel_->pos() + messageLabel_->caret(int(messageField_->input->cursor())) + Vec2{.003_h, 0});
  caretLabel_->visible(messageField_->input->isAttached() && !sendingMessage_);
}

void WallEntryRow::showSendReady(bool ready) { sendButton_->setTexture(ready ? "popup/team/send-green.png" : "popup/team/send-gray.png"); }

void WallEntryRow::sendTapped() {
  if (messageField_->getText().empty()) return fx::refuse(messageLabel_);
  if (std::exchange(sendingMessage_, true)) return;
  after(sending_, .1f, [this] { sendText(); });
}

void WallEntryRow::sendText() {
  const std::string text = messageField_->getText();
  if (text.empty()) return openField();
  messageField_->setTouchEnabled(false);
  fitToText();
  messageLabel_->opacity(100);
  const ChatItemClass item(ownHeader(MessageKind::chat, MessageAlignment::own), {BlacklistManager::getInstance()->filterMessage(text)});
  const auto answered = [this, sent = messageField_->input->getString()](bool taken) {
    if (taken) clearSent(sent);
    openField();
  };
  sendToWall(item, guard(sending_, answered));
}

// Keeps what was typed since, because after the return key the keyboard stays open for the next message.
void WallEntryRow::clearSent(const std::string& sent) {
  const std::string typed = messageField_->input->getString();
  messageField_->clear();
  if (typed == sent || !typed.starts_with(sent)) return;
  messageField_->input->setString(typed.substr(sent.size()));
  messageField_->updateCursor();
}

void WallEntryRow::openField() {
  sending_.renew();
  sendingMessage_ = false;
  messageField_->setTouchEnabled(true);
  if (!messageField_->getText().empty()) messageLabel_->opacity(255);
  fitToText();
}

// ---- Smileys and invitations

void WallEntryRow::sendSmiley(int number) {
  Bridge::getInstance()->reportGAIEvent("Team", "Smiley", to_string(number));
  rest(smileyButton_, smileyPause);
  const ChatItemClass smiley(ownHeader(MessageKind::chat, MessageAlignment::own), {to_string(number), ChatStruct::smiley});
  sendToWall(smiley, guard(alive, [](bool taken) {
               if (!taken) refused({}, tr("Info"));
             }));
}

void WallEntryRow::startInvitation() {
  openTeamMatchRequest(guard(alive, [this](int bet) { sendInvitation(bet); }));
}

void WallEntryRow::sendInvitation(int bet) {
  Bridge::getInstance()->reportGAIEvent("Team", "Game Created", "");
  TeamManager::getInstance()->lastMatchInviteTime = wholeEpochSeconds();
  rest(actionButton_, invitationPause);
  const std::string invitation =
      MatchRequestItemClass(ownHeader(MessageKind::matchRequest, MessageAlignment::centre), {bet}).seriliazeJson();
  list_.sentInvitation = Json::parse(invitation).real("messageDetail.messageId");
  const auto answered = [this](bool taken) {
    if (taken || !list_.removeLastMatchRequest()) return;
    delegate()->cancelMatchRequest();  // the lobby has the request already, but its card never reached the wall
    TeamManager::getInstance()->lastMatchInviteTime = 0;
    rest(actionButton_, 0);
    refused({}, tr("Info"));
  };
  TeamManager::getInstance()->getChatHandler()->sendMessage(invitation, guard(alive, answered));
}
