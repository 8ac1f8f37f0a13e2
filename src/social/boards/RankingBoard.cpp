#include "RankingBoard.h"

#include "core/UserSettings.h"
#include "game/figure/Api.h"
#include "social/profile/Api.h"
#include "ui/Make.h"
#include "ui/lists/Rows.h"
#include "ui/popups/DialogSimpleAlert.h"

namespace {

// "10 months" on one line of a cell would shrink beyond reading.
void breakInTwo(Label* label) {
  if (label->text().find(' ') == std::string::npos) return;
  TextStyle style = look(9.5_u, label->style().color).boxed({33_u, 28.5_u});
  style.shrink = true;
  label->style(style);
  label->text(stringReplace(label->text(), " ", "\n"));
}

}  // namespace

void RankingBoard::start(RankingSource source, const std::string& focusUserId) {
  source_ = std::move(source);
  showLoading();
  if (focusUserId.empty()) return load(1, "");
  search("id", focusUserId, onUnranked);
}

void RankingBoard::searchName(const std::string& username) { search("username", username, {}); }

void RankingBoard::search(const char* key, const std::string& text, Fn unranked) {
  searching_.renew();
  ask(searching_, source_.rankCommand, {{key, text}}, [this, text, unranked](const Reply& reply) {
    if (!reply.silent) engine::fire(onAnswered);
    const int rank = reply.result.number("rank");
    if (reply.ok && rank > 0) return load((rank - 1) / boardPageSize + 1, text);
    if (reply.ok)
      DialogSimpleAlert::show(tr("Info"), tr("Player did not play any ranked match."), unranked);
    else if (reply.silent)
      refused(reply, tr("Info"));
    else
      refused(reply, tr("Player Not Found"), tr("Please make sure you entered the correct username."));
    const bool leaving = reply.ok && unranked;
    if (records().empty() && !leaving) load(1, "");
  });
}

void RankingBoard::load(int page, std::string focus) {
  loading_.renew();
  auto show = [this, page, focus](const Reply& reply) {
    PageOf<RankedPlayer> first = ranked(reply, std::clamp(reply.result.number("pager.page", page), 1, mostBoardPages));
    if (first.rows.empty() && page > 1) return load(1, focus);  // the board has become shorter since
    focusUser = focus;
    engine::fire(onCount, reply.result.number("pager.count"));
    open(std::move(first));
  };
  poll(loading_, 0, source_.pageCommand, pageBody(page), show, {.untilOk = true});
}

void RankingBoard::fetch(int page, std::function<void(PageOf<RankedPlayer>)> done) {
  ask(filling, source_.pageCommand, pageBody(page), [this, page, done](const Reply& reply) { done(ranked(reply, page)); });
}

Body RankingBoard::pageBody(int page) const {
  return {{"season", source_.season}, {"board", "list"}, {"page", page}, {"perpage", boardPageSize}};
}

PageOf<RankedPlayer> RankingBoard::ranked(const Reply& reply, int page) const {
  PageOf<RankedPlayer> got = readPage(reply, "leaderboard", page, source_.read);
  int rank = (page - 1) * boardPageSize;
  for (RankedPlayer& line : got.rows) line.rank = ++rank;
  return got;
}

bool RankingBoard::own(const RankedPlayer& record) const {
  return !focusUser.empty() && (record.player.id == focusUser || sameName(record.player.username, focusUser));
}

Node* RankingBoard::row(Node* in, const RankedPlayer& record, bool own) {
  BoardRow* line = addBoardRow(in, record.player.username, record.cells, [id = record.player.id] { showUserProfile(id); });
  line->setRank(record.rank);
  addPlayerHead(line, record.player, .85f * line->headHeight, line->headAt);
  breakInTwo(line->cellLabels.back());
  if (own) line->highlight();
  if (record.x2point) {
    const Rect points = line->cellPlates[0]->box();
    line->add<Sprite>({.at = {points.x + .1f * points.h, points.top() - .15f * points.h}, .z = 2, .height = .05_h}, "popup/gameend/2x.png")
        ->turn(-20);
  }
  return line;
}

DialogFrame boardFrame(PopupBase* popup, std::string title) {
  DialogFrame frame = listFrame(popup, std::move(title));
  frame.strip->picture("popup/taraftar/topBg.png");
  frame.strip->stretch(frame.panel->box().w, .23_h);
  frame.close->name("close");
  return frame;
}

void addBoardSearch(const DialogFrame& frame, RankingBoard* board) {
  auto* bar =
      addSearchBar(frame.panel->parent(), {110_u, 110_u}, tr("Player Name"), [board](std::string name) { board->searchName(name); });
  bar->z(95);
  board->onAnswered = [bar] { bar->answered(); };
}

Node* addPlayerHead(Node* in, const BoardPlayer& player, float height, Vec2 at, bool facesLeft) {
  return addHeadFigure(in, player.style ? &*player.style : nullptr, height, at, facesLeft, player.id);
}
