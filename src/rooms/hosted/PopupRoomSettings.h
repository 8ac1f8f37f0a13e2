// The editor of a room's settings, or of a custom match's: pages of rows behind tabs.
#pragma once

#include <map>
#include <optional>

#include "Api.h"
#include "RoomRules.h"
#include "ui/popups/PopupBase.h"

class ButtonImageWithText;
class MyTextField;
class OptionRow;

class PopupRoomSettings : public PopupBase {
 public:
  void setUp(RoomSettingsMode wanted);

 private:
  struct Tab {
    ButtonImageWithText* button;
    Node* rows;
  };

  void build() override;
  void load();
  void addPages();
  void addActionButton();
  void showPage(size_t shown);

  void fillGeneral(Node* page);
  void fillBot(Node* page);
  void fillMatch(Node* page);
  void fillBall(Node* page);
  void fillPowers(Node* page);
  void fillRules(Node* page);
  void fillCharacters(Node* page);
  void addPowerIcons(Node* page);

  Vec2 nextRowPlace();
  void row(Node* in, const char* title, Option& option, Fn onChange = {});
  MyTextField* fieldRow(Node* in, const char* title, const std::string& text, int maxLength);
  void showValues();  // after one option has moved others

  void submit();
  void play();

  RoomSettingsMode mode = RoomSettingsMode::create;
  bool readOnly = false;
  std::optional<RoomRules> settings;
  std::vector<Tab> tabs;
  std::map<const Option*, OptionRow*> optionRows_;
  int rowsOnPage_ = 0;
  MyTextField* nameField = nullptr;
  MyTextField* passwordField = nullptr;
};
