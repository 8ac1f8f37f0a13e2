#include "Start.h"

#include "core/Ask.h"
#include "core/Signals.h"
#include "rooms/hosted/RoomRules.h"
#include "rooms/hosted/RoomState.h"
#include "rooms/seasons/PopupSpecialRooms.h"

void startRooms() {
  moveOldRoomPassword();
  splashEntered.connect(app, [] { RoomState::held().clear(); });
  accountPutAside.connect(app, [] {
    RoomState::held().clear();
    PopupSpecialRooms::forget();
  });
  accountEnded.connect(app, eraseRoomPassword);
}
