// Three bags drop; the front one opens and fans out all that it may hold. A pressed thing shows large for a second.
#pragma once

#include "ui/ButtonImage.h"

class SurpriseBag : public Node {
 public:
  explicit SurpriseBag(const Sprite& background);
  static std::string picture(const std::string& name) { return "popup/specialbundle/" + name; }

 private:
  void bagFallAnimation();
  void bagOpenAnimation();
  void fanOut(int index);
  void zoom(ButtonImage* item);
  void unzoom();

  Vec2 panel_;
  float pictureScale_;
  Sprite* frontBag_ = nullptr;
  ButtonImage* zoomedItem_ = nullptr;
};
