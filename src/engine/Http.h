// Downloads that keep no frame waiting.
#pragma once

#include <functional>
#include <string>

namespace engine {

struct HttpReply {
  bool ok = false;  // status 200 to 299
  int status = 0;
  std::string body{};
};
void httpGet(std::string url, std::function<void(HttpReply)> done);  // https only; `done` always runs, on the main thread

}  // namespace engine
