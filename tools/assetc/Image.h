#pragma once
#include <cairo.h>

#include <cstdint>
#include <string>
#include <vector>

#include "Drawing.h"

// Pixels with their colours multiplied by the alpha, as cairo keeps them.
struct Image {
  int width = 0, height = 0;
  std::vector<std::uint32_t> pixels;

  Image(int w, int h) : width(w), height(h), pixels(static_cast<size_t>(w) * h) {}
  std::uint32_t& at(int x, int y) { return pixels[static_cast<size_t>(y) * width + x]; }
  std::uint32_t at(int x, int y) const { return pixels[static_cast<size_t>(y) * width + x]; }
  int alpha(int x, int y) const { return static_cast<int>(at(x, y) >> 24); }
};

Image paint(const Drawing& drawing, int pixelsPerPoint);
Image half(const Image& image);
void put(Image& onto, const Image& image, int x, int y);
std::string png(const Image& image, bool opaque);
Image readPng(const std::string& bytes);
void useFonts(const std::string& folder);  // nothing but the fonts there, the same on every machine
