#include "PopupSelectTeamLogo.h"

#include "TeamFrame.h"
#include "engine/Clock.h"
#include "teams/service/Api.h"
#include "ui/ButtonImage.h"
#include "ui/Make.h"
#include "ui/lists/CustomScrollNode.h"

using namespace engine;

namespace {

constexpr int firstOfferedLogo = 2;  // 1 is for teams without a valid one
constexpr int offeredLogos = 56;
constexpr int logosInARow = 6;

// Waits with a timer, because the actions of rows out of view are paused.
void fadeInAt(Sprite* sprite, int turn) {
  sprite->opacity(0);
  after(sprite->alive, .015f * float(turn), [sprite] { sprite->run(fadeTo(255, .1f, ease::out(2))); });
}

}  // namespace

void PopupSelectTeamLogo::setUp(int currentLogo, std::function<void(int)> onLogoSelected) {
  currentLogo_ = currentLogo;
  onLogoSelected_ = std::move(onLogoSelected);
}

void PopupSelectTeamLogo::build() {
  auto* list = addList(centredFrame(this, tr("Select Your Logo")));
  Node* row = nullptr;
  for (int i = 0; i < offeredLogos; ++i) {
    if (i % logosInARow == 0) row = list->addRow(.22_h);
    addLogo(row, i);
  }
}

void PopupSelectTeamLogo::addLogo(Node* row, int index) {
  const int logo = index + firstOfferedLogo;
  auto* button = addButton(row, {.at = {(float(index % logosInARow) - 2.5f) * .195_h, 0}, .height = 55_u, .name = sformat("logo %i", logo)},
                           TeamManager::getFlagPathByIndex(logo), nullptr);
  button->onTap([this, logo](ButtonImage* tapped) {
    fire(onLogoSelected_, logo);
    mark(tapped);
    after(alive, .4f, [this] { close(); });
  });
  fadeInAt(button->image, index);
  if (logo != currentLogo_) return;
  mark(button);
  fadeInAt(tickSprite_, logo);
}

void PopupSelectTeamLogo::mark(ButtonImage* button) {
  if (selectedButton_) {
    selectedButton_->image->tint({});
    tickSprite_->remove();
  }
  selectedButton_ = button;
  button->image->tint({80, 80, 80});
  tickSprite_ = button->holder->add<Sprite>({.height = button->size().y}, "popup/team/tick-green.png");
}
