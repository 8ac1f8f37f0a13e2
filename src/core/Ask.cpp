#include "Ask.h"

#include <algorithm>
#include <map>

#include "Busy.h"
#include "Delegate.h"
#include "Words.h"
#include "engine/App.h"
#include "engine/Clock.h"
#include "net/SocketTCP.h"
#include "ui/DialogSimpleAlert.h"

using namespace engine;

namespace {

SocketTCP& lineOf(const AskRules& rules) { return rules.via ? *rules.via : *delegate()->mainSocket; }

Reply read(const char* text, bool anyStatus) {
  Reply reply;
  reply.whole = Json::parse(text);
  reply.result = reply.whole.object("result");
  reply.error = reply.whole.text("error");
  reply.ok = reply.whole.text("status") == "ok" || (anyStatus && reply.whole.isObject() && !reply.whole.has("status"));
  return reply;
}

Reply bytes(const char* data, int length) {
  Reply reply;
  reply.ok = true;
  reply.bytes.assign(data, size_t(length));
  return reply;
}

// Runs `tell` with what arrives, on the connection's thread.
SocketCallback receiver(const AskRules& rules, std::function<void(Reply)> tell) {
  if (rules.raw) return [tell](int, const char* data, int length) { tell(bytes(data, length)); };
  return [tell, any = rules.anyStatus](int, const char* text) { tell(read(text, any)); };
}

// Who waits for an answer. It stays on the main thread, since it may hold nodes; the connection carries its number alone.
struct Waiting {
  Alive::Token owner;
  Done done;
  Timer overlay;  // holds it as long as the owner lives
};
std::map<int, Waiting> waiting;

void finish(int number, const Reply& reply) {
  auto found = waiting.extract(number);
  if (!found) return;
  Waiting& w = found.mapped();
  w.overlay.stop();
  if (w.owner) w.done(reply);
}

void answer(int number, Reply reply) {
  post([number, reply = std::move(reply)] { finish(number, reply); });
}

}  // namespace

void ask(Alive::Token owner, int command, const Body& body, Done done, AskRules rules) {
  static int lastNumber = 0;
  const int number = ++lastNumber;
  Waiting& w = waiting[number] = {owner, std::move(done), {}};
  if (rules.overlay) w.overlay = after(owner, 3600, [busy = Busy(0.f)] {});

  auto silent = [number] { answer(number, {.silent = true}); };
  SocketRequest request{.id = command,
                        .body = body.text(),
                        .type = short(rules.secret ? SecretPayload : JsonPayload),
                        .once = rules.once,
                        .limit = rules.limit,
                        .reply = receiver(rules, [number](Reply reply) { answer(number, std::move(reply)); }),
                        .onSilence = silent};
  SocketTCP& line = lineOf(rules);
  if (!rules.joinLobby) return line.request(std::move(request));
  line.connectToLobby([&line, request] { line.request(request); }, silent);
}

void tell(int command, const Body& body, AskRules rules) {
  lineOf(rules).request(
      {.id = command, .body = body.text(), .type = short(rules.secret ? SecretPayload : JsonPayload), .once = rules.once});
}

void tellBytes(int command, std::string bytes, AskRules rules) {
  lineOf(rules).request({.id = command, .body = std::move(bytes), .type = RawPayload, .once = rules.once});
}

namespace {

struct Poll {
  int command;
  float every;
  Body body;
  Done done;
  AskRules rules;
  Alive life;                       // under its owner's
  Alive turn = Alive::under(life);  // the question that waits for its answer, then the pause before the next
  double asked = 0;
  bool hearsAll = false;
  Backoff pauses{};
};
using PollRef = std::shared_ptr<Poll>;

void turn(const PollRef& poll);
void take(const PollRef& poll, const Reply& reply);

void turnAfter(const PollRef& poll, double pause) {
  after(poll->turn, float(pause), [poll] { turn(poll); });
}

// After one lost answer, those that follow go to questions for which nobody waits any more. Where a question has no body, they
// answer the latest one just as well.
void hearAll(const PollRef& poll) {
  if (!poll->body.text().empty() || std::exchange(poll->hearsAll, true)) return;
  auto heard = [known = std::weak_ptr(poll)](Reply reply) {
    const PollRef poll = known.lock();
    if (!poll) return;
    reply.ok = reply.ok && (poll->rules.raw || poll->rules.anyStatus || reply.whole.has("status"));
    after(poll->turn, 0, [poll, reply] { take(poll, reply); });  // unless it was the answer that it waits for
  };
  onPush(poll->life, poll->command, heard, poll->rules);
}

void take(const PollRef& poll, const Reply& reply) {
  poll->turn.renew();
  if (reply.silent) hearAll(poll);
  if (!reply.ok) return turnAfter(poll, std::max<double>(poll->every, poll->pauses.next()));
  poll->pauses.reset();
  if (poll->rules.untilOk)
    poll->life.end();
  else
    turnAfter(poll, std::max(0., poll->asked + poll->every - seconds()));
  fire(poll->done, reply);
}

void turn(const PollRef& poll) {
  if (delegate()->offline && !poll->rules.untilOk) return turnAfter(poll, poll->every);
  poll->asked = seconds();
  ask(
      poll->turn, poll->command, poll->body, [poll](const Reply& reply) { take(poll, reply); }, poll->rules);
}

}  // namespace

void poll(Alive::Token owner, float every, int command, const Body& body, Done done, AskRules rules) {
  turn(std::make_shared<Poll>(command, every, body, std::move(done), rules, Alive::under(std::move(owner))));
}

namespace {

// One listener a command on each connection, however many screens come and go behind it.
struct Push {
  const SocketTCP* line;
  Alive::Token lineLives;
  int command;
  bool raw;
  Signal<const Reply&> heard{};
};
std::map<int, Push> pushes;

}  // namespace

void onPush(Alive::Token owner, int command, Done push, AskRules rules) {
  SocketTCP& line = lineOf(rules);
  std::erase_if(pushes, [](const auto& entry) { return !entry.second.lineLives; });
  auto known = std::ranges::find_if(pushes, [&](const auto& entry) {
    return entry.second.line == &line && entry.second.command == command && entry.second.raw == rules.raw;
  });
  if (known == pushes.end()) {
    static int lastNumber = 0;
    const int number = ++lastNumber;
    known = pushes.emplace(number, Push{&line, line.alive, command, rules.raw}).first;
    rules.anyStatus = true;
    line.listen(command, "System", receiver(rules, [number](Reply reply) {
                  post([number, reply = std::move(reply)] {
                    auto found = pushes.find(number);
                    if (found != pushes.end()) found->second.heard.emit(reply);
                  });
                }));
  }
  known->second.heard.connect(std::move(owner), std::move(push));
}

bool refused(const Reply& reply, std::string title, std::string message) {
  if (reply.ok) return false;
  if (const auto* d = delegate(); d->pageSwitching || d->hasActiveLostConnectionPopup() || d->multiLoginShowing) return true;
  if (message.empty()) message = reply.error.empty() ? tr("Connection Error") : reply.error;
  DialogSimpleAlert::show(std::move(title), std::move(message));
  return true;
}

bool serverBusy(const Reply& reply) {
  const std::string error = toLower(reply.error);
  return reply.silent || error.find("busy") != std::string::npos || error.find("server") != std::string::npos;
}
