#include "Http.h"

#include <curl/curl.h>

#include <memory>

#include "App.h"
#include "engine/files/Download.h"
#include "engine/loop/TestRig.h"
#include "engine/loop/Workers.h"

namespace engine {

namespace {

constexpr long mostRedirects = 5, mostSeconds = 15;
constexpr size_t mostBytes = 10'000'000;
std::function<HttpReply(const std::string& url)> answerForTest;

size_t receive(const char* data, size_t, size_t size, void* target) {
  auto& body = *static_cast<std::string*>(target);
  if (body.size() + size > mostBytes) return 0;  // which ends the transfer
  body.append(data, size);
  return size;
}

Workers& lines() {
  static Workers& all = *new Workers(4);
  return all;
}

}  // namespace

HttpReply download(const std::string& url, const std::string& authorities) {
  static const bool ready = curl_global_init(CURL_GLOBAL_DEFAULT) == CURLE_OK;
  std::unique_ptr<CURL, decltype(&curl_easy_cleanup)> curl(ready ? curl_easy_init() : nullptr, curl_easy_cleanup);
  if (!curl) return {};
  HttpReply reply;
  curl_easy_setopt(curl.get(), CURLOPT_URL, url.c_str());
  curl_easy_setopt(curl.get(), CURLOPT_PROTOCOLS_STR, "https");
  curl_easy_setopt(curl.get(), CURLOPT_REDIR_PROTOCOLS_STR, "https");
  curl_easy_setopt(curl.get(), CURLOPT_FOLLOWLOCATION, 1L);
  curl_easy_setopt(curl.get(), CURLOPT_MAXREDIRS, mostRedirects);
  curl_easy_setopt(curl.get(), CURLOPT_TIMEOUT, mostSeconds);
  curl_easy_setopt(curl.get(), CURLOPT_NOSIGNAL, 1L);
  curl_easy_setopt(curl.get(), CURLOPT_WRITEFUNCTION, receive);
  curl_easy_setopt(curl.get(), CURLOPT_WRITEDATA, &reply.body);
  if (!authorities.empty()) curl_easy_setopt(curl.get(), CURLOPT_CAINFO, authorities.c_str());
  if (curl_easy_perform(curl.get()) != CURLE_OK) return {};
  long status = 0;
  curl_easy_getinfo(curl.get(), CURLINFO_RESPONSE_CODE, &status);
  reply.status = int(status);
  reply.ok = status >= 200 && status < 300;
  return reply;
}

void httpGet(std::string url, std::function<void(HttpReply)> done) {
  if (answerForTest) {
    bool secure = url.starts_with("https://");
    return post([reply = secure ? answerForTest(url) : HttpReply{}, done = std::move(done)] { fire(done, reply); });
  }
  lines().run([url = std::move(url)] { return download(url); }, [done = std::move(done)](const HttpReply& reply) { fire(done, reply); });
}

void testWeb(std::function<HttpReply(const std::string& url)> answer) { answerForTest = std::move(answer); }

}  // namespace engine
