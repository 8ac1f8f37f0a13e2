#include "PopupSettings.h"

#include <algorithm>
#include <cmath>

#include "Api.h"
#include "Pieces.h"
#include "PopupButtonSettings.h"
#include "PopupFrameRate.h"
#include "account/login/Api.h"
#include "account/login/PopupChangeUsername.h"
#include "account/login/PopupLogout.h"
#include "core/Bridge.h"
#include "core/Delegate.h"
#include "engine/Clock.h"
#include "net/servers/ServerManager.h"
#include "store/campaigns/Api.h"
#include "ui/Make.h"
#include "ui/ParallaxBackground.h"

namespace {

constexpr float needleAtRest = -70;  // degrees
constexpr float needleCycle = 91;    // frames

// It shoots up and sinks back slowly.
float needleAngle(float phase) {
  constexpr float rise = 9;
  constexpr float peak = 92;
  if (phase < rise) return peak - 2 * (rise - phase) * (rise - phase);
  return std::max(peak - 2 * (phase - rise), needleAtRest);
}

void greyOut(ButtonImageWithText* entry) {
  entry->disable();
  entry->image->tint({100, 100, 100});
  entry->label->opacity(100);
}

}  // namespace

void PopupSettings::setUp() { popup->fullScreen = popup->pageStyle = true; }

void PopupSettings::build() {
  content()->add<ParallaxBackground>({.z = -1})->setup("popup/settings/bg.png");
  addText(content(), {.at = {0, .5_h - 35_u}}, tr("Settings"), look(28.2_u, ink::gold).shaded({15, 15, 15, 120}, {0, -.005_h}));
  addCornerClose(this, "popup/zebcup/close.png");

  auto addReported = [this](const char* caption, const char* picture, auto open) {
    auto tap = [caption, open] {
      open();
      Bridge::getInstance()->reportGAIEvent("Menu", "Settings", caption);
    };
    return addEntry(caption, picture, tap);
  };
  auto* performance = addEntry("Performance Mode", "popup/settings/performanceMode.png", openPopup<PopupFrameRate>);
  auto* promotion = addReported("Promotion", "popup/settings/promotion.png", openPromotion);
  auto* buttons = addReported("Customize Buttons", "popup/settings/buttonSettings.png", openPopup<PopupButtonSettings>);
  auto* name = addReported("Change Username", "popup/settings/namechange.png", openPopup<PopupChangeUsername>);
  sound_ = addEntry("Sound", soundIcon(), [this] { openSound(); });
  auto* server = addEntry("Change Server", "popup/settings/gameServicesANDROID.png", [this] { changeServer(); });
  auto* account = addReported("My Account", "popup/settings/password.png", openPopup<PopupLogout>);

  if (delegate()->offline) {
    greyOut(promotion);
    greyOut(account);
  }
  Row top{performance, promotion, buttons, name};
  promotion->visible(delegate()->featureOn("promotion"));
  if (!promotion->visible()) std::erase(top, promotion);
  layOut(top, {sound_, server, account});

  needle_ = performance->add<Sprite>({.z = 1, .height = 50_u}, "popup/settings/imlec.png");
  needle_->turn(needleAtRest);
  phase_ = 0;
}

ButtonImageWithText* PopupSettings::addEntry(const char* caption, const char* picture, Fn tap) {
  auto* entry = addButton(content(), {.height = 91_u, .name = caption}, picture, tr(caption), std::move(tap));
  TextStyle wrapped = look(17.5_u).boxed({145_u, 50_u}, engine::Align::Center, engine::Align::Start);
  wrapped.shrink = true;
  entry->label->style(wrapped);
  entry->setLabelOffset({0, -75_u});
  return entry;
}

void PopupSettings::layOut(const Row& top, const Row& bottom) {
  const float spacing = 1_w / float(std::max(top.size(), bottom.size()) + 1);
  const float scale = std::min(.55f * spacing, .18_h) / top.front()->size().x;
  auto place = [&](const Row& row, float y) {
    float x = -float(row.size() - 1) / 2 * spacing;
    for (ButtonImageWithText* entry : row) {
      entry->pos({x, y});
      entry->scale(scale);
      x += spacing;
    }
  };
  place(top, 45_u);
  place(bottom, -75_u);
}

void PopupSettings::step(float dt) {
  phase_ = std::fmod(phase_ + engine::frames(dt), needleCycle);
  needle_->turn(needleAngle(phase_));
}

void PopupSettings::openSound() {
  openVolume(engine::guard(alive, [this] { sound_->changeTexture(soundIcon()); }));
}

void PopupSettings::changeServer() {
  if (mustKeepSession()) return;
  close();
  engine::after(engine::page()->alive, .1f, [] { ServerManager::getInstance()->backToServerList(); });
}
