#include "Emblems.h"

const char* bagPicture(BagTypeNew type) {
  if (type == BagTypeNew::bronze) return "popup/team/bag/bag-bronze.png";
  if (type == BagTypeNew::silver) return "popup/team/bag/bag-silver.png";
  return "popup/team/bag/bag-gold.png";
}

const char* smallBagPicture(BagTypeNew type) {
  if (type == BagTypeNew::gold) return "popup/team/bag/bag-gold-mini.png";
  if (type == BagTypeNew::silver) return "popup/team/bag/bag-silver-mini.png";
  return "popup/team/bag/bag-bronze-mini.png";
}

const char* roleMarkPicture(CaptainType role, bool bestMember) {
  if (role == CaptainType::captain) return "popup/team/gold-star.png";
  if (role == CaptainType::assistant) return "popup/team/silver-star.png";
  return bestMember ? "popup/team/crown-gold.png" : nullptr;
}
