// Who asked whom for a match.
#include <algorithm>
#include <map>
#include <vector>

#include "core/Ask.h"
#include "core/Delegate.h"
#include "core/Signals.h"
#include "core/UserSettings.h"
#include "core/Words.h"
#include "progress/bags/Api.h"
#include "progress/wheel/Api.h"
#include "store/money/Api.h"
#include "ui/popups/Dialogs.h"

namespace {

struct Yes {
  std::string userId;
  bool onTeamWall;
  bool answered = false;
};
std::vector<Yes> saidYes;  // to others' requests whose match has not begun yet, in the order in which the server hears of it
bool matchBegins = false;  // while a match that begins closes the open screens
std::map<std::string, engine::Weak<PopupConfirm>> betQuestions;  // by user id

void decline(const std::string& userId) { tell(command::declineMatchRequest, {{"userid", userId}}); }

void forget(const std::string& userId) {
  auto& pending = delegate()->pendingMatchRequestUser;
  if (pending == userId) pending.clear();
}

// The match itself comes as a push, perhaps before the answer. What is pending stays so until the server has answered: a line that
// breaks now asks again when it is back.
void accept(const std::string& userId, bool onTeamWall, Done answered = {}) {
  saidYes.push_back({userId, onTeamWall});
  auto heard = [userId, answered, page = Alive::Token(engine::page()->alive)](const Reply& reply) {
    for (Yes& yes : saidYes) yes.answered |= yes.userId == userId;
    if (!reply.ok) std::erase_if(saidYes, [&](const Yes& yes) { return yes.userId == userId; });
    if (!reply.silent) forget(userId);
    engine::fire(answered, reply);
    const bool asksAgain = delegate()->pendingMatchRequestUser == userId;
    if (reply.ok || asksAgain || !page || delegate()->isCutOff()) return;
    DialogSimpleAlert::show(tr("Failed!"), tr("Game is not available."));
  };
  // Blocks the team's wall until the answer, because the player could accept another invitation there.
  ask(account, command::acceptMatchRequest, {{"userid", userId}}, heard, {.overlay = onTeamWall});
}

bool cannotAnswerNow() {
  const int page = delegate()->pageState;
  return page == pages::Splash || page == pages::Register || page == pages::Game || PopupFortuneWheel::isActive() ||
         PopupTimedBagOpen::isActive();
}

std::string requestText(const std::string& username, int bet) {
  const std::string question = tr("%s wants to play a match with you, do you want to play?", username);
  return bet >= 1 ? question + " " + tr("Bet:") + " " + intFormat(bet) + " " + tr("Gold") : question;
}

void closeDialogOf(const std::string& userId) {
  auto known = delegate()->matchRequestPopups.extract(userId);
  if (known && known.mapped()) known.mapped()->destroy();
}

// Always later, so that a question and its withdrawal keep their order.
void oncePageStands(Fn next) {
  engine::after(app, 0, [next = std::move(next)] { delegate()->pageSwitching ? oncePageStands(next) : next(); });
}

}  // namespace

void Delegate::listenToMatchRequests() {
  onPush(app, command::matchAgreed, [this](const Reply& push) { onPlayWithFriendStartReceived(push.whole); });
  onPush(app, command::matchRequestWithdrawn, [](const Reply& push) {
    const std::string userId = push.whole.text("userid");
    forget(userId);
    oncePageStands([userId] { closeDialogOf(userId); });
  });
  onPush(app, command::matchRequested, [this](const Reply& push) {
    const Json request = push.whole;
    oncePageStands([this, request] { onReceiveMatchRequest(request, false, false); });
  });
  splashEntered.connect(app, [] { saidYes.clear(); });
  accountPutAside.connect(app, [this] {
    pendingMatchRequestUser.clear();
    teamWallRequest = false;
    saidYes.clear();
  });
}

void Delegate::onReceiveMatchRequest(const Json& request, bool fromNotification, bool autoAccept) {
  const std::string userId = request.text("userid");
  if (userId.empty()) return;
  if (fromNotification && betQuestions[userId]) return;  // a notification names no bet, so opening it accepts none
  const bool starting = pageState == pages::Intro || pageState == pages::Splash;
  if (cannotAnswerNow() && !(autoAccept && starting)) return decline(userId);
  closeDialogOf(userId);
  if (autoAccept) {  // the player has opened the notification, which counts as a yes
    pendingMatchRequestUser = userId;
    if (!starting) checkAutoAcceptMatchRequest();  // else the page that the login leads to will
    return;
  }
  if (offline) return;  // a notification was held back, and no match can come of it
  matchRequestAccepted = false;
  const int bet = request.number("goldValue");

  auto* dialog = (new PopupConfirm)->setUp();
  dialog->setTitle(tr("Match Request"));
  dialog->setMessage(requestText(request.text("username"), bet));
  dialog->onYes([this, userId, fromNotification, bet](PopupConfirm*) {
    if (!payable({bet})) return;
    matchRequestAccepted = true;
    if (fromNotification) {
      pendingMatchRequestUser = userId;
      checkAutoAcceptMatchRequest();
    } else {
      accept(userId, false);
    }
  });
  dialog->onClose([this, userId](PopupBase*) {
    matchRequestPopups.erase(userId);
    if (std::exchange(matchRequestAccepted, false)) return;
    forget(userId);
    decline(userId);
  });
  dialog->popup->rank(Popup::Rank::awaited);
  matchRequestPopups[userId] = dialog;
  if (bet > 0) {
    betQuestions[userId] = dialog;
    forget(userId);  // an earlier yes was not to this bet
  }
  dialog->openAndForget();
}

void Delegate::acceptMatchRequest(const std::string& userId, std::function<void(bool)> done) {
  accept(userId, true, [done](const Reply& reply) { engine::fire(done, !reply.silent); });
}

// The team's wall withdraws its invitation when it closes. But if a match begins, the invitation is settled already.
void Delegate::cancelMatchRequest() {
  if (!matchBegins) tell(command::cancelMatchRequest);
}

void Delegate::checkAutoAcceptMatchRequest() {
  const std::string& userId = pendingMatchRequestUser;
  // A resumed line repeats an unanswered yes by itself, and the server would refuse a second one.
  const bool underWay = std::ranges::any_of(saidYes, [&](const Yes& yes) { return yes.userId == userId && !yes.answered; });
  if (!userId.empty() && !underWay) accept(userId, false);
}

void Delegate::onPlayWithFriendStartReceived(const Json& agreed) {
  // The push doesn't say whose request was accepted. Take it for the player's own, unless he has just accepted somebody else's.
  const bool own = saidYes.empty();
  const bool onTeamWall = own ? teamWallRequest : saidYes.front().onTeamWall;
  saidYes.clear();
  MatchSetup setup;
  setup.params = serverParams(agreed);
  const bool joinable = !setup.params["serverip"].empty() && agreed.number("server.port") > 0 && !setup.params["iid"].empty();
  if (agreed.text("status") != "ok" || !joinable) {
    DialogSimpleAlert::show(tr("Unable To Get Game Information"), tr("Failed to retrieve game information."));
    return;
  }
  const int bet = std::clamp(agreed.number("info.goldValue"), 0, 1'000'000'000);
  const int league = agreed.number("info.leagueID");
  setup.multiplayerMatch = true;
  setup.teamWallMatch = onTeamWall;
  setup.stakeMatch = bet > 0;
  setup.entryPrice = bet;
  setup.prize = 2 * bet;
  setup.roomFeatures = featuresOf(league);
  for (const char* name : {"ball", "matches", "stadium", "time"})
    setup.params[std::string("params_") + name] = std::to_string(agreed.number(std::string("info.") + name));
  setup.params["params_goalarea"] = to_string(agreed.real("info.goalarea"));
  setup.params["params_leagueID"] = std::to_string(league);
  setup.params["params_goldValue"] = std::to_string(bet);

  if (!own) cancelMatchRequest();  // so that nobody else accepts the player's own request
  matchBegins = true;
  launchIfFree(std::move(setup), .2f);
  matchBegins = false;
}
