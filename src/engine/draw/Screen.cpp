#include "Screen.h"

#include <EGL/egl.h>
#include <EGL/eglext.h>
#include <GLES2/gl2.h>
#include <SDL.h>

#include <cstdio>
#include <cstdlib>
#include <fstream>
#include <optional>

#include "engine/App.h"
#include "GlRenderer.h"

namespace engine {
namespace {

struct Shown {
  SDL_Window* window = nullptr;
  TargetTexture picture;
  GlRenderer renderer{picture};
  Screen::Stats stats{};
};
bool blinded = false;
Shown* shown = nullptr;  // to the end of the process: canvases draw without a page, too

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

}  // namespace

void Screen::open(Vec2 size, SDL_Window* window) {
  if (shown && shown->picture.size() == size) return;
  if (!shown && !window) openHidden();
  if (!shown && window && !SDL_GL_CreateContext(window)) fail(SDL_GetError());
  delete shown;
  shown = new Shown{window, TargetTexture(size, TargetTexture::Solid)};
  shown->picture.smooth(false);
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
  if (!shown->window) return;
  GlRenderer(shown->picture.size()).copy(shown->picture);
  SDL_GL_SwapWindow(shown->window);
}

Image Screen::image() { return shown->renderer.image(); }

bool Screen::savePng(const std::string& path) {
  std::ofstream file(path, std::ios::binary);
  return bool(file << encodePng(image()) << std::flush);
}

Screen::Stats Screen::stats() { return shown->stats; }

}  // namespace engine
