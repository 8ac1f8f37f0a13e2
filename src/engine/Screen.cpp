#include "Screen.h"

#include <EGL/egl.h>
#include <EGL/eglext.h>
#include <GLES2/gl2.h>
#include <SDL.h>

#include <cstdio>
#include <cstdlib>
#include <fstream>
#include <optional>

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
Shown* shown = nullptr;  // as long as the process lives: canvases draw without a page, too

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
  if (shown) return;
  if (!window)
    openHidden();
  else if (!SDL_GL_CreateContext(window))
    fail(SDL_GetError());
  shown = new Shown{window, TargetTexture(size, TargetTexture::Solid)};
  shown->picture.smooth(false);
}

bool Screen::isOpen() { return shown; }

void Screen::blind() { blinded = true; }

bool Screen::isBlind() { return blinded; }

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

std::string Screen::pixels() {
  const Vec2 size = shown->picture.pixelSize();
  std::string rgba(size_t(size.x * size.y) * 4, '\0');
  shown->renderer.read(rgba.data());
  return rgba;
}

bool Screen::savePng(const std::string& path) {
  std::ofstream file(path, std::ios::binary);
  return bool(file << encodePng(shown->renderer.image()) << std::flush);
}

Screen::Stats Screen::stats() { return shown->stats; }

}  // namespace engine
