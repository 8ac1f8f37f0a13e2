#include <memory>
#include <optional>

#include "Api.h"
#include "core/AudioManager.h"
#include "core/Busy.h"

namespace {

struct Interruption {  // of the game, by an advertisement
  MusicHush quiet;
  Busy overlay{0};
};

}  // namespace

void adBreak(Alive::Token owner, bool rewarded, Fn then) {
  // A page change drops the callback without running it, which ends the interruption as well.
  auto interruption = std::make_shared<std::optional<Interruption>>(std::in_place);
  AdManager::getInstance()->showAdvertisement(rewarded, [interruption, owner, then = std::move(then)] {
    interruption->reset();
    if (owner) engine::fire(then);
  });
}
