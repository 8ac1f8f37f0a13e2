#include "CupRoom.h"

#include "Api.h"
#include "CupTable.h"
#include "core/Delegate.h"
#include "ui/Make.h"

namespace {

constexpr const char* cardSheet = "popup/zebcup/ZebRoomBackground.png";
constexpr Color cardColors[cupCount] = {{92, 196, 62},  {52, 178, 214}, {66, 122, 240}, {150, 92, 232},
                                        {236, 84, 160}, {240, 72, 66},  {255, 140, 36}, {58, 62, 104}};

TextStyle goldLetters(float size, Color color, std::string font = "grobold.ttf") {
  return look(size, color, std::move(font)).shaded({111, 53, 14}, {2_u, -2_u});
}

TextStyle plateLetters(float size, Color color = ink::white) { return look(size, color).shaded({0, 0, 0, 50}, {2_u, -2_u}); }

// Shrinks a long text to the space beside the plate's icon.
Label* addPlateText(Node* in, float x, std::string words, Color color = ink::white) {
  return addText(in, {.at = {x, 0}, .anchor = engine::corner::left}, std::move(words), plateLetters(19_u, color).within(.21_h));
}

}  // namespace

CupRoom::CupRoom(int cup) {
  const ZebCupManager& cups = *ZebCupManager::getInstance();
  entrance_ = cups.getEntryPriceForCup(cup);
  addFace(cup);
  auto* matches = add<Node>({.at = {122_u, -94_u}});
  matches->add<Sprite>({.height = .12_h}, "popup/zebcup/matchesContainer.png");
  addPlateText(matches, -.065_h, sformat("%i %s", cups.getNumberOfLevelsForCup(cup), tr("Matches")));
  status_ = add<Node>({.at = {-120_u, -94_u}});
  if (cups.isCupCompleted(cup))
    cupCompleted();
  else
    convertStatus(cups.getCupLevel(cup) != -1);
}

void CupRoom::addFace(int cup) {
  const ZebCupManager& cups = *ZebCupManager::getInstance();
  add<Sprite>({.at = {0, 2_u}, .width = 390_u, .height = 260_u}, Art(cardSheet, {415, 100, 39, 26}))->tint(cardColors[cup]);
  add<Sprite>({.height = 290_u}, Art(cardSheet, {0, 0, 400, 290}));
  addText(this, {.at = {0, 50_u}}, cups.getCupName(cup), goldLetters(45_u, {254, 237, 53}).within(320_u));
  addText(this, {.at = {0, -19_u}}, tr("REWARD"), look(13_u).plain())->opacity(200);
  addText(this, {.at = {0, -44_u}}, intFormat(cups.getRewardForCup(cup)), goldLetters(30_u, {254, 222, 50}, "forcetogrobold"));
}

Node* CupRoom::newStatus(const char* plate) {
  status_->removeChildren();
  status_->add<Sprite>({.height = .12_h}, sformat("popup/zebcup/%s", plate));
  return status_;
}

void CupRoom::convertStatus(bool continuing) {
  if (!continuing) return showEntrance();
  auto* label = addPlateText(newStatus("continueContainer.png"), -.07_h, tr("Continue"), {175, 204, 63});
  label->run(engine::forever(engine::sequence(engine::fadeTo(100, .4f), engine::fadeTo(255, .3f))));
}

void CupRoom::cupCompleted() { addPlateText(newStatus("completedContainer.png"), -23_u, tr("Completed")); }

void CupRoom::showEntrance() {
  if (delegate()->offline) return status_->removeChildren();
  Node* plate = newStatus("goldContainer.png");
  addText(plate, {.at = {-.07_h, 9_u}, .anchor = engine::corner::left}, tr("Entrance Cost"), look(10_u).plain().within(.21_h))
      ->opacity(100);
  addText(plate, {.at = {-.07_h, -6_u}, .anchor = engine::corner::left}, entrance_ ? intFormat(entrance_) : tr("Free"),
          plateLetters(17_u).within(.21_h));
}
