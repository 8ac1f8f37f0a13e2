// The paper on which a team is founded: crest, name, slogan, signature. A hand points at the first that is missing.
#pragma once

#include <optional>

#include "core/Busy.h"
#include "ui/popups/PopupBase.h"

class ButtonImage;
class ButtonImageWithText;
class GenericTextField;
class GuidingHand;
class PaintNode;

class PopupCreateTeam : public OnlyPopup<PopupCreateTeam> {
 public:
  void setUp();

 private:
  enum class Step { Logo, Name, Slogan, Signature, Ready };

  void build() override;
  void addLogoButton(Rect paper);
  GenericTextField* addField(float y, std::string hint, TextStyle style, Step step);
  void addSignPad();
  void takeLogo(int logo);
  Step currentStep() const;
  void checkStep();
  void askToClose();
  void askToCreate();
  void create(const std::string& name, const std::string& slogan);
  void showButtons(bool shown);
  void showApproval();

  int logoNumber_ = 0;  // none yet
  bool signatureDone_ = false;
  bool sent_ = false;
  std::optional<Busy> overlay_;
  Node* paperNode_ = nullptr;
  ButtonImage* logoButton_ = nullptr;
  Label* selectLogoLabel_ = nullptr;
  GenericTextField* nameField_ = nullptr;
  GenericTextField* sloganField_ = nullptr;
  PaintNode* signPad_ = nullptr;
  GuidingHand* hand_ = nullptr;
  ButtonImage* closeButton_ = nullptr;
  ButtonImageWithText* createButton_ = nullptr;
};
