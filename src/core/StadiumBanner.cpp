// The picture on the stadium's advertising boards.
#include <algorithm>

#include "Delegate.h"
#include "GameManager.h"
#include "LocalizationManager.h"

namespace {
bool requested = false;
engine::TextureRef banner;
}  // namespace

void GameManager::loadBannerTextureFromUrl() { requested = true; }

void GameManager::checkRenderBannerTexture() {
  if (banner || !std::exchange(requested, false)) return;
  const std::string language = LocalizationManager::getInstance()->turkish ? "tr" : "en";
  banner = engine::texture("ad/tribun-" + language + (delegate()->isHD() ? "-hd.png" : ".png"));
  if (banner && std::min(banner->pixelSize().x, banner->pixelSize().y) < 10) banner = nullptr;
}

engine::TextureRef GameManager::bannerTexture() { return banner; }
