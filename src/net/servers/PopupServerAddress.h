#pragma once

#include <functional>
#include <optional>
#include <string>
#include <string_view>
#include <utility>

#include "ui/popups/PopupBase.h"

class MyTextField;

// A game server's address, typed by hand.
class PopupServerAddress : public PopupBase {
 public:
  void onConnect(std::function<void(const std::string& host, int port)> fn) { connect_ = std::move(fn); }
  static std::optional<std::pair<std::string, int>> read(std::string_view typed);  // none if it is no address

 protected:
  void build() override;

 private:
  std::function<void(const std::string&, int)> connect_;
  MyTextField* field_ = nullptr;
};
