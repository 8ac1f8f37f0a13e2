// Where the picture of an item lies: the basic ones among all other pictures, the rest in a folder of their own.
#include <set>

#include "QXAssetManager.h"
#include "core/Delegate.h"
#include "core/Words.h"
#include "engine/Files.h"
#include "rooms/cups/Api.h"

namespace {

std::set<std::string> listPackagedTextures() {
  std::set<std::string> paths;
  for (auto [folder, last] : {std::pair{"head", 30}, {"krampon", 12}, {"yaka", 12}})
    for (int id = 0; id <= last; ++id) paths.insert(sformat("player/%s/%i.png", folder, id));
  return paths;
}

std::string getApkTextureFile(const std::string& path) {
  constexpr std::string_view folder = "player/";
  if (!path.starts_with(folder)) return "";
  const std::string file = (delegate()->isHD() ? "zebitems/player-hd/" : "zebitems/player-sd/") + path.substr(folder.size());

  static std::map<std::string, bool> exists;
  const auto [known, first] = exists.try_emplace(file);
  if (first) known->second = !engine::findFile(file).empty();
  return known->second ? file : "";
}

}  // namespace

std::string QXAssetManager::getActorTextureFileFromCache(const std::string& path) {
  static const std::set<std::string> packagedTextures = listPackagedTextures();
  if (packagedTextures.contains(path)) return path;
  if (std::string file = getApkTextureFile(path); !file.empty()) return file;
  if (!isCupLadderOpen()) textureMissing = true;
  return "nothing.png";
}
