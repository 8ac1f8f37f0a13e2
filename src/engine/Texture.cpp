#include "Texture.h"

#include <malloc.h>

#include <map>
#include <mutex>

#include "App.h"
#include "Files.h"
#include "engine/draw/GlTexture.h"
#include "engine/draw/Image.h"
#include "engine/files/Missing.h"
#include "engine/loop/Workers.h"

namespace engine {
namespace {

float density = 1;
bool decodesAhead = false;

// Gives memory back, because the heap of each thread keeps room for the largest pictures that it has ever held.
void releaseFreeMemory() {
#ifdef __GLIBC__
  constexpr int kilobyte = 1024;
  mallopt(M_MMAP_THRESHOLD, 512 * kilobyte);       // larger blocks go back to the system as soon as they are freed
  mallopt(M_TRIM_THRESHOLD, 8 * 1024 * kilobyte);  // a software renderer takes and frees several megabytes in every frame
  malloc_trim(0);
#endif
}

// A file that is decoded once, by the first thread that gets to it. Any other waits for that one.
class Decoding {
 public:
  explicit Decoding(std::string path) : path_(std::move(path)) {}
  Image& image() {
    std::call_once(once_, [this] { image_ = readPicture(path_); });
    return image_;
  }

 private:
  std::string path_;
  std::once_flag once_{};
  Image image_{};
};

class Picture : public StillTexture {
 public:
  Picture(PictureSize size, std::string name, std::string path) : Picture(size) {
    name_ = std::move(name);
    decoding_ = std::make_shared<Decoding>(std::move(path));
  }
  explicit Picture(Image image) : Picture(PictureSize{image.w, image.h}) { take(std::move(image)); }

  bool broken() const { return broken_; }  // as far as it is known
  void decode() {
    if (const auto decoding = std::exchange(decoding_, nullptr)) take(std::move(decoding->image()));
  }
  std::function<void()> decodingJob() const {  // for any thread; nothing to do once the picture is decoded or gone
    return [wanted = std::weak_ptr(decoding_)] {
      if (const auto decoding = wanted.lock()) decoding->image();
    };
  }
  bool opaque() override {
    decode();
    return opaque_;
  }

 private:
  explicit Picture(PictureSize size) : StillTexture(size.w, size.h, Vec2{float(size.w), float(size.h)} / density) {}
  void take(Image image) {
    broken_ = !image || Vec2{float(image.w), float(image.h)} != pixelSize();  // the file may be another by now
    if (broken_) {
      reportMissing("picture", name_);
      image = {};
      image.rgba.resize(size_t(pixelSize().x * pixelSize().y) * 4);  // a transparent picture
    }
    opaque_ = image.opaque;
    image_ = std::move(image);
  }
  void fill(bool fresh) override {
    if (!fresh) return;
    decode();
    create(std::exchange(image_, {}).rgba);
  }

  std::string name_{};
  std::shared_ptr<Decoding> decoding_{};  // null = done
  Image image_{};
  bool broken_ = false, opaque_ = false;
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
    if (auto size = pictureSize(path)) picture = std::make_shared<Picture>(*size, name, path);
    if (picture && decodesAhead) decoders().add(picture->decodingJob());
  }
  if (picture && !picture->broken()) return picture;
  reportMissing("picture", name);
  return {};
}

}  // namespace

TextureRef texture(std::string_view file) { return find(std::string(file)); }

void loadTexture(std::string file, std::function<void(TextureRef)> done) {
  const PictureRef picture = find(file);
  if (!picture) return post([done = std::move(done)] { fire(done, nullptr); });
  decoders().run(picture->decodingJob(), [picture, done = std::move(done)] {
    picture->decode();
    fire(done, picture->broken() ? nullptr : picture);
  });
}

void textureFromBytes(std::string bytes, std::function<void(TextureRef)> done) {
  decoders().run([bytes = std::move(bytes)] { return decodePicture(bytes); },
                 [done = std::move(done)](Image image) { fire(done, image ? std::make_shared<Picture>(std::move(image)) : nullptr); });
}

void decodeAhead(bool on) { decodesAhead = on; }

void dropUnusedTextures() {
  std::erase_if(known(), [](const auto& entry) { return entry.second.use_count() <= 1; });
  if (decodesAhead) decoders().add(releaseFreeMemory);
}

void pictureScale(float pixelsPerUnit) {
  density = pixelsPerUnit;
  known().clear();
}

}  // namespace engine
