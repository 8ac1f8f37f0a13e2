#include "Texture.h"

#include <cstdio>
#include <fstream>
#include <map>
#include <set>
#include <sstream>

#include "App.h"
#include "Files.h"
#include "GlTexture.h"
#include "Image.h"
#include "Workers.h"

namespace engine {
namespace {

float scale = 1;

std::string readAll(const std::string& path) {
  std::ostringstream all;
  all << std::ifstream(path, std::ios::binary).rdbuf();
  return std::move(all).str();
}

void report(const std::string& name) {
  static auto& told = *new std::set<std::string>;
  if (told.insert(name).second) fprintf(stderr, "No picture: %s\n", name.c_str());
}

class Picture : public GlTexture {
 public:
  Picture(PictureSize size, std::string path)
      : GlTexture(size.w, size.h, Vec2{float(size.w), float(size.h)} / scale), path_(std::move(path)) {}
  explicit Picture(Image image) : Picture({image.w, image.h}, {}) { take(std::move(image)); }

  bool decoded() const { return decoded_; }
  const std::string& path() const { return path_; }
  void take(Image image) {
    if (decoded_) return;
    decoded_ = true;
    opaque_ = image.opaque;
    image_ = std::move(image);
    if (image_) return;
    report(path_);
    image_.rgba.resize(size_t(pixelSize().x * pixelSize().y) * 4);  // nothing to be seen
  }
  bool opaque() override {
    decode();
    return opaque_;
  }

 private:
  void decode() {
    if (!decoded_) take(decodePicture(readAll(path_)));
  }
  void fill(bool fresh) override {
    if (!fresh) return;
    decode();
    create(image_.rgba.data());
    image_ = {};
  }

  std::string path_;
  Image image_{};
  bool decoded_ = false, opaque_ = false;
};
using PictureRef = std::shared_ptr<Picture>;

// Never freed: at the end of the program there may be no graphics context left to free them in.
std::map<std::string, PictureRef>& known() {
  static auto& pictures = *new std::map<std::string, PictureRef>;
  return pictures;
}

PictureRef find(const std::string& name) {
  const std::string path = findFile(name);
  PictureRef& picture = known()[path];
  if (picture) return picture;
  std::ifstream file(path, std::ios::binary);
  if (auto size = pictureSize(file)) return picture = std::make_shared<Picture>(*size, path);
  known().erase(path);
  report(name);
  return {};
}

// What waits for a thread stays here, so that nothing of it is freed over there.
struct Order {
  PictureRef picture;
  std::function<void(TextureRef)> done;
};
std::map<int, Order>& orders() {
  static auto& all = *new std::map<int, Order>;
  return all;
}

void deliver(int number, Image* decoded) {
  auto order = orders().extract(number);
  auto& [picture, done] = order.mapped();
  const bool good = picture && (picture->decoded() || (decoded && *decoded));
  if (decoded) picture->take(std::move(*decoded));
  fire(done, good ? picture : nullptr);
}

}  // namespace

TextureRef texture(std::string_view file) { return find(std::string(file)); }

TextureRef textureFromBytes(std::string_view bytes) {
  Image image = decodePicture(bytes);
  return image ? std::make_shared<Picture>(std::move(image)) : nullptr;
}

void loadTexture(std::string file, std::function<void(TextureRef)> done) {
  static int last = 0;
  const int number = ++last;
  const PictureRef picture = find(file);
  orders()[number] = {picture, std::move(done)};
  if (!picture || picture->decoded()) return post([number] { deliver(number, nullptr); });
  decoders().run([number, path = picture->path()] {
    auto image = std::make_shared<Image>(decodePicture(readAll(path)));
    post([number, image] { deliver(number, image.get()); });
  });
}

void dropUnusedTextures() {
  std::erase_if(known(), [](const auto& entry) { return entry.second.use_count() == 1; });
}

void pictureScale(float pixelsPerUnit) {
  scale = pixelsPerUnit;
  known().clear();
}

}  // namespace engine
