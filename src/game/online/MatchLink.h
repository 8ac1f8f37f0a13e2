#pragma once

#include <string>

#include "core/Ask.h"

class SocketTCP;
struct Match;

// The line to the match server: reaching it, joining the match, and what it says.
class MatchLink {
 public:
  explicit MatchLink(Match& match);

  void open();   // call it when the page is built: makes a line for the match, but doesn't connect it yet
  void close();  // call it when the page is left
  void listen();

  void connectMatchSocket(const std::string& host, int port);
  void connectToNamedServer();  // the one in the page parameters of a private match
  void awaitHandshake();        // for a new match: each push of the handshake is handled once
  void hangUp();                // the own connection, never the lobby's
  bool onLobbyLine() const;
  bool inMatch() const;  // as far as the server knows
  void returnToLobby();  // if the match uses the lobby's line: gives it back and joins the lobby
  void connectionProblemCausedExit();
  void connectionFailedExit();

  // Send to the match server, on whichever line it is. In a robot match `ask` goes to the lobby.
  void tell(int command, const Body& body = {});
  void ask(int command, const Body& body, Done done, AskRules rules = {});

  std::string matchInstanceId;

 private:
  void addListenersToSocket(SocketTCP& socket);
  void hear(SocketTCP& line, int command, Done handle, AskRules rules = {});
  void giveBackLobbyLine();
  void logIn();
  void appConnectToMatch();
  Body joinParams() const;
  void connectionFailed();
  void connectionLost();
  void allConnected();
  void everyoneReady();
  void settingsCame(const Json& settings);
  void nextMatchAgreed(const Json& push);
  void emoteCame(const std::string& bytes);
  void opponentLeft();
  void powerReturned(const Json& push);

  Match& match_;
  engine::Alive questions_;  // owns the requests of the present match
  bool open_ = false;
  bool lobbyListenersAdded = false;
  bool awaitAllConnected = false;
  bool awaitEveryoneReady = false;
  bool awaitSettings = false;
  bool awaitOpponentLeft = false;
};
