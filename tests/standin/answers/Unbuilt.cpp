// Constants that bring a player to the home page. Each gives way to the subject that registers its command.
#include "match/Bytes.h"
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
    byDefault(5613, [this](const Call&) { return raw(ByteWriter().i32(int32_t(world.players.size())).take()); });
    byDefault(5610, [this](const Call&) {
      return ok({{"remainingDays", 12}, {"remainingHours", 3}, {"remainingMinutes", 5}, {"season", world.season}});
    });
    always(5702, plain({{"news", "Welcome"}}));
    always(7700, ok({{"given", 3}}));
    always(5614, refusal("That code is not valid."));
    for (int command : {5801, 5806}) always(command, {});
    always(5808, ok());
    beforeLogin(5000);
    always(5000, ok());
    byDefault(203, [](const Call&) { return ok(); });  // a team's chat room
  }
};

const Enrolled<Unbuilt> enrolled("unbuilt");

}  // namespace
}  // namespace standin
