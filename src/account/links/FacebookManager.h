#pragma once

#include <functional>
#include <optional>
#include <string>

#include "core/Busy.h"
#include "core/Words.h"

// The one contact with Facebook: asks the activity for a login, passes the result to whoever asked, and stores profile pictures.
class FacebookManager {
 public:
  enum Mode { none, withInvite, withoutFriends, withoutInvite };  // as the activity knows them

  static FacebookManager* getInstance();
  void connectToFacebook(bool forFriends, Fn done);  // `done` runs only after a successful link; guard it yourself
  void connectToFacebook(int mode);
  void connectedToFacebook(bool ok, const std::string& token, const std::string& id, const std::string& name, const std::string& fourth);
  void setFacebookConnected(bool connected) { facebookConnected = connected; }
  void forgetAccount();

  // `done` gets the picture's file name, at once if it is stored. A failed download is repeated until the page goes.
  void getProfilePicture(const std::string& facebookId, std::function<void(const std::string& path)> done);

  bool facebookConnected = false;

 private:
  void link(const struct FacebookLogin& login);
  void linkFailed() const;

  Fn pendingLinkCallback;
  Alive::Token askedOn_{};  // the page of whoever waits for the link
  int connectMode = none;
  std::optional<Busy> overlay_{};  // until the activity reports
};
