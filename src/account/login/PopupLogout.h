#pragma once

#include <string>

#include "core/Words.h"
#include "ui/popups/PopupBase.h"

class MyTextField;

// Shows the account, with buttons for a new password and for logging out.
class PopupLogout : public PopupBase {
 private:
  void build() override;
  void addRow(float y, std::string caption, std::string value);
  void addAction(float x, std::string words, Fn tap);
  void askForPassword();
};

// Asks for the password before logging out, so that the player can log in again.
class PopupLogoutEnterPassword : public PopupBase {
 private:
  void build() override;
  void submit(const std::string& password);

  MyTextField* field_ = nullptr;
};
