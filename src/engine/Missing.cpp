// Weak stand-ins for what other files are about to define. Whoever writes the real one deletes its line here.
#include "Node.h"

namespace engine {

struct NoLabel : Node {
  void draw(Renderer&) override;
};
void NoLabel::draw(Renderer&) {}
asm(".weak _ZTIN6engine5LabelE\n.set _ZTIN6engine5LabelE, _ZTIN6engine7NoLabelE");

}  // namespace engine
