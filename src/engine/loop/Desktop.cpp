#include <SDL.h>
#include <fcntl.h>
#include <pthread.h>
#include <sys/file.h>
#include <sys/prctl.h>
#include <unistd.h>

#include <algorithm>
#include <cerrno>
#include <chrono>
#include <csignal>
#include <cstdio>
#include <cstdlib>
#include <ctime>
#include <fstream>
#include <limits>
#include <thread>
#include <vector>

#include "DescribeScreen.h"
#include "Loop.h"
#include "RawInput.h"
#include "engine/Clock.h"
#include "engine/Files.h"
#include "engine/Keys.h"
#include "engine/Switches.h"
#include "engine/draw/GlTexture.h"
#include "engine/draw/Screen.h"
#include "engine/text/Font.h"

namespace engine {

namespace {

double secondsOn(clockid_t clock) {
  timespec t;
  clock_gettime(clock, &t);
  return double(t.tv_sec) + double(t.tv_nsec) / 1e9;
}

// Asks the system, since the libraries are loaded before any code of ours runs. Good to a hundredth of a second.
double secondsSinceLaunch() {
  constexpr int launchField = 22;
  std::ifstream status("/proc/self/stat");
  status.ignore(std::numeric_limits<std::streamsize>::max(), ')');  // the second field, a name that may have spaces
  std::string ticks;
  for (int field = 3; field <= launchField; ++field) status >> ticks;
  return secondsOn(CLOCK_BOOTTIME) - std::atof(ticks.c_str()) / double(sysconf(_SC_CLK_TCK));
}

Vec2 chosenSize() {
  Vec2 size{1280, 720};
  std::sscanf(launchOption("size").c_str(), "%fx%f", &size.x, &size.y);
  return size;
}

bool openDisplay() {
  SDL_SetHint(SDL_HINT_TOUCH_MOUSE_EVENTS, "0");
  SDL_SetHint(SDL_HINT_MOUSE_FOCUS_CLICKTHROUGH, "1");  // else the first click after a change of windows is lost
  SDL_SetHint(SDL_HINT_VIDEO_HIGHDPI_DISABLED, "1");
  SDL_SetHint(SDL_HINT_VIDEODRIVER, std::getenv("WAYLAND_DISPLAY") ? "x11,wayland" : "x11");  // others "succeed" without a display
  if (SDL_Init(SDL_INIT_VIDEO) != 0) return false;
  keyboardOnScreen = SDL_HasScreenKeyboardSupport();
  // If the terminal closes, the game ends as on request, unless it was started to outlast the terminal.
  if (std::signal(SIGHUP, [](int) { std::raise(SIGTERM); }) == SIG_IGN) std::signal(SIGHUP, SIG_IGN);
  return true;
}

// Two programs on one folder would overwrite each other's settings. The lock ends with the process, however that does.
bool ownSaveFolder() {
  constexpr double patience = 3;  // seconds for a game that is ending, and still says goodbye to its servers
  const int lock = open((saveFolder() + "/lock").c_str(), O_CREAT | O_RDWR | O_CLOEXEC, 0600);
  for (const double end = seconds() + patience; flock(lock, LOCK_EX | LOCK_NB) != 0 && errno == EWOULDBLOCK; usleep(20'000))
    if (seconds() > end) return false;
  return true;  // also where nothing can be locked
}

// Joins pasted lines, because a line break would send the field's text.
std::string pastedLine() {
  char* pasted = SDL_GetClipboardText();
  std::string line = pasted ? pasted : "";
  SDL_free(pasted);
  while (!line.empty() && uint8_t(line.back()) <= ' ') line.pop_back();
  std::replace_if(
      line.begin(), line.end(), [](uint8_t c) { return c < ' '; }, ' ');
  return line;
}

// Prints when the first picture came, and then, once a second, what a frame costs.
class FrameStats {
 public:
  void count() {
    if (!frames_) tellFirstPicture();
    double now = seconds(), cpu = secondsOn(CLOCK_PROCESS_CPUTIME_ID);
    if (!frames_) {  // the start of the program is no frame
      since_ = now;
      cpu_ = cpu;
    }
    ++frames_;
    if (now - since_ < 1) return;
    auto drawn = Screen::stats();
    std::printf("%.0f frames/s, %d draw calls, %d quads, %.1f ms CPU a frame\n", (frames_ - 1) / (now - since_), drawn.drawCalls,
                drawn.quads, (cpu - cpu_) * 1000 / (frames_ - 1));
    std::fflush(stdout);
    since_ = now;
    cpu_ = cpu;
    frames_ = 1;
  }

 private:
  static void tellFirstPicture() {
    Screen::finish();
    std::printf("First picture after %.0f ms, %.0f ms CPU of the main thread\n", secondsSinceLaunch() * 1000,
                secondsOn(CLOCK_THREAD_CPUTIME_ID) * 1000);
    std::fflush(stdout);
  }

  int frames_ = 0;
  double since_ = 0, cpu_ = 0;
};

// Writes down what the screen shows, ten times a second. A new number tells the reader that the program has gone on.
class ScreenFile {
 public:
  void update() {
    if (seconds() < next_) return;
    next_ = seconds() + .1;
    writeFile("screen.txt", std::to_string(++number_) + "\n" + describeScreen());
  }

 private:
  int number_ = 0;
  double next_ = 0;
};

class Desktop {
 public:
  explicit Desktop(App& app) : app_(app), size_(chosenSize()) {}
  int play();
  int photograph();
  int refuse();

 private:
  bool start();
  void frame();
  void hear(const SDL_Event& e);
  void key(const SDL_KeyboardEvent& e);
  void mouseButton(const SDL_MouseButtonEvent& e);
  void finger(const SDL_TouchFingerEvent& e);
  static Vec2 place(int x, int y) { return Screen::fromWindow({float(x), float(y)}); }

  App& app_;
  Vec2 size_;
  bool closing_ = false, fresh_ = true;
  double last_ = 0;
  std::chrono::steady_clock::time_point next_{};
  std::vector<SDL_FingerID> fingers_{};  // by touch id - 1
  FrameStats stats_{};
  ScreenFile screenFile_{};
};

// The game starts first, so that its pictures are decoded while the graphics driver loads.
bool Desktop::start() {
  if (!Loop::get().start(app_, size_)) return false;
  Screen::open(size_);
  return true;
}

void Desktop::frame() {
  using namespace std::chrono;
  next_ = std::max(next_ + microseconds(1'000'000 / Loop::get().fps()), steady_clock::now());  // a late frame is not made up for
  double now = seconds();
  Loop::get().frame(std::exchange(fresh_, false) ? 1 / 60.f : float(now - last_));
  last_ = now;
  Loop::get().draw(Screen::begin());
  Screen::end();
  if (!launchOption("stats").empty()) stats_.count();
  if (!launchOption("describe").empty()) screenFile_.update();
  std::this_thread::sleep_until(next_);
}

int Desktop::play() {
  if (!openDisplay()) {
    std::fprintf(stderr, "There is no display (%s). A picture instead: ./play --shot picture.png --after 3\n", SDL_GetError());
    return 1;
  }
  Screen::useWindow();
  if (!start()) return 1;
  while (!closing_) {
    SDL_Event e;
    if (Loop::get().inBackground() && SDL_WaitEvent(&e)) hear(e);
    while (SDL_PollEvent(&e)) hear(e);
    if (Loop::get().inBackground()) continue;
    frame();
    if (keyboardAttached() && !SDL_IsTextInputActive()) SDL_StartTextInput();
    if (!keyboardAttached() && SDL_IsTextInputActive()) SDL_StopTextInput();
  }
  Loop::get().background();  // where the game saves, as it does when a phone puts it away
  return 0;
}

int Desktop::photograph() {
  SDL_SetHint(SDL_HINT_AUDIODRIVER, "dummy");
  if (!start()) return 1;
  std::string after = launchOption("after");
  double end = seconds() + (after.empty() ? 1 : std::stod(after));
  do frame();
  while (seconds() < end);
  bool saved = Screen::savePng(launchOption("shot"));
  if (!saved) std::fprintf(stderr, "The picture could not be written to %s.\n", launchOption("shot").c_str());
  Loop::get().background();
  return saved ? 0 : 1;
}

int Desktop::refuse() {
  SDL_SetHint(SDL_HINT_NO_SIGNAL_HANDLERS, "1");                               // or SDL would catch SIGTERM, and the message box would stay
  pthread_atfork(nullptr, nullptr, [] { prctl(PR_SET_PDEATHSIG, SIGTERM); });  // that box is a process of its own
  const std::string why = app_.alreadyRunning();
  std::fprintf(stderr, "%s\nAnother one needs a folder of its own: --data FOLDER\n", why.c_str());
  if (launchOption("shot").empty() && openDisplay())
    SDL_ShowSimpleMessageBox(SDL_MESSAGEBOX_INFORMATION, Screen::title, why.c_str(), nullptr);
  return 3;
}

void Desktop::hear(const SDL_Event& e) {
  switch (e.type) {
    case SDL_QUIT:
      closing_ = true;
      break;
    case SDL_WINDOWEVENT:
      if (e.window.event == SDL_WINDOWEVENT_MINIMIZED) Loop::get().background();
      if (e.window.event == SDL_WINDOWEVENT_RESTORED && Loop::get().inBackground()) {
        Loop::get().foreground();
        fresh_ = true;
      }
      break;
    case SDL_KEYDOWN:
    case SDL_KEYUP:
      key(e.key);
      break;
    case SDL_TEXTINPUT:
      textTyped(e.text.text);
      break;
    case SDL_MOUSEBUTTONDOWN:
    case SDL_MOUSEBUTTONUP:
      mouseButton(e.button);
      break;
    case SDL_MOUSEMOTION:
      if (e.motion.state & SDL_BUTTON_LMASK) touchMoved(0, place(e.motion.x, e.motion.y));
      break;
    case SDL_MOUSEWHEEL:
      wheelTurned(-e.wheel.preciseY, place(e.wheel.mouseX, e.wheel.mouseY));  // positive = forward through a list
      break;
    case SDL_FINGERDOWN:
    case SDL_FINGERMOTION:
    case SDL_FINGERUP:
      finger(e.tfinger);
      break;
    default:
      break;
  }
}

void Desktop::key(const SDL_KeyboardEvent& e) {
  bool down = e.type == SDL_KEYDOWN;
  if (down && e.keysym.sym == SDLK_v && (e.keysym.mod & KMOD_CTRL) && keyboardAttached()) return textTyped(pastedLine());
  if (int code = keyCode(e.keysym.sym, e.keysym.scancode, e.keysym.mod & KMOD_NUM)) keyChanged(code, down);
}

void Desktop::mouseButton(const SDL_MouseButtonEvent& e) {
  constexpr int order[] = {0, 2, 1};  // left, right, middle, and the others as they come
  bool down = e.type == SDL_MOUSEBUTTONDOWN;
  if (e.button == SDL_BUTTON_LEFT && down) touchBegan(0, place(e.x, e.y));
  if (e.button == SDL_BUTTON_LEFT && !down) touchEnded(0);
  keyChanged(keycode::firstMouseButton + (e.button <= 3 ? order[e.button - 1] : e.button - 1), down);
}

void Desktop::finger(const SDL_TouchFingerEvent& e) {
  constexpr SDL_FingerID free = -1;
  auto known = std::find(fingers_.begin(), fingers_.end(), e.fingerId);
  if (known == fingers_.end()) {
    if (e.type != SDL_FINGERDOWN) return;
    known = std::find(fingers_.begin(), fingers_.end(), free);
    if (known == fingers_.end()) known = fingers_.insert(known, free);
    *known = e.fingerId;
  }
  int id = int(known - fingers_.begin()) + 1;
  const Vec2 at = Screen::fromWindow(Vec2{e.x, e.y} * Screen::windowSize());
  if (e.type == SDL_FINGERDOWN) touchBegan(id, at);
  if (e.type == SDL_FINGERMOTION) touchMoved(id, at);
  if (e.type == SDL_FINGERUP) {
    touchEnded(id);
    *known = free;
  }
}

}  // namespace

int run(App& app, int argc, char** argv) {
  if (std::string wrong = readSwitches(argc, argv); !wrong.empty()) {
    std::fprintf(stderr, "%s\n", wrong.c_str());
    return 2;
  }
  std::signal(SIGPIPE, [](int) {});  // the game goes on if the log's reader ends, or a server hangs up during a download
  useMachineFonts();
  decodeAhead(true);
  Desktop desktop(app);
  if (!ownSaveFolder()) return desktop.refuse();
  return launchOption("shot").empty() ? desktop.play() : desktop.photograph();
}

}  // namespace engine
