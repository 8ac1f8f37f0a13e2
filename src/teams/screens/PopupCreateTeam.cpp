#include "PopupCreateTeam.h"

#include "GuidingHand.h"
#include "PaintNode.h"
#include "PopupSelectTeamLogo.h"
#include "TeamFrame.h"
#include "core/AudioManager.h"
#include "core/Bridge.h"
#include "core/LocalizationManager.h"
#include "core/ShaderManager.h"
#include "engine/Clock.h"
#include "teams/chat/Api.h"
#include "teams/service/Api.h"
#include "ui/ButtonImageWithText.h"
#include "ui/Effects.h"
#include "ui/Make.h"
#include "ui/fields/GenericTextField.h"
#include "ui/popups/Dialogs.h"

using namespace engine;

namespace {

bool holdsDecentText(const GenericTextField* field, size_t fewestBytes) {
  const std::string text = field->getText();
  return text.size() >= fewestBytes && !BlacklistManager::getInstance()->containsCurseWorld(text);
}

void stopPulsing(Node* node, int opacity) {
  node->stopActions();
  node->opacity(opacity);
}

float scaleForLineOf(float width) {
  if (width > .8_h) return .6f;
  if (width > .7_h) return .7f;
  if (width > .6_h) return .9f;
  return 1;
}

}  // namespace

void PopupCreateTeam::setUp() {
  popup->hasOverlay = popup->animated = false;
  popup->onBackKey = [this] { askToClose(); };
}

void PopupCreateTeam::build() {
  paperNode_ = content()->add<Node>({.at = {0, -1_h}, .scale = 1.15f * getSceneScale()});
  addLogoButton(paperNode_->add<Sprite>({.height = 1_h}, "popup/team/paper-bg.png")->box());
  nameField_ = addField(logoButton_->pos().y + .05_h, tr("Team Name"), look(.1_h, {73, 59, 42}), Step::Name);
  nameField_->maxLength = longestTeamName;
  sloganField_ = addField(logoButton_->pos().y - .06_h, tr("Team Slogan"), look(.06_h, {137, 119, 93}, ""), Step::Slogan);
  sloganField_->maxLength = longestSlogan;
  sloganField_->asciiFilter = false;
  addSignPad();
  hand_ = paperNode_->add<GuidingHand>({.z = 2, .name = "hand"});

  closeButton_ = addButton(content(), {.at = {.5_w - 30_u, .5_h - 30_u}, .height = 42.3_u}, "button/close.png", [this] { askToClose(); });
  createButton_ = addButton(content(), {.at = {-120_u, -.6_h}, .height = 42_u, .name = "create"}, "button/orange-150x50.png",
                            tr("Create Team"), [this] { askToCreate(); });
  createButton_->onPressFilter(
      [this](ButtonImage*) { return currentStep() == Step::Ready && TeamManager::getInstance()->canCreateTeam(); });

  paperNode_->turn(-5);
  paperNode_->run(eased(ease::backOut, together(turnTo(5, .8f), moveTo({0, -.15_h}, .8f))));
  checkStep();
}

void PopupCreateTeam::addLogoButton(Rect paper) {
  logoButton_ = addButton(paperNode_, {.at = {paper.x + .25_h, paper.top() - .19_h}, .height = .28_h}, "popup/team/team-select-logo.png",
                          [this] { openPopup<PopupSelectTeamLogo>(logoNumber_, guard(alive, [this](int logo) { takeLogo(logo); })); });
  selectLogoLabel_ = addMessage(logoButton_->holder, {.at = {0, .04_h}}, tr("Select Logo"), .04_h, {.22_h, .14_h});
  selectLogoLabel_->opacity(205);
  Sprite* frame = logoButton_->image;
  frame->shader(ShaderManager::getOrCreateGlProgram("rippleShader", "PopupCreateTeam"));
  frame->uniform("u_gtime", 1);
  frame->uniform("u_color", {1, 1, 1, .4f});
}

void PopupCreateTeam::takeLogo(int logo) {
  if (sent_ || std::exchange(logoNumber_, logo) == logo) return;
  selectLogoLabel_->visible(false);
  ShaderManager::removeShaderFromSprite(logoButton_->image);
  logoButton_->changeTexture(TeamManager::getFlagPathByIndex(logo));
  logoButton_->fitH(.28_h);
  checkStep();
}

GenericTextField* PopupCreateTeam::addField(float y, std::string hint, TextStyle style, Step step) {
  Node* line = paperNode_->add<Node>({.at = {.16_h, y}});
  auto* label = addText(line, {}, std::move(hint), style.plain().within(1.15_h));
  auto* field = line->add<GenericTextField>()->init(label, {-.35_h, -.055_h, .7_h, .11_h});
  if (LocalizationManager::getInstance()->arabic) field->hideCursor();
  auto fit = [line, label] { line->scale(scaleForLineOf(label->box().w)); };
  fit();
  field->onTyped(fit);
  field->onKeyBoardShown([this, label, step] {
    if (currentStep() < step) return;
    hand_->hideHandIcon();
    stopPulsing(label, 255);
  });
  field->onKeyBoardDismissed([this, fit] {
    fit();
    checkStep();
  });
  return field;
}

void PopupCreateTeam::addSignPad() {
  signPad_ = paperNode_->add<PaintNode>({.at = {.306_h, -.001_h}, .name = "pad"}, Vec2{7.8f, 5} * .058_h, .006_h, tr("Sign"));
  signPad_->onSigned = [this] {
    signatureDone_ = true;
    checkStep();
  };
  signPad_->onCleared = [this] {
    signatureDone_ = false;
    checkStep();
  };
  signPad_->onStrokeBegan = [this] {
    if (currentStep() < Step::Signature) return;
    signPad_->stopActions();
    signPad_->glowSprite->stopActions();
    signPad_->glowSprite->run(fadeTo(0, .3f));
    hand_->hideHandIcon();
  };
  signPad_->onStrokeEnded = [this] { signPad_->run(sequence(delay(.7f), call([this] { checkStep(); }))); };
}

PopupCreateTeam::Step PopupCreateTeam::currentStep() const {
  if (logoNumber_ == 0) return Step::Logo;
  if (!holdsDecentText(nameField_, 3)) return Step::Name;
  if (!holdsDecentText(sloganField_, 1)) return Step::Slogan;
  return signatureDone_ ? Step::Ready : Step::Signature;
}

void PopupCreateTeam::checkStep() {
  if (sent_) return;
  stopPulsing(nameField_->label, 255);
  stopPulsing(sloganField_->label, 255);
  stopPulsing(signPad_->glowSprite, 0);
  logoButton_->stopActions();
  auto pointAtField = [this](GenericTextField* field, float inset) {
    if (field->input->isAttached()) return;  // the player has gone there already, by the Tab key or a tap
    const Node* line = field->parent();
    fx::pulse(field->label, 255, 130, .3f);
    hand_->showHandIcon(line->pos() + Vec2{field->label->box().w * line->scale().x / 2 - inset, 0}, GuidingHand::Tap);
  };

  const Step step = currentStep();
  if (step != Step::Ready) createButton_->setOpacity(120);
  switch (step) {
    case Step::Logo:
      logoButton_->run(sequence(delay(2), call([this] { hand_->showHandIcon(logoButton_->pos() + Vec2{.09_h, 0}, GuidingHand::Tap); })));
      break;
    case Step::Name:
      pointAtField(nameField_, .05_h);
      break;
    case Step::Slogan:
      pointAtField(sloganField_, 0);
      break;
    case Step::Signature:
      fx::pulse(signPad_->glowSprite, 50, 0, .3f);
      hand_->showHandIcon(signPad_->pos() - Vec2{.176_h, 0}, GuidingHand::Scribble);
      break;
    case Step::Ready:
      hand_->hideHandIcon();
      createButton_->stopActions();
      createButton_->run(moveTo({-120_u, -120_u}, .4f, ease::backOut));
      createButton_->run(tween(float(createButton_->getOpacity()), 255, .3f, [this](float o) { createButton_->setOpacity(int(o)); }));
      break;
  }
}

void PopupCreateTeam::askToClose() {
  if (logoNumber_ == 0 || sent_) return close();
  confirm({.title = tr("Close"), .message = tr("Are you sure you want to close?"), .teamStyle = true}, guard(alive, [this] { close(); }));
}

void PopupCreateTeam::askToCreate() {
  const std::string name = nameField_->getText();
  const std::string slogan = sloganField_->getText();
  confirm({.title = name,
           .message = tr("Are you sure you want to create this team?"),
           .diamondPrice = TeamManager::getInstance()->clanCreateDiamond,
           .teamStyle = true},
          guard(alive, [this, name, slogan] { create(name, slogan); }));
}

void PopupCreateTeam::create(const std::string& name, const std::string& slogan) {
  if (std::exchange(sent_, true)) return;
  Bridge::getInstance()->reportGAIEvent("Team", "Create", "");
  sound("purchase.wav");
  showButtons(false);
  overlay_.emplace();
  after(alive, 2, [this, name, slogan] {
    overlay_.reset();
    TeamManager::getInstance()->createTeam(alive, name, slogan, logoNumber_, true, [this](bool created) {
      if (created) return showApproval();
      sound("wrong.wav");
      sent_ = false;
      showButtons(true);
      checkStep();
    });
  });
}

void PopupCreateTeam::showButtons(bool shown) {
  createButton_->visible(shown);
  closeButton_->visible(shown);
}

void PopupCreateTeam::showApproval() {
  auto* stamp = paperNode_->add<Sprite>({.at = {.43_h, .32_h}, .z = 1, .height = 90_u, .name = "approved"}, "popup/team/approved.png");
  const Vec2 landed = stamp->scale();
  stamp->scale(landed * 4);
  stamp->opacity(0);
  stamp->turn(35);
  stamp->run(sequence(eased(ease::sineIn, together(fadeTo(200, .2f), scaleTo(landed, .3f))), call([] { sound("perfect.wav"); })));

  const Action whoosh = call([] { AudioManager::getInstance()->playPopupOpenSound(); });
  paperNode_->run(sequence(delay(1.1f), whoosh, eased(ease::backIn, together(turnTo(-5, .8f), moveTo({0, -1.15_h}, .8f))), delay(.5f),
                           whoosh, call([this] { close(); })));
}
