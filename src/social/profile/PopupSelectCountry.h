// Lets the player pick a continent, and then one of its flags. The choice is passed to `selected`, and not stored here.
#pragma once

#include "core/Words.h"
#include "ui/popups/PopupBase.h"

class ButtonImage;
class CustomScrollNode;

struct Country {
  std::string code;
  std::string native;
};
std::vector<Country> countriesOf(const std::string& continentName);

class PopupSelectCountry : public PopupBase {
 public:
  using Selected = std::function<void(const std::string& code)>;
  void setUp(bool mayClose, Selected selected);

 private:
  void build() override;
  void step(float dt) override;
  void addContinent(int index, const std::string& name);
  void startTransition(const std::string& continentName);
  void showFlags(const std::string& continentName);
  void addFlag(Node* line, int index, const Country& country);
  void askToConfirm(const Country& country);
  void goBack();

  bool closable = false;
  bool flagsShown = false;
  Selected selectCallback;
  ButtonImage* closeButton = nullptr;
  CustomScrollNode* list_ = nullptr;
  Node* textContainer = nullptr;
  std::vector<ButtonImage*> continentButtons;
};
