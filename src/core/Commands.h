#pragma once

// The commands that the base or `app` sends, hears or answers in offline play, and those that several features send.
// A subject adds its own in a header of this name; those of the session itself stand in net/Session.h.
namespace command {

// ---- The account
inline constexpr int login = 100;
inline constexpr int signUp = 101;
inline constexpr int loggedOnElsewhere = 102;  // a push
inline constexpr int logOut = 103;
inline constexpr int ownerOfLink = 104;
inline constexpr int profile = 5601;
inline constexpr int linkForGold = 5615;
inline constexpr int facebookReward = 6015;
inline constexpr int friendRequested = 7106;  // a push

// ---- The program
inline constexpr int configuration = 106;
inline constexpr int newVersion = 5000;
inline constexpr int serverMessage = 6005;  // a push

// ---- Matches
inline constexpr int search = 300;
inline constexpr int matchResult = 5506;
inline constexpr int cancelMatchRequest = 5801;
inline constexpr int matchAgreed = 5804;     // a push
inline constexpr int matchRequested = 5805;  // a push
inline constexpr int declineMatchRequest = 5806;
inline constexpr int acceptMatchRequest = 5808;
inline constexpr int matchRequestWithdrawn = 5809;  // a push

// ---- What the player owns
inline constexpr int catalogue = 150;
inline constexpr int specialProduct = 151;
inline constexpr int saveOutfit = 5602;
inline constexpr int specialItemTimes = 6020;
inline constexpr int ownedItems = 6100;
inline constexpr int buyItem = 6101;
inline constexpr int powerUps = 7000;
inline constexpr int buyPowerUp = 7517;

// ---- Skills
inline constexpr int skills = 7510;
inline constexpr int skipSkillLevel = 7511;
inline constexpr int startSkillUpgrade = 7512;
inline constexpr int upgradeSkill = 7514;
inline constexpr int setSkillLevel = 7519;

// ---- What several features send
inline constexpr int seasonBoard = 5600;
inline constexpr int playerData = 5603;
inline constexpr int playerRank = 5612;
inline constexpr int bonusStatus = 6017;  // come-back bonuses and free gold
inline constexpr int presence = 7116;
inline constexpr int completeEvent = 7300;

}  // namespace command
