#include "Files.h"

#include <pwd.h>
#include <unistd.h>

#include <algorithm>
#include <cstdlib>
#include <filesystem>
#include <fstream>
#include <map>

#include "Switches.h"
#include "engine/loop/TestRig.h"

namespace engine {

namespace fs = std::filesystem;

namespace {

std::vector<std::string> folders{""};
std::map<std::string, std::string, std::less<>> packaged;  // paths of the files found in them so far, by name
fs::path saveRoot;

const fs::path& packagedRoot() {
  static const fs::path root = [] {
    std::error_code failed;
    return fs::read_symlink("/proc/self/exe", failed).parent_path() / "assets";
  }();
  return root;
}

// If HOME is missing, as in some services, or relative, asks the system. Else the data would end up wherever the game is started.
fs::path home() {
  const char* told = std::getenv("HOME");
  if (told && *told == '/') return told;
  const passwd* user = getpwuid(getuid());
  return user ? user->pw_dir : "/";
}

fs::path userFolder() {
  if (const auto chosen = launchOption("data"); !chosen.empty()) return chosen;
  const char* data = std::getenv("XDG_DATA_HOME");
  if (data && *data == '/') return fs::path(data) / "online-brisko";
  return home() / ".local/share/online-brisko";
}

const fs::path& savePath() {
  if (saveRoot.empty()) saveFolder(userFolder());
  return saveRoot;
}

// Names may come from a server: none of them leads out of the folder that it is meant for.
bool staysInside(const fs::path& name) {
  return name.has_filename() && !name.is_absolute() && name.native().find('\0') == std::string::npos &&
         std::ranges::find(name, "..") == name.end();
}

std::string fileAt(const fs::path& path) {
  std::error_code failed;
  return fs::is_regular_file(path, failed) ? path.string() : "";
}

}  // namespace

void searchPaths(std::vector<std::string> list) {
  folders = std::move(list);
  packaged.clear();
}

std::string findFile(std::string_view name) {
  if (const auto known = packaged.find(name); known != packaged.end()) return known->second;
  if (!staysInside(name)) return {};
  for (const auto& folder : folders) {
    const std::string found = fileAt(packagedRoot() / folder / name);
    if (found.empty()) continue;
    packaged.emplace(name, found);
    return found;
  }
  return fileAt(savePath() / name);
}

std::string readFile(std::string_view name) { return readPath(findFile(name)); }

std::string readPath(const std::string& path) {
  std::error_code failed;
  const auto size = fs::file_size(path, failed);
  std::string bytes(failed ? 0 : size, '\0');
  std::ifstream in(path, std::ios::binary);
  in.read(bytes.data(), std::streamsize(bytes.size()));
  bytes.resize(size_t(in.gcount()));
  return bytes;
}

bool writeFile(std::string_view name, std::string_view bytes) {
  if (!staysInside(name)) return false;
  const auto path = savePath() / name;
  auto fresh = path;
  fresh += ".part";  // a reader finds the old file or the new one, never half of it
  std::error_code failed;
  fs::create_directories(path.parent_path(), failed);
  std::ofstream out(fresh, std::ios::binary);
  out.write(bytes.data(), std::streamsize(bytes.size()));
  out.close();
  if (out) fs::rename(fresh, path, failed);
  if (out && !failed) return true;
  fs::remove(fresh, failed);
  return false;
}

std::string saveFolder() { return savePath(); }

void saveFolder(std::string folder) {
  std::error_code failed;
  saveRoot = fs::absolute(folder, failed).lexically_normal();
  if (!saveRoot.has_filename()) saveRoot = saveRoot.parent_path();
  if (fs::create_directories(saveRoot, failed)) fs::permissions(saveRoot, fs::perms::owner_all, failed);
}

}  // namespace engine
