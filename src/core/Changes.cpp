#include "Changes.h"

void Changes::send(int command, const Body& body, Done done) {
  if (!std::exchange(account_, account)) underWay_ = 0;  // the former account's changes get no answer any more
  ++made_;
  ++underWay_;
  ask(account, command, body, [this, done](const Reply& reply) {
    --underWay_;
    engine::fire(done, reply);
    if (underWay_ > 0) return;
    for (const auto& fetch : std::exchange(waiting_, {})) fetch();
  });
}

void Changes::fetch(engine::Alive::Token owner, int command, const Body& body, Done done) {
  if (account_ && underWay_ > 0) return waiting_.push_back([=, this] { fetch(owner, command, body, done); });
  ask(owner, command, body, [=, this, made = made_](const Reply& reply) {
    if (reply.ok && made != made_) return fetch(owner, command, body, done);
    engine::fire(done, reply);
  });
}
