#include "core/RobotMatches.h"

#include <sstream>
#include <utility>
#include <vector>

#include "core/Delegate.h"
#include "core/Signals.h"
#include "engine/Clock.h"
#include "net/SocketTCP.h"

namespace {

constexpr double lateAnswerTime = 120;  // seconds

// Reports that read the same stand for one another, so only the first is left out.
std::vector<std::string> storedReportsBut(std::string leftOut) {
  std::vector<std::string> reports;
  std::istringstream lines(robotMatchReports());
  for (std::string line; std::getline(lines, line);) {
    if (line == leftOut)
      leftOut.clear();
    else if (!line.empty())
      reports.push_back(line);
  }
  return reports;
}

// Either may be empty.
void replaceStoredReport(const std::string& gone, const std::string& added) {
  std::vector<std::string> reports = storedReportsBut(gone);
  if (!added.empty()) reports.push_back(added);
  std::string lines;
  for (const std::string& report : reports) lines += (lines.empty() ? "" : "\n") + report;
  robotMatchReports() = lines;
}

// Behind the others, lest one that is never answered holds them up.
void putStoredReportLast(const std::string& report) {
  if (robotMatchReports().get().find(report) != std::string::npos) replaceStoredReport(report, report);
}

}  // namespace

RobotReportPost& RobotReportPost::get() {
  static RobotReportPost post;
  return post;
}

void RobotReportPost::listen() {
  onPush(app, command::matchResult, [this](const Reply& push) { resultCame(push); });
  accountPutAside.connect(app, [this] {
    forfeit_.clear();
    fresh_.reset();
    overdue_.clear();
  });
}

void RobotReportPost::robotMatchBegins(const Body& forfeit) {
  forfeit_ = forfeit.text();
  replaceStoredReport("", forfeit_);
}

// An answer that is overdue is given up now, or this match's result would be taken for it.
void RobotReportPost::otherMatchBegins() {
  otherMatchBegun_ = true;
  overdue_.clear();
}

void RobotReportPost::send(const Body& report, Done answered) {
  fresh_ = Report{report.text(), std::move(answered)};
  replaceStoredReport(std::exchange(forfeit_, {}), fresh_->text);
  sendNext();
}

void RobotReportPost::sendAgain() {
  forfeit_.clear();
  otherMatchBegun_ &= onItsWay_;
  if (overdue_.empty() || engine::seconds() >= repeatAt_) sendNext();
}

std::optional<RobotReportPost::Report> RobotReportPost::takeNext() {
  if (fresh_) return std::exchange(fresh_, {});
  const std::vector<std::string> older = storedReportsBut(forfeit_);
  if (older.empty() || otherMatchBegun_ || delegate()->offline) return {};
  return Report{older.front()};
}

void RobotReportPost::sendNext() {
  if (onItsWay_) return;
  const std::optional<Report> report = takeNext();
  if (!report) return;
  onItsWay_ = true;
  otherMatchBegun_ = false;
  overdue_.clear();
  auto done = [this, report = *report](const Reply& reply) { ended(report, reply); };
  ask(app, command::matchResult, Body::literal(report->text), done, {.secret = true, .anyStatus = true});
}

void RobotReportPost::ended(const Report& report, const Reply& reply) {
  onItsWay_ = false;
  if (reply.silent) {
    putStoredReportLast(report.text);
    if (!otherMatchBegun_ && delegate()->mainSocket->connected()) overdue_ = report.text;
    repeatAt_ = engine::seconds() + lateAnswerTime;
  } else {
    replaceStoredReport(report.text, "");
  }
  if (!reply.silent || fresh_) sendNext();
  engine::fire(report.answered, reply);
}

void RobotReportPost::resultCame(const Reply& push) {
  if (onItsWay_) return;  // `ended` hears it next
  if (overdue_.empty()) return matchEnded.emit(push);
  replaceStoredReport(std::exchange(overdue_, {}), "");
  sendNext();
}
