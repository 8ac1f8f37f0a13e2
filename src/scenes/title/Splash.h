// The title page, where every connection begins: server list or offline play, connecting, "Tap to play", login, start-up.
#pragma once

#include <memory>
#include <string>

#include "core/Page.h"
#include "engine/Clock.h"

class Json;
class StartupChain;
class TitleArt;

class Splash : public Page {
 public:
  Splash();
  ~Splash() override;
  static Ref<Node> createScene();

  void startAnim();
  void animCompleted();
  void showServerList();
  void startWithServer();
  void splashToRegister();  // logs in, or sends whoever has no account to the register page
  void showDownload(float percent);
  void playOffline();
  void backToServerList(std::string title, std::string message);

 protected:
  void build() override;
  void entered() override;
  void leaving() override;
  void back() override;
  void onBack() override;

 private:
  void buildLabels();
  void touched();
  void flash();
  void showStatus(std::string text);
  void openServerList();
  void lobbyConnected();
  void connectionFailed();
  void connectionLost();
  void logIn();
  void loggedIn(const Json& result);
  void endWith(std::string title, std::string message, Fn then);

  enum class Stage {
    arriving,  // or asking the master for its servers
    choosingServer,
    goingOffline,
    connecting,
    atTitle,  // it flies in, and then waits for the tap
    loggingIn,
    leaving,  // after a message, or for the register page
  };
  Stage stage_ = Stage::arriving;
  bool animDone = false;
  TitleArt* art_ = nullptr;
  Label* statusLabel = nullptr;  // what is being connected
  Label* tapLabel = nullptr;     // what the player may do, or waits for
  Box* flashLayer = nullptr;
  engine::Timer masterWait{};  // for the list of servers
  std::unique_ptr<StartupChain> chain_;
};
