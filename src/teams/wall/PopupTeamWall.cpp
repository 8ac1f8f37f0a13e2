#include "PopupTeamWall.h"

#include "Api.h"
#include "WallEntryRow.h"
#include "WallHeader.h"
#include "core/AudioManager.h"
#include "core/Bridge.h"
#include "core/Delegate.h"
#include "teams/service/Api.h"
#include "teams/weekend/Api.h"
#include "ui/ParallaxBackground.h"
#include "ui/popups/PopupLoading.h"

using namespace engine;

namespace {

void addClubRoom(Node* in) { in->add<ParallaxBackground>({.z = -5, .scale = 1.06f})->setup("popup/team/team-bg.jpg"); }

// Covers the home page while the team is fetched for a link that leads there.
class PopupFakeTeamWall : public OnlyPopup<PopupFakeTeamWall> {
 public:
  void setUp() {
    popup->fullScreen = popup->pageStyle = true;
    popup->closableByBackKey = false;
  }

 private:
  void build() override { addClubRoom(content()); }
};

}  // namespace

PopupBase* openTeamWall(bool openMatches) { return openPopup<PopupTeamWall>(openMatches); }
void closeTeamWall() { PopupTeamWall::closeActivePopup(); }
void openDeepLinkWall() { openPopup<PopupFakeTeamWall>(); }
void closeDeepLinkWall() { PopupFakeTeamWall::closeActivePopup(); }

void startTeamInvitation() {
  if (PopupTeamWall* wall = PopupTeamWall::getActivePopup()) wall->startInvitation();
}

void removeTeamInvitation() {
  if (PopupTeamWall* wall = PopupTeamWall::getActivePopup()) wall->removeInvitation();
}

void PopupTeamWall::setUp(bool openTeamMatchesOnBuild) {
  openTeamMatchesOnBuild_ = openTeamMatchesOnBuild;
  popup->fullScreen = popup->pageStyle = true;
  popup->onDestroy([this](Popup*) { leave(); });
}

void PopupTeamWall::leave() {
  if (wallNode_ && wallNode_->removeLastMatchRequest()) delegate()->cancelMatchRequest();
  delegate()->reportPageView();
  if (delegate()->pageState != pages::Game) AudioManager::getInstance()->playMenuBackgroundMusic();
  if (markRead()) TeamManager::getInstance()->badge.wallSeen();
}

// Returns false if the wall has shown no messages yet: then they stay unread.
bool PopupTeamWall::markRead() {
  if (!chat_ || !chat_->hasShown()) return false;
  TeamManager::getInstance()->getChatHandler()->setLastMessageRead();
  return true;
}

void PopupTeamWall::build() {
  Bridge::getInstance()->reportGAIPageView("Team");
  TeamManager::getInstance()->teamScreenOpened = true;
  TeamManager::getInstance()->checkTeamStatus(true);
  AudioManager::getInstance()->stopBackgroundMusic();

  addClubRoom(content());
  addWall();
  addHeader();
  loadingSprite_ = content()->add<Sprite>({.height = .2_h, .name = "wallLoading"}, "loading.png");
  loadingSprite_->turn(PopupLoading::getRotation());
  entryRow_ = content()->add<WallEntryRow>(*wallNode_);

  showLoading(true);
  chat_.emplace(*wallNode_, [this](bool loading) { showLoading(loading); });
  chat_->connectChatAndFetch();
  if (openTeamMatchesOnBuild_) showTeamMatchesPopup();
}

void PopupTeamWall::addHeader() {
  header_ = content()->add<WallHeader>([this] { close(); }, [this] { showTeamMatchesPopup(); });
  header_->run(forever(sequence(delay(.5f), call([this] { refresh(); }), delay(15))));
}

void PopupTeamWall::addWall() {
  const Vec2 at{0, -.115_h};
  const Vec2 size{.98_w, .86_h};
  auto* ground = content()->add<Sprite>({.at = at, .width = size.x, .height = size.y}, "popup/team/wall-bg.png");
  ground->opacity(0);
  ground->run(sequence(delay(.12f), fadeTo(150, .3f, ease::sineIn)));
  auto mask = make<Sprite>("popup/team/wall-bg.png");
  mask->stretch(size.x, size.y);
  wallNode_ = Ref(content()->add<WallNode>({.at = at, .name = "wall"})->init(mask));
  wallNode_->onTeamMatchItemTap([this] { showTeamMatchesPopup(); });
}

void PopupTeamWall::step(float dt) {
  chat_->step();
  if (loadingSprite_->visible()) loadingSprite_->turn(loadingSprite_->turn() + 600 * dt);
  const TeamManager& teams = *TeamManager::getInstance();
  if (!teams.hasTeam() || teams.getMyRole() == header_->role) return;
  header_->remove();  // its buttons are those of the former role
  addHeader();
}

void PopupTeamWall::showLoading(bool loading) {
  loadingSprite_->visible(loading);
  wallNode_->scrollingEnabled = !loading;
  entryRow_->showLoading(loading);
}

void PopupTeamWall::refresh() {
  TeamManager::getInstance()->updateTeamData(alive, [this] {
    header_->updateInfo();
    chat_->tryAddBagRewardItem();
  });
  markRead();
  TeamManager::getInstance()->getOnlineCount(alive, [this](int count) { header_->showOnlineCount(count); });
}

void PopupTeamWall::startInvitation() { entryRow_->startInvitation(); }

void PopupTeamWall::showTeamMatchesPopup() {
  if (delegate()->teamMatchDisabled) return;
  TeamManager& teams = *TeamManager::getInstance();
  teams.updateTeamData(behindOverlay(alive), [this, &teams] {
    if (const double wait = teams.getTeamData().warsRemainingTime.left(); wait > 0)
      return teams.fetchTeamTopFive(behindOverlay(alive), wait < 1,
                                    [](const TeamMatchesLeaderBoard& top) { openTeamMatchesAwaiting(top.list); });
    teams.fetchTeamMatchesData(behindOverlay(alive), [this](const TeamMatchesPageData&) {
      wallNode_->playAppearSound = false;
      openTeamMatches();
    });
  });
}
