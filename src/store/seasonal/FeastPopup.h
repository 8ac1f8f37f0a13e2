// A feast's bundle, which is sold once: it comes in piece by piece, then its old price makes way for the real one.
#pragma once

#include <string>
#include <vector>

#include "store/offers/OfferStage.h"
#include "ui/popups/PopupBase.h"

struct FeastOffer {
  std::string product;
  std::string congratulation;  // translated
  std::string folder;          // of the pictures
  float height = 0;            // of the background

  // Where the prices are on the background, as fractions of its height, and their font sizes.
  float oldPriceFrom = 0;
  float oldPriceTo = 0;
  float priceAt = 0;
  float oldPriceSize = 0;
  float priceSize = 0;
};

class FeastPopup : public OnlyPopup<FeastPopup> {
 public:
  static double secondsLeft();  // of the feast
  static bool isDue();          // all feast popups share the time of the next one

 protected:
  explicit FeastPopup(FeastOffer offer) : offer_(std::move(offer)) {}
  virtual void addBundle() = 0;  // on the background: title, description, and the tiles, which sell it when tapped
  void purchase();

  std::string picture(const std::string& name) const { return offer_.folder + name; }
  Vec2 at(float x, float y) const { return {x * panel_.w, y * panel_.h}; }  // fractions of the background's size

  Rect panel_{};
  float scale_ = 1;  // of the background, and so of all that is drawn for it
  Sprite* title_ = nullptr;
  Label* description_ = nullptr;
  std::vector<Node*> tiles_{};  // in the order in which they come
  std::vector<Node*> plusSigns_{};
  std::vector<Node*> breathing_{};

 private:
  void build() final;
  void addPrices();
  void openingAnimation();
  void priceAnimation();
  void showButtons();

  const FeastOffer offer_;
  Node* former_ = nullptr;  // the old price and the line through it
  Label* formerPrice_ = nullptr;
  Sprite* line_ = nullptr;
  Node* price_ = nullptr;
  stage::Buttons buttons_{};
};

int feastOutfit(const std::string& product);  // the id of the outfit in this bundle; 0 if the product is no feast's bundle
