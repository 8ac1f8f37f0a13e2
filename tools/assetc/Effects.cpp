#include "Effects.h"

#include <algorithm>
#include <cmath>
#include <limits>

namespace {

constexpr float kFar = 1e12f;

// The distance transform by Felzenszwalb and Huttenlocher: finds for each place of a line whose parabola is the lowest there.
class Envelope {
 public:
  explicit Envelope(int longest) : height(longest), lowest(longest), owner_(longest), border_(longest + 1) {}

  void find(int count) {
    int last = 0;
    owner_[0] = 0, border_[0] = -kFar, border_[1] = kFar;
    for (int i = 1; i < count; ++i) {
      float at = meet(i, owner_[last]);
      while (last > 0 && at <= border_[last]) at = meet(i, owner_[--last]);
      owner_[++last] = i, border_[last] = at, border_[last + 1] = kFar;
    }
    for (int i = 0, k = 0; i < count; ++i) {
      while (border_[k + 1] < static_cast<float>(i)) ++k;
      lowest[i] = owner_[k];
    }
  }

  std::vector<float> height;
  std::vector<int> lowest;

 private:
  float meet(int a, int b) const {
    return (height[a] + static_cast<float>(a) * a - height[b] - static_cast<float>(b) * b) / (2.f * static_cast<float>(a - b));
  }

  std::vector<int> owner_;
  std::vector<float> border_;
};

// How far each pixel is from the painted shape. How much of the nearest pixel is covered tells where in it the edge runs.
std::vector<float> away(const std::vector<std::uint8_t>& alpha, int width, int height) {
  std::vector<int> row(alpha.size()), nearest(alpha.size());
  Envelope line(std::max(width, height));
  for (int x = 0; x < width; ++x) {
    for (int y = 0; y < height; ++y) line.height[y] = alpha[y * width + x] ? 0 : kFar;
    line.find(height);
    for (int y = 0; y < height; ++y) row[y * width + x] = line.lowest[y] * width + x;
  }
  for (int y = 0; y < height; ++y) {
    for (int x = 0; x < width; ++x) {
      const auto off = static_cast<float>(y - row[y * width + x] / width);
      line.height[x] = alpha[row[y * width + x]] ? off * off : kFar;
    }
    line.find(width);
    for (int x = 0; x < width; ++x) nearest[y * width + x] = row[y * width + line.lowest[x]];
  }
  // A neighbour may know a better covered pixel at the same distance.
  std::vector<float> distance(alpha.size(), kFar);
  for (int y = 0, i = 0; y < height; ++y)
    for (int x = 0; x < width; ++x, ++i)
      for (const int other : {i, x ? i - 1 : i, x + 1 < width ? i + 1 : i, y ? i - width : i, y + 1 < height ? i + width : i}) {
        const int from = nearest[other];
        const auto across = static_cast<float>(x - from % width), down = static_cast<float>(y - from / width);
        if (alpha[from])
          distance[i] = std::min(distance[i], std::sqrt(across * across + down * down) + .5f - static_cast<float>(alpha[from]) / 255);
      }
  return distance;
}

std::uint32_t faded(std::uint32_t rgb, float alpha) {
  const auto a = static_cast<std::uint32_t>(std::lround(std::clamp(alpha, 0.f, 1.f) * 255));
  std::uint32_t pixel = a << 24;
  for (int shift = 0; shift < 24; shift += 8) pixel |= ((rgb >> shift & 255) * a + 127) / 255 << shift;
  return pixel;
}

std::vector<std::uint8_t> alphas(const Image& image) {
  std::vector<std::uint8_t> all(image.pixels.size());
  std::ranges::transform(image.pixels, all.begin(), [](std::uint32_t p) { return static_cast<std::uint8_t>(p >> 24); });
  return all;
}

// Extends the shape downwards, so that its border gets a lip at the bottom.
void lower(std::vector<std::uint8_t>& alpha, int width, int height, int by) {
  const auto source = alpha;
  for (int y = 0; y < height; ++y)
    for (int x = 0; x < width; ++x)
      for (int up = 1; up <= std::min(by, y); ++up)
        alpha[static_cast<size_t>(y) * width + x] =
            std::max(alpha[static_cast<size_t>(y) * width + x], source[static_cast<size_t>(y - up) * width + x]);
}

// Whether the border is painted behind this pixel. It must fill the shape's soft edge, but not show through glass. A soft edge is
// thinner than the pixels next to it, and has empty ones near by.
bool needsBorder(const Image& layer, int x, int y) {
  int most = 0;
  bool empty = false;
  for (int dy = -2; dy <= 2; ++dy)
    for (int dx = -2; dx <= 2; ++dx) {
      const bool within = x + dx >= 0 && y + dy >= 0 && x + dx < layer.width && y + dy < layer.height;
      const int alpha = within ? layer.alpha(x + dx, y + dy) : 0;
      if (!alpha && std::abs(dx) < 2 && std::abs(dy) < 2) return true;
      empty |= !alpha;
      most = std::max(most, alpha);
    }
  return empty && layer.alpha(x, y) < most * 15 / 16;
}

void bevel(Image& layer, int depth) {
  const Image source = layer;
  const auto mix = [](std::uint32_t pixel, std::uint32_t towards, float part) {
    std::uint32_t out = pixel & 0xFF000000u;
    const auto alpha = static_cast<float>(pixel >> 24);
    for (int shift = 0; shift < 24; shift += 8) {
      const auto channel = static_cast<float>(pixel >> shift & 255);
      const auto aim = static_cast<float>(towards) * alpha / 255;
      out |= static_cast<std::uint32_t>(std::lround(channel + (aim - channel) * part)) << shift;
    }
    return out;
  };
  for (int y = 0; y < layer.height; ++y)
    for (int x = 0; x < layer.width; ++x) {
      if (!source.alpha(x, y)) continue;
      const int above = y >= depth ? source.alpha(x, y - depth) : 0, below = y + depth < layer.height ? source.alpha(x, y + depth) : 0;
      if (above < 255) layer.at(x, y) = mix(layer.at(x, y), 255, .38f * static_cast<float>(255 - above) / 255);
      if (below < 255) layer.at(x, y) = mix(layer.at(x, y), 0, .2f * static_cast<float>(255 - below) / 255);
    }
}

}  // namespace

Image finished(Image layer, const Effects& effects, int pixelsPerPoint) {
  const auto pixels = [&](double points) { return static_cast<float>(points * pixelsPerPoint); };
  if (effects.bevel) bevel(layer, static_cast<int>(std::lround(pixels(effects.bevel))));
  if (!effects.flat.empty())
    for (auto& pixel : layer.pixels) pixel = faded(colour(effects.flat), static_cast<float>(pixel >> 24) / 255);
  if (effects.outline || effects.glow || effects.lip) {
    auto shape = alphas(layer);
    lower(shape, layer.width, layer.height, static_cast<int>(std::lround(pixels(effects.lip))));
    const auto distance = away(shape, layer.width, layer.height);
    const float solid = pixels(effects.outline), soft = pixels(effects.glow);
    Image border(layer.width, layer.height);
    for (int y = 0, i = 0; y < layer.height; ++y)
      for (int x = 0; x < layer.width; ++x, ++i) {
        if (layer.alpha(x, y) == 255 || !needsBorder(layer, x, y)) continue;
        const float fade = soft ? 1 - (distance[i] - solid) / soft : solid + .5f - distance[i];
        border.pixels[i] = faded(colour(effects.edge), soft ? std::clamp(fade, 0.f, 1.f) * std::clamp(fade, 0.f, 1.f) : fade);
      }
    put(border, layer, 0, 0);
    layer = std::move(border);
  }
  if (effects.opacity != 1)
    for (auto& pixel : layer.pixels) {
      std::uint32_t out = 0;
      for (int shift = 0; shift < 32; shift += 8)
        out |= static_cast<std::uint32_t>(std::lround((pixel >> shift & 255) * effects.opacity)) << shift;
      pixel = out;
    }
  return layer;
}
