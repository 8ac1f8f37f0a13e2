#include "core/RobotMatches.h"

#include <algorithm>
#include <sstream>
#include <utility>
#include <vector>

#include "core/Delegate.h"
#include "core/GameManager.h"
#include "core/Signals.h"
#include "engine/Clock.h"
#include "net/SocketTCP.h"

namespace {

constexpr double lateAnswerTime = 120;  // seconds

using Reports = std::vector<std::string>;  // the oldest first

// A spoilt line is left out: no server could answer it, so it would be sent for ever.
Reports storedReports() {
  Reports reports;
  std::istringstream lines(robotMatchReports());
  for (std::string line; std::getline(lines, line);)
    if (Json::parse(line).isObject()) reports.push_back(line);
  return reports;
}

void storeReports(const Reports& reports) {
  std::string lines;
  for (const std::string& report : reports) lines += (lines.empty() ? "" : "\n") + report;
  robotMatchReports() = lines;
}

// Only one, since two matches may have ended alike. False: there is no such report.
bool removeOneReport(Reports& reports, const std::string& report) {
  const auto found = std::ranges::find(reports, report);
  if (found == reports.end()) return false;
  reports.erase(found);
  return true;
}

}  // namespace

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
  Reports reports = storedReports();
  reports.push_back(forfeit.text());
  storeReports(reports);
}

void RobotReportPost::otherMatchBegins() { otherMatchBegun_ = true; }

void RobotReportPost::send(const Body& report, Done answered) {
  Reports reports = storedReports();
  if (forfeit_) removeOneReport(reports, *forfeit_);
  reports.push_back(report.text());
  storeReports(reports);

  forfeit_.reset();
  fresh_ = Report{report.text(), std::move(answered)};
  sendNext();
}

void RobotReportPost::sendAgain() {
  forfeit_.reset();  // its match was left without a result, so it counts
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
    if (reply.silent)
      answerStayedAway(report.text);
    else
      answerCame(report);
    engine::fire(report.answered, reply);
  };
  ask(app, command::matchResult, Body::literal(report->text), ended, {.secret = true, .anyStatus = true});
}

std::optional<RobotReportPost::Report> RobotReportPost::takeNext() {
  if (fresh_) return std::exchange(fresh_, std::nullopt);
  if (otherMatchBegun_ || delegate()->offline) return std::nullopt;
  Reports older = storedReports();
  if (forfeit_) removeOneReport(older, *forfeit_);
  if (older.empty()) return std::nullopt;
  return Report{older.front()};
}

void RobotReportPost::answerCame(const Report& report) {
  Reports reports = storedReports();
  removeOneReport(reports, report.text);
  storeReports(reports);
  if (!report.answered) GameManager::fetchProfileData();  // nobody has waited: the screens show what was before
  sendNext();
}

void RobotReportPost::answerStayedAway(const std::string& report) {
  // Behind the others, lest one that is never answered holds them up.
  Reports reports = storedReports();
  if (removeOneReport(reports, report)) reports.push_back(report);
  storeReports(reports);

  if (delegate()->mainSocket->connected()) overdue_ = Overdue{report, engine::Deadline::in(lateAnswerTime)};
  if (fresh_) sendNext();
}

// The listener hears every result on the lobby's line, also the answer that `ask` is about to hand over.
void RobotReportPost::resultCame(const Reply& push) {
  if (onItsWay_) return;
  if (!overdue_ || !mayAnswer(overdue_->text, push.whole)) return matchEnded.emit(push);
  const Report report{overdue_->text};
  overdue_.reset();
  answerCame(report);
}

// A match against a person that is played on this very line ends with the same message: then only the score tells.
bool RobotReportPost::mayAnswer(const std::string& report, const Json& result) const {
  if (!otherMatchBegun_ || delegate()->matchSocket != delegate()->mainSocket.get()) return true;
  const Json told = Json::parse(report);
  return told.number("won") == result.number("won") && told.number("score1") == result.number("p1Score") &&
         told.number("score2") == result.number("p2Score");
}
