#pragma once

#include <optional>
#include <string>

#include "core/Busy.h"
#include "ui/popups/PopupBase.h"

struct Reply;
class MyTextField;

// For players who have an account already.
class PopupLogin : public PopupBase {
 public:
  PopupLogin* setUp() { return this; }
  static bool isActive() { return bool(active); }
  void submit(std::string username, std::string password);

 protected:
  void build() override;

 private:
  MyTextField* addField(float y, std::string hint);
  void logIn();
  void answered(const Reply& reply);

  static inline engine::Weak<PopupLogin> active{};
  std::string username, password;  // of the present attempt
  std::optional<Busy> connecting_{};
  MyTextField *usernameField = nullptr, *passwordField = nullptr;
};
