// The cups as they are laid out: levels, prices, and how long and hard each match is.
#pragma once

constexpr int cupCount = 8;

struct CupEntry {
  const char* name;  // English
  int levels;
  int reward;
  int skipPrices[4];  // one for each quarter of the ladder
  int entryPrice = 0;
};

const CupEntry& cupEntry(int cup);  // a number that is no cup gives the last one
bool isLastCupLevel(int cup, int level);
int cupSkipPrice(int cup, int level);
int cupMatchSeconds(int cup, int level);
int cupOpponentFans(int cup, int level);  // the more, the better the computer plays
