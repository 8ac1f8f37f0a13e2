// A member's text or smiley in a speech bubble.
#include <algorithm>
#include <charconv>

#include "CardParts.h"
#include "MessageNodeBase.h"
#include "teams/chat/MessageItem.h"

using namespace engine;

namespace {

class ChatNode : public MessageNodeBase {
 public:
  ChatNode(const ChatStruct& chat, const MessageDetail& detail, float availableWidth) {
    const bool own = detail.alignment == MessageAlignment::own;
    const bool written = chat.type == ChatStruct::text;
    const TeamMember& sender = detail.playerInfo;
    const float left = .015_h + (own ? 0 : tailWidth());
    const Vec2 avatar{left + .05_h, -.065_h};
    addHeadTile(card, avatar, sender, own ? "popup/team/blue-bg.png" : "popup/team/green-bg.png");
    addRoleMark(card, avatar - Vec2{.035_h, .03_h}, sender);
    const Label* name = addText(card, {.at = {left + .12_h, -.015_h}, .anchor = corner::topLeft}, sender.userName,
                                cardLook(.035_h, own ? ink::gold : ink::cardBlue).within(.25_h));
    const float nameBottom = name->pos().y - name->lineHeight();

    Node* said = written ? addWriting(chat.value, .6f * availableWidth - tailWidth()) : addSmiley(chat.value);
    maxWidth = std::max(.6_h, said->box().w + tailWidth() + .165_h);
    maxHeight = std::max(.13_h, said->box().h - nameBottom + .033_h);
    said->pos({written ? name->pos().x : left + (maxWidth - said->box().w) / 2, nameBottom - .01_h});

    addMessageAge(card, {left + maxWidth - .07_h, nameBottom}, detail);
    createBackgroundWithParts(own ? Bubble::own : Bubble::others);
    avatarButton_ = addTapArea(card, {left, -.115_h, name->box().w + .12_h, .1_h});
    enlarge(1.2f);
  }
  ButtonImage* firstButton() const override { return avatarButton_; }

 private:
  Node* addWriting(const std::string& text, float widest) {
    Label* label = addText(card, {.anchor = corner::topLeft}, text, {.size = .04_h * getSceneScale(), .color = ink::cardText});
    wrapAt(label, widest);
    return label;
  }
  Node* addSmiley(const std::string& number) {
    constexpr int lastSmiley = 20;
    int smiley = 0;
    std::from_chars(number.data(), number.data() + number.size(), smiley);
    smiley = std::clamp(smiley, 1, lastSmiley);
    return card->add<Sprite>({.anchor = corner::topLeft, .height = 40_u, .name = "smiley"}, sformat("popup/team/smiley/%i.png", smiley));
  }

  ButtonImage* avatarButton_ = nullptr;
};

}  // namespace

MessageNodeBase* addCard(Node* in, const ChatStruct& body, const MessageDetail& detail, float width) {
  return in->add<ChatNode>(body, detail, width);
}
