#include "TeamMatchActions.h"

#include "core/AudioManager.h"
#include "core/Bridge.h"
#include "core/Delegate.h"
#include "core/GameManager.h"
#include "store/Api.h"
#include "teams/service/Api.h"
#include "ui/DialogSimpleAlert.h"
#include "ui/Dialogs.h"

namespace {

void enterTeamMatch() {
  launchMatch({.params = {{"ranked", "true"}}, .roomType = leagueId::team, .matchTime = 90, .prizeText = "0", .roomName = "Team Match"});
}

}  // namespace

TeamMatchActions::TeamMatchActions(Alive::Token screen, const TeamMatchesPageData& page, Label* matchesLeft)
    : screen_(std::move(screen)), page_(page), matchesLeftLabel(matchesLeft) {
  disableInviteButton(page.timeLeftToCallTeam);
}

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
  if (page_.matchLeftCount < 1) return offerMoreMatches();
  if (!payable({page_.diamondToPlayMatch, true})) return;
  askFirst(
      {.title = tr("Play Match"), .message = tr("Do you want to start a match in Team Matches?"), .diamondPrice = page_.diamondToPlayMatch},
      enterTeamMatch);
}

void TeamMatchActions::offerMoreMatches() {
  if (page_.moreMatch) {
    sound("wrong.wav");
    matchesLeftLabel->stopActions();
    matchesLeftLabel->visible(true);
    matchesLeftLabel->run(engine::blink(3, .5f));
    return;
  }
  const int price = page_.diamondToIncreaseMatchCount;
  const std::string offer =
      tr("Do you want to play extra %i matches for XXX diamonds? You can only do this once.", page_.increaseMatchCount);
  askFirst({.title = tr("More Matches"), .message = stringReplace(offer, "XXX", to_string(price)), .diamondPrice = price},
           [this] { buyMoreMatches(); });
}

void TeamMatchActions::buyMoreMatches() {
  TeamManager::getInstance()->buyMoreMatch(behindOverlay(screen_), [this](int matchesLeft, bool bought) {
    if (!bought) {
      openNotEnoughCurrency({page_.diamondToIncreaseMatchCount, true});
      return;
    }
    Bridge::getInstance()->reportGAIEvent("TeamMatch", "BuyMoreMatch", "");
    page_.matchLeftCount = matchesLeft;
    matchesLeftLabel->text(to_string(matchesLeft));
    GameManager::fetchProfileData();  // the price of the next match is held against what is left
  });
}

void TeamMatchActions::callTeam() {
  if (!hasEnoughMembers()) return;
  auto* teams = TeamManager::getInstance();
  if (nextCall_.left() > 0) {
    const std::string wait = secondsToString(timeIn::twoUnits, int(teams->getTeamMatchesData().timeLeftToCallTeam));
    DialogSimpleAlert::show(tr("Call Team Members!"), tr("Time left before you can call team members again:") + "\n\n" + wait);
    return;
  }
  const auto called = [this](int secondsToNextCall) {
    Bridge::getInstance()->reportGAIEvent("TeamMatch", "CallTeam", "");
    disableInviteButton(secondsToNextCall);
  };
  askFirst(
      {.title = tr("Call Team Members!"), .message = tr("Do you want to call all team players to Team Match by sending notifications?")},
      [this, teams, called] { teams->callTeamToMatches(screen_, called); });
}
