#include "PopupSpecialRooms.h"

#include <algorithm>

#include "Api.h"
#include "Commands.h"
#include "SpecialRoom.h"
#include "core/Delegate.h"

void openSpecialRooms(Fn willClose) { openPopup<PopupSpecialRooms>(std::move(willClose)); }

PopupRooms::Memory PopupSpecialRooms::remembered_;

void PopupSpecialRooms::forget() {
  remembered_ = {};
  cachedLeagueList.clear();
}

void PopupSpecialRooms::build() {
  addScreen("popup/rooms/specialRoomsBg.jpg", "Special Rooms", delegate()->roomInfoSpecialRooms);
  if (!cachedLeagueList.empty()) return showLeagues();
  fetchLeagues(command::specialLeagues, Body::literal(R"({ "bombRoom":true })"), [this](const Json& result) {
    cachedLeagueList = result.array("leagues");
    showLeagues();
  });
}

void PopupSpecialRooms::showLeagues() {
  std::vector<RoomCard*> cards;
  std::set<const SpecialKind*> shown;
  for (const Json& league : cachedLeagueList)
    if (const SpecialKind* kind = SpecialKind::of(league); kind && shown.insert(kind).second)
      cards.push_back(row->strip()->add<SpecialRoom>(league, *kind));

  std::ranges::stable_sort(cards, std::greater(), [](const RoomCard* card) {
    const auto known = remembered_.countsByLeague.find(card->terms.leagueId);
    return known == remembered_.countsByLeague.end() ? 0 : known->second.total();
  });
  showRooms(std::move(cards));
  delegate()->match.roomType = leagueId::amateur;
}

void PopupSpecialRooms::enter(int position) {
  const auto& card = static_cast<const SpecialRoom&>(*rooms[size_t(position)]);
  if (canPay(card.terms, true)) askToEnter(card, "Special Rooms", card.kind.reportedAs);
}
