#pragma once

#include <optional>
#include <string>
#include <string_view>
#include <vector>

// How messages travel over TCP, in both directions: command id, payload type, payload length, payload.

enum PayloadType : short { RawPayload = 1, JsonPayload = 3, SecretPayload = 4 };

void writeFrame(std::string& out, int id, short type, std::string_view payload);

// Cuts the received stream into frames.
class StreamReader {
 public:
  static constexpr int longest = 16 << 20;
  void append(std::string_view bytes) { buffer.append(bytes); }
  bool next(int& id, short& type, std::vector<char>& payload);  // false: the next frame is not complete
  bool broken() const { return broken_; }                       // an impossible length: no frame will follow

 private:
  std::string buffer;
  size_t taken_ = 0;  // of `buffer`, by earlier calls
  bool broken_ = false;
};

// Secret payloads: AES-128-CBC behind a fresh initialisation vector. Nothing when the key or the payload is no good.
std::optional<std::string> encrypted(std::string_view text, std::string_view key);
std::optional<std::string> decrypted(std::string_view payload, std::string_view key);
