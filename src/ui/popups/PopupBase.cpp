#include "PopupBase.h"

#include <typeinfo>

#include "PopupManager.h"

PopupBase::PopupBase() : PopupBase(engine::make<Popup>()) {}

PopupBase::PopupBase(Ref<Popup> made) : popup(made.get()), alive(made->alive), wholeLife(made->wholeLife), hold_(std::move(made)) {
  popup->owner_ = this;
  PopupManager::getInstance()->newPopup(this);
}

PopupBase::~PopupBase() = default;

void PopupBase::open() {
  if (popup->name().empty()) popup->name(typeid(*this).name());  // so that `--describe` can name the screen
  popup->open();
}

bool PopupBase::openAndForget() {
  forgotten = true;
  open();
  hold_ = nullptr;  // the page keeps it from here on
  return true;
}

void PopupBase::onClose(Fn fn) {
  close_ = [fn = std::move(fn)](PopupBase*) { engine::fire(fn); };
}

void PopupBase::close() { popup->close(); }

void PopupBase::destroy() { popup->destroy(); }
