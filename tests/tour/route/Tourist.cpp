#include "tour/route/Tourist.h"

#include "Sight.h"
#include "core/Delegate.h"
#include "core/GameManager.h"
#include "core/Stored.h"
#include "core/UserSettings.h"
#include "platform/Activity.h"
#include "platform/TestStore.h"
#include "progress/events/Api.h"
#include "progress/wheel/Api.h"
#include "store/offers/BundleSchedule.h"
#include "store/offers/SaleSchedule.h"
#include "ui/lists/SlideAxis.h"
#include "ui/popups/PopupManager.h"

namespace tour {
namespace {

constexpr double wholeDay = 86400;

Node* findUnseen(Node* in, const std::string& name) {
  if (!in->visible()) return nullptr;
  if (in->name() == name) return in;
  for (Node* child : in->children())
    if (Node* found = findUnseen(child, name)) return found;
  return nullptr;
}

void slideIntoView(const Node* node) {
  if (!node) return;
  const Vec2 at = node->toScreen({});
  const Vec2 way = Vec2{std::clamp(at.x, .05_w, .95_w), std::clamp(at.y, .05_h, .95_h)} - at;
  for (Node* above = node->parent(); above; above = above->parent())
    if (auto* strip = dynamic_cast<SlideStrip*>(above)) strip->axis.at += way.x + way.y;
}

// Keeps popups from opening by themselves, because they would be in the way. They have stops of their own.
void putOffPrompts() {
  const double later = engine::epochSeconds() + wholeDay;
  SaleSchedule{.spendingKnown = true, .defined = true, .showMinute = later / 60, .packet = 5}.store();
  BundleSchedule{.level = SpendingLevel::small, .created = later}.store();
  FortuneWheelButton::doNotShowPopupAtMenu();
  GameManager::getInstance()->adCounter = 0;
}

}  // namespace

Demonstration::Demonstration(const Leg& leg) {
  while (server.world.weekend()) server.world.shift(wholeDay);
  if (leg.weekend) server.world.shiftToWeekend();
  server.world.seed();
  platform::answerAsDesktop();
  platform::answerAsTestStore();
  platform::activity().answer("openURL", [](auto&) { return 1; });  // no browser is to spring up on the way
  // After a leg that ended in the lobby, this process's next login would lead there and not home.
  if (Delegate::isInitialized()) delegate()->lastGameMode = 0;
}

Tourist::Tourist(const Leg& leg, Options options) : Demonstration(leg), Play(server, leg.player, std::move(options)) {
  UserSettings* user = UserSettings::getInstance();
  user->setSeason(server.world.season);
  user->sawInfoTeamMatch = true;
  Stored<bool>("sawInfoTeam") = true;
  rest(0);
  while (EventManager::getInstance()->checkShowCampaign()) rest(0);
  if (!leg.offline) return;
  goHome();
  touch("offline");
  waitUntil([] { return delegate()->offline && delegate()->pageState == pages::Modes; }, "offline play");
}

void Tourist::visit(const Stop& stop) {
  if (!stop.goesOn) goHome();
  for (const Move& move : stop.way) make(move);
  await(stop.sign);
  rest(stop.rest);
}

void Tourist::goHome() {
  putOffPrompts();
  waitUntil([] { return !delegate()->pageSwitching; }, "the end of a page change");
  if (delegate()->pageState != pages::Modes) delegate()->page("Modes");
  waitUntil([] { return delegate()->pageState == pages::Modes && !delegate()->pageSwitching; }, "the home page");
  auto* popups = PopupManager::getInstance();
  for (rest(0); !popups->openStack().empty(); rest(0)) popups->closeAllPopups(pages::Modes);
}

void Tourist::make(const Move& move) { move.deed ? move.deed(*this) : touch(move.touched); }

Node* Tourist::lookFor(const std::string& what) {
  slideIntoView(findUnseen(engine::page(), what));
  return Play::lookFor(what);
}

void Tourist::await(const std::string& what) {
  waitUntil([&] { return !delegate()->pageSwitching && (lookFor(what) || sight::screens().back() == what); }, '"' + what + '"');
}

void Tourist::touch(const std::string& what) {
  await(what);
  rest(1);
  await(what);
  step();
  tap(lookFor(what));
}

void Tourist::waitUntil(const std::function<bool()>& there, const std::string& what) {
  if (!comes(there, patience)) throw Lost("He has waited in vain for " + what + ".");
}

void Tourist::rest(float seconds) {
  constexpr float stride = 1 / 20.f;
  constexpr int framesForReplies = 10;
  step(framesForReplies);
  step(int(seconds / stride), stride);
}

}  // namespace tour
