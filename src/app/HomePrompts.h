#pragma once

#include <functional>

// Who may greet the player on the home page. Each shows itself if it has a reason, and says whether it did.
struct HomePrompts {
  using Prompt = std::function<bool()>;
  Prompt offer;
  Prompt bundleOffer;
  Prompt wheelWillOpen;  // by itself
  Prompt specialBundle;
  Prompt campaign;
  Prompt nativeAd;

  // True when something is shown. `popupShown` says whether the last visit began with a popup, and is set for the next one.
  bool show(bool& popupShown) const;
};
