#include "Credentials.h"

#include <cryptopp/misc.h>
#include <cryptopp/osrng.h>
#include <cryptopp/pwdbased.h>
#include <cryptopp/sha.h>

#include "Stored.h"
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

constexpr size_t saltSize = 16, digestSize = 32;

std::string digest(std::string_view salt, std::string_view password) {
  std::string out(digestSize, 0);
  CryptoPP::PKCS5_PBKDF2_HMAC<CryptoPP::SHA256>().DeriveKey(reinterpret_cast<CryptoPP::byte*>(out.data()), out.size(), 0,
                                                            reinterpret_cast<const CryptoPP::byte*>(password.data()), password.size(),
                                                            reinterpret_cast<const CryptoPP::byte*>(salt.data()), salt.size(), 20000);
  return out;
}

std::string salted(std::string_view password) {
  std::string salt(saltSize, 0);
  CryptoPP::AutoSeededRandomPool().GenerateBlock(reinterpret_cast<CryptoPP::byte*>(salt.data()), salt.size());
  return salt + digest(salt, password);
}

void putPassword(const std::string& key, const std::string& digestKey, const std::string& password) {
  platform::secretPut(key, password);
  platform::secretPut(digestKey, salted(password));
}

}  // namespace

bool Credentials::passwordMatches(std::string_view typed) const {
  const std::string kept = platform::secretGet(loginKey("digest"));
  if (kept.size() != saltSize + digestSize) return false;
  const std::string given = digest(kept.substr(0, saltSize), typed);
  return CryptoPP::VerifyBufsEqual(reinterpret_cast<const CryptoPP::byte*>(given.data()),
                                   reinterpret_cast<const CryptoPP::byte*>(kept.data()) + saltSize, digestSize);
}

void Credentials::load() {
  loggedIn = Stored<bool>(loginKey("loggedIn"));
  username = loggedIn ? Stored<std::string>(loginKey("username")).get() : "";
  password = loggedIn ? platform::secretGet(loginKey("password")) : "";
}

void Credentials::set(bool in, std::string name, std::string secret) {
  loggedIn = in;
  username = std::move(name);
  password = std::move(secret);
  StoreTogether together;
  Stored<bool>(loginKey("loggedIn")) = in;
  if (in) {
    Stored<std::string>(loginKey("username")) = username;
    putPassword(loginKey("password"), loginKey("digest"), password);
  } else {
    Stored<std::string>(loginKey("username")).erase();
    platform::secretErase(loginKey("password"));
    platform::secretErase(loginKey("digest"));
  }
}

void Credentials::migrate() {
  Stored<bool> old("loggedIn");
  if (!old) return;
  auto key = [](const char* name) { return loginKey(serverSettings().address, defaultServerPort, name); };
  Stored<std::string> oldName("username"), oldPassword("password");
  StoreTogether together;
  Stored<bool>(key("loggedIn")) = true;
  Stored<std::string>(key("username")) = oldName.get();
  putPassword(key("password"), key("digest"), oldPassword);
  old.erase();
  oldName.erase();
  oldPassword.erase();
}
