#include "core/RobotMatches.h"

#include <utility>

#include "core/Delegate.h"

RobotReportPost& RobotReportPost::get() {
  static RobotReportPost post;
  return post;
}

void RobotReportPost::store(const Body& report) {
  robotMatchReport() = report.text();
  ++stored_;
}

void RobotReportPost::send(Done answered) {
  onItsWay_ = unanswered_ = stored_;
  matchBegun_ = false;
  auto done = [this, report = stored_, answered = std::move(answered)](const Reply& reply) {
    if (onItsWay_ == report) onItsWay_ = 0;
    if (!reply.silent) forget(report);
    if (reply.silent && matchBegun_) unanswered_ = 0;
    engine::fire(answered, reply);
  };
  ask(app, command::matchResult, Body::literal(robotMatchReport()), done, {.secret = true, .anyStatus = true});
}

void RobotReportPost::sendAgain() {
  if (!delegate()->offline && onItsWay_ != stored_ && !robotMatchReport().get().empty()) send();
}

// An answer that is overdue is given up now, or this match's result would be taken for it.
void RobotReportPost::matchBegins() {
  matchBegun_ = true;
  if (onItsWay_ == 0) unanswered_ = 0;
}

bool RobotReportPost::takeAnswer() {
  if (unanswered_ == 0) return false;
  forget(std::exchange(unanswered_, 0));
  return true;
}

// Unless a newer match has left its own meanwhile.
void RobotReportPost::forget(int report) {
  if (report == stored_) robotMatchReport() = "";
}
