#include "PopupVolume.h"

#include "Pieces.h"
#include "core/AudioManager.h"
#include "core/UserSettings.h"
#include "ui/Make.h"
#include "ui/lists/SliderBar.h"

namespace {
std::string percentText(float volume) { return sformat("%%%d", int(volume * 100 + .5f)); }
}  // namespace

void PopupVolume::build() {
  const Rect panel = content()->add<Sprite>({.z = -1, .height = .5_h}, "popup/com/bg-new-title2.png")->box();
  addText(content(), {.at = {0, .36f * panel.h}}, tr("Volume"), look(.055_h, ink::gold).within(.72f * panel.w));
  addButton(content(), {.at = {panel.right() - .02_h, panel.top() - .02_h}, .height = .11_h, .name = "close"}, "button/close.png",
            [this] { close(); });

  const float y = -.1f * panel.h;
  addButton(content(), {.at = {-.32f * panel.w, y}, .height = .11_h, .name = "mute"}, soundIcon(), nullptr)->onTap([](ButtonImage* button) {
    auto* user = UserSettings::getInstance();
    user->setMute(!user->isMuted());
    button->changeTexture(soundIcon());
  });

  const float volume = AudioManager::getInstance()->getVolume();
  auto* percent = addText(content(), {.at = {.23f * panel.w, y}, .anchor = engine::corner::left}, percentText(volume),
                          look(.042_h, ink::white, "forcetogrobold"));
  auto* slider = content()->add<SliderBar>({.at = {-.02f * panel.w, y}, .name = "volume"}, .38f * panel.w, .022_h);
  slider->setValue(volume);
  slider->onChanged([percent](float value) {
    AudioManager::getInstance()->setVolume(value);
    percent->text(percentText(value));
  });
  slider->onReleased([](float) { sound("kick1.wav"); });
}
