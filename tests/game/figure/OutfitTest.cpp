#include <algorithm>

#include "core/FPlayerStyle.h"
#include "game/BareStage.h"
#include "game/figure/Api.h"
#include "game/figure/OutfitFit.h"
#include "store/catalogue/Api.h"

namespace {

Sprite* partOf(Node* figure, const std::string& name) { return static_cast<Sprite*>(allNamed(figure, name).at(0)); }

void listOutfitsInCatalogue() {
  const std::string parts = R"({"201":{},"202":{},"203":{},"204":{},"205":{},"206":{},"228":{},"229":{},"231":{},"232":{}})";
  ASSERT_TRUE(QXAssetManager::getInstance()->parse150(R"({"status":"ok","result":{"available":{"head":{"1":{}},"forma":)" + parts +
                                                      R"(,"krampon":)" + parts + "}}}"));
}

TEST(OutfitFit, FollowsItsRulesInOrder) {
  const struct {
    int head, hat, glasses;
    float headCut, maskCut;
    Vec2 hatAt;
    float hatTurn;
  } cases[] = {
      {1, 0, 0, 0, 0, {}, 0},
      {1, 1, 0, .3333f, 0, {}, 0},
      {11, 1, 0, 0, 0, {}, 0},
      {24, 1, 0, 0, 0, {}, 0},
      {8, 1, 0, .34f, 0, {}, 0},
      {9, 13, 0, .34f, 0, {0, 3}, 5},
      {13, 5, 3, .38f, 0, {1, -4.6f}, 2},
      {1, 30, 0, 0, 0, {}, 0},
      {1, 2, 102, 0, 0, {4, 6}, 0},
      {13, 5, 103, 0, .4f, {1.5f, 0}, 0},
      {1, 2, 115, .3333f, .4f, {0, -7}, 0},
      {1, 0, 120, .3f, 0, {}, 0},
      {1, 13, 127, 0, .325f, {-2, 1}, 8},
  };
  for (const auto& c : cases) {
    SCOPED_TRACE(sformat("head %i, hat %i, glasses %i", c.head, c.hat, c.glasses));
    const OutfitFit fit = fitOutfit(c.head, c.hat, c.glasses, headShowsUnder(c.glasses));
    EXPECT_NEAR(fit.head.y, c.headCut, .001);
    EXPECT_NEAR(fit.mask.y, c.maskCut, .001);
    EXPECT_EQ(fit.hat, c.hatAt);
    EXPECT_EQ(fit.hatTurn, c.hatTurn);
  }
}

TEST(Outfit, ACroppedHeadKeepsItsChinAndAMirroredFigureMirrorsItsOffsets) {
  BareStage t;
  PlayerActor* figure = t.centre->add<PlayerActor>()->init(1, false);
  figure->setStyle({.head = 9, .sapka = 13});
  EXPECT_NEAR(partOf(figure, "head")->box().y, -75, .01);
  EXPECT_NEAR(partOf(figure, "head")->box().h, 99, .01);
  EXPECT_EQ(partOf(figure, "hat")->turn(), -5);
  figure->setStyle({.head = 22, .gozluk = 5});
  EXPECT_EQ(partOf(figure, "glasses")->pos(), (Vec2{2, -3}));
  EXPECT_NEAR(partOf(figure, "head")->box().h, 150, .01);
}

TEST(Outfit, ShowsOnlyWhatIsWorn) {
  BareStage t;
  listOutfitsInCatalogue();
  const struct {
    FPlayerStyle style;
    bool headOnly;
    std::string shown;
  } cases[] = {
      {{.sapka = -1, .gozluk = -1, .kuyruk = -5}, false, "head jersey boots "},
      {{.sapka = 1, .gozluk = 100, .kuyruk = 1}, false, "head hat jersey boots tail "},
      {{.sapka = 1, .gozluk = 2, .kuyruk = 1}, true, "head glasses hat "},
      {{.gozluk = 102}, false, "mask jersey boots "},
      {{.sapka = 1, .kuyruk = 1, .kombin = 201}, false, "mask jersey boots "},
  };
  for (const auto& c : cases) {
    PlayerActor* figure = t.centre->add<PlayerActor>()->init(0, false);
    figure->headOnly = c.headOnly;
    figure->setStyle(c.style);
    std::string shown;
    for (std::string name : {"head", "mask", "glasses", "hat", "jersey", "boots", "tail"})
      if (partOf(figure, name)->visible() && partOf(figure, name)->picture()) shown += name + " ";
    EXPECT_EQ(shown, c.shown);
  }
}

TEST(Outfit, AMaskThatTakesNoHatLeavesTheOtherWhole) {
  BareStage t;
  PlayerActor* figure = t.centre->add<PlayerActor>()->init(0, false);
  figure->setStyle({.head = 1, .sapka = 3, .gozluk = 113});
  figure->checkMaskAndHat(false);
  EXPECT_EQ(figure->getStyle().gozluk, 100);
  EXPECT_TRUE(partOf(figure, "head")->visible());
  figure->setGozluk(113);
  figure->checkMaskAndHat(true);
  EXPECT_EQ(figure->getStyle().sapka, 0);
  EXPECT_NEAR(partOf(figure, "mask")->box().h, 150, .01);
}

TEST(Outfit, AMissingPictureIsAskedForAgainUntilItIsReplaced) {
  BareStage t;
  PlayerActor* figure = t.centre->add<PlayerActor>()->init(0, false);
  figure->setStyle({.head = 999});
  t.wait(5);
  EXPECT_TRUE(figure->busy());
  figure->setStyle({.head = 1});
  t.wait(2.1f);
  EXPECT_FALSE(figure->busy());
  EXPECT_EQ(figure->getStyle().head, 1);
}

// Fails when a picture is missing. Look at the sheets that it keeps.
TEST(Outfit, EveryPackagedPartIsDrawn) {
  BareStage t({}, {.size = {1920, 1080}});
  listOutfitsInCatalogue();
  const auto sheet = [&](const std::string& name, const std::vector<FPlayerStyle>& styles, int columns) {
    t.centre->removeChildren();
    t.centre->add<Box>({.anchor = engine::corner::center}, Color{96, 176, 120}, engine::frame());
    const float cell = std::min(1_w / float(columns), 1_h / float((styles.size() - 1) / columns + 1));
    for (int i = 0; i < int(styles.size()); ++i) {
      const Vec2 at{(float(i % columns) + .5f) * cell - .5_w, .5_h - (float(i / columns) + .55f) * cell};
      t.centre->add<PlayerActor>({.at = at, .scale = cell / 160})->init(i / columns % 2, false)->setStyle(styles[i]);
    }
    t.step();
    EXPECT_FALSE(std::ranges::any_of(t.centre->children(), &Node::busy)) << "a figure waits for a picture";
    t.keepPicture(name);
  };
  const int hats[] = {1, 2, 3, 4, 5, 6, 11, 12, 13, 14, 15, 16, 17, 18};
  std::vector<FPlayerStyle> parts, heads, masks;
  for (int i = 0; i <= 31; ++i) parts.push_back({.head = i < 31 ? i : 79, .yaka = i % 13, .krampon = i % 13});
  for (int i = 0; i <= 30; ++i) parts.push_back({.head = i, .yaka = i % 13, .krampon = i % 13, .gozluk = i % 12 + 1, .kuyruk = i % 9});
  for (int hat : hats) parts.push_back({.head = hat, .sapka = hat});
  for (int mask = 102; mask <= 117; ++mask) parts.push_back({.yaka = mask % 13, .gozluk = mask});
  for (int outfit : {201, 202, 203, 204, 205, 206, 228, 229, 231, 232}) parts.push_back({.kombin = outfit});
  parts.push_back({.head = 97, .yaka = 94, .krampon = 71, .sapka = 67, .kuyruk = 40});
  parts.push_back({.head = 98, .yaka = 95, .krampon = 72, .gozluk = 47, .kuyruk = 41});
  for (int hat : {1, 5, 6, 11, 12, 13, 15, 17})
    for (int head = 0; head <= 31; ++head) heads.push_back({.head = head < 31 ? head : 79, .sapka = hat});
  for (int hat : {1, 5, 6, 11, 12, 13, 15, 17, 18})
    for (int mask = 102; mask <= 117; ++mask) masks.push_back({.sapka = hat, .gozluk = mask});
  sheet("outfits", parts, 14);
  sheet("hats-on-heads-1", {heads.begin(), heads.begin() + 128}, 16);
  sheet("hats-on-heads-2", {heads.begin() + 128, heads.end()}, 16);
  sheet("hats-on-masks", masks, 16);
}

}  // namespace
