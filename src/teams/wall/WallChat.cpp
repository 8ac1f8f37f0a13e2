#include "WallChat.h"

#include <algorithm>
#include <cmath>
#include <map>

#include "core/AudioManager.h"
#include "core/Delegate.h"
#include "core/GameManager.h"
#include "core/UserSettings.h"
#include "teams/service/Api.h"
#include "teams/weekend/Api.h"

using namespace engine;

namespace {

ChatHandler& teamChat() { return *TeamManager::getInstance()->getChatHandler(); }

WallNode::Item createMessageItem(const MessageWithTime& message) {
  constexpr double invitationLasts = 300;  // seconds
  WallNode::Item item = readMessage(message);
  const bool stale = item && item->detail.messageType == MessageKind::matchRequest &&
                     GameManager::getInstance()->getSecondsPastSinceTimestamp(message.time) > invitationLasts;
  return stale ? nullptr : std::move(item);
}

bool isWelcomeForCaptain(const MessageItemBase& item) {
  const auto* announcement = bodyOf<AnnouncementStruct>(item);
  return announcement && announcement->type == AnnouncementType::teamCreated;
}

bool saysPlayerIsKickedOrHasAnotherRole(const MessageItemBase& item) {
  const auto* info = bodyOf<InfoMessageStruct>(item);
  return info && info->type >= InfoMessageType::Kicked && info->userName == UserSettings::getInstance()->getUsername();
}

}  // namespace

WallChat::WallChat(WallNode& list, std::function<void(bool)> showLoading)
    : list_(list),
      teamId_(TeamManager::getInstance()->getTeamData().clanId),
      showLoading_(std::move(showLoading)),
      attempt_(Alive::under(list.alive)) {}

void WallChat::connectChatAndFetch() {
  state_ = State::loading;
  teamChat().onLostConnection(guard(attempt_, [this] { lost(); }));
  auto take = guard(attempt_, [this](std::vector<MessageWithTime> messages) { fetched(std::move(messages)); });
  teamChat().connect(guard(attempt_, [take] { teamChat().fetchAllMessages(take); }));
  connection_ = teamChat().connection();
}

// Asks the lobby, because any member can write that somebody was kicked, and a lost chat doesn't say why it was lost. The answer also
// has the chat's present address, and the player's role, which decides on the buttons in the wall's header.
void WallChat::checkMembership() {
  auto answered = [teamId = teamId_] {
    TeamManager& teams = *TeamManager::getInstance();
    if (teams.hasTeam() && teams.getTeamData().clanId == teamId) return;
    if (teams.hasTeam()) return teams.openTeamPopup(false);  // the player has joined another one since
    delegate()->justLoggedIn = true;
    delegate()->page("Splash", false);
  };
  TeamManager::getInstance()->fetchTeamData(true, guard(list_.alive, answered));
}

void WallChat::step() {
  if (state_ != State::waiting && !connection_) lost();  // because `ChatHandler::close` calls nobody back
  if (state_ != State::shown || list_.held) return;      // a change would move the card under the finger
  for (const Fn& change : std::exchange(changes_, {})) change();
}

void WallChat::lost() {
  constexpr double steady = 10;  // seconds; if the connection has lasted longer, the next try comes soon
  if (state_ == State::shown && seconds() - shownAt_ > steady) pauses_.reset();
  state_ = State::waiting;
  attempt_.renew();
  changes_.clear();
  list_.cleanAllItems();
  showLoading_(true);
  checkMembership();
  after(attempt_, float(pauses_.next()), [this] { connectChatAndFetch(); });
}

void WallChat::fetched(std::vector<MessageWithTime> messages) {
  state_ = State::fetched;
  teamChat().onMessageRemoved(guard(attempt_, [this](double id) { changes_.push_back([this, id] { list_.removeMessageItem(id); }); }));
  teamChat().onReceiveMessage(guard(attempt_, [this](const std::string& text) { changes_.push_back([this, text] { receive(text); }); }));
  after(attempt_, .5f, [this, messages = std::move(messages)] { show(messages); });
}

void WallChat::show(const std::vector<MessageWithTime>& messages) {
  const bool captain = TeamManager::getInstance()->getMyRole() == CaptainType::captain;
  std::vector<WallNode::Item> items;
  WallNode::Item newestReport;
  for (const MessageWithTime& message : messages) {
    WallNode::Item item = createMessageItem(message);
    if (!item || (isWelcomeForCaptain(*item) && !captain)) continue;
    if (item->detail.messageType != MessageKind::teamMatchReport)
      items.push_back(std::move(item));
    else if (!newestReport || message.time > newestReport->detail.sendTimestamp)
      newestReport = std::move(item);
  }
  if (newestReport) items.push_back(std::move(newestReport));

  state_ = State::shown;
  shownAt_ = seconds();
  showLoading_(false);
  list_.addItems(std::move(items));  // this also removes the rows that only this player sees
  matchesRow_ = 0;
  rowsCome_ = {};
  tryAddBagRewardItem();
}

void WallChat::receive(const std::string& text) {
  if (seconds() - lastMessageSoundTime_ > .4) {
    lastMessageSoundTime_ = seconds();
    sound("smileyOpen.wav");
  }
  WallNode::Item item = createMessageItem({GameManager::getInstance()->serverTime(), text});
  if (!item) return;
  if (saysPlayerIsKickedOrHasAnotherRole(*item)) checkMembership();
  if (item->detail.messageType == MessageKind::purchase) {
    sound("purchase.wav");
    GameManager::fetchProfileData();
  }
  if (bodyOf<BagResultInfoStruct>(*item))
    TeamManager::getInstance()->fetchTeamData(true, guard(attempt_, [this] { tryAddBagRewardItem(); }));
  list_.insertMessageItem(std::move(item));
  raiseTeamMatchesChatBadge(1);
}

// Adds the rows that only this player sees, one after the other: his rewards, and a note that team matches are on. Later calls also
// remove those that are out of date.
void WallChat::tryAddBagRewardItem() {
  if (state_ != State::shown || rowsCome_.left() > 0 || list_.held) return;
  list_.removeCollectedRewards();
  const double now = std::floor(epochSeconds() * 1000);
  int count = 0;
  auto addRow = [&]<class Content>(MessageKind kind, Content body) {
    const MessageDetail detail{.alignment = MessageAlignment::centre, .messageType = kind, .messageId = now + count};
    after(attempt_, .15f * float(count++),
          [this, detail, body] { list_.insertMessageItem(std::make_unique<MessageItem<Content>>(detail, body)); });
    return detail.messageId;
  };
  auto offered = list_.offeredRewards();
  std::map<BagTypeNew, size_t> waiting;
  for (const BagRewardStruct& reward : TeamManager::getInstance()->rewardsWaiting())
    if (++waiting[reward.bagType] > offered[reward.bagType].size())
      addRow(MessageKind::takeReward,
             TakeRewardStruct{{.prizeName = reward.reward, .prizeValue = reward.value, .bagTypeNew = reward.bagType}});

  const bool matchesRun = TeamManager::getInstance()->teamMatchesRun();
  if (matchesRun && matchesRow_ == 0) matchesRow_ = addRow(MessageKind::matchesGoingOn, MatchesInfoStruct{MatchesInfoType::goingOn});
  if (!matchesRun && matchesRow_ != 0) list_.removeMessageItem(std::exchange(matchesRow_, 0));
  rowsCome_ = Deadline::in(.15 * count);
}
