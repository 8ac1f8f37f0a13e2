#include "CurrencyBar.h"

#include "core/UserSettings.h"

namespace {

int balanceOf(CurrencyBar::Type type) {
  const auto& user = *UserSettings::getInstance();
  if (type == CurrencyBar::Gold) return user.getGold();
  return type == CurrencyBar::Diamond ? user.getDiamond() : user.getSupporters();
}

}  // namespace

CurrencyBar* CurrencyBar::setup(float barHeight, Type type) {
  constexpr const char* pictures[] = {"page/main/altin.png", "page/main/diamond.png", "page/main/taraftar.png"};
  type_ = type;
  const float unit = barHeight / 28;
  button = add<ButtonImageWithText>(pictures[type], "", "forcetogrobold");
  button->fitH(barHeight);
  button->setLabelOffset({7.7f * unit, 1.5f * unit});
  TextStyle style = button->label->style();
  style.color = {};
  button->label->style(style.shaded({15, 15, 15, 120}, {.003_h, -.003_h}).within(.55f * button->size().x));
  button->labelFitH(11 * unit);
  balancesChanged.connect(alive, [this] { updateValue(); });
  updateValue();
  return this;
}

void CurrencyBar::updateValue() { button->setText(intFormat(balanceOf(type_))); }

void CurrencyBar::updateAll() { balancesChanged.emit(); }
