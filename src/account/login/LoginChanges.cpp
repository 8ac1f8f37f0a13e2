#include "LoginChanges.h"

#include "Api.h"
#include "Commands.h"
#include "core/GameManager.h"
#include "core/Stored.h"
#include "core/UserSettings.h"

namespace {

// The name that the stored login has asked for, until the outcome is stored, too.
Stored<std::string> renamingNote() {
  return Stored<std::string>("renaming/" + Stored<std::string>("serverHost").get() + "/" + UserSettings::getInstance()->username);
}

void sendLogin(Alive::Token owner, const std::string& name, Done done) {
  ask(std::move(owner), command::login, loginRequest(name, UserSettings::getInstance()->password), std::move(done), {.secret = true});
}

void sendPassword(Alive::Token owner, const std::string& password, Done done) {
  ask(std::move(owner), command::changePassword, {{"password", password}}, std::move(done), {.overlay = true, .secret = true});
}

// The server may have renamed the account, and its new password went down with the reply. The session is the only key left:
// use it to set the password back to the known one, and to learn the name.
void recoverLogin(Alive::Token session, const Done& done) {
  const auto& user = *UserSettings::getInstance();
  auto named = [done, oldName = user.username, password = user.password](const Reply& reply) {
    const std::string name = reply.result.text("user.username");
    if (!reply.ok || name.empty() || toLower(name) == toLower(oldName)) return done({.silent = true});
    GameManager::keepLogin(name, password, GameManager::Password::FromServer, [done] { done({.ok = true}); });
  };
  auto restored = [session, named, done](const Reply& reply) {
    if (!reply.ok) return done({.silent = true});
    ask(session, command::profile, {}, named, {.overlay = true});
  };
  sendPassword(session, user.password, restored);
}

}  // namespace

Body loginRequest(const std::string& username, const std::string& password) {
  return {{"username", username}, {"password", password}, {"lobby", "app"}};
}

void renameAccount(Alive::Token owner, const std::string& name, Done done) {
  done = [note = renamingNote(), tellOwner = engine::guard(std::move(owner), std::move(done))](const Reply& reply) mutable {
    if (!undecided(reply)) note.erase();
    tellOwner(reply);
  };
  renamingNote() = name;
  auto answered = [name, done, session = Alive::Token(account)](const Reply& reply) {
    if (reply.silent && session) return recoverLogin(session, done);
    if (!reply.ok) return done(reply);
    auto given = [&](const char* key, const std::string& other) { return reply.result.text(key).empty() ? other : reply.result.text(key); };
    GameManager::keepLogin(given("username", name), given("password", UserSettings::getInstance()->password),
                           GameManager::Password::FromServer, [done] { done({.ok = true}); });
  };
  ask(app, command::changeUsername, {{"username", name}}, answered, {.overlay = true, .secret = true, .once = true});
}

void changePassword(Alive::Token owner, const std::string& password, Done done) {
  done = engine::guard(std::move(owner), std::move(done));
  auto answered = [password, done, session = Alive::Token(account)](const Reply& reply) {
    const auto& user = *UserSettings::getInstance();
    if (reply.ok) {
      GameManager::keepLogin(std::string(user.username), password, GameManager::Password::Typed, [done] { done({.ok = true}); });
    } else if (reply.silent && session) {
      // The server may have taken the new one. The player hears that it failed, so the stored one has to hold.
      sendPassword(session, user.password, [done](const Reply&) { done({.silent = true}); });
    } else {
      done(reply);
    }
  };
  sendPassword(app, password, answered);
}

// The server may have left the password as it was, or the game may have ended between storing the new one and the name.
void logInAsStored(Alive::Token owner, Done done) {
  auto triedNewName = [owner, done](const Reply& reply) {
    if (!reply.ok) return done(reply);
    const std::string name = unconfirmedUsername(), password = UserSettings::getInstance()->password;
    Stored<std::string> note = renamingNote();
    GameManager::keepLogin(name, password, GameManager::Password::FromServer, engine::guard(owner, [done, reply] { done(reply); }));
    note.erase();
  };
  sendLogin(owner, UserSettings::getInstance()->username, [owner, done, triedNewName](const Reply& reply) {
    const std::string newName = unconfirmedUsername();
    if (newName.empty() || undecided(reply)) return done(reply);
    if (!reply.ok) return sendLogin(owner, newName, triedNewName);
    renamingNote().erase();
    done(reply);
  });
}

std::string unconfirmedUsername() { return renamingNote(); }
