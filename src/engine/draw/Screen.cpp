#include "Screen.h"

#include <EGL/egl.h>
#include <EGL/eglext.h>
#include <GLES2/gl2.h>
#include <SDL.h>

#include <algorithm>
#include <cstdio>
#include <cstdlib>
#include <fstream>
#include <optional>

#include "GlRenderer.h"
#include "engine/App.h"
#include "engine/Switches.h"

namespace engine {
namespace {

struct Shown {
  SDL_Window* window = nullptr;
  TargetTexture picture;
  GlRenderer renderer{picture};
  Screen::Stats stats{};
};
bool blinded = false, windowed = false;
Shown* shown = nullptr;  // kept until the process ends, because canvases may draw even without a page

[[noreturn]] void fail(const char* what) {
  fprintf(stderr, "No graphics: %s\n", what);
  std::exit(1);
}

void openHidden() {
  auto displayOf = reinterpret_cast<PFNEGLGETPLATFORMDISPLAYEXTPROC>(eglGetProcAddress("eglGetPlatformDisplayEXT"));
  EGLDisplay display =
      displayOf ? displayOf(EGL_PLATFORM_SURFACELESS_MESA, EGL_DEFAULT_DISPLAY, nullptr) : eglGetDisplay(EGL_DEFAULT_DISPLAY);
  if (!eglInitialize(display, nullptr, nullptr)) fail("EGL has no display to draw without a window");
  const EGLint wanted[] = {EGL_SURFACE_TYPE, EGL_PBUFFER_BIT, EGL_RENDERABLE_TYPE, EGL_OPENGL_ES2_BIT, EGL_NONE},
               version[] = {EGL_CONTEXT_CLIENT_VERSION, 2, EGL_NONE};
  EGLConfig config{};
  EGLint found = 0;
  eglBindAPI(EGL_OPENGL_ES_API);
  eglChooseConfig(display, wanted, &config, 1, &found);
  EGLContext context = eglCreateContext(display, found ? config : nullptr, EGL_NO_CONTEXT, version);
  if (!eglMakeCurrent(display, EGL_NO_SURFACE, EGL_NO_SURFACE, context)) fail("EGL makes no OpenGL ES 2 context");
}

SDL_Window* openWindow(Vec2 size) {
  SDL_GL_SetAttribute(SDL_GL_CONTEXT_PROFILE_MASK, SDL_GL_CONTEXT_PROFILE_ES);
  SDL_GL_SetAttribute(SDL_GL_CONTEXT_MAJOR_VERSION, 2);
  SDL_GL_SetAttribute(SDL_GL_CONTEXT_MINOR_VERSION, 0);
  SDL_GL_SetAttribute(SDL_GL_DEPTH_SIZE, 0);
  int x = SDL_WINDOWPOS_CENTERED, y = SDL_WINDOWPOS_CENTERED;
  std::sscanf(launchOption("at").c_str(), "%d,%d", &x, &y);
  SDL_Window* window = SDL_CreateWindow(Screen::title, x, y, int(size.x), int(size.y), SDL_WINDOW_OPENGL | SDL_WINDOW_RESIZABLE);
  if (!window || !SDL_GL_CreateContext(window)) fail(SDL_GetError());
  SDL_StopTextInput();
  return window;
}

// The frame keeps its size and shape: the window shows it as large as it fits, in the middle.
Rect frameInWindow() {
  const Vec2 window = Screen::windowSize(), size = shown->picture.size();
  const Vec2 fitted = size * std::min(window.x / size.x, window.y / size.y);
  return {(window.x - fitted.x) / 2, (window.y - fitted.y) / 2, fitted.x, fitted.y};
}

void present() {
  const Vec2 size = Screen::windowSize();
  const bool scaled = size != shown->picture.size();
  GlRenderer window(size);
  if (scaled) window.clear({0, 0, 0});
  shown->picture.smooth(scaled);
  window.copy(shown->picture, frameInWindow());
  window.flush();
  SDL_GL_SwapWindow(shown->window);
}

// A software renderer finds its quick way only after it has drawn something. The first picture shall be like all others.
void warmUp(GlRenderer& r, Vec2 size) {
  SheetTexture dot(1, 1);
  r.copy(dot, {0, 0, size.x, size.y});
  r.flush();
}

}  // namespace

void Screen::useWindow() { windowed = true; }

void Screen::open(Vec2 size) {
  if (shown && shown->picture.size() == size) return;
  SDL_Window* window = windowed ? openWindow(size) : nullptr;
  if (!shown && !window) openHidden();
  if (!choosePixelOrder()) fail("the chip draws into no texture");
  delete shown;
  shown = new Shown{window, TargetTexture(size)};
  shown->picture.smooth(false);
  warmUp(shown->renderer, size);
}

void Screen::blind(bool on) { blinded = on; }

bool Screen::canDraw() {
  if (!blinded && !shown) open(frame());
  return !blinded;
}

Renderer& Screen::begin() {
  GlRenderer& r = shown->renderer;
  r.drawCalls = r.quads = 0;
  r.clear({0, 0, 0});
  return r;
}

void Screen::end() {
  GlRenderer& r = shown->renderer;
  r.flush();
  shown->stats = {r.drawCalls, r.quads};
  if (shown->window) present();
}

Vec2 Screen::windowSize() {
  int w = 0, h = 0;
  SDL_GetWindowSize(shown->window, &w, &h);
  return {float(w), float(h)};
}

Vec2 Screen::fromWindow(Vec2 pixel) {
  const Rect area = frameInWindow();
  return Vec2{pixel.x - area.x, windowSize().y - pixel.y - area.y} * (shown->picture.size().x / area.w);
}

void Screen::finish() { glFinish(); }

Image Screen::image() {
  Image all = shown->renderer.image();
  for (size_t alpha = 3; alpha < all.rgba.size(); alpha += 4) all.rgba[alpha] = 255;  // nothing shines through a screen
  return all;
}

bool Screen::savePng(const std::string& path) {
  std::ofstream file(path, std::ios::binary);
  return bool(file << encodePng(image()) << std::flush);
}

Screen::Stats Screen::stats() { return shown->stats; }

}  // namespace engine
