#include "OnlinePlay.h"
#include "Sounds.h"
#include "game/figure/PlayerActor.h"
#include "game/hud/MenuInGame.h"
#include "game/hud/MenuInGameUseItem.h"
#include "game/hud/ScoreBoard.h"
#include "game/hud/SmileyNode.h"
#include "game/page/Commands.h"
#include "game/page/KeyBindings.h"
#include "game/skills/Api.h"
#include "game/stadium/Stadium.h"
#include "progress/events/Api.h"
#include "progress/missions/Api.h"
#include "progress/missions/Commands.h"
#include "progress/missions/MissionService.h"
#include "progress/wheel/Commands.h"
#include "progress/wheel/WheelService.h"
#include "social/profile/Api.h"
#include "standin/Teams.h"
#include "standin/answers/Progress.h"
#include "teams/service/Api.h"
#include "teams/service/Commands.h"
#include "ui/ButtonImage.h"
#include "ui/popups/DialogSimpleAlert.h"
#include "ui/popups/PopupManager.h"

INSTANTIATE_TEST_SUITE_P(Online, OnEitherLine, testing::Bool(), OnEitherLine::nameOf);

namespace {

TEST_P(OnEitherLine, TwoPeoplePlayOverAPoorLineAndAgreeOnARematch) {
  ASSERT_NO_FATAL_FAILURE(launch());
  ASSERT_NO_FATAL_FAILURE(pairWithBob());
  const int logins = server.times(command::login);
  server.weather = poorLine;
  bobJoins();
  ASSERT_NO_FATAL_FAILURE(kickOff());
  EXPECT_EQ(server.times(command::login), logins + !GetParam());
  EXPECT_EQ(game().stage.scoreBoard->name2Label->text(), "bob");

  for (int side : {1, 2, 1}) ASSERT_NO_FATAL_FAILURE(hostedGoalFor(side));
  ASSERT_TRUE(comes([] { return context().lastScore1 == 2 && context().ballInPlay; }));
  EXPECT_EQ(context().lastScore2, 1);
  EXPECT_TRUE(findText(" ms"));
  const int gold = UserSettings::getInstance()->getGold();
  runOutHostedClock();
  ASSERT_TRUE(resultComes());
  EXPECT_EQ(record().outcome, GameEndOutcome::Won);
  EXPECT_EQ(record().ownResult.goals, 2);
  EXPECT_EQ(record().opponentResult.goals, 1);
  EXPECT_EQ(record().goldStat.delta, 100);
  EXPECT_EQ(record().pointsStat.delta, 3);
  EXPECT_EQ(UserSettings::getInstance()->getGold(), gold + 100);

  result().rematchCallback();
  ASSERT_TRUE(comes([&] { return bob.times(command::rematchAsked); }));
  bob.ask(command::rematchAccept);
  bobJoins();
  ASSERT_NO_FATAL_FAILURE(kickOff());
  EXPECT_EQ(server.times(command::rematchWithdraw), 0);
  server.push(command::rematchAgreed, Body{{"iid", server.matches().latest()->iid}}.text());  // a second time
  EXPECT_EQ(game().stage.scoreBoard->getScore1(), 0);
  ASSERT_NO_FATAL_FAILURE(hostedGoalFor(2));
  runOutHostedClock();
  ASSERT_TRUE(resultComes());
  EXPECT_EQ(record().outcome, GameEndOutcome::Lost);
  EXPECT_EQ(server.player().lastMatches, "20");

  result().nextMatchCallback();
  server.matches().searchPatience = 0;
  ASSERT_NO_FATAL_FAILURE(reachPick());
  EXPECT_TRUE(context().setup.robotMatch) << "after a match over such a line";
}

TEST_P(OnEitherLine, ASpectatorWhoComesLateSeesTheScoreAndTheEnd) {
  standin::Player& cleo = server.player("cleo");
  cleo.resident = true;
  server.matches().residentsPlay = false;
  const standin::Match& watched = server.matches().make({.players = {cleo.id, server.player("bob").id}});
  bobJoins();
  ASSERT_NO_FATAL_FAILURE(hostedGoalFor(2));
  ASSERT_TRUE(comes([&] { return hosted().phase == match::Phase::Play; }));
  hosted().players[0].sizeUpTime = 60;

  server.weather = poorLine;
  MatchSetup setup = privateSetup(watched);
  setup.spectating = true;
  ASSERT_NO_FATAL_FAILURE(launch(setup));
  ASSERT_TRUE(comes([] { return context().matchStarted; }));
  EXPECT_EQ(game().stage.scoreBoard->getScore2(), 1);
  EXPECT_FALSE(game().stage.useItemMenu->visible());
  EXPECT_TRUE(game().stage.player1->isSizeUp());
  EXPECT_EQ(timesPlayed(*this, "player/item-green.wav"), 0) << "news from before he came";
  EXPECT_TRUE(comes([] { return game().stage.watchersNode->visible(); })) << "he is one himself";
  server.push(command::matchChat, R"({"side":1,"smiley":3})");
  EXPECT_TRUE(comes([] { return game().stage.player2->hasSmiley(); }));

  DailyMission goals{.type = DailyMissionEventType::ScoreGoals}, faints{.type = DailyMissionEventType::FaintOpponents};
  goals.target = faints.target = goals.goal = faints.goal = 9;
  MissionCounter& missions = MissionService::get().today;
  missions.begin({goals, faints});
  ASSERT_NO_FATAL_FAILURE(hostedGoalFor(1));
  EXPECT_TRUE(comes([] { return game().stage.scoreBoard->getScore1() == 1; }));
  game().stage.player2->comaIn();
  for (const DailyMission& mission : missions.missions) EXPECT_EQ(mission.progress, 0) << "for watching: " << int(mission.type);
  runOutHostedClock();
  dismiss("cleo 1 - 1 bob");
  ASSERT_TRUE(arrivesOn(pages::Menu));
  EXPECT_TRUE(delegate()->pageParams.contains("liveMatches"));
}

TEST_P(OnEitherLine, ABrokenLineIsTakenUpAndTheMatchGoesOn) {
  ASSERT_NO_FATAL_FAILURE(playBob());
  for (int score : {1, 2}) {
    const int connects = server.connects;
    server.drop();
    ASSERT_TRUE(comes([&] { return server.connects > connects && delegate()->matchSocket->connected(); }));
    ASSERT_NO_FATAL_FAILURE(hostedGoalFor(1));
    ASSERT_TRUE(comes([=] { return context().lastScore1 == score && !context().connectionPause; }));
  }
  runOutHostedClock();
  ASSERT_TRUE(resultComes());
  EXPECT_EQ(record().outcome, GameEndOutcome::Won);
}

TEST_P(OnEitherLine, FriendsPlayASeriesInWhichADrawCountsForNobody) {
  const standin::Match& series = server.matches().make({.players = {server.player("bob").id, server.player().id}, .winsNeeded = 2});
  MissionCounter& missions = MissionService::get().today;
  missions.begin({DailyMission{.type = DailyMissionEventType::PlayTeammateMatches, .target = 9, .goal = 9}});
  delegate()->randomMatchmaking = false;
  UserSettings::getInstance()->setFullSearch(true);
  ASSERT_NO_FATAL_FAILURE(launch(privateSetup(series)));
  EXPECT_TRUE(findText("Opponent is Connecting"));
  EXPECT_FALSE(sees("Expand Search", 1));
  int missing = 2;
  for (int scorer : {1, 0, 2, 2}) {
    if (context().matchOver) {
      EXPECT_TRUE(findText(missing == 1 ? "1 match to win" : "2 matches to win"));
      result().nextMatchCallback();
    }
    bobJoins();
    ASSERT_NO_FATAL_FAILURE(kickOff());
    if (scorer) hostedGoalFor(scorer);
    runOutHostedClock();
    ASSERT_TRUE(resultComes());
    EXPECT_EQ(record().winnerSide, scorer == 0 ? gameWinner::nobody : scorer == 1 ? gameWinner::opponent : gameWinner::user);
    missing -= scorer == 2;
  }
  EXPECT_EQ(record().outcome, GameEndOutcome::Won);
  EXPECT_EQ(record().ownResult.seriesWins, 2);
  EXPECT_FALSE(record().nextMatchVisible || record().rematchVisible);
  EXPECT_EQ(missions.missions.at(0).progress, 0) << "neither has a team";
}

TEST_P(OnEitherLine, WhoGoesHomeEndsTheSeriesAndFindsHisStakeAgain) {
  const int before = UserSettings::getInstance()->getGold();
  const standin::Match& series = server.matches().make(
      {.players = {server.player("bob").id, server.player().id}, .entry = {.gold = 100}, .prize = {.gold = 200}, .winsNeeded = 2});
  ASSERT_NO_FATAL_FAILURE(launch(privateSetup(series)));
  bobJoins();
  ASSERT_NO_FATAL_FAILURE(kickOff());
  runOutHostedClock();
  ASSERT_TRUE(resultComes());
  EXPECT_EQ(UserSettings::getInstance()->getGold(), before - 100);
  bobJoins();
  tap("home");
  ASSERT_TRUE(arrivesOn(pages::Modes));
  EXPECT_TRUE(comes([&] { return bob.times(command::opponentLeft) == 1; }, 5));
  EXPECT_TRUE(comes([&] { return UserSettings::getInstance()->getGold() == before; }, 5));
}

TEST_F(OnlinePlay, TheOwnFigureAnswersAtOnceAndPowersReachTheHost) {
  ASSERT_NO_FATAL_FAILURE(playBob());
  server.weather = {.delay = .1};
  pass(2);
  const float before = game().stage.player1->getPosition().x;
  game().controls.onButton(Button::right, true);
  step();
  EXPECT_GT(game().stage.player1->getPosition().x, before);
  game().controls.onButton(Button::right, false);
  EXPECT_TRUE(comes([&] { return hosted().players[0].x > -150; }));

  MenuInGameUseItem& powers = *game().stage.useItemMenu;
  powers.setSelected({"freeze"});
  powers.reset();
  ASSERT_TRUE(comes([] { return context().resetFrames == 0 && game().online.live(); }));
  powers.useItem(0);
  EXPECT_TRUE(comes([&] { return hosted().players[1].frozenTime > 0 && game().stage.player2->isFrozen(); }));

  server.matches().latest()->host().ticks[1] = 1;
  EXPECT_TRUE(sees("powers2"));
  EXPECT_FALSE(find("powers1"));

  const int resumes = server.times(Session::Resume);
  server.drop();
  ASSERT_TRUE(comes([&] { return server.times(Session::Resume) > resumes && game().online.live(); }));
  pass(1);
  EXPECT_EQ(server.times(command::usePower), 1) << "the broken line has used another";
}

TEST_F(OnlinePlay, ThreeDigitsCountDownToTheWhistle) {
  ASSERT_NO_FATAL_FAILURE(launch());
  ASSERT_NO_FATAL_FAILURE(pairWithBob());
  bobJoins();
  ASSERT_NO_FATAL_FAILURE(reachPick());
  game().stage.popupSelectItems->close();
  int digits = 0;
  const Node* latest = nullptr;
  ASSERT_TRUE(comes([&] {
    const auto& shown = game().stage.counterNode->children();
    if (!shown.empty() && std::exchange(latest, &*shown.back()) != &*shown.back()) ++digits;
    return context().matchStarted;
  }));
  EXPECT_EQ(digits, 3);
}

TEST_F(OnlinePlay, LettingGoTheEarlierOfTwoDirectionKeysChangesNothing) {
  ASSERT_NO_FATAL_FAILURE(playBob());
  const int left = KeyBindings::get(KeyAction::moveLeft), right = KeyBindings::get(KeyAction::moveRight);
  key(left, true);
  key(right, true);
  key(left, false);
  EXPECT_TRUE(comes([&] { return hosted().players[0].x > -120; }, 3));
}

// The rules forget the buttons of a player who is frozen or knocked out.
TEST_F(OnlinePlay, AKeyThatIsHeldThroughIceOrAKnockOutGoesOnMovingTheFigure) {
  ASSERT_NO_FATAL_FAILURE(playBob());
  server.weather = poorLine;
  match::PlayerState& ada = hosted().players[0];
  auto runs = [&] { return ada.buttons == match::button::right; };
  key(KeyBindings::get(KeyAction::moveRight), true);
  for (double match::PlayerState::*bond : {&match::PlayerState::frozenTime, &match::PlayerState::comaTime}) {
    ASSERT_TRUE(comes(runs, 3));
    ada.*bond = 1;
    ada.buttons = 0;
  }
  EXPECT_TRUE(comes(runs, 3));
}

TEST_F(OnlinePlay, AnOfferedPowerThatIsRefusedComesBackWithItsDiamonds) {
  ASSERT_NO_FATAL_FAILURE(playBob());
  auto& user = *UserSettings::getInstance();
  user.setDiamond(5);
  delegate()->numbers["itemInitialDiamondValue"] = 5;
  MenuInGameUseItem& powers = *game().stage.useItemMenu;
  powers.displayDiamondItems(false, 1);
  const std::string power = powers.selected().at(0);
  ASSERT_TRUE(comes([] { return context().ballInPlay && game().online.live(); }));
  powers.useItem(0);
  EXPECT_EQ(user.getDiamond(), 0);
  server.push(command::usePower, Body{{"item", power}, {"price", 5}}.text(), {.line = standin::Line::Match});
  ASSERT_TRUE(comes([&] { return user.getDiamond() == 5; }));
  EXPECT_EQ(dynamic_cast<ButtonImage*>(find(power))->image->tint().g, 255) << "dim, as if it could not be paid";
  EXPECT_EQ(context().powersUsed, 0);
}

TEST_F(OnlinePlay, AGoalAndItsWhistleAreMadeUpForAfterAGap) {
  ASSERT_NO_FATAL_FAILURE(playBob());
  server.weather = {.loss = 1, .towardsServer = false};
  ASSERT_NO_FATAL_FAILURE(hostedGoalFor(1));
  ASSERT_TRUE(comes([&] { return hosted().phase == match::Phase::Play; }));
  pass(1);
  EXPECT_TRUE(game().stage.pauseOverlay->visible());
  server.weather = {};
  ASSERT_TRUE(comes([] { return context().lastScore1 == 1; }));
  EXPECT_TRUE(comes([] { return context().ballInPlay && !game().stage.pauseOverlay->visible(); }, 1));
}

TEST_F(OnlinePlay, LinesAndEmotesGoBothWays) {
  ASSERT_NO_FATAL_FAILURE(playBob());
  game().chat.openChat();
  ASSERT_TRUE(comes([&] { return bob.latest(command::matchChat).flag("typing"); }));
  type("  Grüß \"dich\" ");
  step(30);
  tap("Send");
  ASSERT_TRUE(comes([&] { return bob.latest(command::matchChat).text("text") == "Grüß \"dich\""; }));
  EXPECT_FALSE(game().chat.chatOpen);
  game().chat.openChat();
  type(std::string(689, 'a'));  // pasted
  step(30);
  tap("Send");
  EXPECT_TRUE(comes([&] { return bob.latest(command::matchChat).text("text") == std::string(61, 'a'); }));

  SmileyNode& emotes = *game().stage.smileyNode;
  emotes.toggle();
  tap("write");
  ASSERT_TRUE(comes([&] { return bob.latest(command::matchChat).flag("typing"); }));
  EXPECT_FALSE(emotes.panelOpen);
  back();
  EXPECT_TRUE(comes([&] { return !bob.latest(command::matchChat).flag("typing"); })) << "he waits for no line";

  bob.ask(command::matchChat, {{"text", "Servus"}});
  EXPECT_TRUE(sees("Servus"));
  EXPECT_TRUE(game().stage.player2->hasSmiley());
  EXPECT_TRUE(comes([] { return !game().stage.player1->hasSmiley(); }, 5)) << "he is not typing any more";
  ASSERT_TRUE(comes([] { return !game().stage.player2->hasSmiley(); }));
  game().chat.sendSmiley(4);
  EXPECT_TRUE(comes([&] { return bob.times(command::emote) == 1; }));
  server.pushBytes(command::emote, std::string(1, '\0'));
  EXPECT_TRUE(comes([] { return game().stage.player2->hasSmiley(); }));

  game().chat.openChat();
  runOutHostedClock();
  ASSERT_TRUE(resultComes());
  EXPECT_FALSE(game().chat.chatOpen) << "over the result";
}

TEST_F(OnlinePlay, AGreetingGoesOnWhenThePickOpensBeneathIt) {
  engine::keyboardOnScreen = false;
  ASSERT_NO_FATAL_FAILURE(launch());
  ASSERT_NO_FATAL_FAILURE(pairWithBob());
  ASSERT_NO_FATAL_FAILURE(bobJoins());
  ASSERT_TRUE(comes([] {
    game().chat.openChat();
    return game().chat.chatOpen;
  }));
  type("Good l");
  ASSERT_FALSE(game().stage.popupSelectItems->popup->isOpen());
  ASSERT_NO_FATAL_FAILURE(reachPick());
  type("uck");
  step(30);
  keepPicture("greeting over the pick");
  tap(engine::Vec2{find("freeze")->toScreen({}).x, findText("Good luck")->toScreen({}).y});
  type("!\n");
  EXPECT_TRUE(comes([&] { return bob.latest(command::matchChat).text("text") == "Good luck!"; }));
  EXPECT_EQ(server.times(command::buyPowerUp), 0) << "beneath the line";
}

TEST_F(OnlinePlay, TheKickOffSendsAnUnfinishedGreetingAndThenTheKeysMoveTheFigure) {
  engine::keyboardOnScreen = false;
  const auto press = [&](KeyAction action) {
    key(KeyBindings::get(action), true);
    pass(.5f);
    key(KeyBindings::get(action), false);
  };
  const auto greetUntilKickOff = [&](const char* greeting, const auto& endLine) {
    SCOPED_TRACE(greeting);
    ASSERT_NO_FATAL_FAILURE(bobJoins());
    ASSERT_NO_FATAL_FAILURE(reachPick());
    game().chat.openChat();
    type(greeting);
    ASSERT_NO_FATAL_FAILURE(kickOff());
    EXPECT_TRUE(comes([&] {
      const Json line = bob.latest(command::matchChat);
      return line.text("text") == greeting && !line.flag("typing");
    }));
    pass(.5f);
    keepPicture(std::string("kick-off ") + greeting);
    endLine();  // he hasn't seen yet that the line is gone
    EXPECT_EQ(popups(), 0u) << "asked whether he wants to leave";
    const float before = game().stage.myPlayer()->getPosition().x;
    press(KeyAction::moveRight);
    EXPECT_GT(game().stage.myPlayer()->getPosition().x, before + 5_u);
  };
  ASSERT_NO_FATAL_FAILURE(launch());
  ASSERT_NO_FATAL_FAILURE(pairWithBob());
  ASSERT_NO_FATAL_FAILURE(greetUntilKickOff("See you at", [&] {
    MenuInGameUseItem& powers = *game().stage.useItemMenu;
    powers.setSelected({"freeze"});
    powers.reset();
    press(KeyAction::topPower);  // a 1
    EXPECT_EQ(powers.powersLeft(), 1);
    press(KeyAction::chat);
    press(KeyAction::topPower);
    EXPECT_EQ(powers.powersLeft(), 0) << "his line is over";
  }));

  ASSERT_NO_FATAL_FAILURE(hostedGoalFor(2));
  game().chat.openChat();
  ASSERT_TRUE(comes([&] { return hosted().phase == match::Phase::Play && context().ballInPlay; }));
  EXPECT_TRUE(game().chat.chatOpen) << "the two seconds between goal and whistle are too short for a line";

  runOutHostedClock();
  ASSERT_TRUE(resultComes());
  result().rematchCallback();
  ASSERT_TRUE(comes([&] { return bob.times(command::rematchAsked); }));
  bob.ask(command::rematchAccept);
  ASSERT_NO_FATAL_FAILURE(greetUntilKickOff("", [&] { back(); }));
}

TEST_F(OnlinePlay, EveryOfferOfARematchCanBeTurnedDownOrWithdrawn) {
  ASSERT_NO_FATAL_FAILURE(playBob());
  runOutHostedClock();
  ASSERT_TRUE(resultComes());
  server.delay(command::playerData, 1, {.line = standin::Line::Lobby});
  tap("opponentProfile");
  for (int offers : {1, 2}) {
    bob.ask(command::rematchAsk);
    ASSERT_TRUE(sees("Add As Friend"));  // the profile lies beneath the question, even if it opens later
    dismiss("Opponent wants to re-match", "No");
    ASSERT_TRUE(comes([&] { return bob.times(command::rematchDeclined) == offers; }));
  }
  bob.ask(command::rematchAsk);
  ASSERT_TRUE(sees("Opponent wants to re-match"));
  bob.ask(command::rematchWithdraw);
  dismiss("Opponent canceled");
  EXPECT_FALSE(findText("Opponent wants to re-match"));
  EXPECT_EQ(server.times(command::rematchDecline), 2);

  result().rematchCallback();
  ASSERT_TRUE(comes([&] { return bob.times(command::rematchAsked); }));
  bob.ask(command::rematchDecline);
  EXPECT_TRUE(sees("Opponent rejected"));
  EXPECT_FALSE(findText("Waiting for opponent"));
}

TEST_F(OnlinePlay, AnOpponentWhoHasHisResultFirstIsNotLeftWaitingForARematch) {
  auto endAndAsk = [&] {
    runOutHostedClock();
    ASSERT_TRUE(comes([] { return context().matchOver; }));
    bob.ask(command::rematchAsk);
    ASSERT_FALSE(result().popup->isOpen());
  };
  ASSERT_NO_FATAL_FAILURE(playBob());
  ASSERT_NO_FATAL_FAILURE(endAndAsk());
  bob.ask(command::rematchWithdraw);
  ASSERT_TRUE(resultComes());
  EXPECT_FALSE(sees("re-match", 2)) << "which he has taken back";

  bob.ask(command::rematchAsk);
  tap("Yes");
  ASSERT_TRUE(comes([&] { return bob.times(command::rematchAgreed); }));
  bobJoins();
  ASSERT_NO_FATAL_FAILURE(kickOff());
  ASSERT_NO_FATAL_FAILURE(endAndAsk());
  EXPECT_TRUE(sees("Opponent wants to re-match"));
}

TEST_F(OnlinePlay, ARematchThatWasGivenUpCannotBeAccepted) {
  ASSERT_NO_FATAL_FAILURE(playBob());
  runOutHostedClock();
  tap("rematch");
  ASSERT_TRUE(sees("Waiting for opponent"));
  ASSERT_TRUE(comes([&] { return bob.times(command::rematchAsked); }));
  PopupManager::getInstance()->openStack().back()->close();
  EXPECT_TRUE(comes([&] { return bob.times(command::rematchWithdraw); }, 5));
  bob.ask(command::rematchAccept);
  EXPECT_EQ(bob.times(command::rematchAgreed), 0);
  EXPECT_FALSE(find("rematch"));
}

TEST_F(OnlinePlay, AResultThatComesTwiceCountsOnce) {
  ASSERT_NO_FATAL_FAILURE(playBob());
  MissionCounter& missions = MissionService::get().today;
  missions.begin({DailyMission{.type = DailyMissionEventType::WinSeasonWithoutPowers, .target = 9, .goal = 9}});
  auto tellResult = [&] {
    server.push(command::matchResult, R"({"type":"TimeUp","won":1,"p1Score":1,"p2Score":0})", {.line = standin::Line::Match});
  };
  tellResult();
  tellResult();
  ASSERT_TRUE(resultComes());
  tellResult();
  pass(2);
  EXPECT_EQ(missions.missions.at(0).progress, 1);
  EXPECT_TRUE(result().popup->isOpen());
}

TEST_F(OnlinePlay, AWarningEndsWithTheMatch) {
  ASSERT_NO_FATAL_FAILURE(playBob());
  const auto& signs = game().stage.warningSigns;
  ASSERT_TRUE(comes([&] { return signs[1]->visible() && signs[2]->visible(); })) << "for two who stand about";
  hosted().players[1].warnTime = 60;
  const auto& referees = game().stage.referees;
  ASSERT_TRUE(comes([&] { return referees[1]->visible() || referees[2]->visible(); }));
  EXPECT_TRUE(referees[2]->visible()) << "the card is Bob's";
  runOutHostedClock();
  ASSERT_TRUE(resultComes());
  EXPECT_FALSE(signs[1]->visible() || signs[2]->visible());
}

TEST_F(OnlinePlay, ARematchBeginsOnAnEmptyFieldWhateverWasOpenedFromTheResult) {
  ASSERT_NO_FATAL_FAILURE(playBob());
  standin::Player& opponent = server.player("bob");
  const int team = server.world.subject<standin::Teams>().found(opponent, "Night Owls").id;
  auto& skills = *PlayerSkillManager::getInstance();
  // An upgrade that will have ended when the skills page is asked for below, so that the page first fetches the skills.
  server.answer(command::skills, [](const Json&) { return R"({"status":"ok","result":{"userCharData":{"move":{"remainingTime":1}}}})"; });
  skills.fetchData();
  for (bool slow : {false, true}) {
    runOutHostedClock();
    ASSERT_TRUE(resultComes());
    if (slow) {
      ASSERT_TRUE(skills.isAnySkillFinishedUpgrade());
      for (int asked : {command::playerData, command::teamDetail, command::missions, command::skills})
        server.delay(asked, 4, {.line = standin::Line::Lobby});
      TeamManager::getInstance()->showTeamInfo(team);
      openMissions();
      skills.openSkillPage();
    }
    showUserProfile(opponent.idText());
    if (!slow) {
      tap("Last Matches");
      ASSERT_TRUE(comes([] { return PopupManager::getInstance()->openStack().size() == 3; }));
    }
    bob.ask(command::rematchAsk);
    dismiss("Opponent wants to re-match", "Yes");
    bobJoins();
    ASSERT_NO_FATAL_FAILURE(kickOff());
    EXPECT_TRUE(PopupManager::getInstance()->openStack().empty()) << "slow: " << slow;
  }
  runOutHostedClock();
  ASSERT_TRUE(resultComes());
  EXPECT_FALSE(record().rematchVisible) << "two are enough";
  result().nextMatchCallback();
  EXPECT_EQ(context().rematchCount, 0) << "of the next match";
}

TEST_F(OnlinePlay, AnEventsRewardLiesOverNoRematchHoweverLateItComes) {
  auto& events = server.world.subject<standin::Events>();
  EventManager& event = *EventManager::getInstance();
  ASSERT_NO_FATAL_FAILURE(playBob());
  int rematches = 0;
  for (int slow : {command::completeEvent, command::wheel}) {
    events.announce({.type = "completeMissions", .reward = {"SpecialWheel"}});
    events.advance(server.player(), "completeMissions");
    event.fetchEvents(true);
    runOutHostedClock();
    ASSERT_TRUE(resultComes());
    constexpr float late = 4;
    server.delay(slow, late, {.line = standin::Line::Lobby});
    const int asked = server.times(slow);
    event.checkIfCompletedEvent(EventManager::CompleteMissions);  // as the missions' board does
    ASSERT_TRUE(hears(slow, asked + 1));
    result().rematchCallback();
    ++rematches;
    ASSERT_TRUE(comes([&] { return bob.times(command::rematchAsked) == rematches; }));
    bob.ask(command::rematchAccept);
    bobJoins();
    ASSERT_NO_FATAL_FAILURE(kickOff());
    pass(late);
    EXPECT_TRUE(PopupManager::getInstance()->openStack().empty()) << slow;
    EXPECT_TRUE(WheelService::freeSpecialSpinPending()) << "for the next home page";
    WheelService::freeSpecialSpinPending().erase();
    server.delay(slow, 0);
  }
}

TEST_F(OnlinePlay, LeavingIsConfirmedAndCostsTheMatchEvenIfTheServerIsSilent) {
  ASSERT_NO_FATAL_FAILURE(playBob());
  game().exit.exitAction();
  dismiss("you will lose points and fans", "No");
  server.delay(command::leaveMatch, 100);
  game().exit.exitAction();
  dismiss("you will lose points and fans", "Yes");
  ASSERT_TRUE(arrivesOn(pages::Menu, 6)) << "long before the request itself gives up";
  EXPECT_TRUE(delegate()->pageParams.contains("openPenalty"));
  EXPECT_EQ(server.player().losses, 1);
  EXPECT_EQ(delegate()->matchSocket, nullptr);
}

TEST_F(OnlinePlay, ABetIsNotLostByOneTouchOfTheBackKey) {
  MatchSetup setup = privateSetup(server.matches().make({.players = {server.player().id, server.player("bob").id}}));
  setup.stakeMatch = true;
  setup.entryPrice = 2500;
  ASSERT_NO_FATAL_FAILURE(launch(std::move(setup)));
  ASSERT_NO_FATAL_FAILURE(bobJoins());
  ASSERT_NO_FATAL_FAILURE(kickOff());
  back();
  awaitPopup();
  keepPicture("bet");
  dismiss("you will lose 2.500 gold", "No");
  pass(1);
  EXPECT_EQ(server.times(command::leaveMatch), 0);
  back();
  dismiss("you will lose 2.500 gold", "Yes");
  EXPECT_TRUE(arrivesOn(pages::Modes));
}

TEST_F(OnlinePlay, TheBackKeyClosesWhatIsOpenBeforeItEndsAFriendlyMatch) {
  ASSERT_NO_FATAL_FAILURE(launch(privateSetup(server.matches().make({.players = {server.player().id, server.player("bob").id}}))));
  ASSERT_NO_FATAL_FAILURE(bobJoins());
  ASSERT_NO_FATAL_FAILURE(kickOff());
  const MatchStage& stage = game().stage;
  stage.useItemMenu->setSelected({"clone"});
  stage.useItemMenu->reset();
  stage.useItemMenu->open();
  stage.menuInGame->toggle();
  DialogSimpleAlert::show("Volume", "Opened from the menu");
  awaitPopup();
  stage.smileyNode->toggle();
  const auto whatIsOpen = [&] {
    return std::tuple(stage.smileyNode->panelOpen, bool(findText("Opened from")), stage.menuInGame->isOpen(), stage.useItemMenu->isOpen());
  };
  back();
  EXPECT_EQ(whatIsOpen(), std::tuple(false, true, true, true)) << "the powers come back from behind the smileys";
  back();
  EXPECT_EQ(whatIsOpen(), std::tuple(false, false, true, true));
  back();
  EXPECT_EQ(whatIsOpen(), std::tuple(false, false, false, true));
  back();
  EXPECT_EQ(whatIsOpen(), std::tuple(false, false, false, false));
  pass(1);
  ASSERT_EQ(server.times(command::leaveMatch), 0);

  stage.useItemMenu->open();
  ASSERT_TRUE(comes([] { return game().online.live(); }));
  stage.useItemMenu->useItem(0);  // the last one: there is nothing left to close
  back();
  EXPECT_TRUE(arrivesOn(pages::Modes));
}

TEST_F(OnlinePlay, AnOpponentWhoLeavesLosesAndGetsNoRematch) {
  ASSERT_NO_FATAL_FAILURE(playBob());
  server.mute(command::profile);
  const int gold = UserSettings::getInstance()->getGold();
  bob.ask(command::leaveMatch);
  dismiss("bob got scared of you");
  ASSERT_TRUE(resultComes());
  EXPECT_EQ(record().outcome, GameEndOutcome::Won);
  EXPECT_FALSE(record().rematchVisible);
  EXPECT_EQ(UserSettings::getInstance()->getGold(), gold);
  result().nextMatchCallback();
  EXPECT_FALSE(context().opponentGone) << "the next one hasn't";
}

TEST_F(OnlinePlay, AResultDuringThePickClosesItAndStandsBeforeAStadium) {
  ASSERT_NO_FATAL_FAILURE(launch());
  ASSERT_NO_FATAL_FAILURE(pairWithBob());
  bobJoins();
  ASSERT_NO_FATAL_FAILURE(reachPick());
  server.push(command::matchResult, R"({"type":"PlayerDisconnected","won":1,"p1Score":3,"withoutpoint":true})",
              {.line = standin::Line::Match});
  dismiss("canceled because the opponent was winning");
  ASSERT_TRUE(resultComes());
  EXPECT_FALSE(game().stage.popupSelectItems->popup->isOpen());
  EXPECT_TRUE(game().stage.stadium->visible());
}

}  // namespace
