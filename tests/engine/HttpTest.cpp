#include "engine/Http.h"

#include <gtest/gtest.h>
#include <signal.h>
#include <sys/wait.h>
#include <unistd.h>

#include <cstdio>
#include <cstdlib>
#include <cstring>
#include <filesystem>
#include <fstream>
#include <thread>

#include "engine/Testing.h"
#include "engine/files/Download.h"
#include "engine/loop/TestRig.h"

using namespace engine;

namespace {

// Serves the files of a folder, each with its own headers, over HTTPS.
class Server {
 public:
  Server() {
    std::filesystem::create_directories(folder_);
    std::string make = "cd " + folder_ +
                       " && openssl req -x509 -newkey ec -pkeyopt ec_paramgen_curve:prime256v1 -nodes -keyout key -out certificate"
                       " -subj /CN=localhost -addext subjectAltName=DNS:localhost 2>/dev/null";
    if (std::system(make.c_str())) return;
    int out[2];
    if (pipe(out)) return;
    process_ = fork();
    if (!process_) {
      dup2(out[1], 1);
      if (!std::freopen("/dev/null", "w", stderr)) _exit(1);
      if (chdir(folder_.c_str())) _exit(1);
      execlp("openssl", "openssl", "s_server", "-HTTP", "-accept", "localhost:0", "-key", "key", "-cert", "certificate", nullptr);
      _exit(1);
    }
    close(out[1]);
    FILE* said = fdopen(out[0], "r");
    for (char line[200]; !port_ && std::fgets(line, sizeof line, said);)
      if (std::string(line).starts_with("ACCEPT")) port_ = std::atoi(std::strrchr(line, ':') + 1);
    std::fclose(said);
  }
  ~Server() {
    if (process_ > 0) kill(process_, SIGKILL), waitpid(process_, nullptr, 0);
    std::filesystem::remove_all(folder_);
  }
  void page(const std::string& name, const std::string& head, const std::string& body = "") {
    std::ofstream(folder_ + "/" + name, std::ios::binary) << "HTTP/1.0 " << head << "\r\n\r\n" << body;
  }
  std::string url(const std::string& name) const { return "https://localhost:" + std::to_string(port_) + "/" + name; }
  std::string certificate() const { return folder_ + "/certificate"; }
  int port() const { return port_; }

 private:
  std::string folder_ = (std::filesystem::temp_directory_path() / ("server-" + std::to_string(getpid()))).string();
  int process_ = 0, port_ = 0;
};

}  // namespace

TEST(Http, TakesOnlyWhatIsSafeAndSmallEnough) {
  Server server;
  ASSERT_GT(server.port(), 0);
  server.page("good", "200 OK", "hello");
  server.page("there", "302 Found\r\nLocation: /good");
  server.page("missing", "404 Not Found", "no");
  server.page("round", "302 Found\r\nLocation: /round");
  server.page("plain", "302 Found\r\nLocation: http://localhost:" + std::to_string(server.port()) + "/good");
  server.page("large", "200 OK", std::string(10'000'001, 'x'));
  struct {
    const char* page;
    int status;
    const char* body;
  } cases[] = {{"good", 200, "hello"}, {"there", 200, "hello"}, {"missing", 404, "no"},
               {"round", 0, ""},       {"plain", 0, ""},        {"large", 0, ""}};
  for (auto& c : cases) {
    auto reply = download(server.url(c.page), server.certificate());
    EXPECT_EQ(reply.status, c.status) << c.page;
    EXPECT_EQ(reply.ok, c.status == 200) << c.page;
    EXPECT_EQ(reply.body, c.body) << c.page;
  }
  EXPECT_EQ(download(server.url("good")).status, 0);  // its certificate is from no authority that the system trusts
}

TEST(HttpThreads, AlwaysAnswerOnTheMainThread) {
  TestApp t;
  testWeb({});
  std::map<std::string, int> answers;
  const std::vector<std::string> refused = {"http://localhost/a",  "file:///etc/hostname", "ftp://localhost/", "https://", "",
                                            "https://localhost:1/"};
  for (auto& url : refused)
    httpGet(url, [&, url, main = std::this_thread::get_id()](HttpReply reply) {
      EXPECT_FALSE(reply.ok) << url;
      EXPECT_EQ(reply.body, "");
      EXPECT_EQ(std::this_thread::get_id(), main);
      ++answers[url];
    });
  EXPECT_TRUE(answers.empty());
  EXPECT_TRUE(t.waitFor([&] { return answers.size() == refused.size(); }));
  for (auto& [url, times] : answers) EXPECT_EQ(times, 1) << url;
}

TEST(Http, IsAnsweredByTheTest) {
  TestApp t;
  std::string got;
  auto ask = [&](std::string url) {
    httpGet(url, [&](HttpReply reply) { got += std::to_string(reply.status) + reply.body + " "; });
    t.step(2);
  };
  ask("https://pictures.example/1.png");
  t.web = [](const std::string& url) { return HttpReply{true, 200, url.substr(url.size() - 5)}; };
  ask("https://pictures.example/1.png");
  ask("http://pictures.example/1.png");
  EXPECT_EQ(got, "0 2001.png 0 ");
}
