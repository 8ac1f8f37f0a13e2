#pragma once

#include "core/Words.h"
#include "engine/Canvas.h"
#include "ui/popups/PopupBase.h"

// Takes a picture of the page, lets it drop in like a photo, and offers to share it.
class PopupScreenshot : public PopupBase {
 public:
  enum Network { facebook = 1, twitter = 2 };  // as the activity knows them

  PopupScreenshot* setUp();  // takes the picture, and opens
  void shareScreenshot(int kind);

 private:
  void build() override;
  void capture();
  void closeByBackKey();
  Node* addShareButton(float x, const char* picture, std::string words, const char* event, Network network);
  void addPhoto();
  void slideIn();

  Ref<engine::Canvas> texture;
  Node *facebookButton = nullptr, *twitterButton = nullptr, *photoHolder = nullptr;
};
