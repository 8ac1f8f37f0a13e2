#pragma once

#include <atomic>
#include <deque>
#include <mutex>
#include <string>
#include <vector>

#include "ConnectionWatch.h"
#include "LatencyProbe.h"
#include "engine/Life.h"
#include "game/page/Input.h"
#include "match/MatchClient.h"
#include "net/ConnectionHost.h"

struct Match;

// A match that a server hosts: feeds its datagrams to the match client, shows what that predicts, and watches the line.
class OnlineMatch final : public MatchReceiver {
 public:
  explicit OnlineMatch(Match& match);
  ~OnlineMatch();

  void expectSnapshots();  // call it when everyone is ready
  void startOnline();
  void stopOnline();
  void reset();  // for the next match on this page: stops, and forgets how the line was
  void onlineFrame(float dt);
  void netButton(Button button, bool down);
  int64_t usePowerup(const std::string& name);  // returns the match time of the use, which the server needs
  bool live() const;                            // the ball is in play

  // The line.
  void watchLine(float dt);  // every frame of play
  bool holdsPlay() const;    // someone's line is too bad to go on
  int problemSide() const;   // the side whose line is bad; 0 = neither, `ownSide` = the user's
  void onUpdateConnectionProblem(int side);
  void latencyCheck();  // four times a second
  void placeLatency();
  void showWatchers(int count);

  match::MatchClient matchClient;

 private:
  struct NetPacket {
    int command;
    std::string bytes;
    int64_t receivedAt;
  };
  void matchPacketReceived(int command, const char* payload, int length) override;
  void latencyCheckReceivedFromUDP(const char* payload, int length) override;
  void matchSocketLostConnection() override;
  void matchSocketReconnected() override;
  bool feedClient();
  static bool datagramsCanGo();
  int ownSide() const;
  bool hostPaused() const;
  void giveUpOnSilence(bool heard, float dt);
  void newLatency(int ms);
  void sendOnlineInput(int64_t now);
  bool ownFigureGotFree();

  void followPhase();
  void showClock();
  void moveBodies();
  void catchUp();
  void makeUpForLostEvents(float dt);
  void showGhosts();
  void animate();

  Match& match_;
  const engine::Alive::Token owner_;  // other threads put a copy into the calls that they post
  std::atomic<bool> receiving_ = false;
  std::mutex packetMutex;
  std::deque<NetPacket> packetQueue;
  ConnectionWatch watch_;
  LatencyProbe probe_;

  struct Run {  // of one match
    uint8_t heldButtons = 0;
    int helpless = 0;  // 1 if the own figure is helpless in the prediction or in the host's state, 2 if in both
    int countdownDigit = 3;
    bool firstFrameDone = false;
    float scoreMismatchTime = 0, whistleOverdueTime = 0, silentTime = 0, frameFraction = 0;
  } run_;
  std::vector<match::Event> events_;
};
