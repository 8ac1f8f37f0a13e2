#include "Requests.h"

#include <algorithm>
#include <utility>

#include "Session.h"
#include "core/Commands.h"

namespace {
constexpr double replyTime = 2;  // seconds in which a healthy server has answered
}

bool Requests::outlivesLine(int id) {
  static constexpr int never[] = {Session::Accept, Session::Register,      Session::Heartbeat, Session::Resume,
                                  Session::Echo,   command::configuration, command::search};
  return std::ranges::find(never, id) == std::end(never);
}

// ---- One record

Requests::Record Requests::record(Ticket ticket, SocketRequest request, int lobbyKind, double now) {
  const State state = request.joinLobby ? State::Joining : State::Held;
  const bool mayRepeat = outlivesLine(request.id) && !request.once;
  return {ticket, state, std::move(request), lobbyKind, now, mayRepeat};
}

bool Requests::shareReplies(const Record& a, const Record& b) {
  return !a.request.once && !b.request.once && a.request.body == b.request.body;
}

// What is on the line leaves a record behind, so that its reply goes to nobody else.
Requests::Farewell Requests::giveUp(Record& record, bool silent) {
  record.state = record.state == State::Sent ? State::GivenUp : State::Over;
  return {std::exchange(record.request.reply, {}), std::exchange(record.request.onSilence, {}), silent};
}

Requests::Farewell Requests::end(Record& record) {
  Farewell farewell = giveUp(record, true);
  record.state = State::Over;
  return farewell;
}

template <class Change>
void Requests::changeEach(Change change) {
  Farewells farewells;
  {
    std::lock_guard lock(lock_);
    for (Record& record : records_) change(record, farewells);
    std::erase_if(records_, [](const Record& record) { return record.state == State::Over; });
  }
  for (const Farewell& farewell : farewells)
    if (farewell.silent) engine::fire(farewell.onSilence);
}

// ---- The way out

void Requests::add(Ticket ticket, SocketRequest request, int lobbyKind, double now) {
  std::lock_guard lock(lock_);
  std::erase_if(records_, [&](const Record& old) { return old.state == State::Told && old.askedAt + keptFor < now; });
  records_.push_back(record(ticket, std::move(request), lobbyKind, now));
}

void Requests::addRejoin(Ticket ticket, SocketRequest request, int lobbyKind, double now) {
  std::lock_guard lock(lock_);
  records_.insert(records_.begin(), record(ticket, std::move(request), lobbyKind, now))->mayRepeat = false;
}

bool Requests::awaitsJoin(Ticket ticket) const {
  std::lock_guard lock(lock_);
  const auto found = std::ranges::find(records_, ticket, &Record::ticket);
  return found != records_.end() && found->state == State::Joining;
}

void Requests::joined(Ticket ticket, int lobbyKind) {
  changeEach([&](Record& record, Farewells&) {
    if (record.ticket != ticket || record.state != State::Joining) return;
    record.state = State::Held;
    record.lobbyKind = lobbyKind;
  });
}

// What the request waits for: one on the line whose reply it can't share, or else an older one that is held itself.
const Requests::Record* Requests::blockerOf(const Record& held) const {
  if (!held.wantsReply()) return nullptr;
  const Record* ahead = nullptr;
  for (const Record& other : records_) {
    if (other.request.id != held.request.id || !other.wantsReply()) continue;
    if (other.awaitsServer() && !shareReplies(other, held)) return &other;
    if (other.state == State::Held && &other < &held) ahead = &other;
  }
  return ahead;
}

std::vector<Requests::Outgoing> Requests::takeDue() {
  std::vector<Outgoing> due;
  changeEach([&](Record& record, Farewells& farewells) {
    if (record.state != State::Held || blockerOf(record)) return;
    due.push_back({record.ticket, record.request.id, record.request.type, record.request.body});
    record.onLine = 0;
    record.turn = ++lastTurn_;
    if (record.wantsReply())
      record.state = State::Sent;
    else if (record.mayRepeat)
      record.state = State::Told;
    else
      farewells.push_back(giveUp(record, false));
  });
  return due;
}

void Requests::fail(Ticket ticket) {
  changeEach([&](Record& record, Farewells& farewells) {
    if (record.ticket == ticket) farewells.push_back(end(record));
  });
}

// ---- The way back

// The server takes messages in order. So if it answers a request, all that was told before that has arrived.
void Requests::forgetWhatArrived(int answered) {
  const auto request = std::ranges::find_if(records_, [&](const Record& r) { return r.request.id == answered && r.awaitsServer(); });
  if (request == records_.end()) return;
  std::erase_if(records_, [turn = request->turn](const Record& r) { return r.state == State::Told && r.turn < turn; });
}

std::optional<Requests::Answered> Requests::takeReply(int id) {
  std::lock_guard lock(lock_);
  forgetWhatArrived(id);
  auto oldest = [&](State state) {
    return std::ranges::find_if(records_, [&](const Record& record) { return record.request.id == id && record.state == state; });
  };
  // All sent requests of a command have the same body, so a waiting one may take the reply to one that was given up.
  if (const auto waiting = oldest(State::Sent); waiting != records_.end()) {
    Answered answered{waiting->ticket, std::exchange(waiting->request.reply, {}), std::exchange(waiting->request.onSilence, {})};
    if (const auto before = oldest(State::GivenUp); before != records_.end()) before->onLine = std::min(before->onLine, waiting->onLine);
    records_.erase(waiting);
    return answered;
  }
  auto unheard = oldest(State::GivenUp);
  if (unheard == records_.end()) unheard = oldest(State::Told);
  if (unheard != records_.end()) records_.erase(unheard);
  return {};
}

// ---- Giving up

void Requests::passTime(double s) {
  changeEach([&](Record& record, Farewells& farewells) {
    record.waited += s;
    record.onLine += s;
    if (record.request.reply && record.waited >= record.request.limit) farewells.push_back(giveUp(record, true));
  });
}

void Requests::dropOwnerless() {
  changeEach([](Record& record, Farewells& farewells) {
    const auto& owner = record.request.owner;
    if (record.request.reply && owner && !*owner) farewells.push_back(giveUp(record, false));
  });
}

void Requests::dropGroups(const std::function<bool(const std::string&)>& which) {
  changeEach([&](Record& record, Farewells& farewells) {
    if (record.request.reply && which(record.request.group)) farewells.push_back(giveUp(record, false));
  });
}

// ---- A new line

// Somebody waits for a reply that would be lost with the line.
bool Requests::costlyToBreak(const Record& except) const {
  return std::ranges::any_of(records_,
                             [&](const Record& record) { return &record != &except && record.state == State::Sent && !record.mayRepeat; });
}

bool Requests::needNewLine(bool resumable) const {
  std::lock_guard lock(lock_);
  auto overdue = [&](const Record& blocker, const Record& held) {
    if (blocker.state == State::GivenUp) return blocker.onLine >= (resumable ? replyTime : blocker.request.limit);
    // Don't wait until the blocker is given up, because those behind it would have no time left. Only one that spends gets its full time,
    // because its late answer would be lost with the line.
    const bool costsNothing = blocker.state == State::Sent && blocker.mayRepeat && resumable;
    return costsNothing && std::min(blocker.onLine, held.waited) >= held.request.limit / 2;
  };
  return std::ranges::any_of(records_, [&](const Record& held) {
    const Record* blocker = held.state == State::Held ? blockerOf(held) : nullptr;
    return blocker && overdue(*blocker, held) && !costlyToBreak(*blocker);
  });
}

void Requests::lineResumed(int lobbyKind, double now) {
  changeEach([&](Record& record, Farewells& farewells) {
    if (record.state == State::Joining) return;
    const bool arrived = record.state == State::Told && record.onLine > arrivedBy;
    const bool wanted = record.state == State::Held || (record.state != State::GivenUp && record.mayRepeat && !arrived);
    if (wanted && record.lobbyKind == lobbyKind && now <= record.askedAt + keptFor)
      record.state = State::Held;
    else
      farewells.push_back(end(record));
  });
}

void Requests::forgetForResume() {
  changeEach([](Record& record, Farewells&) {
    if (record.state == State::Sent || record.state == State::Told) record.mayRepeat = false;
  });
}

void Requests::endAll() {
  changeEach([](Record& record, Farewells& farewells) { farewells.push_back(end(record)); });
}
