#include "PopupTeamSettings.h"

#include <algorithm>
#include <array>

#include "Api.h"
#include "PopupSelectTeamLogo.h"
#include "TeamFrame.h"
#include "core/Ask.h"
#include "teams/service/Api.h"
#include "teams/wall/Api.h"
#include "ui/ButtonImageWithText.h"
#include "ui/Make.h"
#include "ui/fields/GenericTextField.h"
#include "ui/lists/Rows.h"

using namespace engine;

namespace {
constexpr std::array requiredFansSteps{50, 100, 250, 500, 1000, 2500, 5000, 10000, 15000, 25000, 40000, 50000, 60000, 75000, 100000};
float settingValueX() { return .175_h; }
}  // namespace

PopupBase* openTeamSettings() { return openPopup<PopupTeamSettings>(); }

void PopupTeamSettings::build() {
  team_ = TeamManager::getInstance()->getTeamData();
  logo_ = team_.icon;
  joinApproval_ = !team_.isPublic;
  const auto highest = requiredFansSteps.end() - 1;  // also for a team that asks for more
  fansStep_ = int(std::lower_bound(requiredFansSteps.begin(), highest, team_.minSupporter) - requiredFansSteps.begin());

  const DialogFrame frame = centredFrame(this, tr("Settings"));
  saveButton_ = addFootButton(frame, .19f, tr("Save"), [this] { save(); });
  saveButton_->visible(false);
  createSettingsNode(frame.panel->box());
}

void PopupTeamSettings::createSettingsNode(Rect panel) {
  rowWidth_ = .95f * panel.w - .32_h;
  Node* settings = content()->add<Node>({.at = {panel.x + .05_h, panel.top() - .25_h}});
  addLogo(settings);
  addName(addRow(settings, 0, tr("Team Name")));
  addSlogan(addRow(settings, 1, tr("Team Slogan")));
  addRequiredFans(addRow(settings, 2, tr("Required Fans")));
  addJoinApproval(addRow(settings, 3, tr("Join Approval")));
}

void PopupTeamSettings::addLogo(Node* in) {
  auto* button = addButton(in, {.at = {.14_h, -.11_h}, .height = .25_h, .name = "logo"}, TeamManager::getFlagPathByIndex(logo_), nullptr);
  auto take = guard(alive, [this, button](int logo) {
    if (std::exchange(logo_, logo) == logo) return;
    button->changeTexture(TeamManager::getFlagPathByIndex(logo));
    button->fitH(.25_h);
    changed();
  });
  button->onTap([this, take](ButtonImage*) { openPopup<PopupSelectTeamLogo>(logo_, take); });
  addMessage(in, {.at = {.14_h, -.25_h}, .anchor = corner::top}, tr("Tap to change logo"), .035_h, {.24_h, .14_h})->opacity(155);
}

Node* PopupTeamSettings::addRow(Node* in, int index, std::string caption) {
  Node* row = in->add<Node>({.at = {.285_h + rowWidth_ / 2, -.12_h * float(index)}});
  row->add<Sprite>({.width = rowWidth_, .height = .1_h}, "popup/team/team-member-bg.png");
  addText(row, {.at = {-rowWidth_ / 2 + .05_h, 0}, .anchor = corner::left}, std::move(caption), look(.04_h).within(.35_h));
  return row;
}

void PopupTeamSettings::addName(Node* row) {
  addText(row, {.at = {settingValueX(), 0}}, team_.name, look(.04_h, ink::gold).within(.4f * rowWidth_))->opacity(100);
  auto* lock = row->add<Sprite>({.at = {.42f * rowWidth_, 0}, .height = .045_h}, "popup/team/lock.png");
  lock->opacity(100);
  lock->tint(ink::gold);
}

void PopupTeamSettings::addSlogan(Node* row) {
  auto* label = addText(row, {.at = {settingValueX(), 0}}, team_.description, look(.04_h, ink::gold).within(.4_h));
  sloganField_ = row->add<GenericTextField>()->init(label, {-rowWidth_ / 2, -.05_h, rowWidth_, .1_h});
  sloganField_->maxLength = longestSlogan;
  sloganField_->asciiFilter = false;
  sloganField_->setCursorColor({255, 255, 255, 150});
  sloganField_->onTyped([this] {
    const std::string typed = sloganField_->getText();
    if (!typed.empty() && typed != team_.description) changed();
  });
}

void PopupTeamSettings::addRequiredFans(Node* row) {
  std::vector<std::string> steps;
  for (int fans : requiredFansSteps) steps.push_back(intFormat(fans));
  auto take = [this](int step) {
    fansStep_ = step;
    changed();
  };
  auto* option = addOptionRow(row, "", std::move(steps), fansStep_, take,
                              {.valueX = settingValueX(), .box = {}, .arrowReach = 50_u, .arrowHeight = .07_h, .ring = false});
  option->valueLabel->style(look(.04_h, ink::gold, "forcetogrobold").within(70_u));
  option->valueLabel->text(intFormat(team_.minSupporter));  // which may lie between two steps
}

void PopupTeamSettings::addJoinApproval(Node* row) {
  auto flip = [this] {
    joinApproval_ = !joinApproval_;
    showJoinApproval();
    changed();
  };
  auto word = [&](float x, std::string text) {
    auto* button = addButton(row, {.at = {settingValueX() + x, 0}, .width = .17_h, .height = .09_h}, "nothing.png", std::move(text), flip);
    button->label->style(look(.04_h, ink::gold).within(.17_h));
    button->setLabelOffset({});
    return button;
  };
  toggle_ = addButton(row, {.at = {settingValueX(), 0}, .height = .07_h}, "popup/team/toggle-off.png", flip);
  disabledWord_ = word(-54_u, tr("Disabled"));
  enabledWord_ = word(54_u, tr("Enabled"));
  showJoinApproval();
}

void PopupTeamSettings::showJoinApproval() {
  toggle_->changeTexture(joinApproval_ ? "popup/team/toggle-on.png" : "popup/team/toggle-off.png");
  disabledWord_->label->opacity(joinApproval_ ? 100 : 255);
  enabledWord_->label->opacity(joinApproval_ ? 255 : 100);
}

void PopupTeamSettings::changed() { saveButton_->visible(true); }

void PopupTeamSettings::save() {
  const std::string typed = sloganField_->getText();
  auto saved = [this](const Reply& reply) {
    if (refused(reply, tr("Settings"))) return;
    if (joinApproval_ == team_.isPublic) {  // the wall has its button for requests only in a private team
      closeTeamWall();
      TeamManager::getInstance()->openTeamPopup(false);
    }
    close();
  };
  TeamManager::getInstance()->updateTeam(behindOverlay(alive), team_.clanId, typed.empty() ? team_.description : typed, logo_,
                                         requiredFansSteps[size_t(fansStep_)], !joinApproval_, saved);
}
