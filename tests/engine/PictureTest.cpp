#include <gtest/gtest.h>

#include <algorithm>

#include "Drawn.h"
#include "engine/Sprite.h"

using namespace engine;

namespace {

TEST(Picture, MirroredTurnedAndFittedSpritesLieWhereTheirPlaceSays) {
  TestApp t;
  savePicture("halves.png", {40, 20}, 2, [](Vec2 p) { return p.x < 20 ? Color{255, 0, 0} : Color{0, 0, 255}; });
  pictureScale(2);
  page()->add<Sprite>({.at = {100, 100}}, "halves.png");
  page()->add<Sprite>({.at = {200, 100}}, "halves.png")->flip(true);
  page()->add<Sprite>({.at = {300, 100}}, "halves.png")->turn(90);
  page()->add<Sprite>({.at = {400, 100}, .anchor = corner::bottomLeft, .height = 100}, "halves.png");
  const Shot shot(t);
  const Color red{255, 0, 0}, blue{0, 0, 255}, none{0, 0, 0};
  const std::pair<Vec2, Color> expected[] = {
      {{82, 100}, red},  {{118, 100}, blue}, {{78, 100}, none}, {{182, 100}, blue}, {{218, 100}, red},
      {{300, 118}, red}, {{300, 82}, blue},  {{410, 190}, red}, {{590, 110}, blue}, {{390, 110}, none},
  };
  for (const auto& [at, color] : expected) EXPECT_EQ(shot.at(at), color) << at.x << ", " << at.y;
}

struct Pictures : ::testing::Test {
  TestApp t;
};

TEST_F(Pictures, LoseNoFineLinesWhereTheyAreDrawnSmall) {
  savePicture("lines.png", {256, 256}, 1, [](Vec2 p) {
    if (int(p.x) % 8) return Color{0, 0, 0};
    return p.y < 128 ? Color{255, 0, 0} : Color{0, 0, 255};
  });
  page()->add<Sprite>({.at = {100, 100}, .height = 32}, "lines.png");
  page()->add<Sprite>({.at = {200, 100}, .height = 32}, "lines.png")->turn(90);
  const Shot shot(t);
  for (float i = -15; i < 16; ++i) {
    EXPECT_LE(apart(shot.at({100 + i, 110}), {32, 0, 0}), 2) << i;
    EXPECT_LE(apart(shot.at({100 + i, 90}), {0, 0, 32}), 2) << i;
    EXPECT_LE(apart(shot.at({210, 100 + i}), {32, 0, 0}), 2) << i;
  }
}

TEST_F(Pictures, AreNullWhenTheyAreMissingOrNone) {
  writeFile("text.png", "no picture at all");
  savePicture("wide.png", {4097, 1}, 1, [](Vec2) { return Color{}; });
  savePicture("widest.png", {4096, 1}, 1, [](Vec2) { return Color{}; });
  testing::internal::CaptureStderr();
  for (int twice = 0; twice < 2; ++twice)
    for (const char* file : {"none.png", "text.png", "wide.png", "", "../widest.png"}) EXPECT_FALSE(texture(file)) << file;
  const std::string told = testing::internal::GetCapturedStderr();
  EXPECT_NE(told.find("none.png"), std::string::npos);
  EXPECT_EQ(told.find("none.png"), told.rfind("none.png"));
  EXPECT_TRUE(texture("widest.png"));
  auto* missing = page()->add<Sprite>({.at = {50, 50}, .height = 40}, "none.png");
  EXPECT_EQ(missing->scale(), (Vec2{1, 1}));
  EXPECT_EQ(t.missing().size(), 5u);
}

// Puts a marker without a body before the true size. Read as one with a body, it leads to a false size in a comment.
std::string withFalseSize(const std::string& jpeg) {
  using namespace std::string_literals;
  return jpeg.substr(0, 2) + "\xff\xd0\0\x06"s + "\xff\xfe\0\x0b\xff\xc0\0\x0b\x08\x0f\xa0\x0f\xa0"s + jpeg.substr(2);
}

TEST_F(Pictures, KnowTheirSizeFromTheContentWhateverTheName) {
  const Image image{6, 4, std::vector<uint8_t>(6 * 4 * 4, 255)};
  writeFile("photo.png", encodeJpeg(image));
  writeFile("drawing.jpg", encodePng(image));
  writeFile("false.jpg", withFalseSize(encodeJpeg(image)));
  writeFile("torn.png", encodePng(image).substr(0, 60));
  pictureScale(2);
  for (const char* file : {"photo.png", "drawing.jpg", "false.jpg", "torn.png"}) {
    auto* shown = page()->add<Sprite>({.at = {100, 100}}, file);
    EXPECT_EQ(shown->size(), (Vec2{3, 2})) << file;
    EXPECT_EQ(t.pixel({100, 100}).g, std::string(file) == "torn.png" ? 0 : 255) << file;
    shown->remove();
  }
  EXPECT_FALSE(texture("torn.png"));  // the decoder has found the fault by now
  EXPECT_EQ(t.missing(), std::vector<std::string>{"torn.png"});
}

// A JPEG of eight by eight pixels of one grey, which each scan stores anew.
std::string inScans(int count) {
  using namespace std::string_literals;
  const std::string tables = "\xff\xdb\0\x43\0"s + std::string(64, 1) + "\xff\xc4\0\x14\0\x01"s + std::string(16, 0);
  std::string jpeg = "\xff\xd8" + tables + "\xff\xc2\0\x0b\x08\0\x08\0\x08\x01\x01\x11\0"s;
  while (count--) jpeg += "\xff\xda\0\x08\x01\x01\0\0\0\0\x7f"s;
  return jpeg + "\xff\xd9";
}

TEST_F(Pictures, AreNoneWhenPartOfTheirFileIsMissing) {
  const Image image{64, 64, std::vector<uint8_t>(64 * 64 * 4, 255)};
  const std::string png = encodePng(image), jpeg = encodeJpeg(image);
  for (const std::string& file : {png, jpeg}) EXPECT_FALSE(decodePicture(file.substr(0, file.size() - 20)));
  EXPECT_TRUE(decodePicture(jpeg.substr(0, jpeg.size() - 2))) << "only its end mark is missing";
}

TEST_F(Pictures, AreGivenUpWhenTheyWouldTakeForEver) {
  EXPECT_TRUE(decodePicture(inScans(10)));
  EXPECT_FALSE(decodePicture(inScans(1000)));
}

TEST_F(Pictures, ShowNothingWhenTheirFileHasBecomeAnother) {
  savePicture("a.png", {400, 400}, 1, [](Vec2) { return Color{255, 255, 255}; });
  page()->add<Sprite>({.at = {640, 360}}, "a.png");
  savePicture("a.png", {4, 4}, 1, [](Vec2) { return Color{255, 255, 255}; });
  EXPECT_EQ(t.pixel({640, 360}), (Color{0, 0, 0}));
  EXPECT_EQ(t.missing(), std::vector<std::string>{"a.png"});
}

TEST_F(Pictures, AreSharedUntilNobodyHoldsThem) {
  savePicture("a.png", {8, 8}, 1, [](Vec2) { return Color{}; });
  std::weak_ptr<Texture> once = texture("a.png");
  EXPECT_EQ(texture("a.png"), once.lock());
  auto* holder = page()->add<Sprite>("a.png");
  dropUnusedTextures();
  EXPECT_EQ(holder->picture(), texture("a.png"));
  pictureScale(2);
  EXPECT_EQ(holder->size(), (Vec2{8, 8}));
  EXPECT_EQ(texture("a.png")->size(), (Vec2{4, 4}));
  holder->remove();
  t.step();
  dropUnusedTextures();
  EXPECT_TRUE(once.expired());
}

TEST(PictureThreads, CallBackWhateverBecomesOfTheFile) {
  TestApp t;
  savePicture("a.png", {64, 64}, 1, [](Vec2 p) { return Color{uint8_t(p.x), 9, 9}; });
  writeFile("torn.png", readFile("a.png").substr(0, 60));
  std::string log;
  auto load = [&](const std::string& file) { loadTexture(file, [&log, file](TextureRef got) { log += file + (got ? " " : "! "); }); };
  for (const char* file : {"a.png", "a.png", "torn.png", "none.png"}) load(file);
  texture("a.png");
  EXPECT_EQ(log, "");  // never inside the call
  EXPECT_TRUE(t.until([&] { return std::ranges::count(log, ' ') == 4; }));
  EXPECT_NE(log.find("a.png "), log.rfind("a.png ")) << log;
  load("torn.png");
  t.step(2);
  for (const char* failed : {"torn.png! ", "none.png! "}) EXPECT_NE(log.find(failed), std::string::npos) << log;
  EXPECT_EQ(log.find("torn.png "), std::string::npos) << log;
  EXPECT_EQ(t.missing().size(), 2u);

  TextureRef fromBytes;
  bool refused = false;
  textureFromBytes(readFile("a.png"), [&](TextureRef got) { fromBytes = std::move(got); });
  textureFromBytes("GIF89a", [&](TextureRef got) { refused = !got; });
  EXPECT_FALSE(fromBytes || refused);
  t.step(2);
  EXPECT_TRUE(fromBytes && refused);
  EXPECT_EQ(fromBytes->pixelSize(), (Vec2{64, 64}));
}

}  // namespace
