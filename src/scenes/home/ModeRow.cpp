#include "ModeRow.h"

#include "core/Delegate.h"
#include "core/LocalizationManager.h"
#include "core/ShaderManager.h"
#include "engine/Sprite.h"
#include "teams/service/Api.h"
#include "ui/ButtonImage.h"
#include "ui/Counters.h"
#include "ui/Effects.h"
#include "ui/Make.h"

namespace {

constexpr Color greyedOut{80, 80, 80};

float cardHeight() { return .29_h; }
Art cardCell(float x, float y) { return {"page/modes/modeButtons.png", {x, y, 200, 154}}; }

struct CardFace {
  const char* name;
  Art picture;
  const char* title = nullptr;
  bool hasBadge = false;
};

const char* playCardTitle() {
  if (delegate()->offline) return "ONLINE";
  return delegate()->featureOn("season") ? "SEASON" : "PLAY";
}

CardFace faceOf(Mode mode) {
  switch (mode) {
    case Mode::play:
      return {"play", cardCell(0, 0), playCardTitle()};
    case Mode::team:
      return {"team", cardCell(0, 320), "TEAM", true};
    case Mode::missions:
      return {"missions", cardCell(0, 160), "MISSIONS", true};
    case Mode::social:
      return {"social", cardCell(210, 160), "SOCIAL", true};
    case Mode::offline:
      return {"offline", cardCell(210, 320), "OFFLINE"};
    case Mode::upgrade:
      return {"upgrade", "page/modes/skillsButton.png", "UPGRADE", true};
    case Mode::specialBundle:
      break;
  }
  return {"specialBundle", "specialBundle/mainButton.png"};
}

// Checks its picture every frame, because a screen above the page may change the team, and the weekend's matches may begin.
class TeamEmblem : public Node {
 public:
  explicit TeamEmblem(Color tint) : tint_(tint) {
    updates(true);
    show(pictureNow());
  }

 protected:
  void update(float) override {
    if (auto picture = pictureNow(); picture != shown_) show(std::move(picture));
  }

 private:
  static constexpr const char* none = "page/modes/teamDefault.png";
  static constexpr const char* matches = "page/modes/teamMatchesIcon.png";

  static std::string pictureNow() {
    const TeamManager& teams = *TeamManager::getInstance();
    if (!delegate()->featureOn("team") || !teams.hasTeam()) return none;
    return teams.teamMatchesRun() ? matches : teams.getFlagPath();
  }
  void show(std::string picture) {
    shown_ = std::move(picture);
    removeChildren();
    const auto addPart = [this](const std::string& file) { add<Sprite>({.at = {0, .04_h}, .height = .12_h}, file)->tint(tint_); };
    if (shown_ == matches) {
      Node* derby = add<Node>({.at = {0, 12_u}, .name = "teamMatches"});
      derby->add<Sprite>({.height = .15_h}, matches)->tint(tint_);
      fx::throb(derby, 1, 1.05f, .5f);
    } else {
      addPart(shown_);
      if (shown_ != none) addPart("page/modes/teamOverlay.png");
    }
    add<Sprite>({.height = cardHeight()}, cardCell(210, 0))->tint(tint_);
  }

  Color tint_;
  std::string shown_;
};

void addSweepingLight(Sprite* picture) {
  picture->shader(ShaderManager::getOrCreateGlProgram("lightshader", "season"));
  picture->uniform("u_color", {1, 1, 1, .45f});
  picture->uniform("u_gtime", 1);
  picture->uniform("u_ctime", 0);
  picture->run(forever(engine::tween(0, .8f, 160 / 60.f, [picture](float t) { picture->uniform("u_ctime", t); })));
}

const char* bundleTitlePicture() {
  const LocalizationManager& language = *LocalizationManager::getInstance();
  if (language.arabic) return "specialBundle/titleArabic.png";
  return language.turkish ? "specialBundle/titleTurkish.png" : "specialBundle/titleEnglish.png";
}

void addBundleTexts(ButtonImage* card) {
  const Vec2 size = card->size();
  card->holder->add<Sprite>({.at = size * Vec2{.12f, .35f}, .scale = .65f * card->image->scale().y}, bundleTitlePicture());
  addText(card->holder, {.at = size * Vec2{.173f, .04f}}, tr("Remaining Time"), look(8_u).within(.45f * size.x));
  Label* left = addText(card->holder, {.at = size * Vec2{.173f, -.125f}}, "", look(12.5_u, ink::gold).within(.45f * size.x));
  countdown(left, engine::Deadline::epoch(delegate()->specialBundleEndTime), timeIn::shortUnits);
}

}  // namespace

ModeRow::ModeRow() : SlideStrip({.over = .1_h, .keep = .9f, .travel = 9, .spring = .875f, .slack = .075_h, .mayTremble = true}) {
  takes = inBand;
  const float gap = .05_h;
  float end = 0;
  for (const ModeEntry entry : listModes()) {
    ButtonImage* card = addCard(entry);
    const float width = card->size().x;
    card->pos({end + gap + width / 2, .17_h});
    end = card->pos().x + width / 2;
  }
  delegate()->specialBundleButton = bundle_;

  axis.lo = std::min(0.f, 1_w - end - gap);
  if (delegate()->offline) return;
  // It rolls in from its far end, so that one sees that there is more.
  axis.at = axis.lo;
  axis.pending = -.12f * axis.lo;
  pos({axis.at, 0});
}

ButtonImage* ModeRow::addCard(ModeEntry entry) {
  const CardFace face = faceOf(entry.mode);
  const bool online = !delegate()->offline;
  const bool usable = entry.state == ModeEntry::usable;
  const Color tint = usable ? ink::white : greyedOut;
  ButtonImage* card = addButton(this, {.height = cardHeight(), .name = face.name}, face.picture, [entry] { openMode(entry.mode); });
  card->image->tint(tint);
  if (entry.state == ModeEntry::switchedOff) card->disable();

  if (entry.mode == Mode::team) card->holder->add<TeamEmblem>(tint);
  if (entry.mode == Mode::play && online) addSweepingLight(card->image);
  if (entry.mode == Mode::specialBundle) {
    bundle_ = card;
    addBundleTexts(card);
  }
  if (face.title) {
    const TextStyle style = look(.066_h, ink::white, "zentropa.ttf").shaded({0, 0, 0, 120}).within(.3_h);
    addText(card->holder, {.at = {0, -.066_h}}, tr(face.title), style)->opacity(usable ? 255 : 80);
  }
  if (face.hasBadge && online && usable)
    badges_[entry.mode] = card->holder->add<Badge>({.at = {.165_h, .13_h}, .name = sformat("%sBadge", face.name)}, 20_u);
  return card;
}

Badge* ModeRow::badge(Mode mode) const { return badges_.contains(mode) ? badges_.at(mode) : nullptr; }
