#include "Signals.h"

#include "Ask.h"
#include "Delegate.h"
#include "Stored.h"
#include "UserSettings.h"

void endAccount() {
  StoreTogether together;
  eraseStoredOfAccount();
  UserSettings::getInstance()->readAccount();
  putAccountAside();
  accountEnded.emit();
}

void putAccountAside() {
  account.renew();
  UserSettings::getInstance()->serverCountry.clear();
  delegate()->specialBundleOwned = false;
  delegate()->configReceived = false;
  accountPutAside.emit();
}

void exchangeAccount(const std::string& serverLeft, const std::string& server) {
  StoreTogether together;
  exchangeStoredOfAccount(serverLeft, server);
  UserSettings::getInstance()->readAccount();
  putAccountAside();
}

void enterTitle() {
  account.renew();
  splashEntered.emit();
}
