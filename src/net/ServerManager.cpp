#include "ServerManager.h"

#include "ServerSettings.h"
#include "SocketTCP.h"
#include "core/Delegate.h"
#include "core/Signals.h"
#include "core/Stored.h"
#include "core/UserSettings.h"
#include "core/Words.h"
#include "ui/DialogSimpleAlert.h"

namespace {

constexpr int mostAttempts = 10;
constexpr const char* group = "ServerManager";

SocketTCP& lobby() { return *delegate()->mainSocket; }
Stored<std::string> storedHost() { return Stored<std::string>("serverHost", serverSettings().address); }
Stored<int> storedPort() { return Stored<int>("serverPort", defaultServerPort); }

}  // namespace

ServerManager* ServerManager::getInstance() {
  static auto* manager = new ServerManager;
  return manager;
}

void ServerManager::chooseServer(const std::string& host, int port) {
  serverChosen = true;
  if (storedHost().get() != host || storedPort() != port) {
    lobby().killSocket();
    accountEnded.emit();
  }
  storedHost() = host;
  storedPort() = port;
  UserSettings::getInstance()->loadLogin();
}

void ServerManager::getNewServer() {
  std::string host = storedHost();
  int port = storedPort();
  if (lobby().connected() && lobby().host() == host && lobby().port() == port) return lobby().triggerEventConnection(SocketTCP::Connected);
  lobby().connectSocket(host, port);
  // A server that takes every call and hangs up would be called for ever.
  patience_.stop();
  patience_ = engine::after(engine::page()->alive, 30, [] {
    if (!lobby().connecting()) return;
    lobby().killSocket();
    lobby().triggerEventConnection(SocketTCP::CouldNotConnect);
  });
}

void ServerManager::makeConnection(std::function<void()> callback) {
  if (lobby().connected()) return engine::fire(callback);
  connecting_ = true;
  page_ = engine::page()->alive;
  pendingCallback = std::move(callback);
  lobby().removeConnectionListeners(group);
  lobby().listenConnection(SocketTCP::Connected, group, [this] { connected(); });
  lobby().listenConnection(SocketTCP::CouldNotConnect, group, [this] { failed(); });
  busy_.emplace(0);
  failedAttempts = 0;
  lastTry_ = engine::Deadline::in(45);
  pauses_.reset();
  getNewServer();
}

void ServerManager::connected() {
  connecting_ = false;
  busy_.reset();
  engine::fire(std::exchange(pendingCallback, {}));
}

void ServerManager::failed() {
  if (!connecting()) return;
  if (++failedAttempts < mostAttempts && lastTry_.left() > 0) {  // nobody watches a spinner for minutes
    engine::after(page_, float(pauses_.next()), [this] { getNewServer(); });
    return;
  }
  connecting_ = false;
  pendingCallback = {};
  lobby().killSocket();
  busy_.reset();
  DialogSimpleAlert::show(tr("Connection Error"), tr("Connection with the server could not be established."),
                          [this] { backToServerList(); });
}

void ServerManager::backToServerList() {
  lobby().killSocket();
  serverChosen = false;
  delegate()->page("Splash");
}
