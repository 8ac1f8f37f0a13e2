// A request as the stand-in's handlers get it, and what they give back.
#pragma once

#include <functional>
#include <memory>
#include <string>
#include <string_view>

#include "core/Json.h"
#include "core/Words.h"

namespace standin {

class Player;

enum class Line { Lobby, Match, Chat };

// A reply or a push.
struct Answer {
  enum Kind { Nothing, Text, Bytes };
  Kind kind = Nothing;
  std::string payload{};
  float delay = 0;    // seconds on its way
  std::string why{};  // of a refusal, in English
};
Body emptyObject();
Answer ok(const Body& result = {});  // {"status": "ok", "result": ...}
Answer refusal(std::string why);     // {"status": "error", "error": ...}; reaches the player in his language
Answer plain(const Body& whole);     // `whole` is the entire message
Answer raw(std::string bytes = "");  // no JSON

// Looks the text up in the game's own translations. One that they lack stays English.
std::string translated(std::string_view english, const std::string& language);

// The other end of one session, which outlives broken lines.
class Peer {
 public:
  virtual ~Peer() = default;
  virtual void push(int command, Answer message) = 0;  // sent after the reply that is being made, or after a resume
  virtual void datagram(int /*id*/, std::string_view /*payload*/) {}
  virtual bool sendsInputs() const { return false; }  // to a match; only a real game does

  Line line = Line::Lobby;
  int player = 0;  // who is logged in; 0 = nobody
  std::string language = "en";
  bool connected = true;
  int resumes = 0;  // lines that broke so far
};

struct Call {
  int command;
  Player& player;  // before the login a blank one, whose id is 0
  std::shared_ptr<Peer> peer;
  Json body;
  std::string_view bytes;  // the body, not parsed
  Line line() const { return peer->line; }
  template <class... A>
  std::string tr(std::string_view english, const A&... args) const {  // in the asking player's language
    return sformat(translated(english, peer->language), args...);
  }
};

// A condition that picks one of several meanings of the same command number.
using Meaning = std::function<bool(const Call&)>;
Meaning with(std::string key);  // the body has this key
Meaning over(Line line);

}  // namespace standin
