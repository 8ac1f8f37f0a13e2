// One player's matches of this season.
#include "Api.h"
#include "Commands.h"
#include "RankingBoard.h"
#include "social/profile/Api.h"
#include "ui/Make.h"
#include "ui/popups/DialogSimpleAlert.h"
#include "ui/popups/PopupBase.h"

namespace {

class UserMatchesScrollNode : public PagedList<UserMatchesData> {
 public:
  // `none` runs once the player has read why there is nothing to show.
  void load(std::string id, Fn none) {
    userId = std::move(id);
    showLoading();
    ask(alive, command::lastMatches, pageBody(1), [this, none](const Reply& reply) {
      auto first = readPage(reply, "matches", 1, readUserMatch);
      if (first.ok && !first.rows.empty()) return open(std::move(first));
      hideLoading();
      DialogSimpleAlert::show(tr("Info"), reply.silent ? tr("Connection Error") : tr("User didn't play any matches this season."), none);
    });
  }

 private:
  Body pageBody(int page) const { return {{"userid", userId}, {"perpage", boardPageSize}, {"page", page}}; }

  void fetch(int page, std::function<void(PageOf<UserMatchesData>)> done) override {
    ask(filling, command::lastMatches, pageBody(page),
        [page, done](const Reply& reply) { done(readPage(reply, "matches", page, readUserMatch)); });
  }

  Node* row(Node* in, const UserMatchesData& match, bool) override {
    auto* line = in->add<Node>({.at = {.05f * lineWidth(), 0}});
    line->add<Sprite>({.width = lineWidth(), .height = 33_u}, "popup/team/team-member-bg.png");
    addText(line, {.at = {-.55f * lineWidth(), 0}}, to_string(match.number) + ".", lineText(ink::white).within(.085f * lineWidth()));
    addText(line, {}, "-", lineText({180, 180, 180}));
    addSide(line, -1, match.first, match.second.score);
    addSide(line, 1, match.second, match.first.score);
    return line;
  }

  static void addSide(Node* line, float towards, const UserMatchesData::Side& side, int conceded) {
    const float w = lineWidth();
    const bool lost = side.score < conceded;
    const Color color = outcomeColor(side.score, conceded);
    const Vec2 head{towards * .44f * w, 0};
    line->add<Sprite>({.at = head, .height = 33_u}, lost ? "popup/team/red-bg.png" : "popup/team/green-bg.png");
    addPlayerHead(line, side.player, 25_u, head, towards > 0);
    addText(line, {.at = {towards * .1f * w, 0}, .anchor = towards < 0 ? engine::corner::right : engine::corner::left},
            side.player.username, lineText(color).within(.27f * w));
    addText(line, {.at = {towards * .05f * w, 0}}, to_string(side.score), lineText(ink::white).within(.07f * w));
    addButton(line, {.at = {towards * .3f * w, 0}, .width = .4f * w, .height = 33_u}, "nothing.png",
              [id = side.player.id] { showUserProfile(id); });
  }

  static float lineWidth() { return 380_u; }
  static TextStyle lineText(Color color) { return look(14_u, color, "forcetogrobold"); }

  std::string userId;
};

class PopupUserMatchesNew : public OnlyPopup<PopupUserMatchesNew> {
 public:
  void setUp(std::string id, std::string name) {
    userId = std::move(id);
    userName = std::move(name);
  }

 private:
  void build() override {
    const DialogFrame frame = listFrame(this, userName);
    frame.close->name("close");
    frame.title->style(look(23_u, ink::gold, "forcetogrobold").within(180_u));
    const Vec2 behindName{frame.title->box().right() + 10_u, frame.title->pos().y};
    addText(content(), {.at = behindName, .z = 95, .anchor = engine::corner::left}, tr("- Last Matches"),
            look(23_u).within(frame.close->box().x - behindName.x - 6_u));
    addList<UserMatchesScrollNode>(frame)->load(userId, engine::guard(alive, [this] { close(); }));
  }

  std::string userId;
  std::string userName;
};

}  // namespace

Color outcomeColor(int scored, int conceded) {
  if (scored > conceded) return {145, 185, 0};
  if (scored < conceded) return {223, 54, 3};
  return {212, 173, 36};
}

PopupBase* openMatchHistory(const std::string& userId, const std::string& userName) {
  return openPopup<PopupUserMatchesNew>(userId, userName);
}
