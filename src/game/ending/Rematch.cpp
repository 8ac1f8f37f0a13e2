#include "Rematch.h"

#include "core/Delegate.h"
#include "game/online/Commands.h"
#include "game/page/Match.h"
#include "game/result/PopupGameEnd.h"
#include "ui/popups/DialogSimpleAlert.h"
#include "ui/popups/Dialogs.h"
#include "ui/popups/PopupConfirm.h"
#include "ui/popups/PopupWait.h"

Rematch::Rematch(Match& match) : match_(match) {}

void Rematch::request() {
  const bool covered = match_.exit.checkEntry();
  match_.end.record.rematchVisible = !covered;
  match_.stage.popupGameEnd->updateButtons();
  if (covered) sendRematchRequest();
}

void Rematch::sendRematchRequest() {
  rematchRequested = true;
  auto* wait = (new PopupWait)->setUp();
  wait->setTitle(tr("Request For Re-Match"));
  wait->setMessage(tr("Waiting for opponent's respond to re-match request."));
  wait->onClose(engine::guard(match_.alive, [this](PopupBase*) {
    if (std::exchange(rematchRequested, false)) match_.link.tell(command::rematchWithdraw);
  }));
  wait->openAndForget();
  rematchWaitPopup = wait;

  const bool robot = match_.context.setup.robotMatch;
  if (!robot && match_.link.inMatch()) match_.link.tell(command::rematchAsk);
  engine::after(wait->alive, robot ? 1 : patience::friendJoins, [this] {
    match_.link.tell(command::rematchWithdraw);
    declined();
  });
}

void Rematch::reset() {
  rematchRequested = askedEarly_ = false;
  if (rematchWaitPopup) rematchWaitPopup->close();
  closeOffer();
}

void Rematch::leave() {
  if (std::exchange(askedEarly_, false)) match_.link.tell(command::rematchDecline);
  if (rematchOfferConfirm) rematchOfferConfirm->close();  // which declines
  if (rematchWaitPopup) rematchWaitPopup->close();        // which withdraws
}

void Rematch::lineLost() {
  const bool waiting = rematchWaitPopup || rematchOfferConfirm;
  reset();
  match_.end.record.rematchVisible = false;
  match_.stage.popupGameEnd->updateButtons();
  if (waiting)
    delegate()->tellOfMatchLine(tr("Connection Lost"), tr("Connection to Match Server was lost due to your connection problem."));
}

bool Rematch::resultIsShown() const { return match_.stage.popupGameEnd && match_.stage.popupGameEnd->popup->isOpen(); }

void Rematch::closeOffer() {
  if (!rematchOfferConfirm) return;
  rematchOfferConfirm->onNo({});
  rematchOfferConfirm->close();
}

void Rematch::asked() {
  askedEarly_ = match_.context.matchOver && !resultIsShown();
  if (!resultIsShown() || rematchOfferConfirm || !match_.exit.entryCovered()) return;
  auto answer = [this](int command) { return engine::guard(match_.alive, [this, command] { match_.link.tell(command); }); };
  rematchOfferConfirm = confirm({.title = tr("Re-Match Request"), .message = tr("Opponent wants to re-match. Do you want to re-match?")},
                                answer(command::rematchAccept), answer(command::rematchDecline));
  rematchOfferConfirm->popup->rank(Popup::Rank::awaited);
}

void Rematch::resultOpened() {
  if (askedEarly_) asked();
}

void Rematch::declined() {
  if (!resultIsShown() || !rematchRequested) return;
  reset();
  DialogSimpleAlert::show(tr("Opponent Rejected"), tr("Opponent rejected your request for re-match."));
}

void Rematch::withdrawn() {
  askedEarly_ = false;
  if (!resultIsShown()) return;
  closeOffer();
  DialogSimpleAlert::show(tr("Opponent Canceled"), tr("Opponent canceled the re-match request."));
}
