#include <gmock/gmock.h>

#include "Play.h"
#include "tour/Flaws.h"
#include "ui/Make.h"

// Makes sure that the tour can find flaws, because it usually finds none.
TEST(Flaws, AreFoundWhereThereAreSome) {
  Play t(nullptr, {.pictures = false});
  t.step(200);
  const auto add = [](float x, const char* name) {
    return addButton(engine::page(), {.at = {x, .5_h}, .height = .1_h, .name = name}, "button/green-150x50.png", "A text of some length",
                     {});
  };
  add(.2_w, "sound");
  add(.5_w, "narrow")->label->maxWidth(0);
  add(1_w, "astray")->setText("");
  EXPECT_THAT(flawsOnScreen(false), testing::ElementsAre(testing::HasSubstr("leaves its button"), testing::HasSubstr("astray")));
}
