#include "OnlineBoard.h"

#include "core/Delegate.h"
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
  const auto addDigits = [&](const std::string& text, int opacity) {
    const float size = .023f * unit * (offline ? .81f * s : 1);
    Label* label = addText(this, {.at = Vec2{.0076f, .02535f} * unit}, text, look(size, ink::white, "forcetogrobold").plain());
    label->turn(boardTilt);
    label->opacity(opacity);
    return label;
  };
  front_ = addDigits(offline ? "OFFLINE" : lastCount, digitOpacity);
  back_ = addDigits("", 0);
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
