#pragma once

#include <optional>

#include "FacebookLogin.h"
#include "core/AudioManager.h"
#include "ui/popups/PopupBase.h"

// Offers gold for linking the account with Facebook, or to link it again.
class PopupFacebook : public PopupBase {
 public:
  void setUp(bool before, int gold);
  static void connectedToFacebook(bool ok, const FacebookLogin& login);

 private:
  void build() override;
  void addHeading();
  void addConnectButton();
  void connect();
  void linked(const Reply& reply);

  static inline engine::Weak<PopupFacebook> current{};
  int goldReward = 0;
  bool connectedBefore = false;
  std::optional<MusicHush> hush_;
};
