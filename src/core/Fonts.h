#pragma once

// Tells the engine which packaged file stands behind each font name that screens use.
void registerFonts();
