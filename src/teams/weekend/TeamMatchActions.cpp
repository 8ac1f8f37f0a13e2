#include "TeamMatchActions.h"

#include <cmath>

#include "core/Ask.h"
#include "core/AudioManager.h"
#include "core/Bridge.h"
#include "core/Delegate.h"
#include "core/GameManager.h"
#include "store/money/Api.h"
#include "teams/service/Api.h"
#include "ui/popups/DialogSimpleAlert.h"
#include "ui/popups/Dialogs.h"

namespace {

const TeamMatchesPageData& weekend() { return TeamManager::getInstance()->getTeamMatchesData(); }

void enterTeamMatch() { launchMatch({.params = {{"ranked", "true"}}, .roomType = leagueId::team}); }

}  // namespace

bool TeamMatchActions::hasEnoughMembers() {
  const int needed = delegate()->number("clanMinUserPlayMatch");
  if (TeamManager::getInstance()->getTeamData().memberApproved >= needed) return true;
  DialogSimpleAlert::show(tr("Team Matches"), tr("You need to have at least %i players in your team to join team matches.", needed));
  return false;
}

void TeamMatchActions::askFirst(ConfirmLook question, Fn yes) {
  withdrawQuestion();
  question_ = confirm(std::move(question), engine::guard(screen_, std::move(yes)))->popup;
}

void TeamMatchActions::withdrawQuestion() {
  if (question_) question_->close();
}

void TeamMatchActions::playMatchButtonOnTap() {
  if (!hasEnoughMembers()) return;
  if (weekend().matchLeftCount < 1) return offerMoreMatches();
  const int price = weekend().diamondToPlayMatch;
  if (!payable({price, true})) return;
  askFirst({.title = tr("Play Match"), .message = tr("Do you want to start a match in Team Matches?"), .diamondPrice = price},
           enterTeamMatch);
}

void TeamMatchActions::offerMoreMatches() {
  if (weekend().moreMatch) {
    sound("wrong.wav");
    matchesLeftLabel->stopActions();
    matchesLeftLabel->visible(true);
    matchesLeftLabel->run(engine::blink(3, .5f));
    return;
  }
  const int price = weekend().diamondToIncreaseMatchCount;
  const std::string offer =
      tr("Do you want to play extra %i matches for XXX diamonds? You can only do this once.", weekend().increaseMatchCount);
  askFirst({.title = tr("More Matches"), .message = stringReplace(offer, "XXX", to_string(price)), .diamondPrice = price},
           [this] { buyMoreMatches(); });
}

void TeamMatchActions::buyMoreMatches() {
  TeamManager::getInstance()->buyMoreMatch(behindOverlay(screen_), [this](const Reply& reply) {
    // Fetches how many diamonds are left, because the next match has its price, too.
    GameManager::fetchProfileData(screen_, [reply] {
      if (!reply.ok && payable({weekend().diamondToIncreaseMatchCount, true})) refused(reply, tr("More Matches"));
    });
    if (!reply.ok) return;
    Bridge::getInstance()->reportGAIEvent("TeamMatch", "BuyMoreMatch", "");
    matchesLeftLabel->text(to_string(weekend().matchLeftCount));
  });
}

void TeamMatchActions::callTeam() {
  if (!hasEnoughMembers()) return;
  auto* teams = TeamManager::getInstance();
  if (const double left = weekend().timeLeftToCallTeam.left(); left > 0) {
    const std::string wait = secondsToString(timeIn::twoUnits, int(std::ceil(left)));
    DialogSimpleAlert::show(tr("Call Team Members!"), tr("Time left before you can call team members again:") + "\n\n" + wait);
    return;
  }
  const auto called = [] { Bridge::getInstance()->reportGAIEvent("TeamMatch", "CallTeam", ""); };
  askFirst(
      {.title = tr("Call Team Members!"), .message = tr("Do you want to call all team players to Team Match by sending notifications?")},
      [this, teams, called] { teams->callTeamToMatches(screen_, called); });
}
