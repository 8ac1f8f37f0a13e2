#pragma once

#include <functional>
#include <optional>
#include <string>

#include "core/Busy.h"
#include "core/Words.h"

// The one contact with Facebook: asks the activity for a login, leads its outcome to whoever asked, and keeps profile pictures.
class FacebookManager {
 public:
  enum Mode { none, withInvite, withoutFriends, withoutInvite };  // as the activity knows them

  static FacebookManager* getInstance();
  void connectToFacebook(bool forFriends, Fn done);  // `done` waits for a link that succeeds; guard it yourself
  void connectToFacebook(int mode);
  void connectedToFacebook(bool ok, const std::string& token, const std::string& id, const std::string& name, const std::string& fourth);
  void setFacebookConnected(bool connected) { facebookConnected = connected; }
  void forgetAccount();

  // `done` gets a name that a sprite can show, at once when the picture is known. A download is tried until the page goes.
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
