#include "FriendNode.h"

#include <algorithm>

#include "Api.h"
#include "account/links/Api.h"
#include "core/AudioManager.h"
#include "core/ShaderManager.h"
#include "game/figure/Api.h"
#include "progress/missions/Api.h"
#include "social/profile/Api.h"
#include "ui/Make.h"
#include "ui/popups/Dialogs.h"

using namespace engine;

namespace {

const char* plateFor(const Friend& who, FriendRole role) {
  if (role == FriendRole::searchResult && !who.isFriend) return "popup/friendsNew/addUserBg.png";
  if (role != FriendRole::searchResult && who.isFacebookFriend) return "popup/friendsNew/friend-facebook-bg.png";
  return "popup/friendsNew/friend-user-bg.png";
}

void makeCircularPhoto(Sprite* photo) {
  photo->shader(ShaderManager::getOrCreateGlProgram("circleshader", "circle"));
  photo->uniform("u_radius", .46f);
}

// Now and then frees the photos of rows that have scrolled away.
void countPhoto() {
  static int photos = 0;
  if (++photos % 30 == 0) dropUnusedTextures();
}

void sendOutcome(const FriendEntry& entry) {
  using enum FriendEntry::Outcome;
  auto* friends = FriendManager::getInstance();
  const std::string& id = entry.who.id;
  switch (entry.outcome) {
    case removed:
      sound("delete.wav");
      friends->removeFriend(id);
      break;
    case accepted:
      sound("correct.wav");
      friends->approveFriendRequest(id);
      break;
    case rejected:
      friends->disapproveFriendRequest(id);
      break;
    case added:
      friends->addFriend(id);
      break;
    case open:
      break;
  }
  updateFriendCounts();
  if (entry.outcome == accepted || entry.outcome == added)
    DailyMissionManager::getInstance()->handleEvent(DailyMissionEventType::AddFriends, 1);
}

}  // namespace

FriendNode::FriendNode(std::shared_ptr<FriendEntry> entry, FriendRole role) : entry_(std::move(entry)), contentNode(add<Node>()) {
  const Friend& who = entry_->who;
  name("friend " + who.username);
  plate_ = contentNode->add<Sprite>({.anchor = corner::left, .width = .44_w, .height = height()}, plateFor(who, role))->box();
  const Label* shownName = who.isFacebookFriend ? initFacebookFriend(role == FriendRole::searchResult) : initNormalFriend();
  if (who.online) setOnlineStatus(*shownName);
  addRowButton();
  if (role == FriendRole::deletable) showDelete(true, false);
  if (role == FriendRole::request) initRequestButtons();
  if (role == FriendRole::searchResult && !who.isFriend) initAddUser();
  fadeNode();
}

Label* FriendNode::initNormalFriend() {
  const Rect frame = contentNode->add<Sprite>({.anchor = corner::left, .height = plate_.h}, "popup/friendsNew/avatar-bg.png")->box();
  addHeadFigure(contentNode, &entry_->who.style, .85f * frame.h, frame.center());
  return addName(0, .45f, ink::gold);
}

Label* FriendNode::initFacebookFriend(bool searchLayout) {
  auto* photo = contentNode->add<Sprite>();
  const Rect frame = contentNode->add<Sprite>({.anchor = corner::left, .height = plate_.h}, "popup/friendsNew/fb-frame.png")->box();
  photo->pos({frame.center().x - .05f * frame.w, 0});
  const auto show = [photo, frame](const std::string& path) {
    photo->picture(path);
    photo->name("photo");
    photo->fitHeight(frame.h);
    makeCircularPhoto(photo);
    countPhoto();
  };
  FacebookManager::getInstance()->getProfilePicture(entry_->who.facebookId, guard(alive, show));

  if (searchLayout) return addName(0, .45f, ink::gold);
  Label* shown = addName(.2f, .35f, {132, 172, 243});
  addText(contentNode, {.at = {shown->pos().x, -.2f * plate_.h}, .anchor = corner::left}, entry_->who.facebookName,
          look(.25f * plate_.h, ink::white, "").within(.5f * plate_.w));
  return shown;
}

Label* FriendNode::addName(float y, float size, Color color) {
  return addText(contentNode, {.at = {.5f * plate_.h + .11f * plate_.w, y * plate_.h}, .anchor = corner::left}, entry_->who.username,
                 look(size * plate_.h, color, "forcetogrobold").within(.46f * plate_.w));
}

void FriendNode::setOnlineStatus(const Label& shownName) {
  const Vec2 at{shownName.box().right() + .13f * plate_.h, shownName.pos().y};
  addPresenceDot(contentNode, at, .36f * plate_.h, entry_->who.busy);
}

void addPresenceDot(Node* in, Vec2 left, float height, bool busy) {
  auto* dot = in->add<Sprite>({.at = left, .anchor = corner::left, .height = height, .name = busy ? "busy" : "online"},
                              busy ? "popup/friendsNew/busy.png" : "popup/friendsNew/online.png");
  dot->run(forever(sequence(delay(.75f), fadeTo(150, .5f), delay(.75f), fadeTo(255, 0))));
}

void FriendNode::addRowButton() {
  auto* button = addButton(this, {.anchor = corner::left, .width = .65f * plate_.w, .height = .8f * plate_.h}, "nothing.png",
                           [id = entry_->who.id] { showUserProfile(id); });
  button->onPress([this](ButtonImage*) { contentNode->run(together(scaleTo({1.05f, 1.1f}, .1f), moveTo({-.025f * plate_.w, 0}, .1f))); });
  button->onRelease([this](ButtonImage*) {
    contentNode->stopActions();
    contentNode->run(together(scaleTo(1, .1f), moveTo({}, .1f)));
  });
}

void FriendNode::showDelete(bool show, bool animate) {
  if (faded() || show == bool(deleteButton)) return;
  if (!show) {
    ButtonImage* going = std::exchange(deleteButton, nullptr);
    going->disable();
    going->run(sequence(scaleTo(0, animate ? .1f : 0), removeSelf()));
    return;
  }
  const Place place{.at = {.9f * plate_.w, 0}, .height = .725f * plate_.h, .name = "delete"};
  deleteButton = addButton(contentNode, place, "popup/friendsNew/delete.png", [this] {
    confirm(
        {.title = tr("Remove From Friends"), .message = tr("Are you sure you want to remove %s from your friends?", entry_->who.username)},
        action(Outcome::removed));
  });
  if (!animate) return;
  deleteButton->scale(0);
  deleteButton->run(scaleTo(1, .1f));
}

void FriendNode::initRequestButtons() {
  rejectButton_ = addButton(contentNode, {.at = {.92f * plate_.w, 0}, .height = .7f * plate_.h, .name = "reject"},
                            "popup/friendsNew/reject.png", action(Outcome::rejected));
  acceptButton_ = addButton(contentNode, {.at = {.77f * plate_.w, 0}, .height = .7f * plate_.h, .name = "accept"},
                            "popup/friendsNew/accept.png", action(Outcome::accepted));
  acceptButton_->noTapSound = true;
}

void FriendNode::initAddUser() {
  const Place place{.at = {.9f * plate_.w, 0}, .height = .7f * plate_.h, .name = "add"};
  addButton_ = addButton(contentNode, place, "popup/friendsNew/addUserMini.png",
                         [this] { confirmAddFriend(entry_->who.username, action(Outcome::added)); });
}

// The action keeps the entry alive, because its row may be gone by the time the player has confirmed.
Fn FriendNode::action(Outcome outcome) {
  return [entry = entry_, row = Weak<FriendNode>(this), outcome] {
    if (entry->outcome != Outcome::open) return;
    entry->outcome = outcome;
    if (row) row->fadeNode();
    sendOutcome(*entry);
  };
}

void FriendNode::fadeNode() {
  if (!faded()) return;
  const Outcome outcome = entry_->outcome;
  auto fade = [](ButtonImage* button, bool stays) {
    if (!button) return;
    button->image->tint({100, 100, 100});
    button->disable();
    button->visible(stays);
  };
  fade(addButton_, outcome != Outcome::added);
  fade(deleteButton, false);
  fade(acceptButton_, outcome != Outcome::rejected);
  fade(rejectButton_, outcome != Outcome::accepted);
  if (outcome != Outcome::open && outcome != Outcome::added) setCascadeOpacity(contentNode, 150);
}

void confirmAddFriend(const std::string& username, Fn yes) {
  confirm({.title = tr("Add As Friend"), .message = tr("Are you sure you want to add %s as a friend?", username)}, std::move(yes));
}
