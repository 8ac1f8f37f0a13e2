// The chat server: a room for each team, with the messages of its wall.
#pragma once

#include "Teams.h"
#include "teams/chat/MessageItem.h"

namespace standin {

struct MatchResult;

class Walls : public Subject {
 public:
  explicit Walls(World& world);
  void seed() override;  // every kind of message for "ada"'s team, whose residents also answer and invite
  void keep(Archive& archive) override;

  // Stores a message and pushes it to the team, as if `from` had written it, or without him the server. Returns its id.
  double post(const Club& club, MessageKind kind, const std::string& bodyKey, const Body& body, const Player* from = nullptr);
  double say(const Player& member, const std::string& text, int type = ChatStruct::text);
  void store(int clubId, const Body& message);  // any message, unchecked
  void tellOfMatch(const MatchResult& result);  // a match of two members, unless a player's own game does it

 private:
  struct Post {
    double time = 0;  // milliseconds
    Body message{};
    void keep(Archive& archive);
  };
  Answer join(const Call& call);
  Answer fetch(int clubId);
  void tellOfChange(const Club& club, const Player& player, Teams::Change change);
  void shareDiamonds(const Player& buyer, const std::string& product);
  Body member(const Player& player);
  double nextTime(int clubId);

  Player* residentOnline(const Club& club);
  void residentAnswers(int clubId);
  void residentInvites(const Club& club);

  Teams& teams_;
  std::map<int, std::vector<Post>> walls_;  // by team, the oldest first
  std::map<int, int> rooms_;                // the team whose room each player has joined
  std::map<int, double> invitations_;       // by team: the id of the latest message in which a resident invites to a match
  std::map<int, double> nextInvitation_;    // not saved, because the match request behind an invitation ends with the server
  bool lively_ = false;
  double backdated_ = 0;  // seconds, while seeding
};

}  // namespace standin
