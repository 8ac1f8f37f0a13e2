#include "OnlineBoard.h"

#include "core/Delegate.h"
#include "core/Words.h"
#include "ui/Effects.h"
#include "ui/Make.h"

namespace {
constexpr float boardTilt = -5.35f;
constexpr int digitOpacity = 230;
constexpr int lampAtRest = 100;
}  // namespace

OnlineBoard::OnlineBoard(const std::string& lastCount) {
  const bool offline = delegate()->offline;
  const float s = getSceneScale();
  const float unit = s * 1.2_h;
  // The word OFFLINE is longer than a count, so it is smaller and farther from the lamp.
  const TextStyle style = offline ? look(.0186f * unit * s).within(.08f * unit) : look(.023f * unit, ink::white, "forcetogrobold");
  const Vec2 at = Vec2{offline ? .018f : .0076f, .02535f} * unit;
  const auto addLine = [&](const std::string& text, int opacity) {
    Label* label = addText(this, {.at = at}, text, style.plain());
    label->turn(boardTilt);
    label->opacity(opacity);
    return label;
  };
  front_ = addLine(offline ? tr("OFFLINE") : lastCount, digitOpacity);
  back_ = addLine("", 0);
  if (offline) fx::pulse(front_, 50, digitOpacity, .5f);

  lamp_ = add<Sprite>({.at = Vec2{-.0435f, .0185f} * unit, .height = .025_h}, "page/modes/green.png");
  lamp_->turn(boardTilt);
  lamp_->opacity(lampAtRest);
}

void OnlineBoard::show(int count) {
  if (std::exchange(count_, count) == count) return;
  lamp_->opacity(255);
  lamp_->run(engine::fadeTo(lampAtRest, 1));
  std::swap(front_, back_);
  front_->text(to_string(count));
  front_->run(engine::fadeTo(digitOpacity, .15f));
  back_->run(engine::fadeTo(0, .15f));
}
