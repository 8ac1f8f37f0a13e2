#include "PopupFriendsNew.h"

#include "Api.h"
#include "account/consent/Api.h"
#include "account/links/Api.h"
#include "core/Ask.h"
#include "core/Bridge.h"
#include "core/Delegate.h"
#include "ui/Make.h"
#include "ui/ParallaxBackground.h"

using namespace engine;

namespace {

void addNoticeText(Node* in, float y, std::string text) {
  auto* label = addText(in, {.at = {0, y}}, std::move(text), look(.055_h).within(.85_w));
  label->opacity(180);
  label->scale(Vec2{1, 0});
  label->run(scaleTo(1, .2f));
}

}  // namespace

PopupBase* FriendManager::openFriendPopup(bool onRequests) {
  if (!delegate()->featureOn("social")) return nullptr;
  auto* consent = UserConsentManager::getInstance();
  if (consent->didUserGrantPermission()) return openPopup<PopupFriendsNew>(onRequests);
  consent->showPermissionPopup([consent, onRequests] {
    if (consent->didUserGrantPermission()) openFriendPopup(onRequests);
  });
  return nullptr;
}

void updateFriendCounts() {
  if (auto* screen = PopupFriendsNew::getActivePopup()) screen->updateCounts();
}

void PopupFriendsNew::setUp(bool onRequests) {
  popup->fullScreen = true;
  currentTab = onRequests ? FriendsTab::requests : FriendsTab::all;
}

void PopupFriendsNew::build() {
  Bridge::getInstance()->reportGAIPageView("Friends");
  for (const char* name : {"friend-user-bg", "avatar-bg", "online", "friend-facebook-bg", "fb-frame", "delete", "reject", "accept",
                           "addUserBg", "addUserMini"})
    rowPictures_.push_back(texture(sformat("popup/friendsNew/%s.png", name)));

  content()->add<ParallaxBackground>({.z = -1})->setup("popup/friendsNew/background.jpg");
  const Rect frame{-.485_w, -.48_h, .97_w, .83_h};
  auto* ground = content()->add<Sprite>({.at = frame.center(), .width = frame.w, .height = frame.h}, "popup/team/wall-bg.png");
  ground->opacity(0);
  ground->run(sequence(delay(.05f), fadeTo(200, .23f, ease::sineIn)));
  list_ = content()->add<FriendListNode>({.at = frame.center()}, Vec2{frame.w, frame.h - 4_u});
  list_->onInvite = [this] { connectFacebook(); };
  notice_ = content()->add<Node>({.at = frame.center()});
  spinner_ = content()->add<Sprite>({.at = frame.center(), .height = .2_h, .name = "spinner"}, "loading.png");
  spinner_->run(forever(turnBy(600, 1)));

  const float narrow = getSceneScale() * getSceneScale();
  counts_ = content()->add<FriendCounts>({.at = {frame.x + 12_u, frame.top()}, .scale = narrow}, [this](FriendsTab tab) { showTab(tab); });
  const Place corner{.at = {.5_w - 30_u, .5_h - 25_u}, .height = 41_u, .name = "close"};
  const ButtonImage* closeButton = addButton(content(), corner, "button/close.png", [this] { close(); });
  initUpperBar(*closeButton);
  showTab(currentTab);
  updateCounts();
  onPush(alive, command::friendRequested, [this](const Reply&) {
    if (currentTab != FriendsTab::requests) return;
    if (list_->empty()) return showTab(currentTab);  // also removes the text that there are no requests
    FriendManager::getInstance()->getFriendRequests(guard(tabLife_, [this](const auto& waiting, bool) { list_->addRequests(waiting); }));
  });
}

void PopupFriendsNew::closed() { delegate()->reportPageView(); }

void PopupFriendsNew::initUpperBar(const ButtonImage& closeButton) {
  auto* button = addButton(content(), {.at = closeButton.pos() - Vec2{52_u, 0}, .height = .12_h, .name = "searchTab"},
                           "popup/friendsNew/search-icon-blue.png", [this] { showTab(FriendsTab::search); });
  leanWhenPressed(button, {.006_h, -.006_h});
  button->onHover([this](ButtonImage* pressed) { pressed->noTapSound = currentTab == FriendsTab::search; });
  button->scale(Vec2{1, 0});
  button->run(sequence(delay(.3f), scaleTo(1, .3f, ease::backOut)));
}

void PopupFriendsNew::showTab(FriendsTab tab) {
  currentTab = tab;
  tabLife_.renew();
  lastSearch.clear();
  counts_->select(tab);
  list_->resetWall();
  notice_->removeChildren();
  spinner_->visible(false);
  switch (tab) {
    case FriendsTab::all:
      return load(FriendHeading::allFriends, &FriendManager::getAllFriends, tr("You don't have any friends"));
    case FriendsTab::requests:
      return load(FriendHeading::requests, &FriendManager::getFriendRequests, tr("You have no friend requests"));
    case FriendsTab::search:
      return list_->initSearchBar([this](const std::string& text) { search(text); });
    case FriendsTab::facebook:
      if (!FacebookManager::getInstance()->facebookConnected) return showFacebookLogin();
      return load(FriendHeading::facebookFriends, &FriendManager::getFacebookFriends, tr("You don't have any friends"));
  }
}

void PopupFriendsNew::load(FriendHeading heading, void (FriendManager::*fetch)(FriendManager::Listed), std::string ifEmpty) {
  spinner_->visible(true);
  (FriendManager::getInstance()->*fetch)(guard(tabLife_, [this, heading, ifEmpty](const std::vector<Friend>& friends, bool silent) {
    updateCounts();
    checkWarningLabel(friends.size(), silent ? tr("Connection Error") : ifEmpty);
    list_->initFriendNodes(friends, heading);
  }));
}

void PopupFriendsNew::search(const std::string& text) {
  if (text == lastSearch) return;
  lastSearch = text;
  list_->showSearchResults({});
  notice_->removeChildren();
  spinner_->visible(true);
  const auto show = [this](const std::vector<Friend>& found, bool silent) {
    if (found.empty()) lastSearch.clear();  // so that the same search can be tried again
    checkWarningLabel(found.size(), silent ? tr("Connection Error") : tr("No Results"));
    list_->showSearchResults(found);
  };
  FriendManager::getInstance()->searchFriend(text, guard(tabLife_, show));
}

void PopupFriendsNew::checkWarningLabel(size_t count, std::string text) {
  spinner_->visible(false);
  if (count == 0) addNoticeText(notice_, -.05_h, std::move(text));
}

void PopupFriendsNew::showFacebookLogin() {
  auto* panel = notice_->add<Node>({.at = {0, .04_h}});
  const Rect ground = panel->add<Sprite>({.height = .66_h}, "popup/friendsNew/facebook-bg.png")->box();
  for (const bool left : {true, false}) {
    for (const bool low : {false, true}) {
      const Vec2 at{(left ? -.3f : .3f) * ground.w, (low ? -.35f : .15f) * ground.h};
      panel->add<Sprite>({.at = at, .height = .2f * ground.h}, "popup/friendsNew/arrow.png")->flip(left, low);
    }
  }
  addFacebookButton(panel, {.at = {0, -.1f * ground.h}, .height = .275f * ground.h}, tr("Connect Your Facebook"),
                    [this] { connectFacebook(); });
  addNoticeText(panel, -.57f * ground.h, tr("Connect and play with your friends!"));
}

void PopupFriendsNew::connectFacebook() {
  FacebookManager::getInstance()->connectToFacebook(true, guard(tabLife_, [this] { showTab(currentTab); }));
}
