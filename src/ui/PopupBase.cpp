#include "PopupBase.h"

#include "PopupManager.h"

PopupBase::PopupBase() : PopupBase(engine::make<Popup>()) {}

PopupBase::PopupBase(Ref<Popup> made) : popup(made.get()), alive(made->alive), wholeLife(made->wholeLife), hold_(std::move(made)) {
  popup->owner_ = this;
  PopupManager::getInstance()->newPopup(this);
}

PopupBase::~PopupBase() = default;

void PopupBase::open() { popup->open(); }

bool PopupBase::openAndForget() {
  forgotten = true;
  popup->open();
  hold_ = nullptr;  // the page keeps it from here on
  return true;
}

void PopupBase::close() { popup->close(); }

void PopupBase::destroy() { popup->destroy(); }
