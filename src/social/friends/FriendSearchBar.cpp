#include "FriendSearchBar.h"

#include "engine/Clock.h"
#include "ui/Effects.h"
#include "ui/Make.h"
#include "ui/fields/GenericTextField.h"

FriendSearchBar::FriendSearchBar(std::function<void(const std::string&)> search) : search_(std::move(search)) {
  const Rect bar = add<Sprite>({.height = height()}, "popup/friendsNew/searchBar.png")->box();
  auto* hint = addText(this, {}, tr("Search Friend"), look(.42f * bar.h, {20, 33, 61}).plain().within(.7f * bar.w));
  hint->opacity(100);
  field_ = add<GenericTextField>()->init(hint, {bar.x, bar.y, .87f * bar.w, bar.h});
  field_->maxLength = 16;
  field_->hideCursor();
  field_->onTyped([this, hint] {  // shows the hint again, because an empty bar without a cursor would be blank
    if (!hint->text().empty()) return;
    hint->text(field_->placeholder);
    hint->opacity(100);
  });
  field_->input->onReturn = [this] { submit(); };
  addButton(this, {.at = {.485f * bar.w, 0}, .anchor = engine::corner::right, .height = .8f * bar.h, .name = "search"},
            "popup/friendsNew/search-icon-idle.png", [this] { submit(); });
  engine::after(alive, .225f, [this] { field_->focus(); });
}

void FriendSearchBar::submit() {
  constexpr size_t shortest = 3;
  const std::string text = field_->getText();
  if (text.size() < shortest) return fx::refuse(field_->label);
  field_->input->detachWithIME();
  engine::fire(search_, text);
}
