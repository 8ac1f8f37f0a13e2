#include "Progress.h"

#include <algorithm>

#include "Shop.h"
#include "standin/Matches.h"

namespace standin {
namespace {

enum { runningEvent = 5001, bagState = 6021, openBag = 6022, spinStatus = 6023, wheelAndSpin = 6024, completeEvent = 7300 };

constexpr double spinPause = 4 * 3600, bagPause = 3 * 3600;

const Enrolled<Prizes> enrolledPrizes("prizes");
const Enrolled<Wheel> enrolledWheel("wheel");
const Enrolled<Bags> enrolledBags("bags");
const Enrolled<Events> enrolledEvents("events");

}  // namespace

void Prizes::give(Player& player, const std::string& kind, int value) {
  const std::set<std::string> worn{"head", "forma", "krampon", "sapka", "gozluk", "kuyruk", "kombin"};
  Shop& shop = world.subject<Shop>();
  if (kind == "gold")
    player.give({.gold = value});
  else if (kind == "diamond")
    player.give({.diamonds = value});
  else if (kind == "spin")
    world.subject<Wheel>().of(player).spins += value;
  else if (kind == "SpecialWheel")
    ++world.subject<Wheel>().of(player).granted;
  else if (kind == "mask")
    shop.giveItem(player, "gozluk", value + 101);
  else if (worn.contains(kind) || kind == "yaka")
    shop.giveItem(player, kind == "yaka" ? "forma" : kind, value);
  else if (kind.starts_with("x2_") || kind.starts_with("stadium") || kind == "combined_ticket" || kind == "extra_power")
    shop.extend(player, kind, value);
  else
    player.powers[kind] += value;
}

// ---- The wheel

const Gift Wheel::normal[12] = {{"gold", 1000}, {"diamond", 2}, {"gold", 250},  {"freeze", 2},     {"gold", 5000}, {"spin", 1},
                                {"gold", 500},  {"sapka", 3},   {"gold", 2500}, {"x2_gold", 3600}, {"diamond", 5}, {"powershot", 3}};
const Gift Wheel::special[12] = {{"gold", 100000}, {"head", 7},  {"diamond", 50},  {"stadiumDrum", 604800},
                                 {"gold", 25000},  {"mask", 3},  {"spin", 5},      {"krampon", 4},
                                 {"gold", 50000},  {"forma", 5}, {"diamond", 100}, {"x2_point", 86400}};

void Wheel::Spinner::keep(Archive& archive) {
  archive("spins", spins);
  archive("granted", granted);
  archive("video", video);
  archive("nextSpin", nextSpin);
  archive("streak", streak);
  archive("lastSpin", lastSpin);
}

Wheel::Wheel(World& world) : Subject(world) {
  on(spinStatus, [this](const Call& call) { return ok(status(call.player)); });
  on(wheelAndSpin, with("spintype"), [this](const Call& call) { return spin(call.player, call.body.text("spintype")); });
  on(wheelAndSpin, [this](const Call& call) { return sections(call.player); });
  world.loggedIn.connect(alive, [this](Player& player, World::Members& result) { result.insert_or_assign("spinRight", of(player).spins); });
}

void Wheel::seed() { spinners_[world.player("ada").id] = {.spins = 2, .video = true, .streak = 3, .lastSpin = world.now()}; }

void Wheel::keep(Archive& archive) { archive("spinners", spinners_); }

Wheel::Spinner& Wheel::of(const Player& player) {
  Spinner& spinner = spinners_.try_emplace(player.id, Spinner{.nextSpin = world.now() + spinPause, .lastSpin = world.now()}).first->second;
  if (spinner.spins == 0 && world.secondsTo(spinner.nextSpin) == 0) {
    spinner.spins = 1;
    spinner.video = true;
  }
  if (const int days = World::calendarDay(world.now()) - World::calendarDay(spinner.lastSpin); days > 0) {
    spinner.streak = days == 1 ? spinner.streak % 7 + 1 : 1;
    spinner.lastSpin = world.now();
  }
  return spinner;
}

Body Wheel::status(const Player& player) {
  const Spinner& spinner = of(player);
  return {{"spinRight", spinner.spins}, {"spinTime", spinner.spins > 0 ? 0 : world.secondsTo(spinner.nextSpin)}};
}

Answer Wheel::sections(const Player& player) {
  const auto listOf = [](const Gift(&gifts)[12]) {
    std::vector<Body> list;
    for (const Gift& gift : gifts) list.push_back({{"type", gift.type}, {"value", gift.value}});
    return list;
  };
  return ok({{"spins", Body{{"normal", listOf(normal)}, {"special", listOf(special)}}},
             {"dailySpin", of(player).streak},
             {"spinstatus", status(player)},
             {"specialWheelDiamond", of(player).granted > 0 ? 0 : price},
             {"videoWatchForSpin", of(player).video}});
}

Answer Wheel::spin(Player& player, const std::string& type) {
  Spinner& spinner = of(player);
  const bool isSpecial = type == "special";
  if (isSpecial && spinner.granted > 0)
    --spinner.granted;
  else if (type == "normal" && spinner.spins > 0)
    --spinner.spins;
  else if (type == "video" && spinner.video)
    spinner.video = false;
  else if (!isSpecial || !player.pay({.diamonds = price}))
    return refusal("There is no spin for you.");
  if (type == "normal") spinner.nextSpin = world.now() + spinPause;

  constexpr int bonus[] = {5, 15, 25, 40, 55, 70, 100};
  const int drawn = section.value_or(world.roll(12));
  const Gift gift = (isSpecial ? special : normal)[drawn];
  const bool counted = !isSpecial && (gift.type == "gold" || gift.type == "diamond" || gift.type == "spin");
  world.subject<Prizes>().give(player, gift.type, gift.value + (counted ? (gift.value * bonus[spinner.streak - 1] + 99) / 100 : 0));
  world.subject<Events>().advance(player, isSpecial ? "spinSpecialWheel" : "spinFreeWheel");
  return ok({{"spinSection", drawn}, {"value", gift.value}});
}

// ---- The bag

void Bags::Bag::keep(Archive& archive) {
  archive("readyAt", readyAt);
  archive("balls", balls);
}

Bags::Bags(World& world) : Subject(world) {
  on(bagState, [this](const Call& call) {
    const Bag& bag = of(call.player);
    return ok({{"bagOpenTime", this->world.secondsTo(bag.readyAt)}, {"bagCompletion", bag.balls}, {"bagCompletionGoalLimit", goal}});
  });
  on(openBag, [this](const Call& call) { return open(call.player); });
  world.subject<Matches>().ended.connect(alive, [this](const MatchResult& result) {
    const Player* winner = result.winner && result.plan.ranked ? this->world.find(result.plan.players[size_t(*result.winner)]) : nullptr;
    if (!winner) return;
    if (Bag& bag = of(*winner); this->world.secondsTo(bag.readyAt) == 0) bag.balls = std::min(goal, bag.balls + 1);
  });
}

void Bags::seed() {
  bags_[world.player("ada").id] = {.balls = goal};
  bags_[world.player("bob").id] = {.balls = 1};
}

void Bags::keep(Archive& archive) { archive("bags", bags_); }

Bags::Bag& Bags::of(const Player& player) { return bags_.try_emplace(player.id, Bag{.readyAt = world.now() + bagPause}).first->second; }

Answer Bags::open(Player& player) {
  if (of(player).balls < goal) return refusal("The bag is not full.");
  of(player) = {.readyAt = world.now() + bagPause};
  const Gift extras[] = {{"diamond", 5}, {"spin", 1}, {"freeze", 3}, {"clone", 2}};
  const Gift things[] = {{"sapka", 2}, {"head", 5}, {"krampon", 3}, {"forma", 4}};
  const std::vector<Gift> drawn{{"gold", 500 * (2 + world.roll(9))}, world.pick(extras), world.pick(things)};
  std::vector<Body> list;
  for (const Gift& gift : contents.empty() ? drawn : contents) {
    world.subject<Prizes>().give(player, gift.type, gift.value);
    list.push_back({{"type", gift.type}, {"amount", gift.value}});
  }
  world.subject<Events>().advance(player, "openBag");
  return ok({{"bag", list}});
}

// ---- The event

Events::Events(World& world) : Subject(world) {
  on(runningEvent, [this](const Call& call) { return describe(call.player); });
  on(completeEvent, [this](const Call& call) { return complete(call); });
  world.subject<Matches>().ended.connect(alive, [this](const MatchResult& result) {
    for (int id : result.plan.players)
      if (const Player* player = this->world.find(id); player && result.played) advance(*player, "playMatchNormal");
  });
}

void Events::seed() { announce({.type = "playMatchNormal", .steps = 3, .reward = {"diamond", 50}}); }

void Events::keep(Archive& archive) {
  archive("type", event_.type);
  archive("stepsNeeded", event_.steps);
  archive("rewardType", event_.reward.type);
  archive("rewardValue", event_.reward.value);
  archive("end", end_);
  archive("steps", steps_);
  archive("paid", paid_);
}

// The demonstration always has an event. In other worlds tests announce theirs, and see them end.
void Events::step() {
  if (world.season > 1 && !running()) seed();
}

void Events::announce(Event event) {
  end_ = world.now() + event.seconds;
  event_ = std::move(event);
  steps_.clear();
  paid_.clear();
}

void Events::advance(const Player& player, const std::string& type) {
  if (running() && type == event_.type) steps_[player.id] = std::min(event_.steps, steps_[player.id] + 1);
}

Answer Events::describe(const Player& player) {
  World::Members all;
  if (world.season > 1) all = {{"reward-hd", "campaign/season.jpg"}, {"reward-image", "campaign/season.jpg"}};
  if (running())
    all.insert({{"image-hd", "campaign/event.jpg"},
                {"image", "campaign/event.jpg"},
                {"eventType", event_.type},
                {"showButton", true},
                {"eventProgress", std::to_string(steps_[player.id]) + "/" + std::to_string(event_.steps)},
                {"eventCompleted", paid_.contains(player.id)},
                {"remainingSeconds", world.secondsTo(end_)}});
  return ok(all.empty() ? emptyObject() : World::objectOf(all));
}

Answer Events::complete(const Call& call) {
  constexpr double patience = 30;
  Player& player = call.player;
  const Answer reward = ok({{"rewardType", event_.reward.type}, {"rewardValue", event_.reward.value}});
  // A player who lost the answer with his line asks again after the resume, and gets the same answer.
  Payment& latest = payments_[player.id];
  const bool resumed = call.peer->resumes != latest.resumes;
  latest.resumes = call.peer->resumes;
  if (resumed && paid_.contains(player.id) && world.now() - latest.at < patience) return reward;
  if (!running() || steps_[player.id] < event_.steps || !paid_.insert(player.id).second) return refusal("Not yet.");
  world.subject<Prizes>().give(player, event_.reward.type, event_.reward.value);
  latest.at = world.now();
  return reward;
}

}  // namespace standin
