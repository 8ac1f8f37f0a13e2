// Reads the player's profile as the server sends it.
#include "core/Delegate.h"
#include "core/GameManager.h"
#include "core/Json.h"
#include "core/Stored.h"
#include "core/UserSettings.h"

namespace {

template <class T>
struct Field {
  const char* name;
  void (UserSettings::*set)(T);
};
constexpr Field<int> stats[] = {{"points", &UserSettings::setPoints}, {"rank", &UserSettings::setRank},
                                {"win", &UserSettings::setWin},       {"lose", &UserSettings::setLose},
                                {"draw", &UserSettings::setDraw},     {"average", &UserSettings::setAverage}};
constexpr Field<const std::string&> names[] = {
    {"id", &UserSettings::setUserID}, {"username", &UserSettings::setUsername}, {"country", &UserSettings::setCountry}};
constexpr Field<int> balances[] = {
    {"gold", &UserSettings::setGold}, {"diamond", &UserSettings::setDiamond}, {"supporters", &UserSettings::setSupporters}};

}  // namespace

void UserSettings::applyProfile(const Json& result) {
  // What a reply leaves out stays as it is.
  auto number = [this](const Json& from, const Field<int>& field) {
    if (from.has(field.name)) (this->*field.set)(from.number(field.name));
  };
  StoreTogether together;
  const Json record = result.object("stats"), user = result.object("user"), outfit = result.object("preferences");
  for (const auto& field : stats) number(record, field);
  for (const auto& field : names)
    if (user.isText(field.name)) (this->*field.set)(user.text(field.name));
  for (const auto& field : balances) number(user, field);
  if (outfit.isObject()) setStyle(GameManager::createStyleFromJSON(outfit));
  delegate()->specialBundleOwned = user.number("specialBundle") != 0;
}
