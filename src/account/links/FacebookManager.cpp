#include "FacebookManager.h"

#include <algorithm>

#include "FacebookLogin.h"
#include "PopupFacebook.h"
#include "account/login/PopupLogin.h"
#include "core/Bridge.h"
#include "core/Delegate.h"
#include "core/GameManager.h"
#include "core/UserSettings.h"
#include "engine/Clock.h"
#include "engine/Files.h"
#include "engine/Http.h"
#include "engine/Texture.h"
#include "net/SocketTCP.h"
#include "net/servers/ServerManager.h"
#include "ui/popups/Dialogs.h"

namespace {

void askWhoOwns(const std::string& token, Done done) {
  ask(engine::page()->alive, command::ownerOfLink, {{"token", token}}, std::move(done), {.overlay = true, .secret = true});
}

void logInAsOwner(const Reply& reply) {
  const std::string username = reply.result.text("username"), password = reply.result.text("password");
  if (reply.ok && !username.empty() && !password.empty())
    GameManager::keepLogin(username, password, GameManager::Password::FromServer, GameManager::loggedInManually);
  else if (reply.ok || undecided(reply))
    showFacebookFailure();  // the player may have an account, so don't let him make a second one
  else
    delegate()->gotoTutorial();
}

void signUpUnlessOwned(const Reply& reply) {
  // If the answer is unclear, leaves the link out of the sign-up, which would take it away from an account that has it already.
  if (!reply.ok) return GameManager::showRegisterDialog(!undecided(reply));
  const ConfirmLook question{.title = tr("Facebook Account Already In Use"),
                             .message = tr("Do you want to unlink your Facebook account from: %s?", reply.result.text("username"))};
  confirm(
      question, [] { GameManager::showRegisterDialog(true); }, [] { GameManager::showRegisterDialog(false); });
}

void enterWith(const FacebookLogin& login) {
  auto& d = *delegate();
  d.facebookName = login.name;
  d.facebookToken = login.token;
  d.facebookId = login.id;
  if (!PopupLogin::isActive() && d.mainSocket->connected()) return askWhoOwns(login.token, signUpUnlessOwned);
  if (PopupLogin::isActive())
    ServerManager::getInstance()->makeConnection([token = login.token] { askWhoOwns(token, logInAsOwner); });
  else
    GameManager::showRegisterDialog(true);
}

void enterWithout() {
  if (PopupLogin::isActive()) return showFacebookFailure();
  GameManager::showRegisterDialog(false);
}

struct PhotoDownload {
  std::string url, path;
  std::function<void(const std::string&)> done;
  Alive::Token page;
  engine::Backoff pauses{};
};

// Tries again until a valid picture comes, because a stored one is never fetched again.
void download(PhotoDownload photo) {
  engine::httpGet(photo.url, [photo](const engine::HttpReply& reply) {
    const std::string body = reply.status == 200 ? reply.body : "";
    engine::textureFromBytes(body, [photo, body](const engine::TextureRef& picture) mutable {
      if (picture && engine::writeFile(photo.path, body)) return engine::fire(photo.done, photo.path);
      static constexpr double shortestPause = 3;
      const double pause = std::max(shortestPause, photo.pauses.next());
      engine::after(photo.page, float(pause), [photo] { download(photo); });
    });
  });
}

}  // namespace

FacebookManager* FacebookManager::getInstance() {
  static auto* instance = new FacebookManager;
  return instance;
}

void FacebookManager::connectToFacebook(bool forFriends, Fn done) {
  overlay_ = Busy();
  askedOn_ = engine::page()->alive;
  pendingLinkCallback = std::move(done);
  Bridge::getInstance()->connectToFacebook(forFriends ? withInvite : withoutFriends);
}

void FacebookManager::connectToFacebook(int mode) {
  overlay_ = Busy();
  connectMode = mode;
  pendingLinkCallback = {};
  Bridge::getInstance()->connectToFacebook(mode);
}

void FacebookManager::connectedToFacebook(bool ok, const std::string& token, const std::string& id, const std::string& name,
                                          const std::string& /*fourth*/) {
  overlay_.reset();
  const FacebookLogin login{token, id, name};
  if (pendingLinkCallback) {
    if (!ok) return linkFailed();
    link(login);
  } else if (connectMode == withInvite || connectMode == withoutInvite) {
    PopupFacebook::connectedToFacebook(ok, login);
  } else if (connectMode != none || !UserSettings::getInstance()->loggedIn || delegate()->pageState == pages::Register) {
    ok ? enterWith(login) : enterWithout();
  }  // else nobody waits for it, and a sign-up would cost the player his account
}

void FacebookManager::link(const FacebookLogin& login) {
  auto answered = [this](const Reply& reply) {
    if (!reply.ok) return linkFailed();
    facebookConnected = true;
    UserSettings::getInstance()->setConnectedToFacebook();
    engine::fire(std::exchange(pendingLinkCallback, {}));
  };
  askToLink(account, login, answered, bool(askedOn_));
}

// Shows the failure only on the page that asked, so that it never covers a match that has begun meanwhile.
void FacebookManager::linkFailed() const {
  if (askedOn_) showFacebookFailure();
}

// Drops the result of a login that is still under way: in this mode only an open Facebook popup takes it.
void FacebookManager::forgetAccount() {
  facebookConnected = false;
  if (std::exchange(pendingLinkCallback, {})) connectMode = withInvite;
}

void FacebookManager::getProfilePicture(const std::string& facebookId, std::function<void(const std::string&)> done) {
  // Takes only digits, because the id comes from the server and becomes part of a file name and an address.
  constexpr size_t longestId = 32;
  if (facebookId.empty() || facebookId.size() > longestId || facebookId.find_first_not_of("0123456789") != std::string::npos) return;
  const std::string path = "FBProfilePhotos/" + facebookId + ".png";
  if (engine::readFile(path).size() > 5) return engine::fire(done, path);
  download({"https://graph.facebook.com/" + facebookId + "/picture?width=100&height=100", path, std::move(done), engine::page()->alive});
}
