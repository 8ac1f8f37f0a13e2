#include "PopupEventShowReward.h"

#include "core/AudioManager.h"
#include "engine/Clock.h"
#include "progress/prizes/Ceremony.h"

void PopupEventShowReward::setUp(Prize prize) {
  prize_ = std::move(prize);
  takeTheStage(this);
}

void PopupEventShowReward::build() {
  addDarkLayer(content());
  content()->add<PrizeNode>(Place{.at = {0, .08_h}}, prize_, true)->grow();
  engine::after(alive, 2, [this] {
    addRewardButton(this, [this] {
      sound("correct.wav");
      close();
    });
  });
}
