#pragma once

#include <functional>
#include <mutex>
#include <string>
#include <vector>

struct CallbackListener {
  int commandId = 0;
  bool oneShot = false;  // waits for the reply to one request
  std::string group{};
  std::function<void(int, const char*, int)> onBytes{};  // one of these two
  std::function<void(int, const char*)> onJson{};
  std::function<void()> onSilence{};  // one-shot: no reply will come
  float patience = 30;                // one-shot: seconds with a connection, then it counts as silence
  unsigned ticket = 0;
};

// Who waits for which command. Replies carry no request number: the oldest request of a command gets the reply, so one
// that nobody waits for any more stays in line for a while and swallows its own. Any thread; calls nobody while locked.
class Listeners {
 public:
  static constexpr float swallowing = 30;  // seconds
  unsigned add(CallbackListener listener);
  std::vector<CallbackListener> hear(int commandId);  // who gets this frame; a one-shot listener is the last, and has left
  void removeByGroup(const std::string& group);       // and those without a group
  void removeAllExceptSystem();
  void clear();

  void silence(unsigned ticket);            // the request never left: neither will it get a reply
  std::vector<unsigned> passTime(float s);  // whose patience is over
  void endRequests();

 private:
  static void mute(CallbackListener& listener);
  template <class Which>
  void remove(Which which);
  template <class Which>
  void end(Which which);

  std::mutex lock_;
  std::vector<CallbackListener> listeners_;
  unsigned lastTicket_ = 0;
};
