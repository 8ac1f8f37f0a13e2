#include "ActivityNews.h"

#include "account/links/Api.h"
#include "core/GameManager.h"
#include "platform/Activity.h"
#include "social/news/Api.h"
#include "store/ads/Api.h"
#include "store/money/Api.h"

using platform::Call;

namespace {

std::string textAt(const Call& call, size_t i) {
  auto* text = i < call.args.size() ? std::get_if<std::string>(&call.args[i]) : nullptr;
  return text ? *text : "";
}
int numberAt(const Call& call, size_t i) {
  auto* number = i < call.args.size() ? std::get_if<int>(&call.args[i]) : nullptr;
  return number ? *number : 0;
}

}  // namespace

void listenToActivity() {
  auto& from = platform::activity();
  from.on("pushNotificationReceived",
          [](const Call& c) { NotificationManager::getInstance()->pushNotificationReceived(textAt(c, 0), numberAt(c, 1)); });
  from.on("openedFromNotification", [](const Call& c) { NotificationManager::getInstance()->openedFromNotification(textAt(c, 0)); });
  from.on("pushNotificationTokenReceived",
          [](const Call& c) { NotificationManager::getInstance()->pushNotificationTokenReceived(textAt(c, 0), textAt(c, 1)); });
  from.on("loggedInCallback", [](const Call& c) { GameServicesManager::getInstance()->loggedInCallback(textAt(c, 0), textAt(c, 1)); });
  from.on("loggedOutCallback", [](const Call&) { GameServicesManager::getInstance()->loggedOutCallback(); });
  from.on("advertisementDismissed", [](const Call&) { AdManager::getInstance()->advertisementDismissed(); });
  from.on("sharePhotoDone", [](const Call&) { GameManager::getInstance()->hideLoading(); });
  from.on("connectedToFacebook", [](const Call& c) {
    FacebookManager::getInstance()->connectedToFacebook(numberAt(c, 0), textAt(c, 1), textAt(c, 2), textAt(c, 3), textAt(c, 4));
  });
  from.on("purchaseConcluded",
          [](const Call& c) { IAPManager::getInstance()->purchaseConcluded(textAt(c, 0), numberAt(c, 1), textAt(c, 2), textAt(c, 3)); });
  from.on("offerwallCallback",
          [](const Call& c) { AdManager::getInstance()->offerwallCallback(numberAt(c, 0), numberAt(c, 1), textAt(c, 2)); });
}
