#include "SpecialProductManager.h"

#include <algorithm>
#include <cmath>

#include "BoosterBadges.h"
#include "core/Ask.h"
#include "core/Stored.h"
#include "ui/popups/PopupBase.h"

namespace {

constexpr std::array boosterKeys{"x2_gold", "x2_supporter", "x2_point", "combined_ticket", "extra_power"};
constexpr std::array decorationKeys{"stadiumDrum", "stadiumTourch", "stadiumFlag", "stadiumBanner", "stadiumNameTag", "stadiumJersey"};

engine::Deadline endOf(const Json& result, const char* key) {
  constexpr double longest = 1e9;  // screens count it in an int
  return engine::Deadline::in(std::min(result.real(key), longest));
}

double wholeSecondsTo(engine::Deadline end) {
  constexpr double roundingError = 1e-4;
  return std::max(0., std::ceil(end.left() - roundingError));
}

}  // namespace

SpecialProductManager* SpecialProductManager::getInstance() {
  static auto* instance = new SpecialProductManager;
  return instance;
}

void SpecialProductManager::getSpecialProductData(bool force) {
  if (dataFetched_ && !force) return;
  dataFetched_ = false;  // so that the next call asks again if this one fails
  request_.renew();
  auto answered = [this](const Reply& reply) {
    if (reply.ok && reply.result.isObject()) apply(reply.result);
  };
  // After a purchase, don't share the answer to an earlier request, because it would lack what was bought.
  ask(request_, command::specialItemTimes, {}, answered, {.once = force, .anyStatus = true});
}

void SpecialProductManager::apply(const Json& result) {
  for (size_t i = 0; i < boosters; ++i) owned_.boosterEnds[i] = endOf(result, boosterKeys[i]);
  for (size_t i = 0; i < decorations; ++i) {
    owned_.stadiumEnds[i] = endOf(result, decorationKeys[i]);
    owned_.stadiumPermanent[i] = result.object("permanent").flag(decorationKeys[i]);
  }
  owned_.stadiumColor = result.number("stadiumJersey_color");
  dataFetched_ = true;
  Stored<bool>(Of::Account, "ExtraPowerActive") = getX2TimeLeft(Booster::extraPower) > 0;
  engine::fire(onDataCallback_);
}

void SpecialProductManager::onDataReceived(Alive::Token owner, Fn fn) { onDataCallback_ = engine::guard(std::move(owner), std::move(fn)); }

void SpecialProductManager::loggedOut() {
  request_.renew();
  owned_ = {};
  dataFetched_ = false;
}

double SpecialProductManager::getX2TimeLeft(Booster booster) const {
  return size_t(booster) < boosters ? wholeSecondsTo(owned_.boosterEnds[size_t(booster)]) : 0;
}

double SpecialProductManager::getStadiumTimeLeft(StadiumItem item) const {
  return size_t(item) < decorations ? wholeSecondsTo(owned_.stadiumEnds[size_t(item)]) : 0;
}

bool SpecialProductManager::isStadiumPermanent(StadiumItem item) const {
  if (item == StadiumItem::bundle) return std::ranges::all_of(owned_.stadiumPermanent, std::identity());
  return size_t(item) < decorations && owned_.stadiumPermanent[size_t(item)];
}

void SpecialProductManager::addX2ItemBadges(PopupBase* popup) {
  auto* row = popup->popup->content->add<BoosterBadges>({.at = {0, -.5_h + 15_u}});
  for (int i = 0; i < boosters; ++i)
    if (getX2TimeLeft(Booster(i)) > 0) row->addBadge(Booster(i), owned_.boosterEnds[size_t(i)]);
}
