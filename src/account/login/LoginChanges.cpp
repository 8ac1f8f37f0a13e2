#include "LoginChanges.h"

#include <optional>

#include "Api.h"
#include "Commands.h"
#include "core/GameManager.h"
#include "core/Stored.h"
#include "core/UserSettings.h"
#include "engine/App.h"
#include "engine/Clock.h"

namespace {

void sendLogin(Alive::Token owner, const std::string& name, Done done) {
  ask(std::move(owner), command::login, loginRequest(name, UserSettings::getInstance()->password), std::move(done), {.secret = true});
}

// `askedOn`: the page where it began. A match may have begun since, which no overlay is to cover.
void sendPassword(Alive::Token owner, const std::string& password, Alive::Token askedOn, Done done) {
  ask(std::move(owner), command::changePassword, {{"password", password}}, std::move(done), {.overlay = bool(askedOn), .secret = true});
}

// After an answer that decides nothing the server may have another password than this device. Then the session is the only key left:
// it sets the known one back, and a server that is busy is asked again.
void restorePassword(Alive::Token session, Alive::Token askedOn, Done done, int tries = 3) {
  auto answered = [=](const Reply& reply) {
    if (!undecided(reply) || tries == 1) return done(reply);
    std::optional<Busy> overlay;
    if (askedOn) overlay.emplace();
    engine::after(session, 3, [=, held = overlay] { restorePassword(session, askedOn, done, tries - 1); });
  };
  sendPassword(session, UserSettings::getInstance()->password, askedOn, answered);
}

struct Renaming {
  std::string name;
  Done done;
  Stored<std::string> note = UserSettings::getInstance()->askedName();  // for the next start, should this one end on the way
  Alive::Token session = account, page = engine::page()->alive;

  void begin() {
    note = name;
    auto replied = [renaming = *this](const Reply& reply) { renaming.answered(reply); };
    ask(app, command::changeUsername, {{"username", name}}, replied, {.overlay = true, .secret = true, .once = true});
  }

  void answered(const Reply& reply) const {
    if (undecided(reply) && session) return recover(reply);
    if (!reply.ok) return fail(reply);
    auto given = [&](const char* key, const std::string& other) { return reply.result.text(key).empty() ? other : reply.result.text(key); };
    succeed(given("username", name), given("password", UserSettings::getInstance()->password));
  }

  // The new password went down with the answer, and perhaps the account has its new name.
  void recover(const Reply& lost) const {
    auto named = [renaming = *this, lost](const Reply& reply) {
      const auto& user = *UserSettings::getInstance();
      const std::string now = reply.result.text("user.username");
      if (!reply.ok || now.empty() || toLower(now) == toLower(user.username)) return renaming.fail(lost);
      renaming.succeed(now, user.password);
    };
    auto restored = [renaming = *this, lost, named](const Reply& reply) {
      if (!reply.ok) return renaming.fail(lost);
      ask(renaming.session, command::profile, {}, named, {.overlay = bool(renaming.page)});
    };
    restorePassword(session, page, restored);
  }

  void succeed(const std::string& username, const std::string& password) const {
    GameManager::keepLogin(username, password, GameManager::Password::FromServer, [done = done] { done({.ok = true}); });
  }

  void fail(const Reply& reply) const {
    if (!undecided(reply)) Stored(note).erase();
    done(reply);
  }
};

}  // namespace

Body loginRequest(const std::string& username, const std::string& password) {
  return {{"username", username}, {"password", password}, {"lobby", "app"}};
}

void renameAccount(Alive::Token owner, const std::string& name, Done done) {
  Renaming{name, engine::guard(std::move(owner), std::move(done))}.begin();
}

void changePassword(Alive::Token owner, const std::string& password, Done done) {
  done = engine::guard(std::move(owner), std::move(done));
  const Alive::Token page = engine::page()->alive;
  auto answered = [password, done, page, session = Alive::Token(account)](const Reply& reply) {
    const auto& user = *UserSettings::getInstance();
    if (reply.ok) {
      GameManager::keepLogin(std::string(user.username), password, GameManager::Password::Typed, [done] { done({.ok = true}); });
    } else if (undecided(reply) && session) {
      restorePassword(session, page, [done, reply](const Reply&) { done(reply); });  // who hears that it failed uses the old one
    } else {
      done(reply);
    }
  };
  sendPassword(app, password, page, answered);
}

// The server may have renamed the account and left the password as it was.
void logInAsStored(Alive::Token owner, Done done) {
  auto triedNewName = [owner, done](const Reply& reply) {
    if (!reply.ok) return done(reply);
    GameManager::keepLogin(unconfirmedUsername(), UserSettings::getInstance()->password, GameManager::Password::FromServer,
                           engine::guard(owner, [done, reply] { done(reply); }));
  };
  sendLogin(owner, UserSettings::getInstance()->username, [owner, done, triedNewName](const Reply& reply) {
    const std::string newName = unconfirmedUsername();
    if (newName.empty() || undecided(reply)) return done(reply);
    if (!reply.ok) return sendLogin(owner, newName, triedNewName);
    UserSettings::getInstance()->askedName().erase();
    done(reply);
  });
}

std::string unconfirmedUsername() { return UserSettings::getInstance()->askedName(); }
