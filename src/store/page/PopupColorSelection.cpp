#include "PopupColorSelection.h"

#include "ui/Make.h"
#include "ui/popups/Dialogs.h"

void PopupColorSelection::build() {
  constexpr int colors = 10, columns = 5;
  dialogBody(this, tr("Select Color"), {.closeButton = true});

  buttons_.clear();
  for (int index = 0; index < colors; ++index) {
    const Vec2 at{float(index % columns - columns / 2) * .18_h, index < columns ? .08_h : -.11_h};
    buttons_.push_back(addButton(content(), {.at = at, .height = .15_h, .name = sformat("color%d", index + 1)},
                                 sformat("page/store/select-color-%i.png", index + 1), [this, index] { selectColor(index); }));
  }
  tick_ = content()->add<Sprite>({.height = .11_h}, "popup/selectitems/tick.png");
  selectColor(0);

  addButton(content(), {.at = {0, -.332_h}, .height = 50_u, .name = "select"}, "button/green-150x50.png", tr("Select"), [this] {
    close();
    engine::fire(chosen_, selected_ + 1);
  });
}

void PopupColorSelection::selectColor(int index) {
  buttons_[size_t(selected_)]->image->tint({});
  selected_ = index;
  buttons_[size_t(index)]->image->tint({160, 160, 160});
  tick_->pos(buttons_[size_t(index)]->pos());
}
