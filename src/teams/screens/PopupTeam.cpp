#include "PopupTeam.h"

#include "Api.h"
#include "PopupCreateTeam.h"
#include "PopupTeamOffer.h"
#include "core/AudioManager.h"
#include "core/Delegate.h"
#include "core/GameManager.h"
#include "core/UserSettings.h"
#include "store/money/Api.h"
#include "teams/service/Api.h"
#include "ui/ButtonImageWithText.h"
#include "ui/Counters.h"
#include "ui/Make.h"
#include "ui/ParallaxBackground.h"
#include "ui/popups/DialogSimpleAlert.h"
#include "ui/popups/Dialogs.h"
#include "ui/popups/PopupInfo.h"

using namespace engine;

PopupBase* openTeamEntry() { return openPopup<PopupTeam>(); }

void closeTeamEntry() { PopupTeam::closeActivePopup(); }

void PopupTeam::setUp() { popup->fullScreen = popup->pageStyle = true; }

void PopupTeam::build() {
  content()->add<ParallaxBackground>({.z = -1})->setup("popup/team/team-bg-2.jpg");
  closeButton_ = addButton(content(), {.at = {.5_w - 30_u, .5_h - 30_u}, .height = 42.3_u}, "button/close.png", [this] { close(); });
  if (delegate()->teamDisabled) return showMaintenance();

  titleLabel_ = addText(content(), {.at = {0, .5_h - 40_u}}, tr("Team"), look(45_u, {234, 234, 234}).shaded({0, 0, 0, 150}, {0, -.01_h}));
  onUserInformationFetch();
  addInfo();
}

void PopupTeam::onUserInformationFetch() {
  joinButton_ = addChoice({-.3_w, .1_h}, "popup/team/joinTeam.png", tr("Join"), .1f, [this] { join(); });
  createButton_ = addChoice({.3_w, .1_h}, "popup/team/createTeam.png", tr("Create Team"), .2f, [this] { create(); });
  leaderboardButton_ =
      addChoice({0, -80_u}, "popup/team/teamList.png", tr("Leaderboard"), .3f, [] { showTeamLeaderboard(noTeamId, TeamListButton::none); });
  badge_ = joinButton_->holder->add<Badge>({.at = joinButton_->size() * Vec2{.45f, .4f}}, 22_u);
  TeamManager::getInstance()->getBadgeCount(guard(alive, [this](int count) { badge_->show(count); }));
}

void PopupTeam::showMaintenance() {
  content()->add<Box>({.at = frame() / -2, .z = -1}, Color{0, 0, 0, 170}, frame());  // darkens the picture, so that the words can be read
  addText(content(), {.at = {0, 30_u}}, tr("Maintenance!"), look(30_u, ink::gold).shaded({0, 0, 0, 150}, {0, -.01_h}));
  addText(content(), {.anchor = corner::top}, tr("Team is under maintenance right now. Please try again later."),
          look(15_u, {234, 234, 234}).shaded({0, 0, 0, 150}, {0, -.005_h}).boxed({1_h, 140_u}, Align::Center, Align::Start));
}

ButtonImage* PopupTeam::addChoice(Vec2 at, const char* picture, std::string words, float wait, Fn tap) {
  auto* button = addButton(content(), {.at = at, .height = 105_u}, picture, "", std::move(tap));
  button->label->style(look(20_u).within(.8f * button->size().x));
  button->setText(std::move(words));
  button->setLabelOffset({0, -28_u});
  button->scale(0);
  button->run(sequence(delay(wait), scaleTo(getSceneScale(), .2f, ease::backOut)));
  return button;
}

void PopupTeam::addInfo() {
  const std::string explanation =
      tr("You can create your own team and join other teams in this section. Teams can have %i players max. You can chat with your team "
         "members, play friendly matches without losing fans or points and create new strategies. You can also complete the team bag by "
         "winning necessary number of matches as a team and win surprise rewards.",
         TeamManager::getInstance()->clanMemberCountMax);
  Stored<bool> seen(Of::Account, "sawInfoTeam");
  const bool firstVisit = !seen;
  if (firstVisit) {
    seen = true;
    UserSettings::getInstance()->sawInfoTeam = true;
  }
  infoButton_ = addInfoButton(content(), {-.5_w + 15_u, -.5_h + 15_u}, seen, tr("Team"), explanation);
  if (firstVisit) PopupInfo::show(tr("Team"), explanation);
}

void PopupTeam::join() {
  TeamManager::getInstance()->getTeamOffer(behindOverlay(alive), [this](const PageOf<Team>& offered) {
    openPopup<PopupTeamOffer>(offered.rows)->onClose(guard(alive, [this](PopupBase*) { badge_->show(0); }));
  });
}

void PopupTeam::create() {
  const auto& teams = *TeamManager::getInstance();
  if (teams.hasTeam()) return lookAgain();  // an earlier try succeeded though its answer was lost, or a team has accepted the player
  if (teams.canCreateTeam()) return makeWayForForm();
  sound("wrong.wav");
  if (!teams.hasEnoughSupporters())
    DialogSimpleAlert::show(tr("Not Enough Fans"), tr("You must have at least %i fans to create a team.", teams.clanCreateMinSupporters));
  else if (!teams.hasEnoughDiamond())
    openNotEnoughCurrency(Currency::diamonds, tr("Creating a team costs %i diamonds.", teams.clanCreateDiamond));
}

void PopupTeam::makeWayForForm() {
  infoButton_->visible(false);
  const Vec2 beyond = frame() / 2 + joinButton_->size() * .75f;
  auto leave = [](ButtonImage* button, Vec2 to) {
    button->disable();
    button->run(moveTo(to, .3f, ease::backIn));
  };
  leave(joinButton_, {-beyond.x, joinButton_->pos().y});
  leave(createButton_, {beyond.x, createButton_->pos().y});
  leave(leaderboardButton_, {0, -beyond.y});
  titleLabel_->run(sequence(moveTo({0, .5_h + .75f * titleLabel_->box().h}, .3f, ease::backIn), call([this] { openForm(); })));
}

void PopupTeam::openForm() {
  closeButton_->visible(false);
  openPopup<PopupCreateTeam>()->onClose(guard(alive, [this](PopupBase*) { lookAgain(); }));
}

void PopupTeam::lookAgain() {
  GameManager::getInstance()->reduceShowAdvertisementCount();  // this closing doesn't count, because a team screen opens again
  close();
  TeamManager::getInstance()->openTeamPopup(false);
}
