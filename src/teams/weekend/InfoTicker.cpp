#include "InfoTicker.h"

#include "social/profile/Api.h"
#include "teams/service/Api.h"
#include "ui/LabelMarqueeNode.h"
#include "ui/Make.h"

using namespace engine;

namespace {

// Its parts follow one another from left to right.
class TickerLine : public Node {
 public:
  static float height() { return 21_u; }

  void addMatch(const SpecialMatchInfo& match) {
    addPlayer(match.ID1, match.username1, match.player1TeamFlagIndex, true);
    auto* score = addText(this, {.at = {end_, 0}, .anchor = corner::left}, sformat("%i - %i", match.score1, match.score2), words(.5f));
    score->opacity(faint);
    end_ = score->box().right() + .015_h;
    addPlayer(match.ID2, match.username2, match.player2TeamFlagIndex, false);
    end_ += .055_h;
  }

 private:
  static constexpr int faint = 170;
  static TextStyle words(float share) { return look(share * height(), ink::white, "forcetogrobold"); }

  void addPlayer(const std::string& id, const std::string& name, int crest, bool crestFirst) {
    auto* button = addButton(this, {.at = {end_, 0}, .anchor = corner::left}, "nothing.png", [id] { showUserProfile(id); });
    button->pressScale = .93f;
    button->cancelOnDrag = true;  // the strip follows the finger, which would never leave the button
    auto* logo = button->holder->add<Sprite>({.anchor = corner::left, .height = .7f * height()}, TeamManager::getFlagPathByIndex(crest));
    auto* label = addText(button->holder, {.anchor = corner::left}, name, words(.45f));
    label->opacity(faint);
    if (crestFirst)
      label->pos({logo->box().w + .01_h, 0});
    else
      logo->pos({label->box().w + .01_h, 0});
    button->fitWH(logo->box().w + .01_h + label->box().w, .8f * height());
    end_ += button->size().x + .015_h;
  }

  float end_ = 0;
};

}  // namespace

void addInfoTicker(Node* in, const std::vector<SpecialMatchInfo>& matches) {
  auto line = make<TickerLine>();
  for (const SpecialMatchInfo& match : matches) line->addMatch(match);
  auto* strip = in->add<LabelMarqueeNode>({.at = {0, -.5_h}});
  strip->init({.stripColor = {0, 0, 0}, .height = TickerLine::height(), .node = line}, false);
  strip->add<Sprite>({.at = {-.5_w, 0}, .z = 3, .anchor = corner::bottomLeft, .height = TickerLine::height()},
                     "popup/team/info-bottom-bg.png");
}
