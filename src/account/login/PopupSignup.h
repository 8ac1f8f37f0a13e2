#pragma once

#include <functional>
#include <string>

#include "ui/popups/PopupBase.h"

struct Reply;
class MyTextField;

// A new account: the player chooses a name, the server makes the rest.
class PopupSignup : public PopupBase {
 public:
  PopupSignup* setUp();
  void onSignup(std::function<void(PopupSignup*)> callback) { signupCallback = std::move(callback); }
  void submit(const std::string& name);

  std::string username, password;  // the server's, once it has signed the player up

 protected:
  void build() override;

 private:
  void answered(const Reply& reply);

  MyTextField* nameField = nullptr;
  std::function<void(PopupSignup*)> signupCallback;
};
