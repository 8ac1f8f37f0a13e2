#include "ExpandSearch.h"

#include "core/Stored.h"
#include "core/UserSettings.h"
#include "ui/Make.h"
#include "ui/popups/Dialogs.h"

ExpandSearch::ExpandSearch(engine::Weak<PopupConfirm>& question)
    : ButtonImage("popup/searchmatch/fullSearchTickBg.png"), question_(question) {
  fitH(35_u);
  image->pos({5_u, 0});
  const bool on = UserSettings::getInstance()->isFullSearch();
  tick_ = holder->add<Sprite>({.at = {-47.5_u, 3.5_u}, .height = 20_u, .hidden = !on}, "popup/searchmatch/fullSearchTick.png");
  caption_ = addText(holder, {.at = {18_u, 1_u}}, tr("Expand Search"), look(11_u, ink::gold).within(.285_h));
  onPressFilter([this](ButtonImage*) { return !toggled_ && !busy(); });
  onTap([this](ButtonImage*) { tapped(); });
}

void ExpandSearch::slideIn() {
  const Vec2 place{0, -.43_h / getSceneScale()};
  pos(place - Vec2{0, .15_h});
  run(engine::moveTo(place, .3f));
  const auto& user = *UserSettings::getInstance();
  if (!user.isFullSearch() && !user.fullSearchOffered) run(engine::sequence(engine::delay(.5f), engine::blink(3, .5f)));
}

void ExpandSearch::slideOut() {
  stopActions();
  run(engine::sequence(engine::moveBy({0, -.15_h / getSceneScale()}, .3f), engine::removeSelf()));
}

void ExpandSearch::showSecondsLeft(int seconds) {
  if (toggled_) caption_->text(sformat("%s (%d)", tr("Expand Search"), seconds));
}

void ExpandSearch::tapped() {
  Stored<bool> explained(Of::Account, "showedQuickSearchPopup");
  if (UserSettings::getInstance()->isFullSearch() || explained) return toggle();
  explained.set(true);
  question_ = confirm(
      {.title = tr("Expand Search"),
       .message = tr("When you activate this option, you will match with a player without checking fan counts. Do you want to continue?")},
      engine::guard(alive, [this] { toggle(); }));
}

void ExpandSearch::toggle() {
  auto& user = *UserSettings::getInstance();
  user.setFullSearch(!user.isFullSearch());
  tick_->visible(user.isFullSearch());
  toggled_ = true;
  for (Node* part : std::initializer_list<Node*>{tick_, caption_, image}) part->opacity(150);
}
