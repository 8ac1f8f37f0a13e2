// Who asked whom for a match.
#include <algorithm>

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

Alive::Token saidYes;      // to somebody's request, whose match has not begun yet
bool matchBegins = false;  // and closes the screens

void decline(const std::string& userId) { tell(command::declineMatchRequest, {{"userid", userId}}); }

void forget(const std::string& userId) {
  auto& pending = delegate()->pendingMatchRequestUser;
  if (pending == userId) pending.clear();
}

// The match itself comes as a push, perhaps before the answer. What is pending stays so until the server has answered: a line that
// breaks now asks again when it is back.
void accept(const std::string& userId, Done answered = {}) {
  saidYes = account;
  auto heard = [userId, answered, page = Alive::Token(engine::page()->alive)](const Reply& reply) {
    if (!reply.ok) saidYes = {};
    if (!reply.silent) forget(userId);
    engine::fire(answered, reply);
    const bool asksAgain = delegate()->pendingMatchRequestUser == userId;
    if (reply.ok || asksAgain || !page || delegate()->isCutOff()) return;
    DialogSimpleAlert::show(tr("Failed!"), tr("Game is not available."));
  };
  ask(account, command::acceptMatchRequest, {{"userid", userId}}, heard);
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

}  // namespace

void Delegate::listenToMatchRequests() {
  onPush(app, command::matchAgreed, [this](const Reply& push) { onPlayWithFriendStartReceived(push.whole); });
  onPush(app, command::matchRequestWithdrawn, [](const Reply& push) {
    forget(push.whole.text("userid"));
    closeDialogOf(push.whole.text("userid"));
  });
  onPush(app, command::matchRequested, [this](const Reply& push) {
    if (!pageSwitching) onReceiveMatchRequest(push.whole, false, false);
  });
  accountPutAside.connect(app, [this] {
    pendingMatchRequestUser.clear();
    teamWallRequest = false;
  });
}

void Delegate::onReceiveMatchRequest(const Json& request, bool fromNotification, bool autoAccept) {
  const std::string userId = request.text("userid");
  if (userId.empty()) return;
  const bool starting = pageState == pages::Intro || pageState == pages::Splash;
  if (cannotAnswerNow() && !(autoAccept && starting)) return decline(userId);
  if (autoAccept) {  // the player has opened the notification, which counts as a yes
    pendingMatchRequestUser = userId;
    if (!starting) checkAutoAcceptMatchRequest();  // else the home page will
    return;
  }
  matchRequestAccepted = false;
  const int bet = request.number("goldValue");

  closeDialogOf(userId);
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
      teamWallRequest = false;
      accept(userId);
    }
  });
  dialog->onClose([this, userId](PopupBase*) {
    matchRequestPopups.erase(userId);
    if (std::exchange(matchRequestAccepted, false)) return;
    forget(userId);
    decline(userId);
  });
  matchRequestPopups[userId] = dialog;
  dialog->openAndForget();
}

void Delegate::acceptMatchRequest(const std::string& userId, std::function<void(bool)> done) {
  teamWallRequest = true;
  accept(userId, [this, done](const Reply& reply) {
    if (!reply.ok) teamWallRequest = false;
    engine::fire(done, !reply.silent);
  });
}

// The wall takes its invitation back as it closes, but a match that begins has settled that.
void Delegate::cancelMatchRequest() {
  if (!matchBegins) tell(command::cancelMatchRequest);
}

void Delegate::checkAutoAcceptMatchRequest() {
  if (pendingMatchRequestUser.empty()) return;
  teamWallRequest = false;
  accept(pendingMatchRequestUser);
}

void Delegate::onPlayWithFriendStartReceived(const Json& agreed) {
  const bool teamWall = std::exchange(teamWallRequest, false);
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
  setup.teamWallMatch = teamWall;
  setup.stakeMatch = bet > 0;
  setup.entryPrice = bet;
  setup.prize = 2 * bet;
  setup.roomFeatures = featuresOf(league);
  for (const char* name : {"ball", "matches", "stadium", "time"})
    setup.params[std::string("params_") + name] = std::to_string(agreed.number(std::string("info.") + name));
  setup.params["params_goalarea"] = to_string(agreed.real("info.goalarea"));
  setup.params["params_leagueID"] = std::to_string(league);
  setup.params["params_goldValue"] = std::to_string(bet);

  // Whose request it was, the push does not say: the player's own, unless he has said yes to another. Then nobody is to take up his.
  if (std::exchange(saidYes, {})) cancelMatchRequest();
  matchBegins = true;
  launchIfFree(std::move(setup), .2f);
  matchBegins = false;
}
