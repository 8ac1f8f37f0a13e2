#include "RobotReportPost.h"

#include <utility>

#include "Api.h"
#include "core/Delegate.h"
#include "core/GameManager.h"
#include "core/RobotMatches.h"
#include "core/Signals.h"
#include "core/StoredLines.h"
#include "engine/Clock.h"
#include "net/SocketTCP.h"

namespace {

constexpr double lateAnswerTime = 120;  // seconds

StoredLines reports() { return StoredLines(robotMatchReports()); }

}  // namespace

void sendRobotReports() { RobotReportPost::get().sendAgain(); }

RobotReportPost& RobotReportPost::get() {
  static RobotReportPost post;
  return post;
}

void RobotReportPost::listen() {
  onPush(app, command::matchResult, [this](const Reply& push) { resultCame(push); });
  accountPutAside.connect(app, [this] {
    forfeit_.reset();
    fresh_.reset();
    overdue_.reset();
  });
}

// ---- What the match page tells

void RobotReportPost::robotMatchBegins(const Body& forfeit) {
  forfeit_ = forfeit.text();
  reports().add(*forfeit_);
}

void RobotReportPost::otherMatchBegins() { otherMatchBegun_ = true; }

void RobotReportPost::send(const Body& report, Done answered) {
  {
    StoreTogether together;
    if (forfeit_) reports().remove(*forfeit_);
    reports().add(report.text());
  }
  forfeit_.reset();
  fresh_ = Report{report.text(), std::move(answered)};
  sendNext();
}

void RobotReportPost::sendAgain() {
  forfeit_.reset();  // its match has ended without a result, so send it like the others
  if (!onItsWay_) otherMatchBegun_ = false;
  const bool answerMayStillCome = overdue_ && overdue_->repeat.left() > 0;
  if (!answerMayStillCome) sendNext();
}

// ---- One report on its way

void RobotReportPost::sendNext() {
  if (onItsWay_) return;
  const std::optional<Report> report = takeNext();
  if (!report) return;
  onItsWay_ = true;
  otherMatchBegun_ = false;
  overdue_.reset();

  auto ended = [this, report = *report](const Reply& reply) {
    onItsWay_ = false;
    takeAnswer(report, reply);
    engine::fire(report.answered, reply);
  };
  ask(app, command::matchResult, Body::literal(report->text), ended, {.secret = true, .anyStatus = true});
}

std::optional<RobotReportPost::Report> RobotReportPost::takeNext() {
  if (fresh_) return std::exchange(fresh_, std::nullopt);
  if (otherMatchBegun_ || delegate()->offline) return std::nullopt;
  for (const std::string& older : reports().all()) {
    if (!Json::parse(older).isObject())
      reports().remove(older);  // spoilt: no server could answer it, so it would be sent for ever
    else if (older != forfeit_)
      return Report{older};
  }
  return std::nullopt;
}

void RobotReportPost::takeAnswer(const Report& report, const Reply& reply) {
  const bool again = undecided(reply);
  {
    StoreTogether together;
    if (reports().remove(report.text) && again) reports().add(report.text);  // now last, so that it can't hold up the others for ever
  }
  if (reply.silent && delegate()->mainSocket->connected()) overdue_ = Overdue{report.text, engine::Deadline::in(lateAnswerTime)};
  if (!again && !report.answered) GameManager::fetchProfileData();  // updates the screens, because no caller is waiting to do it
  if (!again || fresh_) sendNext();
}

// Gets every result on the lobby's line, and skips the answer that `ask` is about to handle.
// While a report is overdue, an error counts as its answer.
void RobotReportPost::resultCame(const Reply& push) {
  if (onItsWay_) return;
  if (!overdue_ || (push.ok && !mayAnswer(overdue_->text, push.whole))) return matchEnded.emit(push);
  takeAnswer({std::exchange(overdue_, std::nullopt)->text}, push);
}

// A match against a person that is played on the lobby's line ends with the same message. Then only the score tells them apart.
bool RobotReportPost::mayAnswer(const std::string& report, const Json& result) const {
  if (!otherMatchBegun_ || delegate()->matchSocket != delegate()->mainSocket.get()) return true;
  const Json told = Json::parse(report);
  return told.number("won") == result.number("won") && told.number("score1") == result.number("p1Score") &&
         told.number("score2") == result.number("p2Score");
}
