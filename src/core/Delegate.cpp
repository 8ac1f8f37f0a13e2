#include "Delegate.h"

#include "Words.h"
#include "net/SocketTCP.h"
#include "ui/Dialogs.h"

Delegate* Delegate::getInstance() {
  static auto* instance = new Delegate;
  return instance;
}


Delegate::Delegate() = default;

bool Delegate::hasActiveLostConnectionPopup() const { return connectionErrorPopup || connectionLostPopup; }
