// Weak stand-ins for what other files are about to define. Whoever writes the real one deletes its line here.
#include "Clip.h"
#include "Loop.h"
#include "Store.h"
#define SOON __attribute__((weak))

namespace engine {

SOON void fireTimers() {}
SOON void stepActions(float) {}
SOON void dropActions(Node&) {}
SOON void stepSound() {}

SOON bool Clip::reaches(Vec2) const { return true; }
SOON void Clip::begin(Renderer&) const {}
SOON void Clip::end(Renderer&) const {}

SOON KeyStore& store() {
  static KeyStore none;
  return none;
}
SOON void KeyStore::flush() {}

}  // namespace engine
