#include "Api.h"
#include "core/Addresses.h"
#include "core/Ask.h"
#include "core/AudioManager.h"
#include "core/GameManager.h"
#include "engine/App.h"
#include "engine/Clock.h"
#include "platform/Device.h"
#include "ui/Make.h"
#include "ui/popups/PopupBase.h"

namespace {

struct Network {
  const char* title;
  const char* picture;
  const char* doneKey;  // of the server's status
  const char* goldKey;
  const char* action;
  const char* page;  // its name for `webAddress`
};
constexpr Network twitter{"Follow", "popup/freegold/twitter.png", "twtFollow", "twtFollowGold", "twtfollow", "twitter"};
constexpr Network facebook{"Like", "popup/freegold/like.png", "fblike", "fbLikeGold", "fblike", "facebook"};
constexpr Network youtube{"Subscribe", "popup/freegold/youtube.png", "ytFollow", "ytFollowGold", "ytfollow", "youtube"};

class PopupFreeGold : public PopupBase {
 public:
  void setUp(Json status) { status_ = std::move(status); }

 private:
  static TextStyle titleLook() { return look(.06_h, ink::white, "coolvetica.ttf"); }
  static TextStyle goldLook() { return look(.06_h, {254, 217, 86}).within(.2_h); }
  static void addCoin(Node* in, Vec2 at) { in->add<Sprite>({.at = at, .height = .055_h}, "page/purchase/goldParticle.png"); }
  static Sprite* addTick(Node* in, Vec2 at, bool shown) {
    return in->add<Sprite>({.at = at, .height = 15_u, .hidden = !shown}, "popup/freegold/tick.png");
  }

  void build() override {
    content()->scale(.9f * getSceneScale());
    const Rect panel = content()->add<Sprite>({.z = -1, .height = 1_h}, "popup/freegold/bg.png")->box();
    addButton(content(), {.at = {panel.right() - 10_u, 145_u}, .height = 54_u, .name = "close"}, "button/close.png", [this] { close(); });
    const float edge = addConnect()->size().x / 2;
    addNetwork(twitter, [edge](float half) { return Vec2{half - edge, 0}; });
    addNetwork(facebook, [edge](float half) { return Vec2{edge - half, 0}; });
    addNetwork(youtube, [](float) { return Vec2{0, -.25_h}; });
  }

  ButtonImage* addConnect() {
    ButtonImage* button = addButton(content(), {.at = {0, .25_h}, .height = .2_h}, "popup/freegold/facebook.png", [this] {
      close();
      GameManager::showFacebookPopup(false);
    });
    button->pressScale = .95f;
    Node* face = button->holder;
    Label* title = addText(face, {.at = {-.39_h, .01_h}, .anchor = engine::corner::left}, tr("Connect Your Facebook"),
                           titleLook().within(button->size().x / 2));
    addTick(face, {title->box().right() + 14_u, .01_h - 1_u}, status_.flag("fbLogin"));
    addText(face, {.at = {.468_h, .01_h}, .anchor = engine::corner::right}, intFormat(status_.number("fbLoginGold")), goldLook());
    addCoin(face, {.51_h, .0085_h});
    return button;
  }

  void addNetwork(const Network& network, const std::function<Vec2(float halfWidth)>& place) {
    ButtonImage* button = addButton(content(), {.height = .2_h}, network.picture, {});
    button->pos(place(button->size().x / 2));
    Node* face = button->holder;
    addText(face, {.at = {-.1_h, .044_h}, .anchor = engine::corner::left}, tr(network.title), titleLook().within(.27_h));
    Label* gold =
        addText(face, {.at = {-.1_h, -.025_h}, .anchor = engine::corner::left}, intFormat(status_.number(network.goldKey)), goldLook());
    addCoin(face, {gold->box().right() + .04_h, -.0265_h});
    auto done = std::make_shared<bool>(status_.flag(network.doneKey));
    Sprite* tick = addTick(face, {70_u, 1_u}, *done);
    button->onTap([&network, tick, done](ButtonImage*) {
      if (!std::exchange(*done, true)) claim(network, tick);
      platform::openUrl(webAddress(network.page));
    });
  }

  static void claim(const Network& network, Sprite* tick) {
    const auto answered = [](const Reply&) { GameManager::fetchProfileData(); };
    ask(account, command::linkForGold, {{"action_v2", network.action}}, answered, {.spends = true, .raw = true});
    engine::after(tick->alive, 1, [tick] {
      tick->visible(true);
      sound("purchase.wav");
    });
  }

  Json status_;
};

}  // namespace

void openFreeGold() {
  const auto answered = [](const Reply& reply) {
    if (reply.ok) openPopup<PopupFreeGold>(reply.result);
  };
  ask(engine::page()->alive, command::bonusStatus, {}, answered, {.overlay = true});
}
