#pragma once

#include <array>
#include <optional>

#include "Api.h"
#include "core/Busy.h"
#include "ui/popups/PopupBase.h"

class SkillNode;
class SkillStage;

// The page "Player Power": an upgrade costs gold and takes time, which diamonds can skip. The player collects it at the end.
class PopupPlayerSkills : public OnlyPopup<PopupPlayerSkills> {
 public:
  void setUp(Fn closed);
  void updateData();

 protected:
  void build() override;

 private:
  SkillNode& row(SkillType skill) { return *rows_[size_t(skill)]; }
  void addBackdrop();
  void addHeader();
  void showRecords();
  void addRow(SkillType skill);
  void updatePrices();

  void upgradeTapped(SkillType skill);
  void offerUpgrade(SkillType skill);
  void startUpgrade(SkillType skill);
  void showStarted(SkillType skill);
  void offerSkip(SkillType skill);
  void skip(SkillType skill);
  void collect(SkillType skill);
  Fn beginFinishing(SkillType skill);
  void showUpgradeAnim(SkillType skill);
  Fn withFreshBalances(Fn next);
  void nothingChanged();

  bool busy_ = false;  // with a purchase or its celebration
  std::optional<Busy> overlay_;
  Node* rowLayer_ = nullptr;
  SkillStage* stage_ = nullptr;
  std::array<SkillNode*, allSkills.size()> rows_{};
};
