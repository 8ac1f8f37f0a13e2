// Advice for a player who keeps losing: upgrade your skills.
#include "Api.h"
#include "core/Delegate.h"
#include "game/figure/PlayerActorPlatform.h"
#include "ui/Make.h"
#include "ui/popups/PopupBase.h"

namespace {

class PopupWeakChar : public OnlyPopup<PopupWeakChar> {
  void build() override {
    Node* in = content();
    in->scale(getSceneScale());
    const Sprite* background = in->add<Sprite>({.z = -1, .height = 190_u}, "popup/weakChar/bg.png");
    const Rect panel = background->box();
    const float x = .12f * panel.w;
    addButton(in, {.at = {.48f * panel.w, .4f * panel.h}, .height = 42_u}, "button/close.png", [this] { close(); });
    addText(in, {.at = {x, .25f * panel.h}}, tr("Lost 5 Matches in a Row"), look(23_u, ink::peach).within(.6f * panel.w));
    in->add<PlayerActorPlatform>({.at = {-.32f * panel.w, -.26f * panel.h}, .scale = .66f});
    addBalls(x, background->scale().x);

    auto* message = addText(in, {.at = {x, -.2f * panel.h}},
                            tr("You have been defeated by your opponents recently! Upgrade your player powers now and be ahead of your "
                               "opponents on the field!"),
                            look(12_u).boxed({.6f * panel.w, 0}));
    while (message->lines() > 3) message->fontSize(message->style().size * .95f);
    addUpgradeButton();
  }

  void addBalls(float x, float scale) {
    const float width = content()->add<Sprite>({.at = {x, 0}, .scale = scale}, "popup/weakChar/ballBg.png")->box().w;
    for (int i = 0; i < 5; ++i)
      content()->add<Sprite>({.at = {x + .175f * width * float(i - 2), 0}, .scale = scale}, "popup/weakChar/ball.png");
  }

  void addUpgradeButton() {
    auto* button = addButton(content(), {.at = {0, -.292_h}, .height = 50_u}, "button/green-150x50.png", tr("Upgrade Now"), [] {
      delegate()->page("Modes", {{"openUpgradePopup", "OK"}}, false);
    });
    const Vec2 size = button->size();
    button->setLabelOffset({9_u, 2.25_u});
    button->label->maxWidth(.66f * size.x);
    button->holder->add<Sprite>({.at = {-.4f * size.x, size.y / 20}, .anchor = engine::corner::left, .height = .045_h},
                                "popup/playerSkills/arrow.png");
  }
};

}  // namespace

void openWeakCharPopup() { openPopup<PopupWeakChar>(); }
