#include "ComputerOpponent.h"

#include "engine/Particles.h"
#include "engine/Random.h"
#include "game/bot/OfflineAI.h"
#include "game/figure/PlayerActor.h"
#include "game/items/PowerPick.h"
#include "game/page/Match.h"
#include "rooms/cups/Api.h"

namespace {

int powersOfBot(float mistakeFrequency) {
  if (mistakeFrequency > .75f) return 1 + engine::roll(2);
  return mistakeFrequency > .5f ? 2 + engine::roll(2) : 3;
}

}  // namespace

ComputerOpponent::ComputerOpponent(Match& match) : match_(match) {}

ComputerOpponent::~ComputerOpponent() = default;

void ComputerOpponent::initOfflineAI() {
  offlineAI = std::make_unique<OfflineAI>();
  offlineAI->stadiumExtra = match_.context.stadiumExtraSize;
  offlineAI->humanSide = match_.context.mySide;
  offlineAI->onSmiley = [this](int emote, BotSmiley why) { match_.chat.offlineAISmiley(emote, why != BotSmiley::spontaneous); };
}

void ComputerOpponent::dismiss() { offlineAI.reset(); }

std::vector<match::Item> ComputerOpponent::selectItemsForAI() const {
  using enum match::Item;
  const MatchContext& context = match_.context;
  if (context.has(RoomFeature::noSuperPowers)) return {};
  std::vector<match::Item> attack{Powershot, GoalLarge, Freeze, Invisibility, Clone};
  std::vector<match::Item> defence{GoalSmall, PlayerUp, MoveReverse};
  for (auto* list : {&attack, &defence}) {
    std::erase_if(*list, [&](match::Item power) {
      return givenToOpponent(power, context.setup.roomFeatures) || !match::powerAllowed(context.localRules, power);
    });
    engine::shuffle(*list);
  }
  if (attack.size() > 2 && engine::roll(3) == 0) attack.resize(2);  // the third one is for defence then

  std::vector<match::Item> chosen = attack;
  chosen.insert(chosen.end(), defence.begin(), defence.end());
  int count = powersOfBot(offlineAI->mistake);
  if (context.customMatch()) count = std::clamp(ZebCupManager::getInstance()->powerSlots, 0, count);
  chosen.resize(std::min(chosen.size(), size_t(count)));
  return chosen;
}

void ComputerOpponent::step() {
  describeMatch();
  describePowers();
  offlineAI->step(1);
  obey();
}

void ComputerOpponent::describeMatch() {
  const MatchStage& stage = match_.stage;
  const PlayerActor* human = stage.myPlayer();
  const PlayerActor* own = stage.opponent();
  OfflineAI& bot = *offlineAI;
  bot.secondsLeft = match_.local.secondsLeft;
  bot.score1 = match_.context.lastScore1;
  bot.score2 = match_.context.lastScore2;
  if (match_.tutorial.tutorialStep == TutorialCourse::Step::realMatch)
    bot.mistake = (bot.secondsLeft + 150) / 240;  // it plays better as the match goes on

  bot.ballX = match_.ball.x;
  bot.ballY = match_.ball.y;
  bot.ballVX = match_.ball.vx;
  bot.ballVY = match_.ball.vy;
  bot.fireBall = stage.fireball->active();
  bot.scale1 = stage.player1->playerScale();
  bot.scale2 = stage.player2->playerScale();

  bot.humanInvisible = human->isInvisible();
  bot.humanY = bot.humanInvisible ? standY : human->body.y;
  if (!bot.humanInvisible) {
    bot.humanX = human->body.x;
    bot.humanSizedUp = human->isSizeUp();
  }
  bot.humanFrozen = human->isFrozen();
  bot.humanCloneOrBallFaded = human->body.clone || stage.ball->opacity() != 255;
  bot.humanItemCount = unsigned(match_.context.selectedItems.size());
  bot.humanGoalScale = human->getGoalAreaScale();
  bot.humanGoalSmall = bot.humanGoalScale < 1;

  bot.botX = own->body.x;
  bot.botY = own->body.y;
  bot.botFrozen = own->isFrozen();
  bot.botSizedUp = own->isSizeUp();
  bot.botInvisible = own->isInvisible();
  bot.botReversed = own->isMoveReverse();
  bot.botFainted = own->isComa();
  bot.botHasClone = bool(own->body.clone);
  bot.botWarned = own->body.warned;
  bot.botGoalScale = own->getGoalAreaScale();
  bot.botGoalBig = bot.botGoalScale > 1;
}

void ComputerOpponent::describePowers() {
  const MatchContext& context = match_.context;
  const PlayerActor* human = match_.stage.myPlayer();
  OfflineAI& bot = *offlineAI;
  const bool humanHindered = human->isFrozen() || human->isMoveReverse();
  const bool humanInTrouble = humanHindered || human->isComa() || match_.stage.warningSigns[context.mySide]->visible();
  const bool botStronger = bot.botInvisible || bot.botHasClone || (bot.botSizedUp && !human->isSizeUp());
  bot.advantage = humanInTrouble || botStronger || bot.botGoalBig || bot.humanGoalScale > 1;

  const bool giant = (bot.botSizedUp || human->isSizeUp()) && !context.has(RoomFeature::bigPlayers);
  const bool goalsPlain = bot.humanGoalScale >= 1 && bot.humanGoalScale <= 1.05f && std::abs(bot.botGoalScale - 1) <= .05f;
  const bool fire = bot.fireBall || match_.stage.opponent()->body.fireShot;
  bot.itemsWindow = context.ballInPlay && goalsPlain && !giant && !humanHindered && !fire;
}

void ComputerOpponent::obey() {
  const OfflineAI& bot = *offlineAI;
  MatchBody& body = match_.stage.opponent()->body;
  body.input.left = bot.intentLeft;
  body.input.right = bot.intentRight;
  body.input.jump = bot.intentJump;
  if (bot.intentKick) body.input.kick = body.kickRequest = true;
  if (bot.intentLowKick) {
    body.lowKickRequest = true;
    if (-forward(body.side) * body.legAngle < 20) body.swinging = true;
  }
}

void ComputerOpponent::usePower() {
  if (std::exchange(offlineAI->useItemNow, false))
    match_.powers.offlineUseItemForPlayer(match_.context.opponentSide(), offlineAI->itemToUse);
}
