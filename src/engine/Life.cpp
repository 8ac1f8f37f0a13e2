#include "Life.h"

namespace engine {
namespace {

std::vector<Counted*>& released() {
  static auto* list = new std::vector<Counted*>;  // never freed, because some objects are released when the program ends
  return *list;
}

}  // namespace

void Counted::release() {
  if (--holders_ == 0 && !std::exchange(released_, true)) released().push_back(this);
}

bool Counted::freeReleased() {
  const auto list = std::exchange(released(), {});
  for (Counted* object : list) {
    object->released_ = false;
    if (object->holders_ > 0) continue;  // somebody took it up again
    object->released_ = true;            // so that nothing in its destructor has it deleted twice
    delete object;
  }
  return !list.empty();
}

}  // namespace engine
