#include "PopupGameEnd.h"

PopupGameEnd* PopupGameEnd::setUp() { return this; }
void PopupGameEnd::build() {}
void PopupGameEnd::updateRanks() {}
void PopupGameEnd::updateButtons() {}
PlayerActor* PopupGameEnd::ownFigure() const { return nullptr; }
PlayerActor* PopupGameEnd::opponentFigure() const { return nullptr; }
