#include "tour/Sheets.h"

#include <algorithm>
#include <fstream>
#include <span>

#include "core/Words.h"
#include "engine/App.h"
#include "engine/draw/Screen.h"
#include "engine/loop/Loop.h"
#include "ui/Make.h"

namespace {

using engine::Image;

constexpr int columns = 3;
constexpr size_t cellsOfASheet = 12;
constexpr int captionHeight = 30;
constexpr int gutter = 8;
constexpr size_t pixelBytes = 4;

Image drawScreen() {
  engine::Screen::open(engine::frame());
  engine::Loop::get().draw(engine::Screen::begin());
  engine::Screen::end();
  return engine::Screen::image();
}

// Draws all captions into a single picture, one below the other, because drawing takes most of the tour's time.
Image drawCaptions(std::span<const Sheets::Cell> cells) {
  Node* slate = engine::overlay()->add<Box>({.z = 1'000'000}, Color{0, 0, 0}, engine::frame());
  for (float y = 1_h - captionHeight / 2; const Sheets::Cell& cell : cells) {
    addText(slate, {.at = {gutter, y}, .anchor = engine::corner::left}, cell.name, {.size = .7f * captionHeight});
    y -= captionHeight;
  }
  const Image captions = drawScreen();
  slate->remove();
  return captions;
}

void copyLines(const Image& from, int first, int count, Image& to, int x, int y) {
  const size_t bytes = size_t(from.w) * pixelBytes;
  for (int i = 0; i < count; ++i)
    std::copy_n(&from.rgba[size_t(first + i) * bytes], bytes, &to.rgba[size_t((y + i) * to.w + x) * pixelBytes]);
}

Image drawSheet(std::span<const Sheets::Cell> cells) {
  const Image captions = drawCaptions(cells);
  const int width = captions.w + gutter;
  const int height = captions.h + captionHeight;
  Image sheet{.w = columns * width, .h = (int(cells.size()) + columns - 1) / columns * height};
  sheet.rgba.resize(size_t(sheet.w * sheet.h) * pixelBytes);
  for (int i = 0; const Sheets::Cell& cell : cells) {
    const int x = i % columns * width;
    const int y = i / columns * height;
    copyLines(captions, i * captionHeight, captionHeight, sheet, x, y);
    copyLines(cell.picture, 0, cell.picture.h, sheet, x, y + captionHeight);
    ++i;
  }
  return sheet;
}

}  // namespace

void Sheets::add(const std::string& name) { cells_.push_back({name, drawScreen()}); }

void Sheets::save(const std::filesystem::path& base) const {
  std::filesystem::create_directories(base.parent_path());
  for (size_t first = 0; first < cells_.size(); first += cellsOfASheet) {
    const auto cells = std::span(cells_).subspan(first, std::min(cellsOfASheet, cells_.size() - first));
    std::ofstream(sformat("%s-%i.jpg", base.string(), first / cellsOfASheet + 1), std::ios::binary) << engine::encodeJpeg(drawSheet(cells));
  }
}
