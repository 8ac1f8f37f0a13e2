#include "PopupRooms.h"

#include "Commands.h"
#include "core/Bridge.h"
#include "core/Delegate.h"
#include "store/boosters/Api.h"
#include "store/money/Api.h"
#include "ui/Make.h"
#include "ui/popups/Dialogs.h"

namespace {

constexpr float countsEvery = 3;
constexpr const char* seasonInfo =
    "Each season starts 20:00 on every Friday and lasts 1 week. The points you earn changes based on the rooms you play and higher rooms "
    "give more points. Winner of every match gets 5 percent of opponent's fans. Maximum fan limit is 500.";

}  // namespace

void PopupRooms::setUp(Fn willClose) {
  popup->fullScreen = true;
  popup->hasOverlay = false;
  popup->animated = false;
  if (willClose) onWillClose([willClose](PopupBase*) { willClose(); });
}

void PopupRooms::addScreen(const char* backdrop, const char* infoTitle, const std::string& infoFromServer) {
  const Delegate& game = *delegate();
  if (counts_ == Counts::fresh) memory_.countsByLeague.clear();
  background = addSlidingBackdrop(content(), backdrop, 1.65_h);
  row = content()->add<CardRow>([this](int position) { enter(position); });
  row->hitRect = {-156_u, -104_u, 312_u, 208_u};
  // After a match the row returns to that match's card, so the backdrop begins where it was then.
  if (game.match.roomType > 0)
    background->pos({memory_.backgroundX, 0});
  else
    row->slide(background);

  addButton(content(), {.at = {.5_w - 30_u, .5_h - 30_u}, .height = 42.3_u, .name = "close"}, "button/close.png", [this] { close(); });
  addInfoButton(content(), {-.5_w + 15_u, -.5_h + 15_u}, Stored<bool>(Of::Account, "sawInfoSeason"),
                tr(game.featureOn("season") ? "Season" : infoTitle), game.roomInfoText(infoFromServer, seasonInfo))
      ->name("info");
  addDiamondPlate(content(), addGoldPlate(content()));
  SpecialProductManager::getInstance()->addX2ItemBadges(this);
  poll(alive, countsEvery, command::roomCounts, {}, [this](const Reply& reply) { takeCounts(reply.result); }, {.anyStatus = true});
}

void PopupRooms::step(float) { memory_.backgroundX = background->pos().x; }

void PopupRooms::fetchLeagues(int command, const Body& body, std::function<void(const Json&)> show) {
  auto answered = [show](const Reply& reply) {
    if (reply.silent) return delegate()->giveUpLine();  // a lobby that doesn't answer this counts as lost
    if (!refused(reply, tr("Info"))) show(reply.result);
  };
  ask(alive, command, body, answered, {.overlay = true, .anyStatus = true});
}

void PopupRooms::showRooms(std::vector<RoomCard*> cards) {
  rooms = std::move(cards);
  for (RoomCard* card : rooms) row->addCard(card);
  for (size_t i = 0; i < rooms.size(); ++i)
    if (rooms[i]->terms.leagueId == delegate()->match.roomType) row->select(int(i));
  row->slide(background);
  showCounts();
}

void PopupRooms::takeCounts(const Json& result) {
  constexpr std::string_view prefix = "league-";
  for (const std::string& key : result.keys()) {
    const Json counts = result.object(key);
    const int league = key.starts_with(prefix) ? Json::parse(key.substr(prefix.size())).number("", -1) : -1;
    if (league >= 0 && (counts.isObject() || counts_ == Counts::fresh)) memory_.countsByLeague[league] = PlayerCounts::read(counts);
  }
  showCounts();
}

void PopupRooms::showCounts() {
  for (RoomCard* card : rooms)
    if (auto known = memory_.countsByLeague.find(card->terms.leagueId); known != memory_.countsByLeague.end())
      card->setCounts(known->second);
}

bool PopupRooms::canPay(const RoomTerms& terms, bool offerFreeRoom) const {
  if (RoomTerms::entryIsWaived()) return true;
  const char* message = terms.entryDiamond ? "You don't have enough diamond." : "You don't have enough gold to play in this room.";
  return payable({terms.entryPrice, terms.entryDiamond}, tr(message), offerFreeRoom);
}

void PopupRooms::askToEnter(const RoomCard& card, const char* reportAction, std::string reportLabel) {
  confirm({.title = tr("%s : %s", tr("Entrance Cost"), card.terms.entryText()),
           .message = tr("Are you sure you want to play a match in %s room?", card.terms.name),
           .goldTitle = !card.terms.entryDiamond,
           .diamondTitle = card.terms.entryDiamond},
          [setup = card.match(), reportAction, reportLabel] { start(setup, reportAction, reportLabel, .1f); });
}

void PopupRooms::start(MatchSetup setup, const char* reportAction, const std::string& reportLabel, float wait) {
  Bridge::getInstance()->reportGAIEvent("Season Menu", reportAction, reportLabel);
  launchMatch(std::move(setup), wait);
}
