#include "TeamScrollNode.h"

#include "TeamNode.h"
#include "teams/service/Api.h"
#include "ui/Make.h"

void TeamScrollNode::addFirstItems(PageOf<Team> first, int focusTeamId) {
  focusTeamId_ = focusTeamId;
  rowStep = .115_h;
  bottomOffset = .1_h;  // clear of the button at the foot
  open(std::move(first));
  if (noResultsLabel_) std::exchange(noResultsLabel_, nullptr)->remove();
  if (records().empty()) showNoResults();
}

void TeamScrollNode::showNoResults() {
  noResultsLabel_ = addText(this, {}, tr("No Results"), look(.055f * viewHeight));
  noResultsLabel_->opacity(150);
  noResultsLabel_->scale(0);
  noResultsLabel_->run(engine::scaleTo(1, .2f));
}

Node* TeamScrollNode::row(Node* in, const Team& team, bool own) {
  return in->add<TeamNode>({.at = {-.45f * viewWidth, 0}}, viewWidth, team, own, [this, id = team.clanId] { engine::fire(onTeam, id); });
}

void TeamScrollNode::fetch(int page, std::function<void(PageOf<Team>)> done) {
  TeamManager::getInstance()->getTeamRankPage(filling, page, std::move(done));
}
