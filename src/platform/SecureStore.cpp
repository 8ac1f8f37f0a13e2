#include "SecureStore.h"

#include <cryptopp/aes.h>
#include <cryptopp/filters.h>
#include <cryptopp/gcm.h>
#include <cryptopp/osrng.h>
#include <fcntl.h>
#include <unistd.h>

#include <cstdint>
#include <cstdio>
#include <filesystem>
#include <map>

#include "engine/Files.h"

namespace platform {

namespace {

constexpr size_t keySize = 32, nonceSize = 12;
using Secrets = std::map<std::string, std::string, std::less<>>;

std::string path(const char* name) { return engine::saveFolder() + "/secrets/" + name; }

std::string random(size_t size) {
  std::string bytes(size, '\0');
  CryptoPP::OS_GenerateRandomBlock(false, reinterpret_cast<CryptoPP::byte*>(bytes.data()), size);
  return bytes;
}

// Readable for its owner alone from the first byte on, and never half written.
bool writePrivately(const std::string& file, const std::string& bytes) {
  std::error_code failed;
  std::filesystem::create_directories(std::filesystem::path(file).parent_path(), failed);
  std::string fresh = file + ".part";
  std::remove(fresh.c_str());
  int out = open(fresh.c_str(), O_WRONLY | O_CREAT | O_EXCL, 0600);
  if (out < 0) return false;
  bool whole = write(out, bytes.data(), bytes.size()) == ssize_t(bytes.size()) && fsync(out) == 0;
  return close(out) == 0 && whole && std::rename(fresh.c_str(), file.c_str()) == 0;
}

const CryptoPP::byte* raw(const std::string& s) { return reinterpret_cast<const CryptoPP::byte*>(s.data()); }

std::string seal(const std::string& key, const std::string& text) {
  std::string nonce = random(nonceSize), sealed;
  CryptoPP::GCM<CryptoPP::AES>::Encryption cipher;
  cipher.SetKeyWithIV(raw(key), key.size(), raw(nonce), nonce.size());
  CryptoPP::StringSource(text, true, new CryptoPP::AuthenticatedEncryptionFilter(cipher, new CryptoPP::StringSink(sealed)));
  return nonce + sealed;
}

// Empty for what was not sealed under this key, or changed since.
std::string unseal(const std::string& key, const std::string& sealed) try {
  if (key.size() != keySize || sealed.size() < nonceSize) return {};
  std::string text;
  CryptoPP::GCM<CryptoPP::AES>::Decryption cipher;
  cipher.SetKeyWithIV(raw(key), key.size(), raw(sealed), nonceSize);
  CryptoPP::StringSource(sealed.substr(nonceSize), true,
                         new CryptoPP::AuthenticatedDecryptionFilter(cipher, new CryptoPP::StringSink(text)));
  return text;
} catch (const CryptoPP::Exception&) { return {}; }

void append(std::string& to, const std::string& text) { to += std::to_string(text.size()) + ":" + text; }

std::string next(std::string_view& from) {
  size_t size = 0, colon = from.find(':');
  if (colon == from.npos) return from = {}, std::string();
  for (char digit : from.substr(0, colon)) size = size * 10 + size_t(digit - '0');
  std::string text(from.substr(colon + 1, size));
  from.remove_prefix(colon + 1 + text.size());
  return text;
}

Secrets load() {
  Secrets all;
  std::string text = unseal(engine::readPath(path("key")), engine::readPath(path("sealed")));
  for (std::string_view rest = text; !rest.empty();) {
    std::string key = next(rest);
    all[key] = next(rest);
  }
  return all;
}

bool save(const Secrets& all) {
  std::string key = engine::readPath(path("key")), text;
  if (key.size() != keySize && !writePrivately(path("key"), key = random(keySize))) return false;
  for (auto& [name, secret] : all) append(text, name), append(text, secret);
  return writePrivately(path("sealed"), seal(key, text));
}

}  // namespace

bool secretPut(std::string_view key, std::string_view text) {
  Secrets all = load();
  all[std::string(key)] = text;
  return save(all);
}

std::string secretGet(std::string_view key) {
  Secrets all = load();
  auto found = all.find(key);
  return found == all.end() ? "" : found->second;
}

void secretErase(std::string_view key) {
  Secrets all = load();
  auto found = all.find(key);
  if (found == all.end()) return;
  all.erase(found);
  save(all);
}

}  // namespace platform
