#include "Price.h"

#include "core/LocalizationManager.h"

std::string withPrice(const std::string& words, const std::string& price) {
  return LocalizationManager::getInstance()->arabic ? price + "  " + words : words + "  " + price;
}
