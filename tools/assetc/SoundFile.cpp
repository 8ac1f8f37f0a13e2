#include "SoundFile.h"

#include <sndfile.h>

#include <algorithm>
#include <memory>
#include <stdexcept>

namespace {

struct Bytes {
  std::string content;
  size_t at = 0;
};

Bytes& of(void* bytes) { return *static_cast<Bytes*>(bytes); }

SF_VIRTUAL_IO kInMemory{
    .get_filelen = [](void* b) { return static_cast<sf_count_t>(of(b).content.size()); },
    .seek =
        [](sf_count_t by, int whence, void* b) {
          const size_t from = whence == SEEK_SET ? 0 : whence == SEEK_CUR ? of(b).at : of(b).content.size();
          return static_cast<sf_count_t>(of(b).at = from + static_cast<size_t>(by));
        },
    .read =
        [](void* to, sf_count_t count, void* b) {
          const size_t got =
              of(b).content.copy(static_cast<char*>(to), static_cast<size_t>(count), std::min(of(b).at, of(b).content.size()));
          of(b).at += got;
          return static_cast<sf_count_t>(got);
        },
    .write =
        [](const void* from, sf_count_t count, void* b) {
          auto& [content, at] = of(b);
          const auto size = static_cast<size_t>(count);
          content.resize(std::max(content.size(), at + size));
          content.replace(at, size, static_cast<const char*>(from), size);
          at += size;
          return count;
        },
    .tell = [](void* b) { return static_cast<sf_count_t>(of(b).at); },
};

using File = std::unique_ptr<SNDFILE, decltype(&sf_close)>;

File open(Bytes& bytes, int mode, SF_INFO& info) {
  File file(sf_open_virtual(&kInMemory, mode, &info, &bytes), sf_close);
  if (!file) throw std::runtime_error(sf_strerror(nullptr));
  return file;
}

std::string written(const std::vector<Samples>& channels, int format) {
  const size_t count = channels[0].size();
  std::vector<float> frames;
  for (size_t i = 0; i < count; ++i)
    for (const auto& channel : channels) frames.push_back(channel[i]);
  SF_INFO info{
      .frames = 0, .samplerate = kRate, .channels = static_cast<int>(channels.size()), .format = format, .sections = 0, .seekable = 0};
  Bytes bytes{};
  {
    const auto file = open(bytes, SFM_WRITE, info);
    double quality = .35;
    sf_command(file.get(), SFC_SET_VBR_ENCODING_QUALITY, &quality, sizeof quality);
    constexpr size_t kAtOnce = 1 << 15;  // more overflow the stack of the encoder
    for (size_t at = 0; at < frames.size(); at += kAtOnce)
      sf_write_float(file.get(), &frames[at], static_cast<sf_count_t>(std::min(kAtOnce, frames.size() - at)));
  }
  return std::move(bytes.content);
}

}  // namespace

std::string wav(const std::vector<Samples>& channels) { return written(channels, SF_FORMAT_WAV | SF_FORMAT_PCM_16); }
std::string ogg(const std::vector<Samples>& channels) { return written(channels, SF_FORMAT_OGG | SF_FORMAT_VORBIS); }

std::vector<Samples> readSound(std::string content) {
  Bytes bytes{std::move(content)};
  SF_INFO info{};
  const auto file = open(bytes, SFM_READ, info);
  std::vector<float> frames(static_cast<size_t>(info.frames * info.channels));
  sf_read_float(file.get(), frames.data(), static_cast<sf_count_t>(frames.size()));
  std::vector<Samples> channels(static_cast<size_t>(info.channels));
  for (size_t i = 0; i < frames.size(); ++i) channels[i % channels.size()].push_back(frames[i]);
  return channels;
}
