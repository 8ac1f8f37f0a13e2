#include "Api.h"
#include "core/PlainPage.h"

Ref<Node> Game::createScene() { return engine::make<PlainPage>("Game"); }
void Game::DEACTIVATE() {}
void Game::enteredBackground() {}
void Game::justCameBackFromBackground() {}
