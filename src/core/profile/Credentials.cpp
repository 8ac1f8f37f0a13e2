#include "Credentials.h"

#include <cryptopp/misc.h>
#include <cryptopp/osrng.h>
#include <cryptopp/pwdbased.h>
#include <cryptopp/sha.h>

#include "core/Stored.h"
#include "net/ServerSettings.h"
#include "platform/SecureStore.h"

namespace {

std::string loginKey(const std::string& host, int port, const char* name) { return "login/" + serverAddress(host, port) + "/" + name; }

std::string loginKey(const char* name) { return loginKey(storedServerHost(), storedServerPort(), name); }

const CryptoPP::byte* raw(std::string_view text) { return reinterpret_cast<const CryptoPP::byte*>(text.data()); }

// A kept password: salt, digest, and the word itself, which only the next login reads.
constexpr size_t saltSize = 16;
constexpr size_t digestSize = 32;
constexpr unsigned digestRounds = 20000;

std::string saltAndDigest(std::string salt, std::string_view password) {
  CryptoPP::byte digest[digestSize];
  CryptoPP::PKCS5_PBKDF2_HMAC<CryptoPP::SHA256>().DeriveKey(digest, digestSize, 0, raw(password), password.size(), raw(salt), saltSize,
                                                            digestRounds);
  return salt.append(reinterpret_cast<const char*>(digest), digestSize);
}

bool keepPassword(const std::string& key, const std::string& password) {
  std::string salt(saltSize, 0);
  CryptoPP::OS_GenerateRandomBlock(false, reinterpret_cast<CryptoPP::byte*>(salt.data()), saltSize);
  return platform::secretPut(key, saltAndDigest(std::move(salt), password) + password);
}

// From when there was one login for all servers; it belongs to the first one.
std::string firstServerKey(const char* name) { return loginKey(serverSettings().address, defaultServerPort, name); }

void eraseOldLogin() {
  StoreTogether together;
  for (const char* name : {"loggedIn", "username"}) Stored<std::string>(name).erase();
  engine::store().eraseSecret("password");
}

}  // namespace

bool Credentials::passwordMatches(std::string_view typed) const {
  if (unsavedKey_ == loginKey("password")) return typed == password;
  const std::string kept = platform::secretGet(loginKey("password"));
  return kept.size() > saltSize + digestSize &&
         CryptoPP::VerifyBufsEqual(raw(saltAndDigest(kept.substr(0, saltSize), typed)), raw(kept), saltSize + digestSize);
}

void Credentials::load() {
  if (unsavedKey_ == loginKey("password")) return;
  unsavedKey_.clear();
  const std::string kept = Stored<bool>(loginKey("loggedIn")) ? platform::secretGet(loginKey("password")) : "";
  loggedIn = kept.size() > saltSize + digestSize;
  username = loggedIn ? Stored<std::string>(loginKey("username")).get() : "";
  password = loggedIn ? kept.substr(saltSize + digestSize) : "";
  if (loggedIn || !Stored<bool>("loggedIn") || loginKey("password") != firstServerKey("password")) return;
  // The old login could not be moved.
  loggedIn = true;
  username = Stored<std::string>("username");
  password = Stored<std::string>("password");
  unsavedKey_ = loginKey("password");
}

bool Credentials::set(bool in, std::string name, std::string secret) {
  loggedIn = in;
  username = std::move(name);
  password = std::move(secret);
  const std::string key = loginKey("password");
  unsavedKey_.clear();
  if (!in) {
    platform::secretErase(key);
  } else if (!keepPassword(key, password)) {
    unsavedKey_ = key;  // what is stored stays as it is
    return false;
  }
  StoreTogether together;
  if (key == firstServerKey("password")) eraseOldLogin();
  Stored<bool>(loginKey("loggedIn")) = in;
  if (in)
    Stored<std::string>(loginKey("username")) = username;
  else
    Stored<std::string>(loginKey("username")).erase();
  return true;
}

void Credentials::migrate() {
  if (!Stored<bool>("loggedIn") || !keepPassword(firstServerKey("password"), Stored<std::string>("password"))) return;
  StoreTogether together;
  Stored<bool>(firstServerKey("loggedIn")) = true;
  Stored<std::string>(firstServerKey("username")) = Stored<std::string>("username").get();
  eraseOldLogin();
}
