// The picture on the stadium's advertising boards.
#include "Delegate.h"
#include "GameManager.h"
#include "LocalizationManager.h"
#include "engine/Files.h"

namespace {

bool requested = false;
std::string bytes;
engine::TextureRef banner;

void readBanner() {
  const std::string language = LocalizationManager::getInstance()->turkish ? "tr" : "en";
  bytes = engine::readFile("ad/tribun-" + language + (delegate()->isHD() ? "-hd.png" : ".png"));
}

}  // namespace

void GameManager::loadBannerTextureFromUrl() {
  if (banner) return;
  requested = true;
  readBanner();
}

void GameManager::checkRenderBannerTexture() {
  if (banner || !std::exchange(requested, false)) return;
  banner = engine::textureFromBytes(std::exchange(bytes, {}));
  if (banner && std::min(banner->pixelSize().x, banner->pixelSize().y) < 10) banner = nullptr;
}

engine::TextureRef GameManager::bannerTexture() { return banner; }
