#include "Ask.h"

#include <algorithm>
#include <map>
#include <optional>

#include "Busy.h"
#include "Delegate.h"
#include "GameManager.h"
#include "Words.h"
#include "engine/App.h"
#include "engine/Clock.h"
#include "net/ServerSettings.h"
#include "net/SocketTCP.h"
#include "ui/popups/DialogSimpleAlert.h"

using namespace engine;

namespace {

SocketTCP& lineOf(const AskRules& rules) { return rules.via ? *rules.via : *delegate()->mainSocket; }

Reply read(const char* text, bool anyStatus) {
  Reply reply;
  reply.whole = Json::parse(text);
  if (!reply.whole.exists()) reply.bytes = text;  // only the chat lets such a text through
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

// Runs `take` with what arrives, on the connection's thread.
SocketCallback receiver(const AskRules& rules, std::function<void(Reply)> take) {
  if (rules.raw) return [take](int, const char* data, int length) { take(bytes(data, length)); };
  return [take, any = rules.anyStatus](int, const char* text) { take(read(text, any)); };
}

// Who waits for a reply. `tellEnd` empties it on the main thread, because the connection's thread may free it.
struct Asker {
  Alive::Token owner;
  Done done;
  AskRules rules;
  std::optional<Busy> overlay{};
};
using AskerRef = std::shared_ptr<Asker>;

void tellEnd(Asker& asker, const Reply& reply) {
  asker.overlay.reset();
  const Done done = std::exchange(asker.done, {});
  if (asker.owner) fire(done, reply);
}

void learnWhatWasBooked(const AskerRef& asker, const Reply& reply) {
  constexpr float longest = 10;                           // seconds; the line may be gone for good
  auto end = [asker, reply] { tellEnd(*asker, reply); };  // the second time it finds nobody to tell
  auto fetched = [end, missing = std::make_shared<int>(asker->rules.inDoubt ? 2 : 1)] {
    if (--*missing == 0) end();
  };
  GameManager::fetchProfileData(account, fetched);
  fire(asker->rules.inDoubt, fetched);
  after(account, longest, end);
}

void finish(const AskerRef& asker, const Reply& reply) {
  const AskRules& rules = asker->rules;
  if (rules.secret && !delegate()->offline) noteEncryptedRequest(!reply.silent);
  if (rules.spends && !asker->owner) GameManager::fetchProfileData();  // nobody else takes what the answer says
  if (rules.spends && asker->owner && undecided(reply)) return learnWhatWasBooked(asker, reply);
  tellEnd(*asker, reply);
}

short payloadType(const AskRules& rules) { return rules.secret ? SecretPayload : JsonPayload; }

}  // namespace

void ask(Alive::Token owner, int command, const Body& body, Done done, AskRules rules) {
  auto asker = std::make_shared<Asker>(Asker{owner, std::move(done), rules});
  if (rules.overlay) asker->overlay.emplace(0.f);  // no limit of its own: every request ends
  if (rules.spends) owner = account;
  auto answer = [asker](Reply reply) { post([asker, reply = std::move(reply)] { finish(asker, reply); }); };
  lineOf(rules).request({.id = command,
                         .body = body.text(),
                         .type = payloadType(rules),
                         .once = rules.once || rules.spends,
                         .joinLobby = rules.joinLobby,
                         .limit = rules.limit,
                         .owner = std::move(owner),
                         .reply = receiver(rules, answer),
                         .onSilence = [answer] { answer({.silent = true}); }});
}

void tell(int command, const Body& body, AskRules rules) {
  lineOf(rules).request({.id = command, .body = body.text(), .type = payloadType(rules), .once = rules.once});
}

void tellBytes(int command, std::string bytes, AskRules rules) {
  lineOf(rules).request({.id = command, .body = std::move(bytes), .type = RawPayload, .once = rules.once});
}

namespace {

// Asks one question after the other. The pending request, or the pause after it, owns the poll.
struct Poll {
  Alive::Token owner;
  float every;
  int command;
  Body body;
  Done done;
  AskRules rules;
  double askedAt = 0;
  Backoff pauses{};
};
using PollRef = std::shared_ptr<Poll>;

void askAgain(const PollRef& poll);

void askAfter(const PollRef& poll, double pause) {
  after(poll->owner, float(pause), [poll] { askAgain(poll); });
}

void takeAnswer(const PollRef& poll, const Reply& reply) {
  if (!reply.ok) return askAfter(poll, std::max<double>(poll->every, poll->pauses.next()));
  poll->pauses.reset();
  if (!poll->rules.untilOk) askAfter(poll, std::max(0., poll->askedAt + poll->every - seconds()));
  fire(poll->done, reply);
}

void askAgain(const PollRef& poll) {
  if (delegate()->offline && !poll->rules.untilOk) return askAfter(poll, poll->every);
  poll->askedAt = seconds();
  auto answered = [poll](const Reply& reply) { takeAnswer(poll, reply); };
  ask(poll->owner, poll->command, poll->body, answered, poll->rules);
}

}  // namespace

void poll(Alive::Token owner, float every, int command, const Body& body, Done done, AskRules rules) {
  askAgain(std::make_shared<Poll>(Poll{std::move(owner), every, command, body, std::move(done), rules}));
}

namespace {

// One listener for each command and connection, however many screens come and go behind it.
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
  if (const auto* d = delegate(); d->pageSwitching || d->isCutOff()) return true;
  if (message.empty()) message = reply.error.empty() ? tr("Connection Error") : reply.error;
  DialogSimpleAlert::show(std::move(title), std::move(message));
  return true;
}

bool undecided(const Reply& reply) {
  const std::string error = toLower(reply.error);
  const bool busy = error.find("busy") != std::string::npos || error.find("server") != std::string::npos;
  return !reply.ok && (reply.silent || busy || !reply.whole.has("status"));
}
