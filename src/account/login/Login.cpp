// Decides whose account it is, and what is in doubt about its name and password, with a function for each thing that can happen.
// Each server has its own record: name and password in `Credentials`, `askedNames` under the server's name, the rest `Of::Account`.
#include "Login.h"

#include <algorithm>
#include <memory>
#include <utility>
#include <vector>

#include "Api.h"
#include "Commands.h"
#include "core/Busy.h"
#include "core/Delegate.h"
#include "core/GameManager.h"
#include "core/Signals.h"
#include "core/UserSettings.h"
#include "engine/Clock.h"
#include "net/ServerSettings.h"
#include "net/SocketTCP.h"
#include "ui/popups/DialogSimpleAlert.h"

namespace {

UserSettings& user() { return *UserSettings::getInstance(); }
bool isAmong(const std::vector<std::string>& names, const std::string& wanted) {
  return std::ranges::any_of(names, [&](const std::string& name) { return sameName(name, wanted); });
}

Stored<std::string> accountName() { return Stored<std::string>(Of::Account, "accountOf"); }  // the last one that was certain
// Stored, because the profile's id is empty in offline play. Devices that have stored none yet take the profile's.
Stored<std::string> accountId() { return Stored<std::string>(Of::Account, "accountId", user().getUserID()); }

bool passwordInDoubt = false;  // after an unanswered change the server may have another one than this device
bool nameInDoubt = false;      // until the password is right, and a profile has come after that
engine::Alive latestChange;    // renewed by each change of the login, which ends the requests of the one before

using Password = GameManager::Password;

void endDoubt() {
  passwordInDoubt = false;
  StoreTogether together;
  askedNames().erase();
  if (user().loggedIn) accountName() = user().username;
}

void storeLogin(const std::string& username, const std::string& password, Password source, Fn next) {
  if (user().setLoggedIn(true, username, password)) return next();
  std::string message = tr("Your login could not be saved on this device. You will have to log in again next time.");
  if (source == Password::FromServer) message += "\n" + tr("Write it down: name %s, password %s", username, password);
  auto* alert = DialogSimpleAlert::show(tr("Login Not Saved"), message, std::move(next));
  alert->popup->closableByBackKey = false;
}

}  // namespace

StoredLines askedNames() { return StoredLines(Stored<std::string>(Of::Account, "renaming/" + chosenServer() + "/" + accountName().get())); }

bool isSessionOnlyKey() { return passwordInDoubt && nameInDoubt; }  // if only the password is in doubt, the player knows it

bool mustKeepSession() {
  if (!isSessionOnlyKey()) return false;
  DialogSimpleAlert::show(tr("Server Maintenance"),
                          tr("We are working for a better gameplay experience. Please try again in a short while."));
  return true;
}

void forgetPasswordInDoubt() {
  passwordInDoubt = false;
  latestChange.renew();
}

// ---- A login by hand, or a sign-up

void GameManager::keepLogin(const std::string& username, const std::string& password, Password source, Fn next) {
  forgetPasswordInDoubt();
  endDoubt();  // before the new login is stored, or `handOver` could take the new account for the old one renamed
  storeLogin(username, password, source, std::move(next));
}

// ---- Another login is stored, or there is another server

void UserSettings::loadLogin() {
  login_.load();
  if (loggedIn) handOver();  // the game may have ended between storing a login and this
}

// Keeps the account's stored data if the login was only renamed, and erases it if another account has taken its place.
void UserSettings::handOver() {
  const std::string before = accountName();
  if (sameName(before, username) || isAmong(askedNames().all(), username)) return;
  StoreTogether together;
  if (!before.empty()) endAccount();
  accountName() = username;
}

// ---- The player asks for another name or password

namespace {

// A change of name or password. The player gets an answer within half a minute, though the game may go on asking the server.
struct Change {
  Change(Alive::Token owner, Done done) : done(engine::guard(std::move(owner), std::move(done))) {
    latestChange.renew();
    asking = latestChange;
    engine::after(waiting, 30, [this] { tell(); });
  }
  void tell() {
    overlay.end();
    engine::fire(std::exchange(done, {}), Reply(known));
  }

  Done done;
  Reply known{.silent = true};  // so far
  Busy overlay{0};
  engine::Alive waiting;
  Alive::Token asking;
};
using ChangeRef = std::shared_ptr<Change>;

// After an unanswered change: sets the stored password on the server again, then fetches the profile, which has the name.
void settle(const ChangeRef& change) {
  const SocketTCP& lobby = *delegate()->mainSocket;
  auto tell = [change] { change->tell(); };
  const bool mayBecomeAnothers = delegate()->pageState == pages::Register;  // a login to another account may be on its way
  passwordInDoubt = passwordInDoubt && !mayBecomeAnothers && (lobby.connected() || lobby.reconnecting());
  if (!passwordInDoubt) return askedNames().all().empty() ? tell() : GameManager::fetchProfileData(change->asking, tell);
  auto answered = [=](const Reply& reply) {
    if (undecided(reply)) return void(engine::after(change->asking, change->done ? 3 : 10, [change] { settle(change); }));
    passwordInDoubt = false;
    reply.ok ? settle(change) : tell();
  };
  ask(change->asking, command::changePassword, {{"password", user().password}}, answered, {.secret = true});
}

// If the server agrees, stores this name and password, or those that its reply has instead.
void request(const ChangeRef& change, int command, const Body& body, const std::string& username, const std::string& password) {
  auto answered = [=](const Reply& reply) {
    change->known = reply;
    passwordInDoubt = undecided(reply) || (passwordInDoubt && !reply.ok);
    nameInDoubt = nameInDoubt || (undecided(reply) && command == command::changeUsername);
    if (undecided(reply)) return settle(change);
    const Fn told = [change] {
      change->tell();
      settle(change);  // what was in doubt before
    };
    if (!reply.ok) {
      askedNames().remove(username);
      return told();
    }
    change->waiting.renew();  // ends the time limit, because the player may have a password to write down
    change->overlay.end();
    const std::string given = reply.result.text("username"), name = given.empty() ? username : given;
    const std::string secret = reply.result.text("password");
    if (!sameName(name, username)) askedNames().add(name);  // or `handOver` would take it for another account's
    secret.empty() ? storeLogin(name, password, Password::Typed, told) : storeLogin(name, secret, Password::FromServer, told);
  };
  ask(app, command, body, answered, {.secret = true, .once = command == command::changeUsername});
}

}  // namespace

void changePassword(Alive::Token owner, const std::string& password, Done done) {
  const auto change = std::make_shared<Change>(owner, done);
  request(change, command::changePassword, {{"password", password}}, user().username, password);
}

void renameAccount(Alive::Token owner, const std::string& name, Done done) {
  if (isAmong(askedNames().all(), name)) {  // an earlier request may have succeeded unanswered, and be paid already
    if (sameName(user().username, name)) return engine::guard(owner, done)(Reply{.ok = true});
    auto settled = [=](const Reply& silence) { nameInDoubt ? engine::fire(done, silence) : renameAccount(owner, name, done); };
    if (nameInDoubt) return settle(std::make_shared<Change>(owner, settled));
  }
  askedNames().add(name);  // for the next start, in case the game ends before the answer
  const auto change = std::make_shared<Change>(owner, [=](const Reply& reply) {
    const bool cameUnheard = undecided(reply) && sameName(user().username, name);
    engine::fire(done, cameUnheard ? Reply{.ok = true} : reply);
  });
  request(change, command::changeUsername, {{"username", name}}, name, user().password);
}

// ---- A profile has come

void takeLoginOfProfile() {
  const std::string id = user().getUserID(), name = user().getUsername();
  const auto asked = askedNames().all();
  if (delegate()->offline || id.empty() || (!asked.empty() && id != accountId().get())) return;
  accountId() = id;
  nameInDoubt = nameInDoubt && passwordInDoubt;  // until the password is certain, a profile may still have the old name
  if (!sameName(name, user().username) && isAmong(asked, name)) storeLogin(name, user().password, Password::FromServer, [] {});
}

// ---- The game starts, or the player is back at the title

Body loginRequest(const std::string& username, const std::string& password) {
  return {{"username", username}, {"password", password}, {"lobby", "app"}};
}

std::string formerPassword(const std::string& typed) {
  std::string kept;
  for (const std::string& letter : characters(typed))
    if (kept.size() < 16) kept += letter;
  return kept;
}

namespace {

void logInAsOneOf(Alive::Token owner, std::vector<std::string> names, Done done) {
  const std::string name = names.front(), password = user().password;
  names.erase(names.begin());
  auto next = [=](const Reply& refusal) { names.empty() ? done(refusal) : logInAsOneOf(owner, names, done); };
  auto answered = [=](Reply reply) {
    if (undecided(reply)) return done(reply);
    if (!reply.ok) return next(reply);
    auto found = [=] {
      endDoubt();
      done(reply);
    };
    if (askedNames().all().empty()) return found();
    auto identified = [=](const Reply& profile) mutable {
      const std::string id = profile.result.text("user.id"), known = accountId();
      if (id.empty()) return done({.silent = profile.silent});  // counts as undecided, like a busy server's answer
      reply.ok = id == known || known.empty();
      if (!reply.ok) return next(reply);  // another player has that name by now, and the same password
      name == user().username ? found() : storeLogin(name, password, Password::FromServer, engine::guard(owner, found));
    };
    ask(owner, command::profile, {}, identified, {.joinLobby = true});
  };
  ask(owner, command::login, loginRequest(name, password), answered, {.secret = true});
}

}  // namespace

void logInAsStored(Alive::Token owner, Done done) {
  auto logIn = [=](const Reply&) {
    std::vector<std::string> names{user().username};
    for (const std::string& asked : askedNames().all())
      if (!isAmong(names, asked)) names.push_back(asked);
    logInAsOneOf(owner, std::move(names), done);
  };
  passwordInDoubt ? settle(std::make_shared<Change>(owner, logIn)) : logIn({});
}

std::string whyLoginFailed() {
  const std::vector<std::string> names = askedNames().all();
  if (names.empty()) return tr("Auto login failed. Please make sure that your login information is correct.");
  return tr("Log in by hand with your new password. If you have none, the change of your username to %s was interrupted: contact support.",
            names.back());
}
