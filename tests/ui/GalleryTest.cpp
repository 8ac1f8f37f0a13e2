// Every widget and dialog in its states, in each shape of frame and several languages. With GALLERY=folder in the
// environment the pictures are left there.
#include <cstdlib>

#include "Stage.h"
#include "core/UserSettings.h"
#include "ui/CurrencyBar.h"
#include "ui/Dialogs.h"
#include "ui/GenericTextField.h"
#include "ui/LabelMarqueeNode.h"
#include "ui/LightedSprite.h"
#include "ui/Make.h"
#include "ui/MyTextField.h"
#include "ui/ParallaxBackground.h"
#include "ui/PopupInfo.h"
#include "ui/PopupLoading.h"
#include "ui/PopupTextInput.h"
#include "ui/PopupWait.h"
#include "ui/PopupWebView.h"
#include "ui/SliderBar.h"

namespace {

struct Gallery : Stage {
  void keep(const std::string& name) {
    const char* folder = std::getenv("GALLERY");
    if (folder) t.png(std::string(folder) + "/" + name + ".png");
  }
};

TEST_F(Gallery, Widgets) {
  content()->add<ParallaxBackground>()->setup("page/splash/bgBlue.jpg");
  auto field = [&](Vec2 at, std::string hint, std::string text = "") {
    auto* f = content()->add<MyTextField>({.at = at});
    f->setFormSize(180_u, 30_u);
    f->input->setPlaceHolder(std::move(hint));
    f->input->setString(std::move(text));
    f->updateCursor();
    return f;
  };
  const float left = -130_u;
  field({left, 125_u}, tr("Username"));
  field({left, 90_u}, "", "Goalkeeper");
  field({left, 55_u}, "", "secret")->input->setSecureTextEntry(true);
  field({left, 20_u}, "", "Goalkeeper")->makeGreen();
  auto* flashing = field({left, -15_u}, tr("Username"));
  flashing->enableFlash();
  flashing->flashOnce();
  auto* edited = field({left, -50_u}, "", "A text that is longer than its box");
  edited->asciiFilter = false;
  edited->allowSpaces = true;
  edited->input->setString("A text that is longer than its box");
  edited->input->attachWithIME();

  auto* marquee = content()->add<LabelMarqueeNode>({.at = {0, -.5_h}});
  marquee->init(
      {.stripColor = {0, 0, 0}, .text = "The season ends on Sunday. Play now, climb the table and win a golden bag!", .height = 22_u});
  auto* slider = content()->add<SliderBar>({.at = {60_u, 125_u}}, 120_u, 8_u);
  slider->setValue(.6f);
  content()->add<SliderBar>({.at = {60_u, 90_u}}, 120_u, 8_u);
  for (auto type : {CurrencyBar::Gold, CurrencyBar::Diamond, CurrencyBar::Fans})
    content()->add<CurrencyBar>({.at = {40_u + 80_u * float(type), 50_u}})->setup(28_u, type);
  content()->add<LightedSprite>({.at = {150_u, 110_u}, .height = 50_u}, "page/main/diamond.png");
  t.step(60);
  keep("widgets");
}

}  // namespace
