// Where a team's leaders answer those who ask to join.
#include "Api.h"
#include "TeamFrame.h"
#include "teams/lists/RequestListScrollNode.h"
#include "teams/service/Api.h"
#include "ui/Make.h"

namespace {

class PopupTeamRequestList : public OnlyPopup<PopupTeamRequestList> {
 public:
  void setUp(std::vector<TeamMember> applicants) { applicants_ = std::move(applicants); }

 private:
  void build() override {
    TeamManager::getInstance()->badge.seen();
    const DialogFrame frame = centredFrame(this, tr("Requests"));
    auto* count = addText(content(), {.z = 95, .anchor = engine::corner::left}, "", look(.04_h, ink::white, "forcetogrobold"));
    auto showCount = [count](int n) { count->text(sformat("(%s)", intFormat(n))); };
    showCount(int(applicants_.size()));
    frame.title->pos(frame.title->pos() - Vec2{count->box().w / 2 + .02_h, 0});
    count->pos({frame.title->box().right() + .04_h, frame.title->pos().y - .01_h});

    auto* list = addList<RequestListScrollNode>(frame);
    list->onAnswered = showCount;
    list->addItems(applicants_);
  }

  std::vector<TeamMember> applicants_;
};

}  // namespace

PopupBase* openJoinRequests(std::vector<TeamMember> applicants) { return openPopup<PopupTeamRequestList>(std::move(applicants)); }
