#include "Texture.h"

#include <fstream>
#include <map>

#include "App.h"
#include "Files.h"
#include "engine/draw/GlTexture.h"
#include "engine/draw/Image.h"
#include "engine/files/Missing.h"
#include "engine/loop/Workers.h"

namespace engine {
namespace {

float density = 1;

class Picture : public GlTexture {
 public:
  Picture(PictureSize size, std::string name, std::string path)
      : GlTexture(size.w, size.h, Vec2{float(size.w), float(size.h)} / density), name_(std::move(name)), path_(std::move(path)) {}
  explicit Picture(Image image) : Picture({image.w, image.h}, {}, {}) { take(std::move(image)); }

  bool decoded() const { return decoded_; }
  bool broken() const { return broken_; }  // as far as it is known
  const std::string& path() const { return path_; }
  void take(Image image) {
    if (decoded_) return;
    decoded_ = true;
    opaque_ = image.opaque;
    image_ = std::move(image);
    broken_ = !image_;
    if (!broken_) return;
    reportMissing("picture", name_);
    image_.rgba.resize(size_t(pixelSize().x * pixelSize().y) * 4);  // nothing to be seen
  }
  bool opaque() override {
    decode();
    return opaque_;
  }

 private:
  void decode() {
    if (!decoded_) take(decodePicture(readPath(path_)));
  }
  void fill(bool fresh) override {
    if (!fresh) return;
    decode();
    create(image_.rgba.data());
    image_ = {};
  }

  std::string name_, path_;
  Image image_{};
  bool decoded_ = false, broken_ = false, opaque_ = false;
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
  if (!picture) {
    std::ifstream file(path, std::ios::binary);
    if (auto size = pictureSize(file)) picture = std::make_shared<Picture>(*size, name, path);
  }
  if (picture && !picture->broken()) return picture;
  reportMissing("picture", name);
  return {};
}

}  // namespace

TextureRef texture(std::string_view file) { return find(std::string(file)); }

TextureRef textureFromBytes(std::string_view bytes) {
  Image image = decodePicture(bytes);
  return image ? std::make_shared<Picture>(std::move(image)) : nullptr;
}

void loadTexture(std::string file, std::function<void(TextureRef)> done) {
  const PictureRef picture = find(file);
  if (!picture || picture->decoded()) return post([picture, done = std::move(done)] { fire(done, picture); });
  decoders().run([path = picture->path()] { return decodePicture(readPath(path)); },
                 [picture, done = std::move(done)](Image image) {
                   picture->take(std::move(image));
                   fire(done, picture->broken() ? nullptr : picture);
                 });
}

void dropUnusedTextures() {
  std::erase_if(known(), [](const auto& entry) { return entry.second.use_count() <= 1; });
}

void pictureScale(float pixelsPerUnit) {
  density = pixelsPerUnit;
  known().clear();
}

}  // namespace engine
