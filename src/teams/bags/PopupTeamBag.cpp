#include "PopupTeamBag.h"

#include "Api.h"
#include "BagOverview.h"
#include "BagView.h"
#include "core/Delegate.h"
#include "net/SocketTCP.h"
#include "scenes/lobby/Api.h"
#include "teams/screens/TeamFrame.h"
#include "teams/service/Api.h"
#include "teams/wall/Api.h"
#include "ui/Effects.h"
#include "ui/Make.h"

using namespace engine;

namespace {

void goToMission(const TeamMission& mission) {
  using enum TeamMission::Place;
  if (mission.place == nowhere) return;
  if (mission.place == teammates) return startTeamInvitation();
  if (mission.league) delegate()->match.roomType = *mission.league;
  MenuScene::goToRooms(mission.place == specialRooms);
}

void returnToBagOverview(PopupBase*) {
  if (!delegate()->mainSocket->connected() || delegate()->pageSwitching) return;
  auto* screen = new PopupTeamBag;
  screen->popup->silent = true;
  screen->popup->animated = false;
  screen->openAndForget();
}

}  // namespace

void PopupTeamBag::build() {
  const TeamManager& teams = *TeamManager::getInstance();
  bags_ = teams.getBagDataNew();
  forgetMissionsBut(teams.getTeamData().clanId, bags_.timeLeftNextWeek);
  if (!bags_.allBagsCompleted) {
    mission_ = TeamMission::of(bags_.missionId, bags_.bagMax);
    seenMissionText(bags_.bagType) = mission_.text;
  }
  const bool teamTooSmall = teams.getTeamData().memberApproved < teams.clanBagOpenUserCount;
  if (teamTooSmall || !bags_.deadlineBeforeNextWeek)
    showNotice(teamTooSmall);
  else
    showBags();
}

Sprite* PopupTeamBag::addGround(const char* picture) {
  auto* ground = content()->add<Sprite>({.z = -2, .height = .76_h}, picture);
  const Rect box = ground->box();
  content()->add<Sprite>({.width = box.w + 6_u, .height = box.h + 6_u}, "popup/selectCountry/bgBorder.png");
  addButton(content(), {.at = {box.right() - 10_u, box.top() - 12_u}, .z = 105, .height = 47_u, .name = "close"}, "button/close.png",
            [this] { close(); });
  return ground;
}

void PopupTeamBag::showNotice(bool teamTooSmall) {
  Sprite* picture = addGround("popup/team/bag/weekend.jpg");
  const Rect ground = picture->box();
  fx::sparkle(picture, .2f * ground.h, {.area = {.3f, .05f, .4f, .46f}});
  auto* sign = content()->add<Node>({.at = {0, .26f * ground.h}});
  sign->turn(-5);
  const float width = .7f * ground.w;
  if (teamTooSmall) {
    const int needed = TeamManager::getInstance()->clanBagOpenUserCount;
    TextStyle style = look(.052_h, ink::gold).boxed({width, .17_h});
    style.shrink = true;
    addText(sign, {}, tr("Team needs to have at least %i players to complete bags.", needed), style);
    return;
  }
  addText(sign, {.at = {0, .035_h}}, tr("Team Bags can be completed during weekdays"), look(.07_h, ink::gold).within(width));
  const std::string time = secondsToString(timeIn::twoUnits, int(bagTimeLeft(bags_).left()));
  const std::string line = tr("%s: %s", tr("Remaining Time"), time);
  const int letters = int(characters(time).size());
  addText(sign, {.at = {0, -.035_h}}, line, look(.05_h).within(width))
      ->letterColor(int(characters(line).size()) - letters, letters, {0, 192, 255});
}

void PopupTeamBag::showBags() {
  const Rect ground = addGround("popup/team/smiley-bg.png")->box();
  const Place top{.at = {0, ground.top()}, .z = -1, .anchor = corner::top, .width = ground.w};
  const Rect strip = content()->add<Sprite>(top, "popup/team/smiley-bg-top.png")->box();
  auto* title =
      addText(content(), {.at = strip.center() - Vec2{0, .004_h}},
              type_ == overview ? tr("Team Bags") : TeamManager::getBagNameFromType(type_), look(.07_h, ink::gold).within(.45f * ground.w));
  if (type_ != overview) {
    content()->add<BagView>(ground, type_, bags_);
    return;
  }
  const BagOverview::Taps taps{.bag = [this](BagTypeNew type) { openBag(type); }, .playMission = [this] { playMission(); }};
  content()->add<BagOverview>(ground, *title, bags_, mission_.text, taps);
}

void PopupTeamBag::openBag(BagTypeNew type) {
  close();
  openPopup<PopupTeamBag>(type)->onClose(returnToBagOverview);
}

void PopupTeamBag::playMission() {
  if (contributionsLeft(bags_) > 0) {
    close();
    return goToMission(mission_);
  }
  showRefusal(TeamManager::getBagNameFromType(bags_.bagType),
              tr("You cannot make any more contributions. Your teammates need to complete their missions to open the bag."));
}

PopupBase* openTeamBags() { return openPopup<PopupTeamBag>(PopupTeamBag::overview); }
