// A campaign's picture in a frame. It stays empty under the loading overlay until the picture is there, and closes if none comes.
#pragma once

#include <optional>

#include "Api.h"
#include "core/Busy.h"
#include "engine/Clock.h"
#include "ui/popups/PopupBase.h"

class PopupShowCampaign : public PopupBase {
 public:
  PopupShowCampaign* setUp(bool join, std::string picture, CampaignMode mode);

 private:
  void build() override;
  void takeReward();
  void loadImageFromURL();
  void createCampaignViewFromTexture(engine::TextureRef texture);
  void addSponsorButton();
  void addEventInfo(Rect frame);
  Node* addEventButton();
  bool isReward() const { return mode_ > CampaignMode::sponsor; }

  bool join_ = false;
  std::string picture_;
  CampaignMode mode_ = CampaignMode::plain;
  engine::Timer patience_;
  std::optional<Busy> overlay_{};  // until the picture is there
};
