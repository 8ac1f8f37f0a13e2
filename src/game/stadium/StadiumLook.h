#pragma once

#include <string>

#include "engine/Texture.h"

bool isSponsoredMatch();  // an ordinary match during a sponsor's campaign

// Which pictures the stadium is made of: by the kind of match, the hour and the remote configuration.
struct StadiumLook {
  static StadiumLook choose();

  bool team = false;  // the large stadium with two tiers
  bool night = false;
  bool faintClouds = false;
  std::string sky{}, grass{}, stand{}, foreground{};
  engine::Art billboard{""};  // of the standard stadium
};
