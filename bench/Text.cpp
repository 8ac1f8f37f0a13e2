// What text costs: shaping and wrapping it, making pictures of its letters, drawing it.
#include <benchmark/benchmark.h>

#include <string>

#include "engine/Label.h"
#include "engine/draw/Screen.h"
#include "engine/text/Font.h"
#include "engine/text/GlyphSheet.h"

using namespace engine;

namespace {

const TextStyle style = [] {
  fontFile("text", "sourcesans.ttf");
  return TextStyle{.font = "text", .size = 20, .shadow = {2, -2}, .shadowColor = {15, 15, 15, 120}};
}();

void NewText(benchmark::State& run, const std::string& text) {
  Label label("", style);
  int64_t n = 0;
  for (auto _ : run) label.text(text + char('0' + n++ % 10));
}
BENCHMARK_CAPTURE(NewText, Latin, "Unlimited stars");
BENCHMARK_CAPTURE(NewText, Arabic, "مجموعة من 10");
BENCHMARK_CAPTURE(NewText, Countdown, "12:3");

void SameText(benchmark::State& run) {
  const std::string text = "Unlimited stars";
  Label label(text, style);
  for (auto _ : run) label.text(text);
}
BENCHMARK(SameText);

void NewLabel(benchmark::State& run) {
  for (auto _ : run) Label("Unlimited stars", style);
}
BENCHMARK(NewLabel);

void WrappedAndShrunk(benchmark::State& run) {
  std::string text;
  for (int i = 0; i < 12; ++i) text += "The quick brown fox jumps ";
  TextStyle box = style.boxed({400, 100});
  box.shrink = true;
  Label label("", box);
  int64_t n = 0;
  for (auto _ : run) label.text(text + char('0' + n++ % 10));
}
BENCHMARK(WrappedAndShrunk);

// Chinese, which no packaged font has.
void LetterOfTheMachine(benchmark::State& run) {
  useMachineFonts();
  static char32_t letter = 0x4e00;
  for (auto _ : run) benchmark::DoNotOptimize(Font::named("text").holding(letter++));
}
BENCHMARK(LetterOfTheMachine)->Iterations(1000);

// Draws new letters into the shared texture. The arguments are the outline in pixels and the font size.
void NewGlyph(benchmark::State& run) {
  const Font& font = Font::named("text");
  static uint32_t n = 0;
  for (auto _ : run) {
    const float size = float(run.range(1)) + float(n / 400) / 64;
    GlyphSheet::get().stamp(font, size, float(run.range(0)), {{30 + n++ % 400, 0, 0}});
  }
}
BENCHMARK(NewGlyph)->Args({0, 20})->Args({2, 20})->Args({0, 40})->Args({3, 40})->Iterations(8000);

// Counts the corners that it gets, and draws nothing.
struct Blind : Renderer {
  void triangles(const std::vector<Vertex>& v, const std::vector<uint16_t>&, const Paint&) override { corners += v.size(); }
  size_t corners = 0;
};

void DrawHundredLabels(benchmark::State& run) {
  Ref<Node> page = make<Node>();
  for (int i = 0; i < 100; ++i) page->add<Label>({.at = {400, 7.f * float(i)}}, "Unlimited stars " + std::to_string(i), style);
  Blind blind;
  paintTree(*page, blind);
  int64_t n = 0;
  for (auto _ : run) {
    if (run.range(0)) page->pos({float(++n % 100) / 7, 0});
    paintTree(*page, blind);
  }
}
BENCHMARK(DrawHundredLabels)->ArgName("moving")->Arg(0)->Arg(1);

}  // namespace
