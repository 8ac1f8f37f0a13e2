// Weak stand-ins for what other files are about to define. Whoever writes the real one deletes its line here.
#include "Clip.h"
#define SOON __attribute__((weak))

namespace engine {

SOON bool Clip::reaches(Vec2) const { return true; }
SOON void Clip::begin(Renderer&) const {}
SOON void Clip::end(Renderer&) const {}

struct NoLabel : Node {
  void draw(Renderer&) override;
};
void NoLabel::draw(Renderer&) {}
asm(".weak _ZTIN6engine5LabelE\n.set _ZTIN6engine5LabelE, _ZTIN6engine7NoLabelE");

}  // namespace engine
