#include <algorithm>
#include <cmath>
#include <cstdio>

#include "Job.h"
#include "List.h"
#include "Review.h"
#include "SoundFile.h"

namespace {

bool isSound(const Asset& asset) { return asset.kind == "sound" || asset.kind == "music"; }

Samples mixed(const std::vector<Samples>& channels) {
  Samples all;
  for (const auto& channel : channels) add(all, channel, 0, 1. / static_cast<double>(channels.size()));
  return all;
}

// Where it can be heard: from a hundredth of its peak on.
double begins(const Samples& sound) {
  const auto level = static_cast<float>(peak(sound) * .01);
  const auto first = std::ranges::find_if(sound, [&](float sample) { return std::abs(sample) > level; });
  return static_cast<double>(first - sound.begin()) / kRate;
}

// Whether a loop clicks: the step from its end to its beginning is bigger than all steps inside.
bool clicks(const Samples& sound) {
  float most = 0;
  for (size_t i = 1; i < sound.size(); ++i) most = std::max(most, std::abs(sound[i] - sound[i - 1]));
  return std::abs(sound.front() - sound.back()) > most * 1.01f;
}

void checkSound(const Asset& asset, const Samples& sound, const std::function<void(const char*)>& report) {
  constexpr double kFaint = -45, kLate = .02;
  if (sound.empty() || loudness(sound) < kFaint) return report("is silent");
  if (peak(sound) >= .999) report("is too loud and gets cut");
  if (asset.kind == "music") {
    if (clicks(sound)) report("clicks where it begins anew");
  } else {
    if (begins(sound) > kLate) report("begins with silence");
    if (std::abs(sound.back()) > .01) report("breaks off with a click");
  }
  if (seconds(sound) > asset.seconds * 2) report("lasts longer than the list says");
}

}  // namespace

void checkSounds(const List& list, const fs::path& target, const Report& report) {
  eachInThreads(list.assets.size(), [&](size_t i) {
    const auto& asset = list.assets[i];
    if (!isSound(asset)) return;
    const auto path = copies(asset)[0].path;
    if (const auto channels = readPackaged(target, path, readSound, report))
      for (const auto& channel : *channels) checkSound(asset, channel, [&](const char* what) { report(path, what); });
  });
}

void printSounds(const fs::path& source, const fs::path& target) {
  std::puts("  loud   peak  begins   lasts");
  for (const auto& asset : readList(source / "assets.tsv").assets) {
    if (!isSound(asset)) continue;
    const auto bytes = readFile(target / copies(asset)[0].path);
    if (!bytes) continue;
    const auto sound = mixed(readSound(*bytes));
    std::printf("%6.1f %6.1f %4.0f ms %5.2f s  %s\n", loudness(sound), decibels(peak(sound)), begins(sound) * 1000, seconds(sound),
                asset.file.c_str());
  }
}
