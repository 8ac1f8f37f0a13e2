// The computer opponent's moods: when it wants to show which emote.
#pragma once

#include <functional>
#include <vector>

#include "BotView.h"

class BotEmotes {
 public:
  using Show = std::function<void(int emote, BotSmiley why)>;
  explicit BotEmotes(const Show& show) : show_(show) {}
  void step(float f);
  void goalFell(bool own);
  void answer(int emote);

 private:
  void sometimes(const std::vector<int>& emotes, BotSmiley why);
  void wish(int emote, BotSmiley why);

  static inline float emoteClock = 0;  // seconds of play since any bot last wanted to show an emote, over all matches
  const Show& show_;
};
