#pragma once

#include <functional>
#include <memory>
#include <set>
#include <string>
#include <vector>

#include "engine/Texture.h"

// Loads a list of sounds and pictures one after the other, and calls back when it is done, unless the page has changed.
class AssetPreloadManager {
 public:
  static AssetPreloadManager* getInstance();
  void preloadAssets(const std::vector<std::string>& files, std::function<void()> done);
  void preloadGameAssets(bool bombBall, std::function<void()> done);
  void preloadTutorialAssets(std::function<void()> done);
  void preloadImportantAssets(std::function<void()> done);
  void releasePictures() { pictures_.clear(); }  // once the page that needed them is gone

 private:
  struct List;
  void next(std::shared_ptr<List> list);
  std::shared_ptr<List> running_;
  std::set<std::string> loadedSounds_;
  std::vector<engine::TextureRef> pictures_;
};
