#include "PopupLiveMatches.h"

#include "Api.h"
#include "LiveRows.h"
#include "core/Delegate.h"
#include "core/Json.h"
#include "rooms/hosted/Api.h"
#include "social/boards/Api.h"
#include "ui/ClipShape.h"
#include "ui/Make.h"
#include "ui/lists/CustomScrollNode.h"
#include "ui/popups/PopupTextInput.h"

namespace {

float liveRowHeight() { return .115_h; }

// A row that is filled only when it scrolls into view, because the list is rebuilt every few seconds.
class FilledWhenSeen : public Node {
 public:
  explicit FilledWhenSeen(std::function<void(Node*)> fill) : fill_(std::move(fill)) {}

 private:
  void onEnter() override { engine::fire(std::exchange(fill_, {}), this); }
  std::function<void(Node*)> fill_;
};

void openLiveMatchesAsTab() {
  auto* live = new PopupLiveMatches;
  live->popup->animated = false;
  live->popup->silent = true;
  live->openAndForget();
}

}  // namespace

void openLiveMatches() { openPopup<PopupLiveMatches>(); }

void addLiveTabs(PopupBase* popup, Node* in, bool liveActive, Vec2 at) {
  const auto switchOver = [popup, liveActive] {
    if (liveActive)
      openLeaderboardAsTab();
    else
      openLiveMatchesAsTab();
    popup->close();
  };
  const auto addTab = [&](int index, const char* title, bool active) {
    const char* picture = active ? "popup/friendsNew/tabActive.png" : "popup/friendsNew/tabDeactive.png";
    ButtonImageWithText* tab = addButton(in, {.z = 101, .height = .085_h}, picture, tr(title), active ? Fn() : switchOver);
    const float width = tab->size().x;
    const TextStyle style = active ? look(.034_h, {43, 47, 7}).plain() : look(.034_h);
    tab->label->style(style.within(.85f * width));
    tab->setLabelOffset({0, .004_h});
    tab->pos(at + Vec2{width * (.5f + 1.05f * float(index)), 0});
  };
  addTab(0, "Live Matches", liveActive);
  if (delegate()->featureOn("seasonBoard")) addTab(1, delegate()->featureOn("season") ? "Season Leaderboard" : "Leaderboard", !liveActive);
}

void PopupLiveMatches::build() {
  Sprite* ground = content()->add<Sprite>({.z = -5, .height = .82_h}, "popup/team/smiley-bg.png");
  ground->scale(ground->scale() * Vec2{1.15f, 1});
  const Vec2 panel{ground->box().w, ground->box().h};
  const Vec2 corner = panel / 2;
  content()->add<Sprite>({.z = 100, .width = panel.x, .height = panel.y}, "popup/selectCountry/bgBorder.png");
  content()->add<Sprite>({.at = {0, corner.y}, .z = -1, .anchor = engine::corner::top, .width = panel.x, .height = .23_h},
                         "popup/taraftar/topBg.png");
  addButton(content(), {.at = corner - Vec2{10_u, 12_u}, .z = 105, .height = 47_u, .name = "close"}, "button/close.png",
            [this] { close(); });
  addLiveTabs(this, content(), true, {-corner.x + .03_h, corner.y - .065_h});

  headerLabel = addText(content(), {.at = {-corner.x + .055_h, corner.y - .165_h}, .anchor = engine::corner::left}, "",
                        look(.032_h).within(panel.x - .46_h));
  if (PlayerRooms::on())
    addButton(content(), {.at = corner - Vec2{.22_h, .16_h}, .z = 101, .height = .1_h}, "button/green-150x50.png", tr("Create Room"),
              [] { openRoomSettings(RoomSettingsMode::create); });
  addList(panel);
  content()->scale(getSceneScale() * getSceneScale());
  LiveList::watch(alive, [this](const LiveList& live) { show(live); });
}

void PopupLiveMatches::addList(Vec2 panel) {
  const float top = panel.y / 2 - .235_h;
  const float bottom = -panel.y / 2 + .03_h;
  const Place place{.at = {0, (top + bottom) / 2}, .z = -2, .name = "liveList"};
  list = content()->add<CustomScrollNode>(place)->init(clipShape(.94f * panel.x, top - bottom));
  list->showLoading();
}

void PopupLiveMatches::show(const LiveList& live) {
  if (list->touching) return;
  const float scrolled = list->content->pos().y;
  const float glide = list->velocity;
  list->reset();

  int rows = 0;
  for (const LiveRoom& room : live.rooms)
    addRow(rows++, [this, room](Node* row, Vec2 size) { fillRoomRow(row, size, room, [this, room] { join(room.id, room.locked); }); });
  for (const LiveMatch& match : live.matches) addRow(rows++, [match](Node* row, Vec2 size) { fillMatchRow(row, size, match); });
  if (rows == 0) {
    addText(list->content, {.at = {0, -1.5f * liveRowHeight()}}, tr("No matches right now"), look(.045_h).within(list->viewWidth))
        ->opacity(170);
    list->calculateLimitsWithHeight(true, liveRowHeight());
  }
  list->content->pos({0, std::clamp(scrolled, list->minY, list->maxY)});
  list->velocity = glide;

  headerLabel->text(PlayerRooms::on() ? tr("%i rooms waiting, %i matches being played", live.rooms.size(), live.matches.size())
                                      : tr("%i matches being played", live.matches.size()));
}

void PopupLiveMatches::addRow(int index, std::function<void(Node*, Vec2)> fill) {
  const Vec2 size{list->viewWidth, liveRowHeight()};
  list->addRow(size.y)->add<FilledWhenSeen>([=](Node* row) {
    Sprite* shade = row->add<Sprite>({.width = .98f * size.x, .height = .92f * size.y}, "empty.png");
    shade->tint({0, 0, 0});
    shade->opacity(index % 2 ? 110 : 70);
    fill(row, size);
  });
}

void PopupLiveMatches::join(int64_t id, bool locked) {
  auto enter = [this, id](const std::string& password) {
    PlayerRooms::getInstance()->enter(command::joinRoom, {{"id", id}, {"password", password}}, this);
  };
  if (!locked) return enter("");
  openPopup<PopupTextInput>(tr("Password"), tr("This room has a password:"), tr("Join"), 16)->onSubmit = guard(alive, enter);
}
