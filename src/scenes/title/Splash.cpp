#include "Splash.h"

#include "LoginResult.h"
#include "StartupChain.h"
#include "TitleArt.h"
#include "account/links/Api.h"
#include "account/login/Api.h"
#include "core/Ask.h"
#include "core/AudioManager.h"
#include "core/Bridge.h"
#include "core/Busy.h"
#include "core/Delegate.h"
#include "core/GameManager.h"
#include "core/LocalizationManager.h"
#include "core/LoginGuard.h"
#include "core/OfflineProfile.h"
#include "core/UserSettings.h"
#include "engine/Clock.h"
#include "net/SocketTCP.h"
#include "net/servers/PopupServerList.h"
#include "net/servers/ServerBrowser.h"
#include "net/servers/ServerManager.h"
#include "ui/Effects.h"
#include "ui/Make.h"
#include "ui/popups/DialogSimpleAlert.h"
#include "ui/popups/PopupManager.h"

using namespace engine;

namespace {

SocketTCP& lobby() { return *delegate()->mainSocket; }
bool hasAccount() { return UserSettings::getInstance()->loggedIn; }  // on the chosen server

const char* logoFile() {
  const auto& language = *LocalizationManager::getInstance();
  if (language.turkish) return "logo-tr.png";
  return language.danish ? "logo-da.png" : "logo-en.png";
}

}  // namespace

Splash::Splash() = default;
Splash::~Splash() = default;
Ref<Node> Splash::createScene() { return make<Splash>(); }

void Splash::build() {
  OfflineProfile::leave();
  GameManager::returnedToSplash();
  art_ = content()->add<TitleArt>(logoFile());
  buildLabels();
  onTouch({.began = [this](const Touch&) {
    touched();
    return true;
  }});
  if (delegate()->justLoggedIn) animCompleted();
}

void Splash::buildLabels() {
  auto style = [](float size) { return look(size * getSceneScale()).shaded({220, 220, 220, 125}, {.0025_h, -.0025_h}).within(.9_w); };
  statusLabel = addText(content(), {.at = {0, -.5_h + .125_h}}, "", style(25_u));
  tapLabel = addText(content(), {.at = {0, -.5_h + 50_u}}, tr("Tap to play"), style(35_u));
  for (auto* label : {statusLabel, tapLabel}) {
    fx::pulse(label, 60, 250, .5f);
    label->visible(false);
  }
  flashLayer = content()->add<Box>({.at = {-.5_w, -.5_h}, .hidden = true}, Color{}, frame());
  flashLayer->blend(Blend::Add);
}

void Splash::entered() {
  Bridge::getInstance()->loadProductsIAP();
  auto* services = GameServicesManager::getInstance();
  if (!services->signedIn && UserSettings::getInstance()->isGameServicesLogged()) services->loginToGameServices({});

  auto* servers = ServerManager::getInstance();
  if (std::exchange(servers->offlineRequested, false))
    playOffline();
  else if (servers->serverChosen)
    startWithServer();
  else
    showServerList();
}

void Splash::leaving() {
  ServerBrowser::getInstance()->stop();
  delegate()->justLoggedIn = false;
}

// ---- Which server

void Splash::showServerList() {
  showStatus(tr("Connecting To The Master"));
  ServerBrowser::getInstance()->start();
  masterWait = every(alive, .1f, [this, last = Deadline::in(5)] {
    if (!ServerBrowser::getInstance()->masterAnswered() && last.left() > 0) return;
    masterWait.stop();
    statusLabel->visible(false);
    openServerList();
  });
}

void Splash::openServerList() {
  stage_ = Stage::choosingServer;
  auto* list = new PopupServerList;
  list->onChoose(guard(alive, [this](const std::string& host, int port) {
    ServerManager::getInstance()->chooseServer(host, port);
    startWithServer();
  }));
  list->onOffline(guard(alive, [this] { playOffline(); }));
  list->setUp()->openAndForget();
}

void Splash::playOffline() {
  stage_ = Stage::goingOffline;
  OfflineProfile::enter(guard(alive, [overlay = Busy()] { delegate()->page("Modes", true); }));
}

void Splash::backToServerList(std::string title, std::string message) {
  endWith(std::move(title), std::move(message), [] { ServerManager::getInstance()->backToServerList(); });
  lobby().killSocket();
}

// Only the first call counts: it decides which page comes next, and later errors are ignored.
void Splash::endWith(std::string title, std::string message, Fn then) {
  if (std::exchange(stage_, Stage::leaving) == Stage::leaving) return;
  chain_.reset();
  statusLabel->visible(false);
  tapLabel->visible(false);
  DialogSimpleAlert::show(std::move(title), std::move(message), guard(alive, [this, then] { run(sequence(delay(.1f), call(then))); }));
}

// ---- The connection

void Splash::startWithServer() {
  stage_ = hasAccount() ? Stage::connecting : Stage::atTitle;
  if (!hasAccount()) return startAnim();
  lobby().listenConnection(SocketTCP::Connected, guard(alive, [this] { lobbyConnected(); }));
  lobby().listenConnection(SocketTCP::CouldNotConnect, guard(alive, [this] { connectionFailed(); }));
  lobby().listenConnection(SocketTCP::Lost, guard(alive, [this] { connectionLost(); }));
  if (lobby().connected()) return lobby().triggerEventConnection(SocketTCP::Connected);
  forgetPasswordInDoubt();
  showStatus(tr("Connecting To The Server"));
  ServerManager::getInstance()->getNewServer();
}

void Splash::showStatus(std::string text) {
  statusLabel->text(std::move(text));
  statusLabel->opacity(250);
  fx::pulse(statusLabel, 60, 250, .5f);
}

void Splash::lobbyConnected() {
  if (stage_ != Stage::connecting) return;
  stage_ = Stage::atTitle;
  statusLabel->stopActions();
  statusLabel->run(fadeTo(0, .25f));
  run(sequence(delay(.5f), call([this] {
                 statusLabel->visible(false);
                 startAnim();
               })));
  if (delegate()->justLoggedIn) splashToRegister();
}

// If the game has just come back from the background, opens the title again instead of showing an error.
void Splash::connectionLost() {
  if (delegate()->justResumed && stage_ < Stage::loggingIn)
    delegate()->page("Splash");
  else
    connectionFailed();
}

void Splash::connectionFailed() { backToServerList(tr("Connection Error"), tr("Connection with the server could not be established.")); }

// ---- The title

void Splash::startAnim() {
  if (!animDone) art_->play([this] { animCompleted(); });
}

void Splash::animCompleted() {
  if (std::exchange(animDone, true)) return;
  art_->settle();
  run(sequence(delay(1), call([this] { art_->sweep(); })));
  if (delegate()->justLoggedIn) return;
  sound("splash.wav");
  flash();
}

void Splash::flash() {
  flashLayer->visible(true);
  flashLayer->opacity(0);
  flashLayer->run(sequence(fadeTo(200, .15f, ease::expoOut), fadeTo(0, .15f, ease::sineIn), call([this] { tapLabel->visible(true); })));
}

void Splash::touched() {
  if (stage_ != Stage::atTitle) return;
  if (animDone) {
    sound("but1.wav");
    flashLayer->stopActions();
    flashLayer->visible(false);
    splashToRegister();
  } else if (hasAccount()) {
    animCompleted();
  }
}

// ---- Logging in

void Splash::splashToRegister() {
  stage_ = hasAccount() ? Stage::loggingIn : Stage::leaving;
  if (!hasAccount()) return delegate()->page("Register");
  statusLabel->visible(false);
  tapLabel->stopActions();
  tapLabel->opacity(255);
  tapLabel->text(tr("Logging In"));
  tapLabel->visible(true);
  if (LoginGuard::allows()) return logIn();
  stage_ = Stage::leaving;
  tapLabel->visible(false);
  delegate()->multiLogin(true);
}

void Splash::logIn() {
  logInAsStored(alive, [this](const Reply& reply) {
    if (reply.ok) return loggedIn(reply.result);
    if (isSessionOnlyKey())
      return endWith(tr("Server Maintenance"), tr("We are working for a better gameplay experience. Please try again in a short while."),
                     [] { delegate()->page("Splash"); });
    if (reply.silent) return connectionFailed();
    if (undecided(reply))
      return backToServerList(tr("Server Maintenance"), tr("We are working for a better gameplay experience. Please try again in a "
                                                           "short while. You can continue playing offline during this period."));
    forgetPasswordInDoubt();  // because the player now has to type the password
    endWith(tr("Login Failed"), whyLoginFailed(), [] { delegate()->page("Register"); });
  });
}

void Splash::loggedIn(const Json& result) {
  takeLoginResult(result);
  chain_ = std::make_unique<StartupChain>(
      alive, StartupChain::toHomePage(), [this](float percent) { showDownload(percent); }, [this] { connectionFailed(); });
  chain_->start();
}

void Splash::showDownload(float percent) {
  const int p = std::clamp(int(percent), 0, 100);
  tapLabel->text(tr("Downloading") + " %" + to_string(std::max(0, p - (100 - p) * (100 - p) / 10000)));
}

// ---- The back key

// At the server list, the back key asks whether to quit. A popup above the list closes as usual.
void Splash::back() {
  const auto& open = PopupManager::getInstance()->openStack();
  if (stage_ != Stage::choosingServer)
    Page::back();
  else if (open.size() < 2)
    delegate()->showExitDialog();
  else if (open.back()->closableByBackKey)
    open.back()->close();
}

void Splash::onBack() { ServerManager::getInstance()->backToServerList(); }
