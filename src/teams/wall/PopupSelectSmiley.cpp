#include "PopupSelectSmiley.h"

#include "game/hud/Api.h"
#include "ui/ClipShape.h"
#include "ui/Make.h"

void PopupSelectSmiley::build() {
  auto* ground = content()->add<Sprite>({.z = -1, .height = .82_h}, "popup/team/smiley-bg.png");
  ground->scale(ground->scale() * Vec2{1.15f, 1});
  const Rect box = ground->box();
  content()->add<Sprite>({.z = 100, .width = box.w, .height = box.h}, "popup/selectCountry/bgBorder.png");

  auto mask = clipShape(box.w, box.h - .03_h);  // its corners stay beneath the frame
  auto* smileys = content()->add<SmileyScrollNode>()->init(mask);
  smileys->addItems();
  smileys->onPick = engine::guard(alive, [this](int number) {
    engine::fire(onSmileySelected_, number);
    close();
  });
  addButton(content(), {.at = {box.right() - 10_u, box.top() - 12_u}, .z = 105, .height = 1.2f * 47_u}, "button/close.png",
            [this] { close(); });
  content()->scale(getSceneScale() * 5 / 6);
}
