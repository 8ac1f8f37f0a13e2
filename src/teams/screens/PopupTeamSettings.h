// Where the captain changes crest, slogan, required fans and join approval, and saves them in one go.
#pragma once

#include "teams/service/Records.h"
#include "ui/popups/PopupBase.h"

class ButtonImage;
class ButtonImageWithText;
class GenericTextField;

class PopupTeamSettings : public OnlyPopup<PopupTeamSettings> {
 private:
  void build() override;
  void createSettingsNode(Rect panel);
  void addLogo(Node* in);
  Node* addRow(Node* in, int index, std::string caption);
  void addName(Node* row);
  void addSlogan(Node* row);
  void addRequiredFans(Node* row);
  void addJoinApproval(Node* row);
  void showJoinApproval();
  void changed();
  void save();

  Team team_;  // before the changes
  int logo_ = 1;
  int fansStep_ = 0;
  bool joinApproval_ = false;
  float rowWidth_ = 0;
  GenericTextField* sloganField_ = nullptr;
  ButtonImage* toggle_ = nullptr;
  ButtonImageWithText* disabledWord_ = nullptr;
  ButtonImageWithText* enabledWord_ = nullptr;
  ButtonImageWithText* saveButton_ = nullptr;
};
