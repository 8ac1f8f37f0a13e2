#include "Rename.h"

#include "Commands.h"
#include "core/GameManager.h"
#include "core/UserSettings.h"

namespace {

Alive renamingSession;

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
  ask(session, command::changePassword, {{"password", user.password}}, restored, {.overlay = true, .secret = true});
}

}  // namespace

void renameAccount(Alive::Token owner, const std::string& name, Done done) {
  done = engine::guard(std::move(owner), std::move(done));
  auto answered = [name, done, session = Alive::Token(renamingSession)](const Reply& reply) {
    if (reply.silent && session) return recoverLogin(session, done);
    if (!reply.ok) return done(reply);
    auto given = [&](const char* key, const std::string& other) { return reply.result.text(key).empty() ? other : reply.result.text(key); };
    GameManager::keepLogin(given("username", name), given("password", UserSettings::getInstance()->password),
                           GameManager::Password::FromServer, [done] { done({.ok = true}); });
  };
  ask(app, command::changeUsername, {{"username", name}}, answered, {.overlay = true, .secret = true, .once = true});
}

void abandonRename() { renamingSession.renew(); }
