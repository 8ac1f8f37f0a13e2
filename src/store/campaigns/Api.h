// Campaign pictures and promotion codes.
#pragma once

#include <string>

#include "core/Words.h"

class PopupBase;

// The numbers are the server's: a sponsor event names its reward by them.
enum class CampaignMode { plain = 0, sponsor = 2, sponsorOutfit = 3, sponsorDiamonds = 4 };

// `picture` is an address or a packaged file. `join`: it is the running event's, whose state is fetched first and shown below.
// `closed` also runs when the picture fails to come, which may be within this call.
void openCampaign(bool join, std::string picture, CampaignMode mode = CampaignMode::plain, Fn closed = {});

PopupBase* openPromotion();
