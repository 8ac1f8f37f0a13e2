#include "PopupShowCampaign.h"

#include "core/AudioManager.h"
#include "core/Bridge.h"
#include "core/GameManager.h"
#include "engine/Http.h"
#include "progress/events/Api.h"
#include "scenes/home/Api.h"
#include "store/catalogue/QXAssetManager.h"
#include "store/money/PopupNotEnoughCurrency.h"
#include "ui/Counters.h"
#include "ui/Effects.h"
#include "ui/Make.h"

namespace {

constexpr int sponsorOutfit = 228;
constexpr float longestDownload = 10;  // seconds; the overlay blocks the screen meanwhile
constexpr Color campaignYellow{255, 182, 0};

TextStyle campaignLook(float size, Color color = ink::white) { return look(size, color).shaded({0, 0, 0, 120}, {1.6_u, -1.6_u}); }

// Returns the value's label. Its parent also has the caption.
Label* addCaptioned(Node* in, std::string caption, std::string value) {
  const float room = 150_u;
  auto* group = in->add<Node>();
  addText(group, {.at = {0, 10.24_u}}, std::move(caption), campaignLook(14.4_u, campaignYellow).within(room));
  return addText(group, {.at = {0, -16_u}}, std::move(value), campaignLook(25.6_u).within(room));
}

}  // namespace

void openCampaign(bool join, std::string picture, CampaignMode mode, Fn closed) {
  auto* campaign = (new PopupShowCampaign)->setUp(join, std::move(picture), mode);
  campaign->onClose(std::move(closed));
  campaign->openAndForget();
}

PopupShowCampaign* PopupShowCampaign::setUp(bool join, std::string picture, CampaignMode mode) {
  join_ = join;
  picture_ = mode == CampaignMode::plain ? std::move(picture) : sformat("VARNHOLT/varnholt%i.jpg", int(mode));
  mode_ = mode;
  if (isReward()) takeReward();
  popup->animated = false;
  popup->silent = true;
  popup->closableByBackKey = false;
  popup->hasOverlay = mode != CampaignMode::plain;
  return this;
}

void PopupShowCampaign::takeReward() {
  sound("correct.wav");
  GameManager::fetchProfileData();
  if (mode_ == CampaignMode::sponsorDiamonds) Bridge::getInstance()->reportGAIEvent("Varnholt2", "DiamondReward", "");
  if (mode_ != CampaignMode::sponsorOutfit) return;
  Bridge::getInstance()->reportGAIEvent("Varnholt2", "CombineReward", "");
  auto* events = EventManager::getInstance();
  events->sponsorProgressCurrent = events->sponsorProgressTotal;
  QXAssetManager::getInstance()->markNew("kombin", sponsorOutfit);
  ModesScene::addNewItemBadgeToStore();
  QXAssetManager::getInstance()->fetchStoreData();
}

void PopupShowCampaign::build() {
  if (!join_) return loadImageFromURL();
  auto* events = EventManager::getInstance();
  const Fn load = engine::guard(alive, [this] { loadImageFromURL(); });
  const auto fetched = [events, load, overlay = Busy()] { events->checkIfCompletedCurrentEvent(load); };
  events->fetchEvents(true, engine::guard(alive, fetched));
}

void PopupShowCampaign::loadImageFromURL() {
  if (!picture_.starts_with("http")) return createCampaignViewFromTexture(engine::texture(picture_));
  overlay_ = Busy();
  const auto show = engine::guard(alive, [this](engine::TextureRef picture) { createCampaignViewFromTexture(std::move(picture)); });
  patience_ = engine::after(alive, longestDownload, [this] { createCampaignViewFromTexture({}); });
  engine::httpGet(picture_,
                  [show](const engine::HttpReply& reply) { engine::textureFromBytes(reply.status == 200 ? reply.body : "", show); });
}

void PopupShowCampaign::createCampaignViewFromTexture(engine::TextureRef texture) {
  patience_.stop();
  overlay_.reset();
  if (!texture) return close();
  AudioManager::getInstance()->playPopupOpenSound();
  popup->closableByBackKey = popup->hasOverlay = true;
  popup->showOverlay();

  Node* in = content();
  const float scale = (mode_ == CampaignMode::plain ? .9f : .85f) * getSceneScale();
  in->scale(scale);
  auto* picture = in->add<Sprite>({.z = -3, .height = 1_h, .name = "campaign"}, std::move(texture));
  if (picture->box().w > 430_u) picture->fitWidth(430_u);
  const Rect shown = picture->box();
  const Place framePlace{.at = Vec2{0, -.005f * shown.h}, .z = -2, .width = 1.05f * shown.w, .height = 1.08f * shown.h};
  const auto* frame = in->add<Sprite>(framePlace, "popup/com/bg-cerceve-430x320.png");

  if (!isReward())
    addButton(in, {.at = {shown.right(), shown.top() - 10_u}, .height = 47_u / scale, .name = "close"}, "button/close.png",
              [this] { close(); });
  if (mode_ != CampaignMode::plain)
    addSponsorButton();
  else if (join_ && EventManager::getInstance()->isEventActive())
    addEventInfo(frame->box());
}

// The sponsor's own words, which are Turkish in every language.
void PopupShowCampaign::addSponsorButton() {
  const bool invites = mode_ == CampaignMode::sponsor;
  addButton(content(), {.at = {0, -155_u}, .height = 50_u}, "button/green-150x50.png", invites ? "Hemen Katıl" : "Teşekkürler",
            [this, invites] {
              close();
              if (invites) openFreeRoom();
            });
}

void PopupShowCampaign::addEventInfo(Rect frame) {
  const auto& event = *EventManager::getInstance();
  if (event.eventCompleted) {
    addText(content(), {.at = {0, frame.y + .165_h}}, tr("Reward Collected"), campaignLook(19.2_u, campaignYellow));
    return;
  }
  Label* time = addCaptioned(content(), tr("Remaining Time"), "");
  countdown(time, engine::Deadline::in(event.getSecondsLeft()), timeIn::twoUnits, [this] { engine::after(alive, 1, [this] { close(); }); });
  std::vector<Node*> items{time->parent()};
  if (!event.eventProgress.empty()) items.push_back(addCaptioned(content(), tr("Progress"), event.eventProgress)->parent());
  if (event.showButton && event.buttonAction) items.push_back(addEventButton());

  const bool pair = items.size() == 2;
  const float stride = (pair ? .4f : .28f) * frame.w;
  float x = -stride * float(items.size() - 1) / 2;
  for (Node* item : items) {
    item->pos({x, frame.y + .18_h});
    item->scale(pair && item == items.back() ? .85f : .75f);
    x += stride;
  }
}

Node* PopupShowCampaign::addEventButton() {
  auto* button = addButton(content(), {.height = 40_u}, "button/green-150x50.png", EventManager::getInstance()->buttonText, [this] {
    close();
    engine::fire(EventManager::getInstance()->buttonAction);
  });
  fx::glow(button->image, 175);
  return button;
}
