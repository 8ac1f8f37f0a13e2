#include "ServerManager.h"

#include "core/Delegate.h"
#include "core/Signals.h"
#include "core/Stored.h"
#include "core/UserSettings.h"
#include "core/Words.h"
#include "net/ServerSettings.h"
#include "net/SocketTCP.h"
#include "ui/popups/DialogSimpleAlert.h"

namespace {

constexpr const char* group = "ServerManager";
constexpr double persistence = 15;  // seconds; an attempt that begins within them may take as long again

SocketTCP& lobby() { return *delegate()->mainSocket; }

}  // namespace

ServerManager* ServerManager::getInstance() {
  static auto* manager = new ServerManager;
  return manager;
}

void ServerManager::chooseServer(const std::string& host, int port) {
  serverChosen = true;
  {
    StoreTogether together;
    const std::string before = chosenServer();
    const bool another = storedServerHost().get() != host || storedServerPort() != port;
    if (another) lobby().killSocket();
    storedServerHost() = host;
    storedServerPort() = port;
    if (another) exchangeAccount(before, chosenServer());
  }
  UserSettings::getInstance()->loadLogin();
}

void ServerManager::getNewServer() {
  std::string host = storedServerHost();
  int port = storedServerPort();
  if (lobby().connected() && lobby().host() == host && lobby().port() == port) return lobby().triggerEventConnection(SocketTCP::Connected);
  lobby().connectSocket(host, port);
}

void ServerManager::makeConnection(std::function<void()> callback) {
  if (lobby().connected()) return engine::fire(callback);
  page_ = engine::page()->alive;
  pendingCallback = std::move(callback);
  lobby().removeConnectionListeners(group);
  lobby().listenConnection(SocketTCP::Connected, group, [this] { connected(); });
  lobby().listenConnection(SocketTCP::CouldNotConnect, group, [this] { failed(); });
  busy_.emplace(0);
  lastAttempt_ = engine::Deadline::in(persistence);
  pauses_.reset();
  getNewServer();
}

void ServerManager::connected() {
  page_ = {};
  busy_.reset();
  engine::fire(std::exchange(pendingCallback, {}));
}

void ServerManager::failed() {
  if (!connecting()) return;
  if (const double pause = pauses_.next(); pause < lastAttempt_.left()) {
    engine::after(page_, float(pause), [this] { getNewServer(); });
    return;
  }
  page_ = {};
  pendingCallback = {};
  busy_.reset();
  giveUpOnServer();
}

void ServerManager::giveUpOnServer() {
  lobby().killSocket();
  serverChosen = false;
  if (delegate()->isCutOff()) return;  // the dialog that says so leads to the list, too
  DialogSimpleAlert::show(tr("Connection Error"), tr("Connection with the server could not be established."),
                          [this] { backToServerList(); });
}

void ServerManager::backToServerList() {
  lobby().killSocket();
  serverChosen = false;
  delegate()->leaveFor("Splash");
}
