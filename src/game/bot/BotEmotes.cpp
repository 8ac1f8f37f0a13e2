#include "BotEmotes.h"

#include "engine/Life.h"
#include "engine/Random.h"

namespace {
// Emotes are numbered by their place in the emote panel.
const std::vector<int> afterScoring{7, 5, 3, 2}, afterConceding{6, 5, 1, 0};
const std::vector<std::vector<int>> repliesTo{{7, 6, 5, 0, 8}, {7, 5, 0, 2, 3, 8}, {6, 1, 4},       {6, 5, 1, 4}, {5},
                                              {5, 8},          {7, 0, 3, 8},       {7, 6, 5, 0, 8}, {6, 5, 0, 1}, {5, 9}};
}  // namespace

void BotEmotes::step(float f) {
  emoteClock += f / 60;
  if (emoteClock > 12 && engine::roll(7500) == 0) wish(engine::roll(9), BotSmiley::spontaneous);
}

void BotEmotes::goalFell(bool own) { sometimes(own ? afterScoring : afterConceding, own ? BotSmiley::scored : BotSmiley::conceded); }

void BotEmotes::answer(int emote) {
  if (emote >= 0 && emote < int(repliesTo.size())) sometimes(repliesTo[emote], BotSmiley::reply);
}

void BotEmotes::sometimes(const std::vector<int>& emotes, BotSmiley why) {
  if (engine::roll(6) == 0) wish(engine::pick(emotes, 0), why);
}

void BotEmotes::wish(int emote, BotSmiley why) {
  emoteClock = 0;
  engine::fire(show_, emote, why);
}
