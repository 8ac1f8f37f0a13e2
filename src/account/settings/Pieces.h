// What several screens of the settings have in common.
#pragma once

class ButtonImage;
class PopupBase;

ButtonImage* addCornerClose(PopupBase* popup, const char* picture = "button/close.png");  // top right of the frame
const char* soundIcon();                                                                  // shows whether the sound is muted
