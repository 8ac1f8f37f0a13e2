#include "Credentials.h"

#include <cryptopp/misc.h>
#include <cryptopp/osrng.h>
#include <cryptopp/pwdbased.h>
#include <cryptopp/sha.h>

#include "core/Stored.h"
#include "net/ServerSettings.h"
#include "platform/SecureStore.h"

namespace {

std::string loginKey(const std::string& host, int port, const char* name) {
  const bool web = host.starts_with("ws://") || host.starts_with("wss://");
  return "login/" + host + (web ? "" : ":" + std::to_string(port)) + "/" + name;
}

std::string loginKey(const char* name) {
  return loginKey(Stored<std::string>("serverHost", serverSettings().address), Stored<int>("serverPort", defaultServerPort), name);
}

const CryptoPP::byte* raw(std::string_view text) { return reinterpret_cast<const CryptoPP::byte*>(text.data()); }

// A kept password: salt, digest, and the word itself, which only the next login reads.
constexpr size_t saltSize = 16, digestSize = 32;

std::string saltAndDigest(std::string salt, std::string_view password) {
  CryptoPP::byte digest[digestSize];
  CryptoPP::PKCS5_PBKDF2_HMAC<CryptoPP::SHA256>().DeriveKey(digest, digestSize, 0, raw(password), password.size(), raw(salt), saltSize,
                                                            20000);
  return salt.append(reinterpret_cast<const char*>(digest), digestSize);
}

void keepPassword(const std::string& key, const std::string& password) {
  std::string salt(saltSize, 0);
  CryptoPP::OS_GenerateRandomBlock(false, reinterpret_cast<CryptoPP::byte*>(salt.data()), saltSize);
  platform::secretPut(key, saltAndDigest(std::move(salt), password) + password);
}

}  // namespace

bool Credentials::passwordMatches(std::string_view typed) const {
  const std::string kept = platform::secretGet(loginKey("password"));
  return kept.size() > saltSize + digestSize &&
         CryptoPP::VerifyBufsEqual(raw(saltAndDigest(kept.substr(0, saltSize), typed)), raw(kept), saltSize + digestSize);
}

void Credentials::load() {
  const std::string kept = Stored<bool>(loginKey("loggedIn")) ? platform::secretGet(loginKey("password")) : "";
  loggedIn = kept.size() > saltSize + digestSize;
  username = loggedIn ? Stored<std::string>(loginKey("username")).get() : "";
  password = loggedIn ? kept.substr(saltSize + digestSize) : "";
}

bool Credentials::set(bool in, std::string name, std::string secret) {
  loggedIn = in;
  username = std::move(name);
  password = std::move(secret);
  if (in)
    keepPassword(loginKey("password"), password);
  else
    platform::secretErase(loginKey("password"));
  StoreTogether together;
  Stored<bool>(loginKey("loggedIn")) = in;
  if (in)
    Stored<std::string>(loginKey("username")) = username;
  else
    Stored<std::string>(loginKey("username")).erase();
  return true;
}

void Credentials::migrate() {
  Stored<bool> old("loggedIn");
  if (!old) return;
  auto key = [](const char* name) { return loginKey(serverSettings().address, defaultServerPort, name); };
  Stored<std::string> oldName("username"), oldPassword("password");
  keepPassword(key("password"), oldPassword);
  StoreTogether together;
  Stored<bool>(key("loggedIn")) = true;
  Stored<std::string>(key("username")) = oldName.get();
  old.erase();
  oldName.erase();
  oldPassword.erase();
}
