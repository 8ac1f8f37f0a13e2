#include "Api.h"

void openSkillsPopup(Fn) {}
void refreshSkillsPopup() {}
void openWeakCharPopup() {}
