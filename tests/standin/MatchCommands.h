// The numbers of the search and of the match server.
#pragma once

namespace standin::say {
enum {
  joinMatch = 203,
  search = 300,
  searchRange = 301,
  matchFound = 305,
  robotFound = 306,
  usePower = 5002,
  pickPowers = 5003,
  emote = 5004,
  chat = 5005,
  opponentLeft = 5502,
  ready = 5503,
  everyoneReady = 5504,
  users = 5505,
  result = 5506,
  settings = 5508,
  allConnected = 5515,
  watching = 5516,
  askRematch = 5614,
  rematchAsked = 5615,
  declineRematch = 5616,
  rematchDeclined = 5617,
  acceptRematch = 5618,
  withdrawRematch = 5619,
  rematchAgreed = 5620,
  leaveMatch = 5622,
};
}
