// What kind of match is to be played, and the one way to start it.
#pragma once

#include <map>
#include <set>
#include <string>

class Json;

// Special rules of a match. The numbers are the server's.
enum class RoomFeature {
  noSuperPowers,
  refereeEndsAnyTime,
  chaos,
  fireball,
  randomItem,
  bigPlayers,
  smallGoals,
  opponentFireball,
  opponentInvisible,
  opponentStartsWithBall,
  opponentSmallGoal,
  opponentBig,
  cannotUsePowers = 19,
  bombBall
};

// The kinds of room, as the server numbers them in `MatchSetup::roomType` and "leagueID". It may know more.
namespace leagueId {
enum {
  amateur = 0,
  star = 3,
  legend = 5,
  noPowers = 6,
  fireball = 7,
  chaos = 9,
  randomItem = 10,
  champions = 11,
  fantastic = 12,
  event = 18,
  team = 19,
  bomb = 20
};
}

// The match to play: whoever starts one fills a set-up of its own and hands it to `launchMatch`. Flags tell the kind:
//
//   season room             stakeMatch, unless it is free
//   special room            specialRoomMatch, stakeMatch
//   either against a robot  robotMatch as well, which the search sets
//   team match at weekends  teamLeagueMatch, which `launchMatch` sets
//   against a friend        multiplayerMatch; with a bet stakeMatch, from the team's wall teamWallMatch
//   in a player's own room  multiplayerMatch, playerRoomMatch
//   only watched            multiplayerMatch, spectating
//   cup or custom match     cupMatch; MatchContext::customMatch tells which
//   training                tutorialMatch
struct MatchSetup {
  std::map<std::string, std::string> params{};  // page parameters of "Game"
  bool largeStadium = false;
  bool cupMatch = false;
  bool specialRoomMatch = false;
  bool multiplayerMatch = false;  // online, but without a search for an opponent
  bool teamWallMatch = false;
  bool playerRoomMatch = false;
  bool spectating = false;
  bool teamLeagueMatch = false;
  bool stakeMatch = false;  // with an entry price and a prize
  bool robotMatch = false;  // a robot shown as online opponent
  bool tutorialMatch = false;
  bool prizeInDiamonds = false;
  bool entryInDiamonds = false;
  bool player1SpecialBundle = false, player2SpecialBundle = false;  // that side's player owns it
  std::set<RoomFeature> roomFeatures{};
  int roomType = 0;      // a `leagueId`
  int matchTime = 90;    // seconds, 0 without limit
  int prize = 0;         // what the winner gets
  int prizeAtStart = 0;  // the same without a bonus
  int entryPrice = 0;
  int bonusMatchFactor = 1;
  float stadiumScale = 1;

  bool has(RoomFeature feature) const { return roomFeatures.contains(feature); }
  bool alone() const { return cupMatch || tutorialMatch; }        // with the device: nobody minds a pause or reads an emote
  bool localSimulation() const { return alone() || robotMatch; }  // the device plays the match, not a server
  bool countsForSeason() const { return !alone() && !multiplayerMatch && !teamLeagueMatch; }
};

// Preloads under the loading overlay, then opens "Game" with this set-up as a whole. A page change on the way cancels it, and a
// later launch takes its place.
void launchMatch(MatchSetup setup, float wait = 0, bool fade = false);
void cancelLaunch();

// `launchMatch` for a match that somebody else starts, at any moment. Returns false, and does nothing, if the player has a match to lose,
// if this one was announced already, or if the line is gone. Otherwise it takes him out of a search, a result, or a match that he only
// watches. For a match with a friend it takes him out of his room, too, because the room's match would start without him.
bool launchIfFree(MatchSetup setup, float wait = 0);

MatchSetup& beginMatch();         // called once by the new match page: puts the launched set-up into `Delegate::match`
const MatchSetup& matchOnPage();  // also while that page has only been asked for
void forgetMatch();               // after it: resets all but `roomType`, because the room lists show its card next
std::set<RoomFeature> featuresOf(int league);
std::map<std::string, std::string> serverParams(const Json& match);
