#pragma once

#include <string>

#include "core/Words.h"
#include "ui/popups/PopupBase.h"

class MyTextField;

// Shows the account, with the ways to a new password and out of it.
class PopupLogout : public PopupBase {
 private:
  void build() override;
  void addRow(float y, std::string caption, std::string value);
  void addAction(float x, std::string words, Fn tap);
  void askForPassword();
};

// Lets only those log out who could log in again.
class PopupLogoutEnterPassword : public PopupBase {
 private:
  void build() override;
  void submit(const std::string& password);

  MyTextField* field_ = nullptr;
};
