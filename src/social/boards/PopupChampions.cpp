// The hall of fame: last season's five best players, and everybody who has ever won a season.
#include "Api.h"
#include "BoardRecords.h"
#include "Commands.h"
#include "core/GameManager.h"
#include "ui/ClipShape.h"
#include "ui/Make.h"
#include "ui/lists/PagedList.h"
#include "ui/popups/PopupBase.h"

namespace {

class ChampionsScrollNode : public PagedList<ChampionsData> {
 public:
  explicit ChampionsScrollNode(Vec2 view) {
    init(clipShape(view.x, view.y), -4_u, 4_u);
    rowStep = 25_u + .005_h;
    unfolds = false;
  }

  void loadChampions() {
    showLoading();
    poll(alive, 0, command::champions, pageBody(1), [this](const Reply& reply) { open(readPage(reply, "champions", 1, readChampion)); },
         {.anyStatus = true, .untilOk = true});
  }

 private:
  static Body pageBody(int page) { return {{"board", "list"}, {"page", page}, {"perpage", 4}}; }

  void fetch(int page, std::function<void(PageOf<ChampionsData>)> done) override {
    ask(filling, command::champions, pageBody(page),
        [page, done](const Reply& reply) { done(readPage(reply, "champions", page, readChampion)); }, {.anyStatus = true});
  }

  Node* row(Node* in, const ChampionsData& champion, bool) override {
    const Rect plate = in->add<Sprite>({.width = 156_u, .height = 25_u}, "popup/champions/championsNameBg.png")->box();
    const Rect flag = in->add<Sprite>({.at = {-.4f * plate.w, 0}, .height = 15_u}, GameManager::getCountryTexture(champion.country))->box();
    const Rect cup =
        in->add<Sprite>({.at = {.48f * plate.w, 0}, .anchor = engine::corner::right, .height = 20_u}, "popup/champions/championsCup.png")
            ->box();
    const Rect count = addText(in, {.at = {cup.x - 1_u, 0}, .anchor = engine::corner::right}, to_string(champion.count),
                               look(13_u, ink::white, "forcetogrobold").within(26_u))
                           ->box();
    const float left = flag.right() + 4_u;
    addText(in, {.at = {left, 0}, .anchor = engine::corner::left}, champion.username, look(13_u, ink::gold).within(count.x - left - 4_u));
    return in;
  }
};

class PopupChampions : public OnlyPopup<PopupChampions> {
  void build() override {
    content()->scale(.9f * getSceneScale());
    const Rect hall = content()->add<Sprite>({.z = -1, .height = 1_h}, "popup/champions/top5-bg.png")->box();
    content()->add<Sprite>({.z = -3, .width = .95f * hall.w, .height = .8f * hall.h}, "popup/champions/championsNodeBg.png");
    addButton(content(), {.at = {205_u, 145_u}, .height = 47_u, .name = "close"}, "button/close.png", [this] { close(); });
    addTitle(-130_u, tr("Top 5"), tr("Last Season"));
    const std::string champions = tr("Season\nChampions");  // one text with two lines, because their order depends on the language
    const size_t first = champions.find('\n');
    addTitle(80_u, champions.substr(0, first), champions.substr(first + 1));

    topFiveNode = content()->add<Node>({.at = {-90_u, 51_u}});
    addButton(content(), {.at = {-90_u, 76_u}, .anchor = engine::corner::top, .width = 190_u, .height = 185_u}, "nothing.png",
              [] { openLeaderboard("last"); });
    auto* championsList =
        content()->add<ChampionsScrollNode>({.at = {.255f * hall.w, -.053f * hall.h}, .z = -2}, Vec2{.38f * hall.w, .575f * hall.h});
    loadLastSeason();
    championsList->loadChampions();
  }

  void addTitle(float x, std::string title, std::string caption) {
    content()->add<Sprite>({.at = {x - 22_u, 114_u}, .height = 38_u}, "popup/champions/titleCup.png");
    addText(content(), {.at = {x, 123_u}, .anchor = engine::corner::left}, std::move(title), look(25_u).within(100_u));
    addText(content(), {.at = {x, 101_u}, .anchor = engine::corner::left}, std::move(caption), look(14_u, ink::gold).within(110_u));
  }

  void loadLastSeason() {
    auto show = [this](const Reply& reply) {
      const std::vector<Json> best = reply.result.array("leaderboard");
      for (size_t i = 0; i < std::min<size_t>(best.size(), 5); ++i) addTopRow(int(i), readChampion(best[i]));
    };
    poll(alive, 0, command::seasonBoard, {{"season", "last"}, {"board", "top5"}}, show, {.anyStatus = true, .untilOk = true});
  }

  void addTopRow(int index, const ChampionsData& player) {
    auto* row = topFiveNode->add<Node>({.at = {0, 10_u - 39_u * float(index)}});
    const Rect plate = row->add<Sprite>({.height = 32_u}, "popup/champions/top5NameBg.png")->box();
    addText(row, {.at = {-.42f * plate.w, 0}}, to_string(index + 1), look(17_u, ink::white, "forcetogrobold"));
    const Rect flag = row->add<Sprite>({.at = {-.35f * plate.w, 0}, .anchor = engine::corner::left, .height = 20_u},
                                       GameManager::getCountryTexture(player.country))
                          ->box();
    const float left = flag.right() + 6_u;
    addText(row, {.at = {left, 0}, .anchor = engine::corner::left}, player.username,
            look(18_u, ink::gold).within(plate.right() - left - 8_u));
  }

  Node* topFiveNode = nullptr;
};

}  // namespace

PopupBase* openChampions() { return openPopup<PopupChampions>(); }
