#include "SecureStore.h"

#include <cryptopp/aes.h>
#include <cryptopp/filters.h>
#include <cryptopp/gcm.h>
#include <cryptopp/osrng.h>
#include <fcntl.h>
#include <unistd.h>

#include <cerrno>
#include <cstdint>
#include <cstdio>
#include <filesystem>
#include <map>
#include <optional>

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
  if (close(out) != 0 || !whole || std::rename(fresh.c_str(), file.c_str()) != 0) return false;
  // The folder, too, or a power cut would bring the old file back.
  if (const int folder = open(std::filesystem::path(file).parent_path().c_str(), O_RDONLY | O_DIRECTORY | O_CLOEXEC); folder >= 0) {
    fsync(folder);
    close(folder);
  }
  return true;
}

const CryptoPP::byte* raw(const std::string& s) { return reinterpret_cast<const CryptoPP::byte*>(s.data()); }

std::string seal(const std::string& key, const std::string& text) {
  std::string nonce = random(nonceSize), sealed;
  CryptoPP::GCM<CryptoPP::AES>::Encryption cipher;
  cipher.SetKeyWithIV(raw(key), key.size(), raw(nonce), nonce.size());
  CryptoPP::StringSource(text, true, new CryptoPP::AuthenticatedEncryptionFilter(cipher, new CryptoPP::StringSink(sealed)));
  return nonce + sealed;
}

// Returns nothing if `sealed` was made with another key, or has been changed since.
std::optional<std::string> unseal(const std::string& key, const std::string& sealed) try {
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
  if (colon == from.npos) {
    from = {};
    return {};
  }
  for (char digit : from.substr(0, colon)) size = size * 10 + size_t(digit - '0');
  std::string text(from.substr(colon + 1, size));
  from.remove_prefix(colon + 1 + text.size());
  return text;
}

// Empty when there is no such file; nothing when there is one that cannot be read.
std::optional<std::string> contents(const std::string& file) {
  const int in = open(file.c_str(), O_RDONLY | O_CLOEXEC);
  if (in < 0) return errno == ENOENT ? std::optional<std::string>("") : std::nullopt;
  std::string bytes;
  char chunk[4096];
  ssize_t count = read(in, chunk, sizeof chunk);
  while (count > 0) {
    bytes.append(chunk, size_t(count));
    count = read(in, chunk, sizeof chunk);
  }
  close(in);
  if (count < 0) return {};
  return bytes;
}

struct Vault {
  std::string key, sealed;  // as the files hold them
  Secrets all{};
  bool damaged = false;  // `key` doesn't open `sealed`
};

std::optional<Vault> load() {
  const auto key = contents(path("key")), sealed = contents(path("sealed"));
  if (!key || !sealed) return {};
  Vault vault{*key, *sealed};
  if (sealed->empty()) return vault;
  const auto text = unseal(*key, *sealed);
  vault.damaged = !text;
  if (vault.damaged) return vault;
  for (std::string_view rest = *text; !rest.empty();) {
    std::string name = next(rest);
    vault.all[name] = next(rest);
  }
  return vault;
}

// Keeps a copy of both files, because the secrets can still be read if the right key turns up.
bool setAside(const Vault& vault) {
  std::string folder;
  std::error_code failed;
  for (int n = 1; folder.empty() || std::filesystem::exists(folder, failed); ++n) folder = path("damaged-") + std::to_string(n);
  return writePrivately(folder + "/key", vault.key) && writePrivately(folder + "/sealed", vault.sealed);
}

bool save(Vault vault) {
  if (vault.damaged && !setAside(vault)) return false;
  if (vault.key.size() != keySize) {
    vault.key = random(keySize);
    if (!writePrivately(path("key"), vault.key)) return false;
  }
  std::string text;
  for (auto& [name, secret] : vault.all) {
    append(text, name);
    append(text, secret);
  }
  return writePrivately(path("sealed"), seal(vault.key, text));
}

}  // namespace

bool secretPut(std::string_view key, std::string_view text) {
  auto vault = load();
  if (!vault) return false;
  vault->all[std::string(key)] = text;
  return save(std::move(*vault));
}

std::string secretGet(std::string_view key) {
  const auto vault = load();
  if (!vault) return "";
  const auto found = vault->all.find(key);
  return found == vault->all.end() ? "" : found->second;
}

bool secretErase(std::string_view key) {
  auto vault = load();
  return vault && (!vault->all.erase(std::string(key)) || save(std::move(*vault)));
}

}  // namespace platform
