// Campaign pictures and promotion codes.
#pragma once

#include <string>

#include "core/Words.h"

class PopupBase;

// Keep the numbers, because the server sends them as the reward of a sponsor's event.
enum class CampaignMode { plain = 0, sponsor = 2, sponsorOutfit = 3, sponsorDiamonds = 4 };

// `picture` is an address or a packaged file. `join`: it announces the running event, whose state is fetched first and shown, too.
// `closed` also runs when the picture fails to come, which may be within this call.
void openCampaign(bool join, std::string picture, CampaignMode mode = CampaignMode::plain, Fn closed = {});

PopupBase* openPromotion();
