#include "Player.h"

#include <algorithm>
#include <cstdint>

#include "Archive.h"

namespace standin {

void Money::keep(Archive& archive) {
  archive("gold", gold);
  archive("diamonds", diamonds);
}

bool Player::canPay(Money price) const {
  return price.gold >= 0 && price.diamonds >= 0 && price.gold <= money_.gold && price.diamonds <= money_.diamonds;
}

bool Player::pay(Money price) {
  if (!canPay(price)) return false;
  money_.gold -= price.gold;
  money_.diamonds -= price.diamonds;
  return true;
}

void Player::give(Money gain) {
  auto add = [](int& balance, int more) { balance = int(std::clamp<int64_t>(int64_t(balance) + more, balance, INT32_MAX)); };
  add(money_.gold, gain.gold);
  add(money_.diamonds, gain.diamonds);
}

void Player::Team::keep(Archive& archive) {
  archive("id", id);
  archive("name", name);
  archive("icon", icon);
}

void Player::keep(Archive& archive) {
  archive("id", id);
  archive("name", name);
  archive("country", country);
  archive("firstSeason", firstSeason);
  archive("password", password);
  archive("resident", resident);
  archive("presence", presence);
  archive("money", money_);
  archive("supporters", supporters);
  archive("points", points);
  archive("wins", wins);
  archive("draws", draws);
  archive("losses", losses);
  archive("average", average);
  archive("lastMatches", lastMatches);
  archive("outfit", outfit);
  archive("skills", skills);
  archive("powers", powers);
  archive("timed", timed);
  archive("jerseyColor", jerseyColor);
  archive("specialBundle", specialBundle);
  archive("friends", friends);
  archive("team", team);
}

}  // namespace standin
