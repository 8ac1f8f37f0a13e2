#include "FriendCounts.h"

#include "FriendManager.h"
#include "ui/Make.h"
#include "ui/lists/Rows.h"

using namespace engine;

namespace {
constexpr Color requestsInk{216, 255, 0};
}

FriendCounts::FriendCounts(std::function<void(FriendsTab)> tapped) {
  friends_ = initFriendTab(0, "friendsTab", "popup/friendsNew/friends-icon.png", [tapped] { tapped(FriendsTab::all); });
  requests_ = initFriendTab(1, "requestsTab", "popup/friendsNew/adduser.png", [tapped] { tapped(FriendsTab::requests); });
  requestBadge = requests_.button->holder->add<Label>({.at = requests_.count->pos(), .hidden = true, .name = "requestBadge"}, "-",
                                                      requests_.count->style());
  recolor(requestBadge, {255, 30, 45});
}

FriendCounts::Tab FriendCounts::initFriendTab(int place, const char* name, const char* icon, Fn tap) {
  auto* button = addButton(this, {.anchor = corner::bottomLeft, .height = .12_h, .name = name}, "popup/friendsNew/tabDeactive.png", tap);
  const Vec2 size = button->size();
  button->pos({float(place) * size.x, 0});
  button->holder->add<Sprite>({.at = {.2f * size.x, .48f * size.y}, .height = .1_h}, icon);
  auto* count = addText(button->holder, {.at = {.6f * size.x, .48f * size.y}}, "-",
                        look(18_u, ink::white, "forcetogrobold").plain().within(.35f * size.x));
  leanWhenPressed(button, {-.01_h, -.01_h});
  button->scale(Vec2{1, 0});
  button->run(sequence(delay(.05f * float(place)), scaleTo(1, .3f, ease::backOut)));
  return {button, count};
}

void FriendCounts::select(FriendsTab tab) {
  selected_ = tab;
  auto paint = [](const Tab& which, bool active, Color resting) {
    which.button->changeTexture(active ? "popup/friendsNew/tabActive.png" : "popup/friendsNew/tabDeactive.png");
    recolor(which.count, active ? Color{43, 47, 7} : resting);
  };
  paint(friends_, tab == FriendsTab::all, ink::white);
  paint(requests_, tab == FriendsTab::requests, requestsInk);
  updateBadge();
}

void FriendCounts::updateCounts() {
  auto* manager = FriendManager::getInstance();
  if (manager->knowsFriends()) friends_.count->text(to_string(manager->getTotalFriendCount()));
  manager->getFriendRequestCount(guard(alive, [this](int count) {
    requestCount = count;
    requests_.count->text(to_string(count));
    requestBadge->text(to_string(count));
    updateBadge();
  }));
}

void FriendCounts::updateBadge() {
  if (requestCount <= 0 || selected_ == FriendsTab::requests) {
    requestBadge->stopActions();
    requestBadge->visible(false);
  } else if (!requestBadge->visible() && selected_ != FriendsTab::search) {
    requestBadge->visible(true);
    requestBadge->run(forever(sequence(fadeTo(0, .4f), delay(.2f), fadeTo(255, .4f))));
  }
}

void leanWhenPressed(ButtonImage* button, Vec2 shift) {
  button->noPressScale = true;
  auto lean = [](ButtonImage* pressed, float scale, Vec2 to) {
    pressed->stopActions();
    pressed->run(together(scaleTo(scale, .1f), moveTo(to, .1f)));
  };
  button->onPress([lean, to = button->pos() + shift](ButtonImage* pressed) { lean(pressed, 1.1f, to); });
  button->onRelease([lean, home = button->pos()](ButtonImage* pressed) { lean(pressed, 1, home); });
}
