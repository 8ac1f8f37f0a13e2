#include "Fonts.h"

#include "LocalizationManager.h"
#include "engine/Label.h"

void registerFonts() {
  for (const char* file : {"grobold.ttf", "riffic-bold.ttf", "peacesans.otf", "zentropa.ttf", "coolvetica.ttf", "droidsansbold.ttf",
                           "sourcesans.ttf", "droidsans.ttf", "open24dismay.ttf"})
    engine::fontFile(file, file);
  engine::fontFile("forcetogrobold", "grobold.ttf", true);
  engine::fontFile("forcetodismay", "open24dismay.ttf", true);
  engine::fontFile("forcetocoolvetica", "droidsansbold.ttf", true);
  engine::systemFontForOthers(LocalizationManager::getInstance()->arabic);
}
