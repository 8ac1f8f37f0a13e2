#include "Roster.h"

#include <algorithm>

#include "game/figure/Api.h"
#include "social/profile/Api.h"
#include "ui/Effects.h"
#include "ui/Make.h"

using namespace engine;

namespace {
float rosterStep() { return .135_h; }
Vec2 rosterPlace(size_t index) { return {0, -(float(index) + .5f) * rosterStep()}; }
}  // namespace

RosterRow::RosterRow(float width, const TeamMember& shown) : member(shown) {
  plate_ = add<Sprite>({.at = {.02f * width, 0}, .width = .93f * width, .height = .12_h}, "popup/team/team-member-bg.png")->box();
  positionLabel =
      addText(this, {.at = {plate_.x - .024f * width, 0}}, "", look(.035_h, ink::white, "forcetogrobold").within(.042f * width));
  avatarFrame_ = add<Sprite>({.at = {plate_.x + .025f * plate_.w, 0}, .anchor = corner::left, .height = .95f * plate_.h},
                             member.isMe ? "popup/team/green-bg.png" : "popup/team/blue-bg.png");
  addHeadFigure(this, &member.style, avatarFrame_->box().h, avatarFrame_->box().center());
  addButton(this, {.at = {plate_.x, 0}, .anchor = corner::left, .width = .4f * plate_.w, .height = plate_.h}, "nothing.png",
            [this] { showUserProfile(member.userId); });
}

void RosterRow::setPosition(int position) { positionLabel->text(sformat("%i.", position)); }

void Roster::append(RosterRow* row) {
  if (rows.empty()) calculateLimitsWithHeight(true, 0);
  row->pos(rosterPlace(rows.size()));
  fx::unfold(row, int(rows.size()));
  rows.push_back(row);
  row->setPosition(int(rows.size()));
  setEnd();
}

void Roster::takeOut(RosterRow* row) {
  if (std::erase(rows, row) == 0) return;
  row->stopActions();
  row->run(sequence(together(scaleTo(Vec2{1, 0}, .15f), moveBy({0, .06_h}, .15f)), removeSelf()));
  for (size_t i = 0; i < rows.size(); ++i) {
    rows[i]->setPosition(int(i) + 1);
    rows[i]->run(moveTo(rosterPlace(i), .2f));
  }
  setEnd();
}

void Roster::setEnd() { maxY = std::max(minY, .1_h + float(rows.size()) * rosterStep() - viewHeight / 2); }

void Roster::update(float dt) {
  CustomScrollNode::update(dt);
  for (RosterRow* row : rows) row->visible(std::abs(content->pos().y + row->pos().y) < viewHeight / 2 + rosterStep());
}
