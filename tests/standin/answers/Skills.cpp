// The four skills: one upgrade at a time is paid in gold, waited for or skipped for diamonds, and collected.
#include <algorithm>

#include "game/skills/Commands.h"
#include "standin/Residents.h"

namespace standin {
namespace {

struct Skills : Subject {
  static constexpr int topLevel = 10;
  static constexpr double upgradeSeconds = 60;

  struct Training {
    std::map<std::string, int> reached{};  // the highest level by skill, which may be above the one in play
    std::string skill{};                   // that is being upgraded
    double until = 0;
    void keep(Archive& archive) {
      archive("reached", reached);
      archive("skill", skill);
      archive("until", until);
    }
  };
  std::map<int, Training> trainings;

  explicit Skills(World& world) : Subject(world) {
    on(command::skills, [this](const Call& call) { return ok(data(call.player)); });
    onSkill(command::startSkillUpgrade, &Skills::start);
    onSkill(command::skipSkillLevel, &Skills::skip);
    onSkill(command::upgradeSkill, &Skills::collect);
    onSkill(command::skillVideoWatched, &Skills::shorten);
    on(command::setSkillLevel, [this](const Call& call) { return play(call.player, call.body.text("skill"), call.body.number("level")); });
    hear(command::robotSkills, [](const Call&) {});
  }

  void seed() override { world.player(Residents::captain).skills = {{"move", 4}, {"jump", 3}, {"kick", 5}, {"scale", 2}}; }
  void keep(Archive& archive) override { archive("trainings", trainings); }

  void onSkill(int command, Answer (Skills::*handler)(Player&, const std::string&)) {
    on(command, [this, handler](const Call& call) {
      const std::string skill = call.body.text("skill");
      return call.player.skills.contains(skill) ? (this->*handler)(call.player, skill) : refusal("unknown skill");
    });
  }

  static int price(int reached) { return 250 * reached; }
  int reached(const Player& player, const std::string& skill) {
    return std::max(trainings[player.id].reached[skill], player.skills.at(skill));
  }
  int skipPrice(const Training& training) const { return (world.secondsTo(training.until) + 9) / 10; }

  Body data(const Player& player) {
    const Training& training = trainings[player.id];
    Body prices, skills, config;
    for (int level = 1; level < topLevel; ++level) prices.add(std::to_string(level), Body{{"price", price(level)}});
    for (const auto& [skill, level] : player.skills) {
      const bool running = training.skill == skill;
      const int left = running ? world.secondsTo(training.until) : 0;
      skills.add(skill, Body{{"level", level},
                             {"maxLevel", reached(player, skill)},
                             {"levelUp", running && left == 0},
                             {"skipDiamond", running ? skipPrice(training) : 0},
                             {"remainingTime", left}});
      config.add(skill, prices);
    }
    return {{"watchVideo", false}, {"userCharData", skills}, {"config", config}};
  }

  Answer start(Player& player, const std::string& skill) {
    Training& training = trainings[player.id];
    const int level = reached(player, skill);
    if (!training.skill.empty() || level >= topLevel) return refusal("cannot be upgraded");
    if (!player.pay({.gold = price(level)})) return refusal("not enough gold");
    training.skill = skill;
    training.until = world.now() + upgradeSeconds;
    return ok();
  }

  Answer skip(Player& player, const std::string& skill) {
    Training& training = trainings[player.id];
    if (training.skill != skill) return refusal("cannot be upgraded");
    if (!player.pay({.diamonds = skipPrice(training)})) return refusal("not enough diamonds");
    training.until = 0;
    return collect(player, skill);
  }

  Answer collect(Player& player, const std::string& skill) {
    Training& training = trainings[player.id];
    if (training.skill != skill || world.secondsTo(training.until) > 0) return refusal("cannot be upgraded");
    training.skill.clear();
    player.skills[skill] = training.reached[skill] = reached(player, skill) + 1;
    return ok();
  }

  Answer shorten(Player& player, const std::string& skill) {
    Training& training = trainings[player.id];
    if (training.skill != skill) return refusal("cannot be upgraded");
    training.until -= upgradeSeconds / 4;
    return ok();
  }

  Answer play(Player& player, const std::string& skill, int level) {
    if (!player.skills.contains(skill) || level < 1 || level > reached(player, skill)) return refusal("unknown level");
    trainings[player.id].reached[skill] = reached(player, skill);
    player.skills[skill] = level;
    return ok();
  }
};

const Enrolled<Skills> skillsEnrolled("skills");

}  // namespace
}  // namespace standin
