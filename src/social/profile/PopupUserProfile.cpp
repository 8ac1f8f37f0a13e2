// Any player's profile: the card, and the ways on to team, rankings, matches and friendship.
#include "Api.h"
#include "core/Ask.h"
#include "core/Bridge.h"
#include "core/Delegate.h"
#include "core/GameManager.h"
#include "core/UserSettings.h"
#include "engine/App.h"
#include "game/page/Api.h"
#include "game/request/Api.h"
#include "progress/missions/Api.h"
#include "social/boards/Api.h"
#include "social/friends/Api.h"
#include "social/friends/PopupFriendsNew.h"
#include "teams/service/Api.h"
#include "ui/Make.h"
#include "ui/ParallaxBackground.h"
#include "ui/popups/Dialogs.h"
#include "ui/popups/PopupManager.h"

namespace {

void switchOff(ButtonImage* button, int opacity = 150) {
  setCascadeOpacity(button, opacity);
  button->disable();
}

Fn reported(const char* action, Fn then) {
  return [action, then] {
    Bridge::getInstance()->reportGAIEvent("User Profile", action, "");
    then();
  };
}

class PopupUserProfile : public OnlyPopup<PopupUserProfile> {
 public:
  void setUp(std::string id, Json result) {
    userId = std::move(id);
    profile = std::move(result);
    userName = profile.text("user.username");
    popup->fullScreen = true;
    popup->pageStyle = true;
  }

 private:
  void build() override {
    const bool ownProfile = userId == UserSettings::getInstance()->getUserID();
    content()->add<ParallaxBackground>({.z = -1})->setup("page/splash/bgBlue.jpg");
    addButton(content(), {.at = {.5_w - 30_u, .5_h - 30_u}, .height = 42.3_u, .name = "close"}, "button/close.png", [this] { close(); });
    addCard(ownProfile);
    addTeamButton();
    addRankButtons();
    if (delegate()->featureOn("social") && !ownProfile) addSocialButton();
    placeButtons();
  }

  void addCard(bool ownProfile) {
    auto* card = content()->add<PlayerProfileCard>({.at = {0, .5_h - 70_u}})->setUp(ownProfile);
    constexpr std::array skills{"move", "jump", "kick", "scale"};
    for (size_t i = 0; i < skills.size(); ++i)
      card->skillLevelLabels[i]->text(to_string(profile.object("skill").object(skills[i]).number("level")));
    card->setRank(profile.number("stats.rank"));
    card->setName(userName);
    card->setFans(profile.number("user.supporters"));
    card->setCountry(profile.text("user.country"));
    card->setPoints(profile.number("stats.points"));
    card->setWin(profile.number("stats.win"));
    card->setDraw(profile.number("stats.draw"));
    card->setLose(profile.number("stats.lose"));
    card->setAvg(profile.number("stats.average"));
    card->setFigure(GameManager::createStyleFromJSON(profile.object("preferences")), profile.number("skill.scale.level"));
  }

  ButtonImageWithText* addAction(const char* picture, std::string words, Fn tap = {}) {
    const float scale = getSceneScale();
    auto* button = addButton(content(), {.height = 65_u * scale}, picture, std::move(words), std::move(tap));
    button->labelFitH(17_u * scale);
    button->label->maxWidth(.38_h * scale);
    button->setLabelOffset(Vec2{20_u, 3_u} * scale);
    buttons_.push_back(button);
    return button;
  }

  void addTeamButton() {
    auto* teams = TeamManager::getInstance();
    const bool userHasTeam = profile.flag("clan.hasclan");
    if (!userHasTeam && (!teams->hasTeam() || teams->getTeamData().isFull())) return;
    auto* button = addAction("button/orange-150x50.png", userHasTeam ? profile.text("clan.name") : tr("Invite"));
    const Vec2 size = button->size();
    const int logo = userHasTeam ? profile.number("clan.icon") : teams->getTeamData().icon;
    button->holder->add<Sprite>({.at = {-.33f * size.x, .06f * size.y}, .height = .62f * size.y}, TeamManager::getFlagPathByIndex(logo));
    button->holder->add<Sprite>({.at = {-.33f * size.x, .06f * size.y}, .height = .72f * size.y}, "popup/userprofile/flagPiece.png");

    if (userHasTeam) return button->onTap([this, teams](ButtonImage*) { teams->showTeamInfo(profile.number("clan.clanid"), userId); });
    button->onTap([this](ButtonImage* tapped) {
      confirm({.title = tr("Invite To Your Team"), .message = tr("Are you sure you want to invite %s to your team?", userName)},
              engine::guard(alive, [this, tapped] {
                TeamManager::getInstance()->inviteToTeam(userId);
                switchOff(tapped);
              }));
    });
    if (profile.flag("clan.requestsent")) switchOff(button);
  }

  void addRankButtons() {
    auto* global = addAction("popup/userprofile/btn-2.png", tr("Global Rank"), reported("Global Rank", [this] { openFanBoard(userId); }));
    if (delegate()->randomMatchmaking) {
      global->disable();
      global->image->tint({120, 120, 120});
      global->label->opacity(120);
    }
    auto* season = addAction("popup/userprofile/btn-1.png", tr("Season Rank"),
                             reported("Season Rank", [this] { openLeaderboard("current", userId); }));
    if (!delegate()->featureOn("seasonBoard")) switchOff(season, 100);
    addAction("popup/userprofile/btn-3.png", tr("Last Matches"), reported("Last Matches", [this] { openMatchHistory(userId, userName); }));
  }

  void addSocialButton() {
    const bool isFriend = profile.flag("isFriend");
    auto* button = addAction("popup/userprofile/btn-3.png", isFriend ? tr("Play Match") : tr("Add As Friend"));
    button->name(isFriend ? "playMatch" : "addFriend");
    if (isFriend)
      button->onTap([play = reported("Play Match", [this] { openMatchRequest(userId); })](ButtonImage*) { play(); });
    else
      button->onTap([this](ButtonImage* tapped) { askForFriendship(tapped); });
    const bool wouldWaitInVain = isFriend && Game::isAtStake();  // no other match can begin while leaving would lose the present one
    if (wouldWaitInVain || profile.flag("friendRequestSent")) switchOff(button);
  }

  void askForFriendship(ButtonImage* button) {
    const auto send = [this, button] {
      FriendManager::getInstance()->addFriend(userId);
      if (auto* beneath = PopupFriendsNew::getActivePopup()) beneath->befriended(userId);
      switchOff(button);
      DailyMissionManager::getInstance()->handleEvent(DailyMissionEventType::AddFriends, 1);
    };
    confirmAddFriend(userName, engine::guard(alive, send));
  }

  // Two to a line; one that is left over stands in the middle.
  void placeButtons() {
    const bool crowded = buttons_.size() == 5;
    if (crowded) std::swap(buttons_[2], buttons_[4]);
    const float x = crowded ? .3_h : std::min(.25_w, .36_h);
    const float top = crowded ? -5_u : -20_u;
    const float step = crowded ? 55_u : 80_u;
    for (size_t i = 0; i < buttons_.size(); ++i) {
      float side = i % 2 ? 1 : -1;
      if (side < 0 && i + 1 == buttons_.size()) side = 0;
      buttons_[i]->pos({side * x, top - step * float(i / 2)});
      if (crowded) buttons_[i]->scale(.75f);
    }
  }

  std::string userId;
  std::string userName;
  Json profile;
  std::vector<ButtonImage*> buttons_;
};

}  // namespace

void showUserProfile(const std::string& userId) {
  if (userId.empty()) return;
  const auto show = [userId](const Reply& reply) {
    if (reply.ok) openPopup<PopupUserProfile>(userId, reply.result);
  };
  ask(engine::page()->alive, command::playerData, {{"id", userId}}, engine::guard(PopupManager::getInstance()->wanted, show),
      {.overlay = true, .joinLobby = delegate()->pageState == pages::Game, .limit = 10});
}
