#include "Person.h"

#include <algorithm>

namespace standin {

Reply Person::ask(int command, const Body& body) {
  const Answer answer = world_.hear(shared_from_this(), command, body.text());
  Reply reply;
  reply.silent = answer.kind == Answer::Nothing;
  reply.bytes = answer.payload;
  reply.whole = Json::parse(answer.payload);
  reply.result = reply.whole.object("result");
  reply.error = reply.whole.text("error");
  reply.ok = !reply.silent && reply.whole.text("status", "ok") == "ok";
  return reply;
}

int Person::times(int command) const { return int(std::ranges::count(pushes_, command, &std::pair<int, Answer>::first)); }

Json Person::latest(int command) const {
  for (auto push = pushes_.rbegin(); push != pushes_.rend(); ++push)
    if (push->first == command) return Json::parse(push->second.payload);
  return {};
}

}  // namespace standin
