#include "Api.h"
#include "PopupSelectItems.h"

class PowerPick {};

std::vector<std::string> rememberedPowers() { return {}; }

PopupSelectItems::PopupSelectItems() = default;
PopupSelectItems::~PopupSelectItems() = default;
PopupSelectItems* PopupSelectItems::setUp() { return this; }
void PopupSelectItems::build() {}
void PopupSelectItems::step(float) { close(); }
void PopupSelectItems::closed() { engine::fire(continueCallback_); }
