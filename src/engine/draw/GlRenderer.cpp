#include "GlRenderer.h"

#include <GLES2/gl2.h>

#include <algorithm>
#include <cmath>
#include <utility>

#include "Colors.h"
#include "Flat.h"
#include "GlShader.h"
#include "engine/App.h"
#include "engine/Sprite.h"

namespace engine {
namespace {

Transform within(const Transform& space, const Flat& inner) {
  Transform t = space;
  for (int row = 0; row < 3; ++row) {
    const float* m = space.m[row];
    t.m[row][0] = m[0] * inner.x.x + m[1] * inner.x.y;
    t.m[row][1] = m[0] * inner.y.x + m[1] * inner.y.y;
    t.m[row][3] = m[0] * inner.at.x + m[1] * inner.at.y + m[3];
  }
  return t;
}

bool upright(const std::array<Vertex, 4>& c) {
  auto same = [](float a, float b) { return std::abs(a - b) < 0.01f; };
  for (int i : {0, 1})
    if (same(c[i].y, c[i + 1].y) && same(c[i + 1].x, c[i + 2].x) && same(c[i + 2].y, c[(i + 3) % 4].y) && same(c[(i + 3) % 4].x, c[i].x))
      return true;
  return false;
}

// The first pixel whose centre lies behind an edge.
int pixelAt(float edge, float most) { return int(std::ceil(std::clamp(edge, 0.f, most) - 0.5f)); }

const uint16_t quadIndex[] = {0, 1, 2, 0, 2, 3};

}  // namespace

Vertex project(const Transform& world, Vec2 own, Vec2 uv, Color c) {
  const Vec2 p = world.flat(own);
  if (!world.tilted) return {p.x, p.y, 1, uv.x, uv.y, c};
  const Vec2 center = frame() / 2;
  const float eye = 0.866f * frame().y, w = 1 - world.depth(own) / eye;
  return {center.x + (p.x - center.x) / w, center.y + (p.y - center.y) / w, w, uv.x, uv.y, c};
}

GlRenderer::GlRenderer(TargetTexture& target) : units_(target.size()), pixels_(target.pixelSize()), fromBelow_(false) {
  const unsigned texture = target.handle();
  glGenFramebuffers(1, &frame_);
  glBindFramebuffer(GL_FRAMEBUFFER, frame_);
  glFramebufferTexture2D(GL_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, GL_TEXTURE_2D, texture, 0);
  clips_.push_back({{0, 0, units_.x, units_.y}});
}

GlRenderer::GlRenderer(Vec2 window) : units_(window), pixels_(window), fromBelow_(true) { clips_.push_back({{0, 0, units_.x, units_.y}}); }

GlRenderer::~GlRenderer() {
  flush();
  if (frame_) glDeleteFramebuffers(1, &frame_);
  if (stencil_) glDeleteRenderbuffers(1, &stencil_);
}

void GlRenderer::quad(const Node& n, Rect content, Rect uv, const Paint& p) {
  Color color = n.tint();
  color.a = uint8_t(n.opacity());
  if (!color.a && p.blend != Blend::Copy) return;
  const Corners c = corners(n.world(), content, uv, color);
  if (!inSight(c.data(), c.size())) return;
  auto* picture = static_cast<GlTexture*>(p.texture);
  if (picture) picture = &picture->suiting(crowd(c, picture->pixelSize()));
  append(c.data(), c.size(), quadIndex, std::size(quadIndex), {picture, p.blend, p.effect});
}

void GlRenderer::triangles(const std::vector<Vertex>& v, const std::vector<uint16_t>& index, const Paint& p) {
  if (inSight(v.data(), v.size())) append(v.data(), v.size(), index.data(), index.size(), p);
}

bool GlRenderer::sees(const Transform& world, Rect own) const {
  const Corners c = corners(world, own, {}, {});
  return inSight(c.data(), c.size());
}

GlRenderer::Corners GlRenderer::corners(const Transform& t, Rect own, Rect uv, Color c) const {
  return {project(t, {own.x, own.y}, {uv.x, uv.top()}, c), project(t, {own.right(), own.y}, {uv.right(), uv.top()}, c),
          project(t, {own.right(), own.top()}, {uv.right(), uv.y}, c), project(t, {own.x, own.top()}, {uv.x, uv.y}, c)};
}

// How many of the picture's pixels fall on one of the target's, along the side where they are fewer.
float GlRenderer::crowd(const Corners& c, Vec2 picture) const {
  const auto along = [&](const Vertex& a, const Vertex& b) {
    const Vec2 taken{(b.u - a.u) * picture.x, (b.v - a.v) * picture.y};
    const Vec2 given{(b.x - a.x) * pixels_.x / units_.x, (b.y - a.y) * pixels_.y / units_.y};
    return taken.length() / given.length();
  };
  return std::min(along(c[0], c[1]), along(c[1], c[2]));
}

GlRenderer::Opening GlRenderer::around(const Vertex* v, size_t count) {
  Opening all{v->x, v->y, v->x, v->y};
  for (const Vertex* end = v + count; v != end; ++v) {
    if (!(v->w > 0.01f)) return {};  // behind the eye
    all.left = std::min(all.left, v->x);
    all.right = std::max(all.right, v->x);
    all.bottom = std::min(all.bottom, v->y);
    all.top = std::max(all.top, v->y);
  }
  return all;
}

bool GlRenderer::inSight(const Vertex* v, size_t count) const {
  if (!count) return false;
  const Opening& open = clips_.back().open;
  const Opening all = around(v, count);
  return std::max(all.left, open.left) < std::min(all.right, open.right) && std::max(all.bottom, open.bottom) < std::min(all.top, open.top);
}

void GlRenderer::append(const Vertex* v, size_t count, const uint16_t* index, size_t indices, const Paint& p) {
  Batch batch{p.texture, p.blend, p.effect, clips_.back().open};
  // `Add` is `Normal` with an alpha of 0, so both can share a draw call.
  const bool glows = p.blend == Blend::Add && !p.effect;
  if (glows) batch.blend = Blend::Normal;
  if (batch != batch_ || vertices_.size() + count > 0xffff) {
    flush();
    batch_ = batch;
  }
  const size_t first = vertices_.size();
  for (size_t i = 0; i < count; ++i) {
    Vertex& to = vertices_.emplace_back(v[i]);
    to.color = premultiplied(to.color);
    if (glows) to.color.a = 0;
    translucent_ |= to.color.a != 255;
    tinted_ |= to.color != Color{255, 255, 255, 255};
  }
  for (size_t i = 0; i < indices; ++i) index_.push_back(uint16_t(first + index[i]));
  quads += int(indices / 6);
}

void GlRenderer::flush() {
  if (index_.empty()) return;
  bind(batch_.open);
  const bool covers = !translucent_ && !batch_.effect && (!batch_.texture || static_cast<GlTexture*>(batch_.texture)->opaque());
  blend(covers ? Blend::Copy : batch_.blend);
  if (const Sprite* effect = batch_.effect)
    draw(*effect->shader_, effect->values_, effect->part());
  else
    draw(simplestShader(), {}, {0, 0, 1, 1});
}

Shader& GlRenderer::simplestShader() const {
  if (!batch_.texture) return Shader::color();
  return tinted_ ? Shader::plain() : Shader::untinted();
}

void GlRenderer::draw(Shader& shader, const ShaderValues& own, Rect region) {
  if (batch_.texture) batch_.texture->handle();
  const float up = fromBelow_ ? 1 : -1;
  const DrawValues values{{2 / units_.x, 2 * up / units_.y, -1, -up}, {region.x, region.y, region.w, region.h}};
  if (!shader.use(values, own)) Shader::plain().use(values, own);
  const Vertex& first = vertices_.front();
  glBindBuffer(GL_ARRAY_BUFFER, 0);
  glVertexAttribPointer(0, 3, GL_FLOAT, GL_FALSE, sizeof(Vertex), &first.x);
  glVertexAttribPointer(1, 4, GL_UNSIGNED_BYTE, GL_TRUE, sizeof(Vertex), &first.color);
  glVertexAttribPointer(2, 2, GL_FLOAT, GL_FALSE, sizeof(Vertex), &first.u);
  for (unsigned i : {0, 1, 2}) glEnableVertexAttribArray(i);
  glDrawElements(GL_TRIANGLES, int(index_.size()), GL_UNSIGNED_SHORT, index_.data());
  ++drawCalls;
  vertices_.clear();
  index_.clear();
  translucent_ = tinted_ = false;
}

void GlRenderer::bind(const Opening& open) {
  glBindFramebuffer(GL_FRAMEBUFFER, frame_);
  glViewport(0, 0, int(pixels_.x), int(pixels_.y));
  const Vec2 k{pixels_.x / units_.x, pixels_.y / units_.y};
  const float low = fromBelow_ ? open.bottom : units_.y - open.top, high = fromBelow_ ? open.top : units_.y - open.bottom;
  const int x = pixelAt(open.left * k.x, pixels_.x), y = pixelAt(low * k.y, pixels_.y);
  glEnable(GL_SCISSOR_TEST);
  glScissor(x, y, std::max(0, pixelAt(open.right * k.x, pixels_.x) - x), std::max(0, pixelAt(high * k.y, pixels_.y) - y));
  (open.level ? glEnable : glDisable)(GL_STENCIL_TEST);
  glStencilFunc(GL_EQUAL, open.level, 0xff);
  glStencilOp(GL_KEEP, GL_KEEP, GL_KEEP);
}

void GlRenderer::blend(Blend b) {
  (b == Blend::Copy ? glDisable : glEnable)(GL_BLEND);
  if (b == Blend::Add)
    glBlendFuncSeparate(GL_ONE, GL_ONE, GL_ZERO, GL_ONE);
  else
    glBlendFunc(GL_ONE, GL_ONE_MINUS_SRC_ALPHA);
}

void GlRenderer::clip(Rect screen) { clips_.push_back({narrowed({screen.x, screen.y, screen.right(), screen.top()})}); }

void GlRenderer::clip(const Sprite& shape, float alphaAbove, const Node* space) {
  const Transform world = within(space ? space->world() : Transform{}, shape.local());
  const Shape marked{corners(world, shape.content(), shape.shownPart(), {}), shape.texture_.get()};
  clips_.push_back({narrowed(marked.texture ? around(marked.corners.data(), 4) : Opening{})});
  const Opening& open = clips_.back().open;
  const bool plain = upright(marked.corners) && marked.texture && static_cast<GlTexture*>(marked.texture)->opaque();
  if (plain || open.left >= open.right || open.bottom >= open.top) return;
  clips_.back().shape = marked;
  mark(marked, true, alphaAbove);
  ++clips_.back().open.level;
}

void GlRenderer::unclip() {
  const Clipped last = clips_.back();
  if (last.shape) mark(*last.shape, false, -1);
  clips_.pop_back();
}

GlRenderer::Opening GlRenderer::narrowed(const Opening& to) const {
  const Opening& now = clips_.back().open;
  return {std::max(now.left, to.left), std::max(now.bottom, to.bottom), std::min(now.right, to.right), std::min(now.top, to.top),
          now.level};
}

// Raises the stencil where the shape lets something through, or lowers it there again.
void GlRenderer::mark(const Shape& shape, bool enter, float alphaAbove) {
  flush();
  attachStencil(true);
  batch_ = {shape.texture};
  vertices_.assign(shape.corners.begin(), shape.corners.end());
  index_.assign(std::begin(quadIndex), std::end(quadIndex));
  bind(clips_.back().open);
  glEnable(GL_STENCIL_TEST);
  glStencilOp(GL_KEEP, GL_KEEP, enter ? GL_INCR : GL_DECR);
  glColorMask(false, false, false, false);
  draw(Shader::mask(), {{"u_above", {alphaAbove}}}, {});
  glColorMask(true, true, true, true);
}

void GlRenderer::attachStencil(bool on) {
  if (std::exchange(stencilAttached_, on) == on) return;
  const bool fresh = !stencil_;
  if (fresh) {
    glGenRenderbuffers(1, &stencil_);
    glBindRenderbuffer(GL_RENDERBUFFER, stencil_);
    glRenderbufferStorage(GL_RENDERBUFFER, GL_STENCIL_INDEX8, int(pixels_.x), int(pixels_.y));
  }
  glBindFramebuffer(GL_FRAMEBUFFER, frame_);
  glFramebufferRenderbuffer(GL_FRAMEBUFFER, GL_STENCIL_ATTACHMENT, GL_RENDERBUFFER, on ? stencil_ : 0);
  if (!fresh) return;
  glDisable(GL_SCISSOR_TEST);
  glClearStencil(0);
  glClear(GL_STENCIL_BUFFER_BIT);
}

void GlRenderer::clear(Color c) {
  flush();
  attachStencil(false);  // even unused, it keeps a software renderer from its quick way
  bind(clips_.front().open);
  c = premultiplied(c);
  glClearColor(c.r / 255.f, c.g / 255.f, c.b / 255.f, c.a / 255.f);
  glClear(GL_COLOR_BUFFER_BIT);
}

void GlRenderer::copy(Texture& picture, Rect to) {
  const Corners c = corners({}, to, {0, 0, 1, 1}, {});
  append(c.data(), c.size(), quadIndex, std::size(quadIndex), {&picture, Blend::Copy});
}

Image GlRenderer::image() {
  flush();
  Image all{int(pixels_.x), int(pixels_.y)};
  all.rgba.resize(size_t(all.w) * size_t(all.h) * 4);
  glBindFramebuffer(GL_FRAMEBUFFER, frame_);
  glReadPixels(0, 0, all.w, all.h, GL_RGBA, GL_UNSIGNED_BYTE, all.rgba.data());
  return all;
}

}  // namespace engine
