#include "Credentials.h"

#include <cryptopp/misc.h>
#include <cryptopp/osrng.h>
#include <cryptopp/pwdbased.h>
#include <cryptopp/sha.h>

#include "core/Words.h"
#include "net/ServerSettings.h"
#include "platform/SecureStore.h"

namespace {

std::string firstServer() { return serverAddress(serverSettings().address, defaultServerPort); }
std::string loginKey(const std::string& server, const char* name) { return "login/" + server + "/" + name; }
std::string loginKey(const char* name) { return loginKey(chosenServer(), name); }

const CryptoPP::byte* raw(std::string_view text) { return reinterpret_cast<const CryptoPP::byte*>(text.data()); }

// A stored login: salt and digest of the password, the name, a zero, and the password itself, which only the next login reads.
constexpr size_t saltSize = 16;
constexpr size_t digestSize = 32;
constexpr unsigned digestRounds = 20000;

std::string saltAndDigest(std::string salt, std::string_view password) {
  CryptoPP::byte digest[digestSize];
  CryptoPP::PKCS5_PBKDF2_HMAC<CryptoPP::SHA256>().DeriveKey(digest, digestSize, 0, raw(password), password.size(), raw(salt), saltSize,
                                                            digestRounds);
  return salt.append(reinterpret_cast<const char*>(digest), digestSize);
}

bool keepLogin(const std::string& server, const std::string& username, const std::string& password) {
  std::string salt(saltSize, 0);
  CryptoPP::OS_GenerateRandomBlock(false, reinterpret_cast<CryptoPP::byte*>(salt.data()), saltSize);
  return platform::secretPut(loginKey(server, "password"), saltAndDigest(std::move(salt), password) + username + '\0' + password);
}

// The salt of the login that was left last. It marks that login as gone while the secret store still has it.
Stored<std::string> leftLogin() { return Stored<std::string>(loginKey("left")); }

std::string loginAtRest() {
  const std::string key = loginKey("password");
  std::string kept = platform::secretGet(key);
  if (kept.size() <= saltSize + digestSize) return "";
  if (kept.substr(0, saltSize) == leftLogin().get()) {
    if (platform::secretErase(key)) leftLogin().erase();
    return "";
  }
  if (kept.find('\0', saltSize + digestSize) != kept.npos) return kept;

  // Older versions kept the name in the settings.
  Stored<bool> in(loginKey("loggedIn"));
  Stored<std::string> name(loginKey("username"));
  if (!in) return "";
  kept.insert(saltSize + digestSize, name.get() + '\0');
  if (platform::secretPut(key, kept)) {
    StoreTogether both;
    in.erase();
    name.erase();
  }
  return kept;
}

// Older versions had one login for all servers. It belongs to the first one.
void eraseOldestLogin() {
  StoreTogether together;
  for (const char* name : {"loggedIn", "username"}) Stored<std::string>(name).erase();
  engine::store().eraseSecret("password");
}

}  // namespace

bool sameName(const std::string& a, const std::string& b) { return toLower(a) == toLower(b); }

void Credentials::migrate() {
  if (Stored<bool>("loggedIn") && keepLogin(firstServer(), Stored<std::string>("username"), Stored<std::string>("password")))
    eraseOldestLogin();
}

void Credentials::load() {
  if (unsavedAt_ == chosenServer()) return;
  unsavedAt_.clear();
  const std::string kept = loginAtRest();
  loggedIn = !kept.empty();
  username = password = "";
  if (loggedIn) {
    const size_t zero = kept.find('\0', saltSize + digestSize);
    username = kept.substr(saltSize + digestSize, zero - saltSize - digestSize);
    password = kept.substr(zero + 1);
  } else if (Stored<bool>("loggedIn") && chosenServer() == firstServer()) {  // could not be moved
    loggedIn = true;
    username = Stored<std::string>("username");
    password = Stored<std::string>("password");
    unsavedAt_ = chosenServer();
  }
}

bool Credentials::set(std::string name, std::string secret) {
  loggedIn = true;
  username = std::move(name);
  password = std::move(secret);
  const bool stored = keepLogin(chosenServer(), username, password);
  unsavedAt_ = stored ? "" : chosenServer();
  if (stored && chosenServer() == firstServer()) eraseOldestLogin();
  return stored;
}

void Credentials::leave() {
  StoreTogether together;
  if (const std::string kept = loginAtRest(); !kept.empty()) leftLogin() = kept.substr(0, saltSize);
  if (chosenServer() == firstServer()) eraseOldestLogin();
  *this = {};
}

bool Credentials::passwordMatches(std::string_view typed) const {
  if (unsavedAt_ == chosenServer()) return typed == password;
  const std::string kept = loginAtRest();
  return !kept.empty() && CryptoPP::VerifyBufsEqual(raw(saltAndDigest(kept.substr(0, saltSize), typed)), raw(kept), saltSize + digestSize);
}
