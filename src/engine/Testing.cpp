#include "Testing.h"

#include <algorithm>
#include <chrono>
#include <cstdio>
#include <cstdlib>
#include <ctime>
#include <filesystem>
#include <fstream>
#include <thread>

#include "Clock.h"
#include "Files.h"
#include "Label.h"
#include "Random.h"
#include "Switches.h"
#include "engine/draw/Screen.h"
#include "engine/files/Missing.h"
#include "engine/loop/DescribeScreen.h"
#include "engine/loop/InputRouter.h"
#include "engine/loop/Loop.h"
#include "engine/loop/RawInput.h"
#include "engine/loop/TestRig.h"
#include "engine/loop/Workers.h"

namespace engine {

namespace {

constexpr double firstMoment = 1'700'000'000;  // every test begins at the same time
constexpr float testFrame = 1 / 60.f;
TestApp* running = nullptr;
std::function<void()> afterFrame;

Vec2 centerOf(const Node* n) {
  if (n) return seen(*n).center();
  std::fputs("A finger goes for a node that is not there.\n", stderr);  // the test goes on, until one of its own expectations fails
  return {-1, -1};
}

// Visits all visible nodes from back to front.
template <class F>
void inDrawingOrder(Node* n, const F& visit) {
  if (!n || !n->visible()) return;
  bool visited = false;
  for (auto* child : n->children()) {
    if (!visited && child->z() >= 0) {
      visit(n);
      visited = true;
    }
    inDrawingOrder(child, visit);
  }
  if (!visited) visit(n);
}

template <class F>
Node* frontMost(const F& fits) {
  Node* found = nullptr;
  auto visit = [&](Node* n) {
    if (!fits(*n)) return;
    Rect r = seen(*n);
    if (r.w >= 0 && r.h >= 0) found = n;
  };
  inDrawingOrder(page(), visit);
  inDrawingOrder(overlay(), visit);
  return found;
}

std::string freshFolder() {
  std::string folder = (std::filesystem::temp_directory_path() / "test-XXXXXX").string();
  if (!mkdtemp(folder.data())) {
    std::perror("No folder for the test's data");
    std::abort();
  }
  return folder;
}

App& emptyApp() {
  static struct : App {
    bool onStart() override { return true; }
  } app;
  return app;
}

std::string words(Vec2 p) { return "(" + std::to_string(int(p.x)) + ", " + std::to_string(int(p.y)) + ")"; }

}  // namespace

void afterTestFrames(std::function<void()> fn) { afterFrame = std::move(fn); }

Signal<>& beforeTestFrame() {
  static Signal<> signal;
  return signal;
}

struct TestState {
  TestApp::Options options;
  std::string folder{}, journal{};
  bool drawing = false;
  std::thread::id thread = std::this_thread::get_id();

  void note(const std::string& what) {
    char time[32];
    std::snprintf(time, sizeof time, "%8.3f  ", epochSeconds() - firstMoment);
    journal += time + what + "\n";
  }
};

TestApp::TestApp(App& app) : TestApp(app, Options{}) {}
TestApp::TestApp() : TestApp(Options{}) {}
TestApp::TestApp(Options o) : TestApp(emptyApp(), std::move(o)) {}

TestApp::TestApp(App& app, Options o) : state_(new TestState{std::move(o)}) {
  const Options& options = state_->options;
  running = this;
  if (options.data.empty()) state_->folder = freshFolder();
  saveFolder(options.data.empty() ? state_->folder : options.data);
  launchOption("lang", options.language);
  Screen::blind(!options.pictures);
  searchPaths({""});
  pictureScale(1);
  seedRandom(options.seed);
  testClock(firstMoment);
  testSound();
  testWeb([this](const std::string& url) { return web ? web(url) : HttpReply{}; });
  Loop::get().start(app, options.size);
}

TestApp::~TestApp() {
  decoders().settle();
  Loop::get().end();
  testWeb([](const std::string&) { return HttpReply{}; });
  closeStore();
  if (!state_->folder.empty()) std::filesystem::remove_all(state_->folder);
  running = nullptr;
}

void TestApp::setClock() {
  if (!running) testClock(firstMoment);
}

void TestApp::step(int frames, float dt) {
  timespec before, after;
  clock_gettime(CLOCK_THREAD_CPUTIME_ID, &before);
  for (int i = 0; i < frames; ++i) {
    decoders().settle();
    beforeTestFrame().emit();
    passTime(dt);
    Loop::get().frame(dt);
    if (afterFrame) afterFrame();
  }
  clock_gettime(CLOCK_THREAD_CPUTIME_ID, &after);
  drawn.cpuMs = ((after.tv_sec - before.tv_sec) * 1e3 + (after.tv_nsec - before.tv_nsec) / 1e6) / std::max(frames, 1);
}

bool TestApp::until(const std::function<bool()>& done, float seconds) {
  for (float left = seconds; !done(); left -= testFrame) {
    if (left <= 0) return false;
    step();
  }
  return true;
}

bool TestApp::waitFor(const std::function<bool()>& done, float seconds) {
  using Clock = std::chrono::steady_clock;
  auto start = Clock::now(), last = start;
  while (!done()) {
    if (Clock::now() - start > std::chrono::duration<float>(seconds)) return false;
    std::this_thread::sleep_for(std::chrono::milliseconds(4));
    auto now = Clock::now();
    step(1, std::chrono::duration<float>(now - last).count());
    last = now;
  }
  return true;
}

Node* TestApp::find(std::string_view name) {
  return frontMost([&](const Node& n) { return n.name() == name; });
}

Node* TestApp::findText(std::string_view part) {
  return frontMost([&](const Node& n) {
    auto* label = dynamic_cast<const Label*>(&n);
    return label && label->text().find(part) != std::string::npos;
  });
}

void TestApp::tap(Node* n) { tap(centerOf(n)); }
void TestApp::press(Node* n, int id) { press(centerOf(n), id); }
void TestApp::drag(Node* n, int id) { drag(centerOf(n), id); }

void TestApp::tap(Vec2 p) {
  until([&] { return !InputRouter::get().isSecondHalf(0, p); });  // because a player would look at a new screen first
  press(p);
  step(3);
  release();
  step(5);  // a button may refuse a second tap within a tenth of a second
}

void TestApp::press(Vec2 p, int id) {
  state_->note("press " + words(p));
  touchBegan(id, p);
}

void TestApp::drag(Vec2 p, int id) {
  state_->note("drag to " + words(p));
  touchMoved(id, p);
}

void TestApp::release(int id) {
  state_->note("release");
  touchEnded(id);
}

void TestApp::cancelTouches() { touchesCancelled(); }

void TestApp::key(int code, bool down) {
  state_->note("key " + std::to_string(code) + (down ? " down" : " up"));
  keyChanged(code, down);
}

void TestApp::type(std::string_view utf8) {
  state_->note("type \"" + std::string(utf8) + "\"");
  textTyped(utf8);
}

void TestApp::wheel(float amount, Vec2 at) { wheelTurned(amount, at); }
void TestApp::tilt(float x, float y, float z) { tilted(x, y, z); }

void TestApp::background() {
  state_->note("to the background");
  Loop::get().background();
}

void TestApp::foreground() {
  state_->note("back from the background");
  Loop::get().foreground();
}

void TestApp::sleep(double s) { passTime(s); }
void TestApp::date(double epoch) { testClock(epoch); }

void TestApp::draw() {
  Screen::open(frame());
  state_->drawing = true;
  Loop::get().draw(Screen::begin());
  Screen::end();
  state_->drawing = false;
  auto stats = Screen::stats();
  drawn.drawCalls = stats.drawCalls;
  drawn.quads = stats.quads;
}

bool TestApp::png(const std::string& path) {
  draw();
  std::error_code ignored;
  std::filesystem::create_directories(std::filesystem::path(path).parent_path(), ignored);
  return Screen::savePng(path);
}

void TestApp::keepPicture(const std::string& name) {
  if (const char* folder = std::getenv("PICTURES")) png(std::string(folder) + "/" + name + ".png");
}

Color TestApp::pixel(Vec2 p) {
  draw();
  const Image all = Screen::image();
  return all.at(std::clamp(int(p.x), 0, all.w - 1), all.h - 1 - std::clamp(int(p.y), 0, all.h - 1));
}

const std::vector<std::string>& TestApp::played() const { return soundsPlayed(); }
std::vector<std::string> TestApp::missing() { return takeMissing(); }

void TestApp::note(const std::string& what) {
  if (running) running->state_->note(what);
}

void TestApp::leaveTrace(const std::string& base) {
  if (!running || std::this_thread::get_id() != running->state_->thread) return;
  auto& state = *running->state_;
  std::ofstream log(base + ".log");
  log << "Seed " << state.options.seed << "\n" << state.journal << "Sounds:";
  for (auto& name : soundsPlayed()) log << " " << name;
  log << "\nScreen:" << std::endl << describeScreen();  // flushed first, because this may crash if the tree is damaged
  if (!state.drawing) running->png(base + ".png");
}

}  // namespace engine
