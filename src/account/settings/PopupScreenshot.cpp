#include "PopupScreenshot.h"

#include "Pieces.h"
#include "core/Addresses.h"
#include "core/AudioManager.h"
#include "core/Bridge.h"
#include "core/GameManager.h"
#include "core/LocalizationManager.h"
#include "core/Stored.h"
#include "engine/App.h"
#include "engine/Clock.h"
#include "engine/Files.h"
#include "engine/Keys.h"
#include "engine/Random.h"
#include "ui/Make.h"
#include "ui/popups/PopupManager.h"

namespace {

std::string shareText() {
  if (LocalizationManager::getInstance()->turkish)
    return "Online Vorbel oyunu ile ligde şampiyonluk için mücadele ediyorum! Sen de katıl ► " + webAddress("home") + " #vorbel";
  return "Play Online Brisko and join the league ► " + webAddress("store");
}

}  // namespace

PopupScreenshot* PopupScreenshot::setUp() {
  popup->animated = false;
  capture();
  openAndForget();
  return this;
}

void PopupScreenshot::capture() {
  texture = engine::make<engine::Canvas>(int(.5_w), int(.5_h));
  Node* page = engine::page();
  page->scale(.5f);
  texture->draw(*page);
  page->scale(1);
}

void PopupScreenshot::build() {
  addCornerClose(this);
  closeByBackKey();
  facebookButton = addShareButton(-.2_w, "button/facebook.png", tr("Share on Facebook"), "Facebook Share", facebook);
  twitterButton = addShareButton(.2_w, "button/twitter.png", tr("Share on Twitter"), "Twitter Share", twitter);
  addPhoto();
  sound("screenshot.wav");
  auto* flash = content()->add<Box>({.at = {-.5_w, -.5_h}}, ink::white, engine::frame());
  flash->run(engine::sequence(engine::delay(.5f), engine::call([this] { slideIn(); }), engine::fadeTo(0, 1), engine::removeSelf()));
}

// Listens for the key itself, because the match page ignores it once the result shows.
void PopupScreenshot::closeByBackKey() {
  content()->hearKeys([this](int key, bool down) {
    if (key == engine::keycode::back && down && popup->isOpen() && PopupManager::getInstance()->openStack().back() == popup) close();
  });
}

Node* PopupScreenshot::addShareButton(float x, const char* picture, std::string words, const char* event, Network network) {
  auto* button = addButton(content(), {.at = {x, -.6_h}, .height = 50_u}, picture, std::move(words), [this, event, network] {
    Stored<bool>(Of::Account, "DailyMissionMatchResultShared") = true;
    Bridge::getInstance()->reportGAIEvent("Game End", event, "");
    shareScreenshot(network);
  });
  button->label->style(look(10_u).shaded({0, 0, 0, 100}).within(.65f * button->size().x));
  button->setLabelOffset({.04_h, 3_u});
  return button;
}

void PopupScreenshot::addPhoto() {
  photoHolder = content()->add<Node>({.at = {0, 1_h}});
  const Rect picture = photoHolder->add(texture, {.z = 1, .anchor = engine::corner::center, .height = .6_h})->box();
  const float border = .1f * picture.h;
  photoHolder->add<Sprite>({.width = picture.w + border, .height = picture.h + border}, "empty.png")->tint({0, 0, 0});
  const int side = engine::roll(2) ? -1 : 1;
  photoHolder->turn(float(side * (50 + engine::roll(101))));
}

void PopupScreenshot::slideIn() {
  constexpr float time = .75f;
  const engine::Curve curve = engine::ease::inOut(3);
  for (Node* button : {facebookButton, twitterButton}) button->run(engine::moveTo({button->pos().x, -.35_h}, time, curve));
  photoHolder->run(engine::together(engine::moveTo({0, .1_h}, time, curve), engine::turnTo(0, time, curve)));
}

// The overlay closes when the activity reports the end.
void PopupScreenshot::shareScreenshot(int kind) {
  GameManager::getInstance()->showLoading();
  engine::after(engine::page()->alive, 1, [kind, picture = texture] {
    const std::string file = "brisko_ss.jpg";
    if (!picture->saveJpeg(file)) return GameManager::getInstance()->hideLoading();
    Bridge::getInstance()->shareScreenshot(kind, shareText(), engine::saveFolder() + "/" + file);
  });
}
