#pragma once

#include <concepts>
#include <functional>
#include <optional>
#include <string>

#include "Frame.h"
#include "engine/Life.h"

// Who reads a frame: as JSON text, or as bytes.
struct SocketCallback {
  SocketCallback() = default;
  template <std::invocable<int, const char*> F>
  SocketCallback(F fn) : onJson(std::move(fn)) {}
  template <std::invocable<int, const char*, int> F>
  SocketCallback(F fn) : onBytes(std::move(fn)) {}
  std::function<void(int id, const char* text)> onJson{};
  std::function<void(int id, const char* data, int length)> onBytes{};
  explicit operator bool() const { return onJson || onBytes; }
};

// A request for a connection. If it has a `reply`, either that or `onSilence` is called, once, perhaps immediately. Neither is called if
// its owner or its group has gone.
struct SocketRequest {
  int id = 0;
  std::string body{};
  short type = JsonPayload;  // `SecretPayload`: gets encrypted on the way
  bool once = false;         // for what spends: a resume does not send it again, and it shares no reply
  bool joinLobby = false;    // joins first, where that is needed
  float limit = 30;          // seconds with a connection
  std::string group = "System";
  std::optional<engine::Alive::Token> owner{};
  SocketCallback reply{};
  std::function<void()> onSilence{};
};
