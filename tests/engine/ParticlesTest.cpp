#include "engine/Particles.h"

#include <gtest/gtest.h>

#include <algorithm>

#include "engine/Files.h"
#include "engine/Random.h"
#include "engine/Testing.h"
#include "engine/draw/Screen.h"

using namespace engine;

namespace {

// Notes the centre and colour of each particle instead of drawing it.
struct Notes : Renderer {
  struct Dot {
    Vec2 at;
    float size;
    Color color;
  };
  std::vector<Dot> dots{};
  Paint paint{};
  void triangles(const std::vector<Vertex>& v, const std::vector<uint16_t>& index, const Paint& p) override {
    EXPECT_EQ(index.size(), v.size() / 4 * 6);
    for (size_t i = 0; i < v.size(); i += 4)
      dots.push_back(
          {Vec2{v[i].x + v[i + 3].x, v[i].y + v[i + 3].y} / 2, Vec2{v[i].x - v[i + 1].x, v[i].y - v[i + 1].y}.length(), v[i].color});
    paint = p;
  }
};

struct ParticlesInPage : testing::Test {
  TestApp t;
  Particles* add(const std::string& keys) {
    writeFile("test.plist", "<?xml version=\"1.0\"?>\n<plist version=\"1.0\">\n<dict>\n" + keys + "</dict>\n</plist>\n");
    return page()->add<Particles>({.at = {100, 100}}, "test.plist");
  }
  Notes drawn() {
    Notes notes;
    paintTree(*page(), notes);
    return notes;
  }
};

const std::string steady =
    "<key>count</key><integer>20</integer>\n<key>life</key><real>1</real>\n<key>speed</key><real>50</real>\n<key>angle</key><real>-90</"
    "real>\n";

TEST_F(ParticlesInPage, FlyAsTheFileSays) {
  auto* p =
      add("<key>count</key> <real>1</real> <key>duration</key><real>0</real> <key>life</key><real>2</real>\n"
          "<key>speed</key><real>100</real> <key>gravityX</key><real>-20</real> <key>angle</key><real>90</real>\n"
          "<key>startSize</key><real>10</real> <key>endSize</key><real>30</real> <key>colour</key><real>3</real>\n"
          "<key>startColor</key><string>#FF8000</string> <key>endColor</key><string>#FF800000</string> <key>additive</key><true/>\n");
  p->scale(2);
  t.step();
  EXPECT_TRUE(drawn().dots.empty());  // stopped at first
  p->start();
  t.step(61, 1 / 60.f);
  const auto notes = drawn();
  ASSERT_EQ(notes.dots.size(), 1u);
  const auto& dot = notes.dots[0];
  EXPECT_NEAR(dot.at.x, 100 - 2 * 10, .5f);
  EXPECT_NEAR(dot.at.y, 100 - 2 * 100, .5f);
  EXPECT_NEAR(dot.size, 2 * 20, .1f);
  EXPECT_EQ(dot.color, (Color{255, 128, 0, 127}));
  EXPECT_EQ(notes.paint.blend, Blend::Add);
}

TEST_F(ParticlesInPage, BurstComesAtOnceAndGoesByItself) {
  auto* p = add(steady + "<key>duration</key><real>0</real>");
  p->removeWhenDone();
  t.step(100);
  ASSERT_FALSE(page()->children().empty());  // it has not begun
  p->restart();
  t.step(1, 3);  // the page took long to build
  EXPECT_EQ(drawn().dots.size(), 20u);
  EXPECT_FALSE(p->active());
  t.step(50);
  p->restart();
  t.step(50);
  EXPECT_EQ(drawn().dots.size(), 20u);
  t.step(20);
  EXPECT_TRUE(page()->children().empty());
}

TEST_F(ParticlesInPage, StreamIsAsDenseAtEveryFrameRate) {
  auto* p = add(steady);
  p->start();
  for (float dt : {1 / 10.f, 1 / 60.f, 1 / 240.f}) {
    t.step(int(2 / dt), dt);
    auto dots = drawn().dots;
    EXPECT_NEAR(dots.size(), 20, 1);
    std::ranges::sort(dots, {}, [](const auto& d) { return d.at.y; });
    for (size_t i = 1; i < dots.size(); ++i) EXPECT_NEAR(dots[i].at.y - dots[i - 1].at.y, 50 / 20.f, .1f);
  }
  p->stop();
  t.step(30);
  EXPECT_NEAR(drawn().dots.size(), 10, 1);
  t.step(40);
  EXPECT_TRUE(drawn().dots.empty());
}

TEST_F(ParticlesInPage, StayWhereTheyWereEmitted) {
  for (bool stay : {false, true}) {
    auto* p = add("<key>count</key><real>1</real> <key>life</key><real>1</real> <key>duration</key><real>0</real>");
    p->stayPut(stay);
    p->source({5, 0});
    p->start();
    t.step();
    p->pos({300, 100});
    p->source({50, 0});
    EXPECT_EQ(drawn().dots.at(0).at, (Vec2{stay ? 105.f : 305.f, 100}));
    p->remove();
  }
}

TEST_F(ParticlesInPage, ManualOnesMoveByAdvanceAlone) {
  auto* p = add(steady);
  p->manual(true);
  p->start();
  t.step(60);
  EXPECT_TRUE(drawn().dots.empty());
  p->advance(.5f);
  EXPECT_EQ(drawn().dots.size(), 10u);
}

TEST_F(ParticlesInPage, LeaveTheDrawsOfTheGameAlone) {
  seedRandom(5);
  const int first = random31(), second = random31();
  seedRandom(5);
  EXPECT_EQ(random31(), first);
  add(steady + "<key>angleVar</key><real>180</real>")->start();
  t.step(60);
  EXPECT_EQ(random31(), second);
  page()->add<Particles>("none.plist")->start();  // nothing to see, and no harm
  t.step(60);
  EXPECT_EQ(t.missing(), std::vector<std::string>{"none.plist"});
}

}  // namespace
