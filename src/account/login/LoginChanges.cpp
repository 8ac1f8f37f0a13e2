#include "LoginChanges.h"

#include <algorithm>
#include <optional>
#include <vector>

#include "Api.h"
#include "Commands.h"
#include "core/Delegate.h"
#include "core/GameManager.h"
#include "core/StoredLines.h"
#include "core/UserSettings.h"
#include "engine/App.h"
#include "engine/Clock.h"

namespace {

StoredLines askedNames() { return UserSettings::getInstance()->askedNames(); }

// `askedOn`: the page where it began. A match may have begun since, which no overlay is to cover.
void sendPassword(Alive::Token owner, const std::string& password, Alive::Token askedOn, Done done) {
  ask(std::move(owner), command::changePassword, {{"password", password}}, std::move(done), {.overlay = bool(askedOn), .secret = true});
}

// After an answer that decides nothing the server may have another password than this device. Then the session is the only key left:
// it sets the known one back, and a server that is busy is asked again for half a minute, since the account would be lost.
void restorePassword(Alive::Token session, Alive::Token askedOn, Done done, int tries = 10) {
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
  Alive::Token session = account, page = engine::page()->alive;

  void begin() {
    askedNames().add(name);  // for the next start, should this one end on the way
    auto replied = [renaming = *this](const Reply& reply) { renaming.answered(reply); };
    ask(app, command::changeUsername, {{"username", name}}, replied, {.overlay = true, .secret = true, .once = true});
  }

  void answered(const Reply& reply) const {
    if (undecided(reply)) return session ? recover(reply) : done(reply);
    if (!reply.ok) {
      askedNames().remove(name);
      return done(reply);
    }
    auto given = [&](const char* key, const std::string& other) { return reply.result.text(key).empty() ? other : reply.result.text(key); };
    keep(given("username", name), given("password", UserSettings::getInstance()->password), {.ok = true});
  }

  // The new password went down with the answer, and perhaps the account has its new name, or one that was asked for before.
  void recover(const Reply& lost) const {
    auto named = [renaming = *this, lost](const Reply& reply) {
      const auto& user = *UserSettings::getInstance();
      const std::string now = reply.result.text("user.username");
      const Reply outcome = sameName(now, renaming.name) ? Reply{.ok = true} : lost;
      if (now.empty() || sameName(now, user.username)) return renaming.done(outcome);
      renaming.keep(now, user.password, outcome);
    };
    auto restored = [renaming = *this, lost, named](const Reply& reply) {
      if (!reply.ok) return renaming.done(lost);
      ask(renaming.session, command::profile, {}, named, {.overlay = bool(renaming.page)});
    };
    restorePassword(session, page, restored);
  }

  void keep(const std::string& username, const std::string& password, const Reply& outcome) const {
    if (!sameName(username, name)) askedNames().add(username);  // or it would be taken for another player's
    GameManager::keepLogin(username, password, GameManager::Password::FromServer, [done = done, outcome] { done(outcome); });
  }
};

void logInAsOneOf(Alive::Token owner, std::vector<std::string> names, Done done) {
  const std::string name = names.front(), password = UserSettings::getInstance()->password;
  names.erase(names.begin());
  auto next = [=](const Reply& refusal) { names.empty() ? done(refusal) : logInAsOneOf(owner, names, done); };
  auto answered = [=](Reply reply) {
    if (undecided(reply) || (reply.ok && askedNames().all().empty())) return done(reply);
    if (!reply.ok) return next(reply);
    auto identified = [=](const Reply& profile) mutable {
      const auto& user = *UserSettings::getInstance();
      const std::string id = profile.result.text("user.id"), own = user.getUserID();
      reply.ok = id.empty() || own.empty() || id == own;  // else another player has that name by now, and the same password
      if (!reply.ok) return next(reply);
      auto found = [=] {
        askedNames().erase();
        done(reply);
      };
      if (name == user.username) return found();
      GameManager::keepLogin(name, password, GameManager::Password::FromServer, engine::guard(owner, found));
    };
    ask(owner, command::profile, {}, identified, {.joinLobby = true});
  };
  ask(owner, command::login, loginRequest(name, password), answered, {.secret = true});
}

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

void logInAsStored(Alive::Token owner, Done done) {
  std::vector<std::string> names{UserSettings::getInstance()->username};
  for (const std::string& asked : askedNames().all())
    if (std::ranges::none_of(names, [&](const std::string& name) { return sameName(name, asked); })) names.push_back(asked);
  logInAsOneOf(std::move(owner), std::move(names), std::move(done));
}

void takeNameOfProfile() {
  const auto& user = *UserSettings::getInstance();
  const std::string now = user.getUsername();
  const auto isNow = [&](const std::string& asked) { return sameName(asked, now); };
  if (delegate()->offline || sameName(now, user.username) || std::ranges::none_of(askedNames().all(), isNow)) return;
  GameManager::keepLogin(now, user.password, GameManager::Password::FromServer, [] {});
}

std::string unconfirmedUsername() {
  const std::vector<std::string> names = askedNames().all();
  return names.empty() ? "" : names.back();
}
