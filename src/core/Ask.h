// How features talk to a server: requests that end exactly once, polls and pushes.
#pragma once

#include <functional>
#include <string>
#include <utility>
#include <vector>

#include "Commands.h"
#include "Json.h"
#include "engine/Life.h"

class SocketTCP;

struct Reply {
  bool ok = false, silent = false;  // neither: refused, with the server's `error`
  std::string error{}, bytes{};
  Json result{}, whole{};
};

struct AskRules {
  bool overlay = false;      // the loading overlay, from sending until just before `done`
  bool secret = false;       // encrypted
  bool spends = false;       // or collects: see below
  bool once = false;         // a resume doesn't send it again, and it shares no reply
  bool joinLobby = false;    // joins first
  bool anyStatus = false;    // a reply without "status" is ok, too
  bool raw = false;          // gives `bytes`, for replies that are no JSON
  bool untilOk = false;      // for `poll`: repeats after growing pauses until the reply is ok, and passes on only that one
  float limit = 15;          // seconds, while connected; the join and the wait for its turn count
  SocketTCP* via = nullptr;  // null = the lobby
  // With `spends`: fetches what else may have changed, then calls `next`.
  std::function<void(std::function<void()> next)> inDoubt{};
};
using Done = std::function<void(const Reply&)>;

// While the owner lives, `done` runs exactly once, on the main thread, never inside the call; once the owner has gone, nothing more is
// sent. Replies name only their command, so a request waits while another one with the same command and another body is on the line.
//
// Set `.spends = true` for whatever spends or collects. It is sent only once, and goes on when its owner has gone. Without a clear answer,
// the server may have booked it all the same. So the profile is fetched, and what `inDoubt` fetches, before `done` runs and the overlay
// closes. Then the screen shows the truth, and nobody pays twice.
void ask(engine::Alive::Token owner, int command, const Body& body, Done done, AskRules rules = {});
// For commands that the server does not answer: an answer would be taken for that of the next `ask`.
void tell(int command, const Body& body = {}, AskRules rules = {});
void tellBytes(int command, std::string bytes, AskRules rules = {});
void poll(engine::Alive::Token owner, float every, int command, const Body& body, Done done, AskRules rules = {});
void onPush(engine::Alive::Token owner, int command, Done push, AskRules rules = {});

// If the reply isn't ok, shows an alert and returns true. It says `message`, or else the server's error, or else "Connection Error".
// While the page changes, or a dialog says that the line is gone, it shows none.
bool refused(const Reply& reply, std::string title, std::string message = "");
bool undecided(const Reply& reply);  // silence, a busy server, an answer that nobody can read: it may or may not have happened

inline engine::Alive app;  // the owner that outlives pages
// The owner of requests that concern the player's account. It ends when the account is left or put aside, and on the title page, because
// the next login fetches everything again. Only the functions in core/Signals.h renew it.
inline engine::Alive account;

// A fetch that several callers may want at once. The one who gets true from `join` starts it, for that owner. `end` calls them all.
template <class... A>
class JoinedFetch {
 public:
  bool join(engine::Alive::Token owner, std::function<void(A...)> done) {
    if (!std::exchange(owner_, std::move(owner))) waiting_.clear();  // its owner has gone, so the last fetch will never end
    waiting_.push_back(std::move(done));
    return waiting_.size() == 1;
  }
  void end(A... a) {
    for (auto& done : std::exchange(waiting_, {})) engine::fire(done, a...);
  }

 private:
  engine::Alive::Token owner_{};
  std::vector<std::function<void(A...)>> waiting_;
};
