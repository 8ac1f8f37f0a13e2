// Constants that bring a player to the home page. Each gives way to the subject that registers its command.
#include "standin/Subject.h"

namespace standin {
namespace {

struct Unbuilt : Subject {
  explicit Unbuilt(World& world) : Subject(world) {
    home();
  }

  void always(int command, Answer answer) {
    byDefault(command, [answer](const Call&) { return answer; });
  }

  void home() {
    always(5614, refusal("That code is not valid."));
    beforeLogin(5000);
    always(5000, ok());
    byDefault(203, [](const Call&) { return ok(); });  // a team's chat room
  }
};

const Enrolled<Unbuilt> enrolled("unbuilt");

}  // namespace
}  // namespace standin
