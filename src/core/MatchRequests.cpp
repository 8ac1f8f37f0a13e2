// Who asked whom for a match.
#include "Ask.h"
#include "Delegate.h"
#include "UserSettings.h"
#include "Words.h"
#include "progress/Api.h"
#include "store/Api.h"
#include "ui/Dialogs.h"
#include "ui/PopupManager.h"

namespace {

enum { Cancel = 5801, Started = 5804, Asked = 5805, Decline = 5806, Accept = 5808, Withdrawn = 5809 };

void decline(const std::string& userId) { tell(Decline, {{"userid", userId}}); }

void accept(const std::string& userId, Fn onFailure) {
  ask(engine::page()->alive, Accept, {{"userid", userId}}, [onFailure](const Reply& reply) {
    if (!reply.ok) engine::fire(onFailure);
  });
}

void sayUnavailable() { DialogSimpleAlert::show(tr("Failed!"), tr("Game is not available.")); }

}  // namespace

void Delegate::listenToMatchRequests() {
  onPush(app, Started, [this](const Reply& push) {
    if (push.ok && push.whole.text("status") == "ok")
      onPlayWithFriendStartReceived(push.whole);
    else
      DialogSimpleAlert::show(tr("Unable To Get Game Information"), tr("Failed to retrieve game information."));
  });
  onPush(app, Withdrawn, [this](const Reply& push) {
    const std::string userId = push.whole.text("userid");
    if (pageSwitching || userId.empty()) return;
    if (pendingMatchRequestUser == userId) pendingMatchRequestUser.clear();
    forgetMatchRequest(userId);
  });
  onPush(app, Asked, [this](const Reply& push) {
    if (!pageSwitching) onReceiveMatchRequest(push.whole, false, false);
  });
}

void Delegate::forgetMatchRequest(const std::string& userId) {
  auto known = matchRequestPopups.extract(userId);
  if (known && known.mapped()) known.mapped()->destroy();
}

void Delegate::onReceiveMatchRequest(const Json& request, bool fromNotification, bool autoAccept) {
  const std::string userId = request.text("userid"), name = request.text("username");
  if (userId.empty()) return;
  const bool busy = pageState == pages::Splash || pageState == pages::Register || pageState == pages::Game;
  if (busy || PopupFortuneWheel::isActive() || PopupTimedBagOpen::isActive()) return decline(userId);
  if (autoAccept) {
    pendingMatchRequestUser = userId;
    return;
  }
  matchRequestAccepted = false;
  const int bet = request.number("goldValue");
  std::string message = tr("%s wants to play a match with you, do you want to play?", name);
  if (bet >= 1) message += " " + tr("Bet:") + " " + intFormat(bet) + " " + tr("Gold");

  forgetMatchRequest(userId);
  auto* dialog = (new PopupConfirm)->setUp();
  dialog->setTitle(tr("Match Request"));
  dialog->setMessage(message);
  dialog->onYes([this, userId, fromNotification, bet](PopupConfirm*) {
    if (UserSettings::getInstance()->getGold() < bet) return openNotEnoughCurrency(bet);
    matchRequestAccepted = true;
    if (fromNotification) {
      pendingMatchRequestUser = userId;
      checkAutoAcceptMatchRequest();
    } else {
      teamWallRequest = false;
      accept(userId, sayUnavailable);
    }
  });
  dialog->onClose([this, userId](PopupBase*) {
    matchRequestPopups.erase(userId);
    if (std::exchange(matchRequestAccepted, false)) return;
    if (pendingMatchRequestUser == userId) pendingMatchRequestUser.clear();
    decline(userId);
  });
  matchRequestPopups[userId] = dialog;
  dialog->openAndForget();
}

void Delegate::acceptMatchRequest(const std::string& userId, Fn onFailure) {
  teamWallRequest = true;
  accept(userId, std::move(onFailure));
}

void Delegate::cancelMatchRequest() { tell(Cancel); }

void Delegate::checkAutoAcceptMatchRequest() {
  if (pendingMatchRequestUser.empty()) return;
  teamWallRequest = false;
  ask(engine::page()->alive, Accept, {{"userid", pendingMatchRequestUser}}, [this](const Reply& reply) {
    if (!std::exchange(pendingMatchRequestUser, {}).empty() && !reply.ok) sayUnavailable();
  });
}

void Delegate::onPlayWithFriendStartReceived(const Json& agreed) {
  const int bet = agreed.number("info.goldValue"), league = agreed.number("info.leagueID");
  MatchSetup setup;
  setup.multiplayerMatch = true;
  setup.teamWallMatch = std::exchange(teamWallRequest, false);
  setup.stakeMatch = bet > 0;
  setup.entryPrice = bet;
  setup.prize = 2 * bet;
  setup.prizeText = intFormat(setup.prize);
  setup.roomFeatures = featuresOf(league);
  setup.params = serverParams(agreed);
  for (const char* name : {"ball", "matches", "stadium", "time"})
    setup.params[std::string("params_") + name] = std::to_string(agreed.number(std::string("info.") + name));
  setup.params["params_goalarea"] = to_string(agreed.real("info.goalarea"));
  setup.params["params_leagueID"] = std::to_string(league);
  setup.params["params_goldValue"] = std::to_string(bet);
  PopupManager::getInstance()->closeAllPopups(pageState);
  launchMatch(std::move(setup), .2f);
}
