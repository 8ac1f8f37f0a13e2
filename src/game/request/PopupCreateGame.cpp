#include "PopupCreateGame.h"

#include <algorithm>

#include "Api.h"
#include "core/Ask.h"
#include "core/Delegate.h"
#include "core/UserSettings.h"
#include "game/page/Atlas.h"
#include "net/SocketTCP.h"
#include "teams/service/Api.h"
#include "teams/wall/Api.h"
#include "ui/Counters.h"
#include "ui/Make.h"
#include "ui/lists/Rows.h"
#include "ui/popups/DialogSimpleAlert.h"

void openMatchRequest(const std::string& friendId) {
  if (!friendId.empty()) openPopup<PopupCreateGame>(friendId);
}

void openTeamMatchRequest(std::function<void(int)> created) { openPopup<PopupCreateGame>(std::move(created)); }

void PopupCreateGame::build() {
  if (!isTeam()) onPush(alive, command::matchRequestRejected, [this](const Reply&) { rejected(); });
  const Rect ground = addGround();

  wish_ = {};
  nextRow_ = isTeam() ? 85_u : 105_u;
  addOption("Stadium", {{tr("Standard"), 1}, {tr("Large"), 2}}, wish_.stadium);
  addBet();
  std::vector<Choice> modes;
  for (const MatchWish::Mode& mode : MatchWish::modes) modes.push_back({tr(mode.title), mode.league});
  addOption("game mode", modes, wish_.league);
  addRange("seconds", "%i", 45, 240, 15, wish_.seconds);
  if (!isTeam()) addRange("number of wins", "%i", 1, 10, 1, wish_.wins);
  addRange("goal area", "%%%i", 50, 150, 25, wish_.goalArea);
  addBall({-.4f * ground.w, isTeam() ? -80_u : -100_u});

  addButton(content(), {.at = {200_u, isTeam() ? 119_u : 140_u}, .height = 47_u, .name = "close"}, "button/close.png", [this] { close(); });
  ButtonImageWithText* request = addButton(content(), {.at = {0, isTeam() ? -114.75_u : -135_u}, .height = 50_u}, "button/green-150x50.png",
                                           tr("Request Match"), [this] { onCreate(); });
  request->labelFitH(15_u);
  request->label->maxWidth(.8f * request->size().x);
  content()->scale(.9f);
}

Rect PopupCreateGame::addGround() {
  Sprite* ground = content()->add<Sprite>({.z = -1, .height = 298_u}, isTeam() ? "popup/com/bg-new2.png" : "popup/creategame/bg.png");
  if (isTeam()) {
    ground->scale(ground->scale() * Vec2{1, .85f});
    content()->add<Sprite>({.at = {-.31_h, 0}, .height = .52_h}, TeamManager::getInstance()->getFlagPath())->opacity(75);
  }
  return ground->box();
}

OptionRow* PopupCreateGame::addOption(const char* title, const std::vector<Choice>& choices, int& setting, Fn changed) {
  std::vector<std::string> texts;
  for (const Choice& choice : choices) texts.push_back(choice.text);
  const int now = int(std::ranges::find(choices, setting, &Choice::value) - choices.begin());
  const auto choose = [choices, &setting, changed](int i) {
    setting = choices[size_t(i)].value;
    engine::fire(changed);
  };
  const OptionLook shape{.textSize = 18_u,
                         .titleRight = 0,
                         .titleWidth = 140_u,
                         .valueX = 90_u,
                         .box = {88_u, 29.5_u},
                         .arrowReach = 62_u,
                         .arrowHeight = 35.2_u};
  OptionRow* row = addOptionRow(content(), tr(title), texts, now, choose, shape);
  row->name(title);
  row->pos({-2_u, nextRow_});
  nextRow_ -= 37.5_u;
  return row;
}

void PopupCreateGame::addRange(const char* title, const char* format, int lowest, int highest, int step, int& setting) {
  std::vector<Choice> choices;
  for (int value = lowest; value <= highest; value += step) choices.push_back({sformat(format, value), value});
  addOption(title, choices, setting);
}

void PopupCreateGame::addBet() {
  std::vector<Choice> bets;
  for (int bet : MatchWish::bets) bets.push_back({intFormat(bet), bet});
  betRow_ = addOption("bet", bets, wish_.bet, [this] { showBet(); });
  Label* value = betRow_->valueLabel;
  value->fontSize(16_u);

  if (const double cooldown = betCooldown(); cooldown > 0) {
    betRow_->titleLabel->opacity(100);
    countdown(value, engine::Deadline::in(cooldown), timeIn::twoUnits);
    for (ButtonImage* arrow : {betRow_->down, betRow_->up}) {
      arrow->image->tint({60, 60, 60});
      arrow->disable();
    }
    return;
  }
  value->pos(value->pos() - Vec2{10_u, 0});
  coin_ = betRow_->add<Sprite>({.height = 16_u}, "page/purchase/goldParticle.png");
  showBet();
}

void PopupCreateGame::showBet() {
  if (wish_.bet > UserSettings::getInstance()->getGold()) {
    wish_.bet = 0;
    betRow_->select(0);
  }
  coin_->pos({betRow_->valueLabel->box().right() + 12_u, 0});
}

void PopupCreateGame::addBall(Vec2 at) {
  ButtonImage* button = addButton(content(), {.at = at, .height = 70_u, .name = "ball"}, "nothing.png", {});
  Sprite* ball = button->holder->add<Sprite>({.height = 40_u}, atlas(ballRegion(wish_.ball)));
  ball->run(forever(engine::turnBy(180, 3)));
  button->onTap([=, this](ButtonImage*) {
    wish_.ball = wish_.ball % ballKinds + 1;
    ball->region(ballRegion(wish_.ball));
  });
}

void PopupCreateGame::onCreate() {
  if (!isTeam() && !countRequestTo(friendId_)) return wait({});  // too many requests: sends none, but looks as if it did
  if (wish_.bet > 0) noteBet();
  const auto answered = [this, open = Alive::Token(alive)](const Reply& reply) {
    if (reply.ok || reply.silent) removeTeamInvitation();  // this request replaces it, because the server keeps only one
    // Withdraws a request that may have arrived, because nobody waits for the friend here.
    if (reply.silent || (reply.ok && !open)) delegate()->cancelMatchRequest();
    if (!open) return;
    if (reply.ok) return taken();
    refused(reply, tr("Failed To Create Game"), tr(reply.error));
  };
  delegate()->mainSocket->connectToLobbyForce({});  // on every page, because only the lobby passes requests on
  ask(account, command::requestMatch, wish_.request(friendId_), answered, {.overlay = true, .once = true});
}

void PopupCreateGame::taken() {
  delegate()->teamWallRequest = isTeam();
  if (!isTeam()) return wait([] { delegate()->cancelMatchRequest(); });
  close();
  engine::fire(gameCreated_, wish_.bet);
}

void PopupCreateGame::wait(Fn closed) {
  PopupWait* waiting = (new PopupWait)->setUp();
  waiting->setTitle(tr("Waiting For Player"));
  waiting->setMessage(tr("Waiting for your friend to join the match."));
  waiting->popup->onDestroy([closed](Popup*) { engine::fire(closed); });  // also runs when another match begins
  onPush(waiting->alive, command::matchAgreed, [waiting](const Reply&) { waiting->popup->onDestroy({}); });  // but not when this one does
  waiting->openAndForget();
  waitPopup_ = waiting;
}

void PopupCreateGame::rejected() {
  DialogSimpleAlert::show(tr("Request Rejected"), tr("Friend rejected your match request."));
  if (waitPopup_) waitPopup_->close();
}
