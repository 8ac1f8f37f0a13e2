#pragma once

#include <functional>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "App.h"
#include "Http.h"

namespace engine {

// The program without window and sound device, stepped by a test.
class TestApp {
 public:
  struct Options {
    Vec2 size{1280, 720};
    bool pictures = true;  // false: none at all, canvases stay blank
    uint32_t seed = 1;
    std::string data{};  // the save folder; none = a fresh one
    std::string language = "en";
  };
  explicit TestApp(App& app);  // onStart has run
  TestApp(App& app, Options o);
  TestApp();  // a program that leaves everything to the test
  explicit TestApp(Options o);
  virtual ~TestApp();
  static void setClock();  // to the time at which every test begins, for objects made before the program

  void step(int frames = 1, float dt = 1 / 60.f);
  bool until(const std::function<bool()>& done, float seconds = 10);     // steps as fast as it can
  bool waitFor(const std::function<bool()>& done, float seconds = 120);  // in real time, for sockets; long enough for a busy machine
  Node* find(std::string_view name);                                     // the front-most shown node on screen
  Node* findText(std::string_view part);                                 // likewise
  void tap(Node* n);                                                     // runs frames by itself; all other input waits for the next step
  void press(Node* n, int id = 0);
  void drag(Node* n, int id = 0);
  void release(int id = 0);
  void tap(Vec2 p);
  void press(Vec2 p, int id = 0);
  void drag(Vec2 p, int id = 0);
  void cancelTouches();
  void key(int code, bool down);
  void type(std::string_view utf8);
  void wheel(float amount, Vec2 at);
  void tilt(float x, float y, float z);
  void background();
  void foreground();
  void sleep(double s);     // time without frames
  void date(double epoch);  // sets `epochSeconds`
  bool png(const std::string& path);
  void keepPicture(const std::string& name);  // for the eye: only with PICTURES=folder in the environment
  Color pixel(Vec2 p);
  const std::vector<std::string>& played() const;          // the sounds so far, by the names they were asked for
  static std::vector<std::string> missing();               // files not found since the last call; a test that leaves any fails
  std::function<HttpReply(const std::string& url)> web{};  // answers `httpGet`; without it every request fails
  struct {
    int drawCalls, quads;  // of the last picture
    double cpuMs;          // of a frame without drawing, on average over the last steps
  } drawn{};

  // Writes a picture of the screen and the running test's log to base.png and base.log. Does nothing if no test runs.
  static void leaveTrace(const std::string& base);
  static void note(const std::string& what);  // into that log

 private:
  void draw();
  std::unique_ptr<struct TestState> state_;
};

}  // namespace engine
