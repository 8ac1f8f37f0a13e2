#include "PopupSeasonRooms.h"

#include "Api.h"
#include "Commands.h"
#include "SeasonRoom.h"
#include "core/Delegate.h"
#include "ui/popups/DialogSimpleAlert.h"

namespace {

bool isBarredFromAmateurs() { return !delegate()->sponsorEvent && hasOutgrownAmateurs(); }

int usualLeague() { return isBarredFromAmateurs() ? leagueId::star : leagueId::amateur; }

}  // namespace

void openSeasonRooms(Fn willClose) { openPopup<PopupSeasonRooms>(std::move(willClose)); }

PopupRooms::Memory PopupSeasonRooms::remembered_;

void PopupSeasonRooms::build() {
  int& first = delegate()->match.roomType;
  if (first == leagueId::amateur) first = usualLeague();
  addScreen("page/splash/bgBlue.jpg", "Play", delegate()->roomInfoStartMatch);
  fetchLeagues(command::seasonLeagues, {{"eventRoom", true}}, [this](const Json& result) { showLeagues(result); });
}

void PopupSeasonRooms::showLeagues(const Json& result) {
  constexpr size_t mostCards = 50;
  int& first = delegate()->match.roomType;
  std::vector<RoomCard*> cards;
  for (const Json& league : result.array("leagues")) {
    if (league.number("leagueId", -1) < 0 || cards.size() == mostCards) continue;
    if (league.number("leagueId") == leagueId::amateur) amateurIndex = int(cards.size());
    cards.push_back(row->strip()->add<SeasonRoom>(league, cards.empty() && delegate()->sponsorEvent));
  }
  if (first == leagueId::amateur) first = usualLeague();
  showRooms(std::move(cards));
  first = usualLeague();
}

void PopupSeasonRooms::enter(int position) {
  const RoomCard& card = *rooms[size_t(position)];
  if (card.terms.entryPrice == 0) {
    if (position == amateurIndex && isBarredFromAmateurs()) return turnAwayFromAmateurs();
    return start(card.match(), "Rooms", card.terms.name, 0);
  }
  const bool onlyRoomLeft = amateurIndex >= 0 && position == amateurIndex + 1 && isBarredFromAmateurs();
  if (onlyRoomLeft || canPay(card.terms, false)) askToEnter(card, "Rooms", card.terms.name);
}

void PopupSeasonRooms::turnAwayFromAmateurs() {
  const std::string limit = intFormat(delegate()->number("seasonFanLimitQX"));
  DialogSimpleAlert::show(tr("Amateur Room"), tr("You have more than %s fans and you are too powerful to play in this room.", limit),
                          engine::guard(alive, [this] { row->glideTo(amateurIndex + 1); }));
}
