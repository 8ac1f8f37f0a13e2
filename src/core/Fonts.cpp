#include "Fonts.h"

#include "LocalizationManager.h"
#include "engine/Label.h"

void registerFonts() {
  for (const char* file : {"grobold.ttf", "riffic-bold.ttf", "peacesans.otf", "zentropa.ttf", "coolvetica.ttf", "droidsansbold.ttf",
                           "sourcesans.ttf", "droidsans.ttf", "open24dismay.ttf"})
    engine::fontFile(file, file);
  engine::fontFile("forcetogrobold", "grobold.ttf");
  engine::fontFile("forcetodismay", "open24dismay.ttf");
  engine::fontFile("forcetocoolvetica", "droidsansbold.ttf");
  engine::fontFile("", "zentropa.ttf");
  // Takes a lighter one, because small Arabic letters blur in the heaviest.
  if (LocalizationManager::getInstance()->arabic) engine::fontFile("grobold.ttf", "zentropa.ttf");
}
