#include "LiveMatchesBoard.h"

#include "LiveList.h"
#include "core/Bridge.h"
#include "core/Delegate.h"
#include "core/Stored.h"
#include "progress/events/Api.h"
#include "rooms/hosted/Api.h"
#include "social/boards/Api.h"
#include "ui/Make.h"

namespace {

using engine::corner::left, engine::corner::right;

constexpr int boardRows = 10;

// Fills the board from the top, as far as there is room.
class BoardLines {
 public:
  explicit BoardLines(Node* in) : in_(in) {}
  bool full() const { return count_ == boardRows; }

  void add(const LiveRoom& room) {
    const float x = room.locked ? left_ + size_ : left_;
    if (room.locked) in_->add<Sprite>({.at = {left_ + .4f * size_, y()}, .height = 1.1f * size_}, "popup/team/lock.png");
    write(x, left, room.name, style().within(right_ - x - 2.8f * size_));
    write(right_, right, sformat("%i/2", room.players.value_or(0)), style(ink::liveSeats));
    ++count_;
  }

  void add(const LiveMatch& match) {
    const float middle = (left_ + right_) / 2 - .4f * step_;
    const Label* score =
        write(middle, engine::corner::center, sformat("%i-%i", match.goals[0], match.goals[1]), style(ink::gold).within(3 * size_));
    const TextStyle small = style(ink::liveClock, .85f).within(3 * size_);
    const Label* clock = write(right_, right, match.golden ? tr("GG") : sformat("%i'", match.second), small);
    const float off = score->box().w / 2 + .3f * size_;
    write(middle - off, right, match.names[0], style().within(middle - off - left_));
    write(middle + off, left, match.names[1], style().within(clock->box().x - .4f * size_ - middle - off));
    ++count_;
  }

  void sayNothingRuns() {
    addText(in_, {.at = {(left_ + right_) / 2, y() - 2 * step_}}, tr("No matches right now"), style().within(right_ - left_))->opacity(160);
  }

 private:
  float y() const { return 67_u - float(count_) * step_; }
  TextStyle style(Color color = ink::white, float scale = 1) const {
    return look(scale * size_, color).shaded({0, 0, 0, 125}, {.5_u, -.5_u});
  }
  Label* write(float x, Vec2 anchor, std::string words, TextStyle style) {
    return addText(in_, {.at = {x, y()}, .anchor = anchor}, std::move(words), std::move(style));
  }

  Node* in_;
  const float left_ = -80_u, right_ = 82_u, step_ = 15.5_u, size_ = .85f * 12.5_u;
  int count_ = 0;
};

const char* unitWord(int value, LiveMatchesBoard::Unit unit) {
  if (unit == LiveMatchesBoard::Unit::days) return value > 1 ? "days" : "day";
  if (unit == LiveMatchesBoard::Unit::hours) return value > 1 ? "hours" : "hour";
  return value > 1 ? "mins" : "min";
}

bool hasSeasons() { return delegate()->featureOn("season"); }

}  // namespace

LiveMatchesBoard::LiveMatchesBoard() {
  const Rect board = add<Sprite>({.at = {0, -.005_h}, .height = 238_u}, "page/main/liveBoard.png")->box();
  addHeading();
  tapArea = addButton(this, {.at = {.03_h, .035_h}, .width = .88f * board.w - .03_h, .height = .75f * board.h, .name = "liveBoard"},
                      "nothing.png", {});
  tapArea->image->visible(false);
  addButtons();
  rowsNode = add<Node>();
  remainUnitNode = add<Node>();
  LiveList::watch(alive, [this](const LiveList& list) { show(list); });
}

void LiveMatchesBoard::addHeading() {
  const auto shaded = [](const TextStyle& style) { return style.shaded({0, 0, 0, 60}, {2_u, -2_u}); };
  const std::string words = hasSeasons() ? Stored<std::string>("seasonTitleString", tr("Season")).get() : tr("Live Matches");
  Label* title = addText(this, {.at = {-74_u, 90_u}, .anchor = left}, words, shaded(look(18.25_u)));
  const float widest = hasSeasons() ? .225_h : .45_h;
  const float scale = widest / std::max(widest, title->box().w);
  title->scale(scale);
  seasonNoLabel = addText(this, {.at = {title->box().right() + .005_h + 2_u, 90_u}, .anchor = left, .scale = scale, .name = "seasonNo"}, "",
                          shaded(look(18_u, ink::gold, "forcetogrobold")).within(28_u / scale));
  remainLabel = addText(this, {.at = {53_u, 90_u}, .anchor = right, .name = "seasonLeft"}, "",
                        shaded(look(24_u, ink::gold, "forcetogrobold")).within(32_u));
}

void LiveMatchesBoard::addButtons() {
  const float y = -100_u;
  const auto addSmall = [&](float x, const char* picture, const char* words, Fn open) {
    ButtonImageWithText* button = addButton(this, {.at = {x, y + 1_u}, .height = 32_u}, picture, tr(words), [open, words] {
      open();
      Bridge::getInstance()->reportGAIEvent("Season Menu", words, "");
    });
    button->label->style(look(10.5_u, {50, 25, 0}).plain().within(49_u));
    button->setLabelOffset({10_u, 2.5_u});
    button->pressScale = .825f;
  };
  if (hasSeasons()) {
    addSmall(-41_u, "page/main/cups.png", "Cups", openChampions);
    addSmall(41_u, "page/main/rewards.png", "Rewards", [] { EventManager::getInstance()->showSeasonCampaign(); });
  } else if (PlayerRooms::on()) {
    addButton(this, {.at = {.02_h, y}, .height = 30_u}, "button/green-150x50.png", tr("Create Room"),
              [] { openRoomSettings(RoomSettingsMode::create); });
  }
}

void LiveMatchesBoard::show(const LiveList& list) {
  rowsNode->removeChildren();
  BoardLines lines(rowsNode);
  for (const LiveRoom& room : list.rooms)
    if (!lines.full()) lines.add(room);
  for (const LiveMatch& match : list.matches)
    if (!lines.full()) lines.add(match);
  if (list.rooms.empty() && list.matches.empty()) lines.sayNothingRuns();
}

void LiveMatchesBoard::setSeasonNo(int season) {
  if (hasSeasons()) seasonNoLabel->text(to_string(season));
}

void LiveMatchesBoard::setRemainTime(int value, Unit unit) {
  if (value <= 0 || !hasSeasons()) return;
  remainLabel->text(to_string(value));
  remainLabel->scale(value > 9 ? .8f : 1);
  remainUnitNode->removeChildren();
  const TextStyle style = look(10.5_u, ink::gold).shaded({0, 0, 0, 60}, {1_u, -1_u}).within(.095_h);
  addText(remainUnitNode, {.at = remainLabel->pos() + Vec2{4_u, 6.25_u}, .anchor = left}, tr(unitWord(value, unit)), style);
  addText(remainUnitNode, {.at = remainLabel->pos() + Vec2{4_u, -4.75_u}, .anchor = left}, tr("left"), style);
}
