#include "Outfit.h"

#include "core/Ask.h"
#include "core/Commands.h"
#include "core/UserSettings.h"
#include "game/figure/Api.h"
#include "store/catalogue/PurchaseManager.h"

namespace {

// Changes one part. If a hat and a mask exclude each other, the one chosen last stays.
FPlayerStyle withPart(FPlayerStyle style, const ItemKind& kind, int id) {
  const int glasses = style.gozluk > 0 && style.gozluk < noGlasses ? style.gozluk : 0;
  style.kombin = -1;
  style.*kind.part = id;
  if (kind.is("kombin")) return style;
  if (maskTakesNoHat(style.gozluk) && style.sapka > 0) {
    if (kind.is("mask"))
      style.sapka = 0;
    else
      style.gozluk = glasses;
  }
  if (style.gozluk == noGlasses) style.gozluk = glasses;
  return style;
}

}  // namespace

Outfit Outfit::stored() {
  const auto& user = *UserSettings::getInstance();
  return {{.head = user.getHead(),
           .yaka = user.getForma(),
           .krampon = user.getKrampon(),
           .sapka = user.getSapka(),
           .gozluk = user.getGozluk(),
           .kuyruk = user.getKuyruk(),
           .kombin = user.getKombin()}};
}

FPlayerStyle Outfit::tried(const ItemKind& kind, int id) const {
  if (kind.is("kombin") && id > 0) return {.kombin = id};
  FPlayerStyle style = withPart(worn, kind, id);
  if (kind.is("head") && wearsMask()) style.gozluk = 0;
  return style;
}

int Outfit::wornOf(const ItemKind& kind) const {
  const int id = worn.*kind.part;
  if (kind.is("mask")) return wearsMask() ? id : noneOf(kind);
  return kind.isNone(id) || (kind.is("gozluk") && wearsMask()) ? noneOf(kind) : id;
}

bool Outfit::canUse(const ItemKind& kind, int id) const {
  if (kind.is("mask") && kind.isNone(id)) return wearsMask();
  if (kind.is("gozluk") && wearsMask()) return true;
  return id != wornOf(kind) || (worn.kombin > 0 && !kind.is("kombin"));
}

void Outfit::wear(const ItemKind& kind, int id) {
  worn = withPart(worn, kind, id);
  const auto& owned = *PurchaseManager::getInstance();
  if (kind.is("kombin") || !owned.listHasCome()) return;
  for (const ItemKind& other : itemKinds())
    if (!owned.hasItem(other.serverWord, worn.*other.part)) worn.*other.part = 0;
}

void Outfit::showFace() {
  if (worn.gozluk > firstMask) worn.gozluk = 0;  // the first mask hides only half the face
}

void Outfit::saveCharacter(const ItemKind& changed) const {
  constexpr auto form = R"({"headId":%i, "yakaId":%i, "kramponId":%i, "sapkaId":%i, "gozlukId":%i, "kuyrukId":%i, "kombinId":%i})";
  const int kombin = changed.is("kombin") ? worn.kombin : 0;
  tell(command::saveOutfit, Body::literal(sformat(form, worn.head, worn.yaka, worn.krampon, worn.sapka, worn.gozluk, worn.kuyruk, kombin)));
  UserSettings::getInstance()->setStyle(worn);
}
