#include "TeamFrame.h"

#include "Api.h"
#include "core/AudioManager.h"
#include "teams/lists/TeamNode.h"
#include "teams/service/Api.h"
#include "ui/ButtonImageWithText.h"
#include "ui/Make.h"
#include "ui/popups/DialogSimpleAlert.h"

using namespace engine;

DialogFrame centredFrame(PopupBase* popup, std::string title) {
  const DialogFrame frame = listFrame(popup, std::move(title));
  frame.title->anchor(corner::center);
  frame.title->pos({0, frame.title->pos().y});
  frame.title->maxWidth(.8f * frame.panel->box().w);
  return frame;
}

ButtonImageWithText* addFootButton(const DialogFrame& frame, float shareOfHeight, std::string words, Fn tap) {
  const Rect panel = frame.panel->box();
  auto* button = addButton(frame.panel->parent(), {.at = {0, panel.y}, .z = 105, .height = shareOfHeight * panel.h},
                           "button/green-150x50.png", std::move(words), std::move(tap));
  button->setPriority(button->touchLevel() - 1);  // gets touches before the row beneath it
  return button;
}

TeamFigures::TeamFigures(const Team& team) {
  auto* icon = add<Sprite>({.anchor = corner::left, .height = .07_h}, "popup/team/team-members.png");
  membersLabel = addText(this, {.at = {icon->box().right() + .015_h, 0}, .anchor = corner::left}, memberCountText(team.memberApproved),
                         look(.04_h, ink::white, "forcetogrobold").within(.12_h));
  auto* rank = addButton(this, {.at = {membersLabel->box().right() + .04_h, 0}, .anchor = corner::left, .height = .07_h, .name = "rank"},
                         "popup/team/rank.png", [id = team.clanId] { showTeamLeaderboard(id, TeamListButton::goToTop); });
  const bool ranked = team.memberApproved >= TeamManager::getInstance()->clanListViewUserCount;
  auto* place = addText(rank->holder, {.at = {rank->size().x + .015_h, 0}, .anchor = corner::left}, ranked ? intFormat(team.rank) : "-",
                        look(12_u, ink::white, "forcetogrobold").within(.1_h));
  rank->extraHitNode = rank->add<Sprite>({.anchor = corner::left, .width = place->box().right() + .02_h, .height = .07_h}, "nothing.png");
}

void hideWhileOpen(PopupBase* hidden, PopupBase* open) {
  hidden->popup->setHiddenByOwner(true);
  open->onClose(guard(hidden->alive, [hidden](PopupBase*) { hidden->popup->setHiddenByOwner(false); }));
}

void showSheetOver(PopupBase* list, int teamId) {
  TeamManager::getInstance()->getTeamDetail(behindOverlay(list->alive), teamId,
                                            [list](const TeamWithMembers& team) { hideWhileOpen(list, openTeamSheet(team)); });
}

void showRefusal(std::string title, std::string message) {
  sound("wrong.wav");
  auto* alert = (new DialogSimpleAlert)->setUp();
  alert->popup->silent = true;
  alert->setTitle(std::move(title));
  alert->setMessage(std::move(message));
  alert->openAndForget();
}
