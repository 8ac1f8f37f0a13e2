#include "StadiumLook.h"

#include "core/Delegate.h"
#include "core/GameManager.h"
#include "core/Stored.h"
#include "engine/Random.h"

namespace {

struct Themes {
  bool feast = false;
  bool sponsor = false;
};

Themes themesOf(const MatchSetup& match) {
  const bool feastRuns = delegate()->cupTheme || (Stored<bool>("specialThemeActive") && match.roomType == leagueId::amateur);
  return {.feast = feastRuns && !match.largeStadium && !match.teamLeagueMatch, .sponsor = isSponsoredMatch()};
}

std::string skyOf(bool night, bool afternoon) {
  if (night) return "game/skyNight.jpg";
  return afternoon ? "page/modes/sky_noon.png" : "game/sky.png";
}

std::string grassOf(Themes themes) {
  if (themes.feast) return "game/ramadan-theme/cim.png";
  const int wanted = delegate()->matchGrass;
  const int number = wanted >= 1 && wanted <= 12 ? wanted : 1 + engine::roll(12);
  return sformat(themes.sponsor ? "VARNHOLT/cimler/cim%i.png" : "game/cimler/cim%i.png", number);
}

std::string standOf(Themes themes, bool night) {
  if (themes.sponsor) return "VARNHOLT/tribun-zemin-varnholt.png";
  if (themes.feast) return night ? "game/ramadan-theme/tribun-zemin-gece.png" : "game/ramadan-theme/tribun-zemin.png";
  return "game/tribun-zemin.png";
}

Art billboardOf(Themes themes) {
  const char* plain = "game/tribun-reklam.png";
  const char* feast = "game/ramadan-theme/tribun-reklam.png";
  const std::string& wanted = delegate()->matchBanner;
  const engine::TextureRef banner = GameManager::bannerTexture();
  if (wanted == "default") return plain;
  if (wanted == "billboard" && banner) return banner;
  if (wanted == "ramadan") return feast;
  if (themes.sponsor) return "VARNHOLT/tribun-reklam-varnholt.jpg";
  if (themes.feast) return feast;
  return banner ? Art(banner) : Art(plain);
}

}  // namespace

bool isSponsoredMatch() {
  const MatchSetup& match = delegate()->match;
  return delegate()->sponsorEvent && !match.teamLeagueMatch && !match.tutorialMatch && !match.stakeMatch && !match.multiplayerMatch;
}

StadiumLook StadiumLook::choose() {
  const MatchSetup& match = delegate()->match;
  const int hour = getSkyHour(delegate()->matchSky);
  StadiumLook look{.team = match.largeStadium, .night = match.tutorialMatch || hour < 6 || hour > 19};
  const bool afternoon = hour > 14;
  look.faintClouds = look.night || afternoon;
  look.sky = skyOf(look.night, afternoon);
  if (look.team) {
    look.grass = "game/teamStadium/cim.png";
    look.stand = "game/teamStadium/tribun-zemin.png";
    look.foreground = "game/teamStadium/bot.png";
    return look;
  }
  const Themes themes = themesOf(match);
  look.grass = grassOf(themes);
  look.stand = standOf(themes, look.night);
  look.foreground = "game/bot.png";
  look.billboard = billboardOf(themes);
  return look;
}
