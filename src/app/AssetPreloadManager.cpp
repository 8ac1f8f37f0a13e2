#include "AssetPreloadManager.h"

#include "core/Words.h"
#include "engine/Audio.h"

struct AssetPreloadManager::List {
  std::vector<std::string> files;  // the next one last
  std::function<void()> done;
  Alive::Token page;
};

namespace {

bool isSound(const std::string& file) { return file.find(".wav") != std::string::npos || file.find(".mp3") != std::string::npos; }

void addNumbered(std::vector<std::string>& files, const char* format, int first, int last) {
  for (int i = first; i <= last; ++i) files.push_back(sformat(format, i));
}

}  // namespace

AssetPreloadManager* AssetPreloadManager::getInstance() {
  static auto* instance = new AssetPreloadManager;
  return instance;
}

void AssetPreloadManager::preloadAssets(const std::vector<std::string>& files, std::function<void()> done) {
  std::vector<std::string> sounds, pictures;
  for (const auto& file : files) (isSound(file) ? sounds : pictures).push_back(file);
  running_ = std::make_shared<List>(List{{}, std::move(done), engine::page()->alive});
  for (size_t i = 0; i < std::max(sounds.size(), pictures.size()); ++i) {
    if (i < pictures.size()) running_->files.push_back(pictures[i]);
    if (i < sounds.size()) running_->files.push_back(sounds[i]);
  }
  next(running_);
}

void AssetPreloadManager::next(std::shared_ptr<List> list) {
  if (list != running_) return;
  if (!list->page) {
    running_ = nullptr;
    return;
  }
  while (!list->files.empty() && loadedSounds_.contains(list->files.back())) list->files.pop_back();
  if (list->files.empty()) {
    running_ = nullptr;
    return engine::fire(list->done);
  }
  std::string file = std::move(list->files.back());
  list->files.pop_back();
  if (!isSound(file)) {
    return engine::loadTexture(file, [this, list](engine::TextureRef picture) {
      if (picture) pictures_.push_back(std::move(picture));
      next(list);
    });
  }
  engine::preloadSound(file, [this, list, file](bool) {
    loadedSounds_.insert(file);  // a broken one is not tried again
    next(list);
  });
}

void AssetPreloadManager::preloadGameAssets(bool bombBall, std::function<void()> done) {
  std::vector<std::string> files{
      "start.wav",           "player/freeze/freeze.wav", "player/freeze/crack.wav", "player/refree-whistle.wav", "player/item-normal.wav",
      "player/item-red.wav", "player/item-green.wav"};
  addNumbered(files, "gol-yedi-%i.wav", 1, 2);
  addNumbered(files, "goal%i.wav", 1, 6);
  addNumbered(files, "score%i.wav", 1, 4);
  addNumbered(files, "post%i.wav", 1, 3);
  addNumbered(files, "bounce%i.wav", 1, 3);
  addNumbered(files, "kick%i.wav", 1, 8);
  addNumbered(files, "hit%i.wav", 1, 4);
  addNumbered(files, "player/freeze/break-hit-%i.wav", 0, 5);
  if (bombBall) files.insert(files.end(), {"bombBlink.wav", "explosion.wav"});
  preloadAssets(files, std::move(done));
}

void AssetPreloadManager::preloadTutorialAssets(std::function<void()> done) {
  std::vector<std::string> files{"new/sfx_ball_hit_goalpost_metal_01.wav", "new/sfx_ball_hit_goalpost_metal_02.wav",
                                 "new/sfx_small_goal_activate.wav", "new/sfx_smiley_sent.wav"};
  for (int i = 1; i <= 6; ++i)
    for (const char* format : {"new/sfx_ball_hit_0%i.wav", "new/sfx_head_hit_0%i.wav", "new/sfx_jump_sound_0%i.wav"})
      files.push_back(sformat(format, i));
  addNumbered(files, "new/sfx_kicking_opponent%i.wav", 1, 2);
  addNumbered(files, "new/sfx_jump_landing_sound_grass_0%i.wav", 1, 4);
  preloadAssets(files, std::move(done));
}

void AssetPreloadManager::preloadImportantAssets(std::function<void()> done) {
  preloadAssets({"new/sfx_energy_bar_shrink_before_match.wav", "new/sfx_popup_opening_v3.wav", "new/sfx_you_did_something_correct.wav"},
                std::move(done));
}
