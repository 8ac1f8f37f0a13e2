#include "MatchLink.h"

#include <algorithm>
#include <cstdlib>

#include "Commands.h"
#include "core/Delegate.h"
#include "core/Sums.h"
#include "core/UserSettings.h"
#include "game/hud/MenuInGameUseItem.h"
#include "game/page/Commands.h"
#include "game/page/Match.h"
#include "net/SocketTCP.h"
#include "ui/CurrencyBar.h"

MatchLink::MatchLink(Match& match) : match_(match), questions_(Alive::under(match.alive)) {}

void MatchLink::open() {
  Delegate& d = *delegate();
  open_ = true;
  d.retiredMatchSocket.reset();
  d.ownMatchSocket = std::make_unique<SocketTCP>();
  d.ownMatchSocket->init(false);
  d.matchSocket = d.ownMatchSocket.get();
  ConnectionHost::get().enterMatch(match_.online);
  engine::every(match_.alive, .25f, [this] { match_.online.latencyCheck(); });
}

void MatchLink::close() {
  if (!std::exchange(open_, false)) return;
  Delegate& d = *delegate();
  match_.search.withdraw();
  match_.online.stopOnline();
  ConnectionHost::get().leaveMatch(match_.online);
  giveBackLobbyLine();
  d.matchSocket = nullptr;
  // Keeps the connection's object until the next match, because one of its own calls may have led here.
  d.ownMatchSocket->destroy();
  d.retiredMatchSocket = std::move(d.ownMatchSocket);
}

void MatchLink::tell(int command, const Body& body) {
  if (open_) ::tell(command, body, {.via = delegate()->matchSocket});
}

void MatchLink::ask(int command, const Body& body, Done done, AskRules rules) {
  if (!open_) return;
  if (!match_.context.setup.robotMatch) rules.via = delegate()->matchSocket;
  ::ask(questions_, command, body, std::move(done), rules);
}

// ---- Which line

bool MatchLink::onLobbyLine() const { return delegate()->matchSocket == delegate()->mainSocket.get(); }

bool MatchLink::inMatch() const { return onLobbyLine() || (open_ && delegate()->matchSocket->lobbyKind() == Session::Match); }

void MatchLink::giveBackLobbyLine() {
  if (!onLobbyLine()) return;
  delegate()->mainSocket->resumeInLobby();
  delegate()->matchSocket = delegate()->ownMatchSocket.get();
}

void MatchLink::returnToLobby() {
  if (!onLobbyLine()) return;
  giveBackLobbyLine();
  delegate()->mainSocket->connectToLobby({});
}

void MatchLink::hangUp() {
  questions_.renew();
  giveBackLobbyLine();
  delegate()->ownMatchSocket->killSocket();
}

void MatchLink::connectToNamedServer() {
  awaitHandshake();
  connectMatchSocket(match_.context.param("serverip"), std::atoi(match_.context.param("serverport").c_str()));
}

void MatchLink::connectMatchSocket(const std::string& host, int port) {
  Delegate& d = *delegate();
  questions_.renew();
  if (!host.empty() && host != d.mainSocket->host()) {
    giveBackLobbyLine();
    return d.matchSocket->connectSocket(host, port);
  }
  d.matchSocket = d.mainSocket.get();
  d.matchSocket->clearSocketMessageCache();
  if (!std::exchange(lobbyListenersAdded, true)) addListenersToSocket(*d.mainSocket);
  appConnectToMatch();
}

// ---- Getting in

void MatchLink::listen() {
  SocketTCP& own = *delegate()->ownMatchSocket;
  addListenersToSocket(own);
  onPush(match_.alive, command::matchResult, [this](const Reply& push) { match_.end.endGameCall(push.whole); }, {.via = &own});
  own.listenConnection(SocketTCP::Connected, engine::guard(match_.alive, [this] { logIn(); }));
  own.listenConnection(SocketTCP::CouldNotConnect, engine::guard(match_.alive, [this] { connectionFailed(); }));
  own.listenConnection(SocketTCP::Lost, engine::guard(match_.alive, [this] { connectionLost(); }));
}

void MatchLink::logIn() {
  const auto& user = *UserSettings::getInstance();
  auto answered = [this](const Reply& reply) {
    if (!reply.ok) return match_.search.opponentDisconnectDuringSearch();
    appConnectToMatch();
  };
  ask(command::login, {{"username", user.username}, {"password", user.password}, {"game", "app"}}, answered, {.secret = true});
}

void MatchLink::appConnectToMatch() {
  const Body join{{"id", delegate()->matchInstanceId},
                  {"iid", matchInstanceId},
                  {"ranked", match_.context.param("ranked") == "true"},
                  {"params", joinParams()}};
  ask(Session::JoinMatch, join, [this](const Reply& reply) {
    if (!reply.ok) return match_.search.opponentDisconnectDuringSearch();
    const MatchSetup& setup = match_.context.setup;
    const bool forFriend = setup.multiplayerMatch && !setup.spectating;
    if (awaitAllConnected) match_.start.awaitServer(forFriend ? patience::friendJoins : patience::handshake);
  });
}

Body MatchLink::joinParams() const {
  const MatchContext& context = match_.context;
  const MatchSetup& setup = context.setup;
  if (!setup.multiplayerMatch)
    return setup.stakeMatch || setup.teamLeagueMatch ? Body{{"leagueID", setup.roomType}, {"time", setup.matchTime}} : Body{};

  auto number = [&](const char* name) { return std::atoi(context.param(name).c_str()); };
  Body params{{"ball", number("params_ball")},       {"goalarea", std::atof(context.param("params_goalarea").c_str())},
              {"matches", number("params_matches")}, {"stadium", number("params_stadium")},
              {"time", number("params_time")},       {"leagueID", number("params_leagueID")}};
  if (context.pageParams.contains("params_goldValue")) params.add("goldValue", number("params_goldValue"));
  return params;
}

// ---- Falling out

void MatchLink::connectionFailed() {
  const MatchContext& context = match_.context;
  if (context.matchOver || context.leaving || onLobbyLine()) return;
  if (context.setup.multiplayerMatch || context.rematchCount > 0) return connectionFailedExit();
  match_.search.searchAgainWithRobot();
}

void MatchLink::connectionLost() {
  if (match_.context.leaving) return;
  if (!match_.context.matchOver) return connectionProblemCausedExit();
  match_.rematch.lineLost();
  delegate()->mainSocket->connectToLobby({});
}

void MatchLink::connectionFailedExit() {
  match_.exit.returnWithAlert(tr("Connection Failed"), tr("Connection attempt to Match Server was failed."));
}

void MatchLink::connectionProblemCausedExit() {
  delegate()->forceFakePlayer = true;
  match_.exit.returnWithAlert(tr("Connection Lost"), tr("Connection to Match Server was lost due to your connection problem."));
}

// ---- What the server says

void MatchLink::awaitHandshake() {
  awaitAllConnected = true;
  awaitEveryoneReady = true;
  awaitSettings = true;
  awaitOpponentLeft = true;
}

// Call it for both lines. Messages are handled only if they come on the one that carries the match.
void MatchLink::hear(SocketTCP& line, int command, Done handle, AskRules rules) {
  auto heard = [this, &line, handle](const Reply& push) {
    if (&line == delegate()->matchSocket && !match_.context.leaving) handle(push);
  };
  rules.via = &line;
  onPush(match_.alive, command, heard, rules);
}

void MatchLink::addListenersToSocket(SocketTCP& socket) {
  auto signal = [&](int command, Fn handle) { hear(socket, command, [handle](const Reply&) { handle(); }, {.raw = true}); };
  auto message = [&](int command, std::function<void(const Json&)> handle) {
    hear(socket, command, [handle](const Reply& push) { handle(push.whole); });
  };

  signal(command::allConnected, [this] { allConnected(); });
  signal(command::opponentLeft, [this] { opponentLeft(); });
  signal(command::everyoneReady, [this] { everyoneReady(); });
  message(command::matchSettings, [this](const Json& settings) { settingsCame(settings); });

  hear(socket, command::emote, [this](const Reply& push) { emoteCame(push.bytes); }, {.raw = true});
  message(command::matchChat, [this](const Json& line) { match_.chat.chatReceived(line); });
  message(command::usePower, [this](const Json& push) { powerReturned(push); });
  message(command::watchers, [this](const Json& push) {
    if (push.isInteger("watching")) match_.online.showWatchers(push.number("watching"));
  });

  signal(command::rematchAsked, [this] { match_.rematch.asked(); });
  signal(command::rematchDeclined, [this] { match_.rematch.declined(); });
  signal(command::rematchWithdraw, [this] { match_.rematch.withdrawn(); });
  message(command::rematchAgreed, [this](const Json& push) { nextMatchAgreed(push); });
}

void MatchLink::allConnected() {
  if (std::exchange(awaitAllConnected, false)) match_.start.onAllPlayersConnected();
}

// No match can start before the sides are known.
void MatchLink::everyoneReady() {
  if (!match_.context.allPlayersFetched) return;
  if (std::exchange(awaitEveryoneReady, false)) match_.start.onEveryoneReady();
}

void MatchLink::settingsCame(const Json& settings) {
  if (!match_.context.allPlayersFetched || !awaitSettings) return;
  if (match_.start.onGameSettings(settings)) awaitSettings = false;
}

void MatchLink::opponentLeft() {
  if (!std::exchange(awaitOpponentLeft, false)) return;
  match_.end.seriesUndecided = false;
  if (!match_.context.everyoneReady) match_.search.opponentDisconnectDuringSearch();
}

void MatchLink::emoteCame(const std::string& bytes) {
  if (bytes.empty()) return;
  const int value = uint8_t(bytes[0]);
  if (value < MatchChat::emoteCount) match_.chat.showSmiley(value, false);
  if (value > diamondNotice && value <= diamondNotice + 3) match_.powers.showDiamondSpecialItems(0, false, value - diamondNotice);
}

void MatchLink::powerReturned(const Json& push) {
  if (push.text("item").empty() || match_.context.matchOver) return;
  if (const int price = push.number("price"); price > 0) {
    auto& user = *UserSettings::getInstance();
    user.setDiamond(saturatedSum(user.getDiamond(), price));
    CurrencyBar::updateAll();
  }
  --match_.context.powersUsed;
  match_.stage.useItemMenu->restoreItem(push.text("item"));
}

void MatchLink::nextMatchAgreed(const Json& push) {
  if (push.text("iid").empty() || push.text("iid") == matchInstanceId) return;
  ++match_.context.rematchCount;
  matchInstanceId = push.text("iid");
  awaitHandshake();
  match_.search.onEventStartWaiting();
  const SocketTCP& line = *delegate()->matchSocket;
  connectMatchSocket(std::string(line.host()), line.port());
}
