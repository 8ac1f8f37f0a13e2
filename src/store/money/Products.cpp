// The packets: what they hold, what they are called, what they cost.
#include <algorithm>
#include <array>
#include <cmath>

#include "IAPManager.h"
#include "core/Bridge.h"
#include "core/Words.h"

namespace {

struct Packet {
  const char* name;
  int promotions = 0;
  int amount = 0;
  int price = 0;  // in diamonds
};

std::array<Packet, IAPManager::goldPackets> goldPacketTable{{{"Gold"}, {"Gold Ingots"}, {"Gold Box"}, {"Gold Chest"}}};
std::array<Packet, IAPManager::diamondPackets> diamondPacketTable{
    {{"Diamond", 0}, {"Diamond Pouch", 1}, {"Diamond Pouches", 1}, {"Diamond Box", 2}, {"Diamond Boxes", 2}, {"Diamond Chest", 2}}};
constexpr int bundlePackets = 5;

// An index out of range gives the last packet.
template <class Table>
Packet& packetAt(Table& table, int index) {
  return table[std::min(size_t(index), table.size() - 1)];
}

}  // namespace

void IAPManager::setGoldPacketData(int index, int gold, int diamonds) {
  packetAt(goldPacketTable, index).amount = gold;
  packetAt(goldPacketTable, index).price = diamonds;
}

int IAPManager::getGoldPacketAmmount(int index) { return packetAt(goldPacketTable, index).amount; }
int IAPManager::getGoldPacketPrice(int index) { return packetAt(goldPacketTable, index).price; }
std::string IAPManager::getGoldPacketName(int index) { return tr(packetAt(goldPacketTable, index).name); }
std::string IAPManager::getGoldPacketIcon(int index) { return sformat("page/purchase/gold%d.png", index); }

void IAPManager::setDiamondPacketData(int index, int diamonds) { packetAt(diamondPacketTable, index).amount = diamonds; }
int IAPManager::getDiamondPacketAmmount(int index) { return packetAt(diamondPacketTable, index).amount; }
std::string IAPManager::getDiamondPacketName(int index) { return tr(packetAt(diamondPacketTable, index).name); }
std::string IAPManager::getDiamondPacketIcon(int index) { return sformat("page/purchase/diamond%d.png", index); }

std::string IAPManager::getDiamondPacketId(int index, int variant) {
  if (index < 0 || index >= diamondPackets) return "";
  const std::string plain = sformat("diamond_packet_%d", index + 1);
  if (variant == 0 || index == 0) return plain;
  if (variant < 0 || variant > packetAt(diamondPacketTable, index).promotions) return "";
  return plain + (variant == 1 ? "_promotion" : "_promotion2");
}

int IAPManager::getDiamondPacketNo(const std::string& product) {
  for (int index = 0; index < diamondPackets; ++index)
    if (product.starts_with(getDiamondPacketId(index, 0))) return index;
  return 0;
}

std::string IAPManager::getBundlePacketId(int index) {
  return index >= 0 && index < bundlePackets ? sformat("bundle_packet_%d", index + 1) : "";
}

std::string IAPManager::getProductPrice(const std::string& product) { return Bridge::getInstance()->getProductPrice(product); }

std::string IAPManager::getProductPriceWithDiscount(const std::string& product, float factor) {
  return Bridge::getInstance()->getProductPriceWithDiscount(product, factor);
}

float IAPManager::getProductPriceNumber(const std::string& product) { return Bridge::getInstance()->getProductPriceNumber(product); }

bool IAPManager::hasPrice(const std::string& product) { return getProductPrice(product).size() > 2; }

bool IAPManager::pricesKnown() {
  const std::string probe = getDiamondPacketId(5, 2);
  return hasPrice(probe) && getProductPriceNumber(probe) > 0;
}

int IAPManager::discountPercent(int packet, int variant) {
  const float normal = getProductPriceNumber(getDiamondPacketId(packet, 0));
  const float reduced = getProductPriceNumber(getDiamondPacketId(packet, variant));
  return reduced > 0 && normal > reduced ? int(std::ceil((normal - reduced) * 100 / normal)) : 0;
}
