#include "PopupRoomSettings.h"

#include <algorithm>

#include "RoomState.h"
#include "core/Ask.h"
#include "core/Delegate.h"
#include "core/UserSettings.h"
#include "engine/App.h"
#include "game/items/Api.h"
#include "rooms/cups/Api.h"
#include "ui/Make.h"
#include "ui/fields/MyTextField.h"
#include "ui/lists/Rows.h"

void openRoomSettings(RoomSettingsMode mode) { openPopup<PopupRoomSettings>(mode); }

void PopupRoomSettings::setUp(RoomSettingsMode wanted) {
  mode = wanted;
  readOnly = mode == RoomSettingsMode::edit && !RoomState::held().owner();
}

void PopupRoomSettings::build() {
  load();
  content()->add<Sprite>({.z = -2, .height = 298_u}, "popup/creategame/bg.png");
  content()->add<Box>({.at = {0, 4_u}, .z = -1, .anchor = engine::corner::center}, Color{0, 0, 0, 70}, Vec2{384_u, 196_u});
  addButton(content(), {.at = {207_u, 144_u}, .z = 1, .height = 47_u, .name = "close"}, "button/close.png", [this] { close(); });
  addPages();
  addActionButton();
  content()->scale(.9f);
  showPage(0);
  if (mode != RoomSettingsMode::edit) return;
  RoomState::held().onChanged.connect(alive, [this] {
    if (!RoomState::held().inRoom()) close();
  });
}

void PopupRoomSettings::load() {
  if (mode == RoomSettingsMode::robotMatch) {
    settings = storedBotSettings();
    return;
  }
  settings = mode == RoomSettingsMode::create ? storedRoomSettings() : RoomRules(RoomState::held().room(), false);
  if (settings->roomName.empty()) settings->roomName = UserSettings::getInstance()->getUsername();
}

// ---- Tabs

void PopupRoomSettings::addPages() {
  struct PagePlan {
    const char *tabSwitch, *title;
    void (PopupRoomSettings::*fill)(Node*);
  };
  const bool bot = mode == RoomSettingsMode::robotMatch;
  std::vector<PagePlan> plans{
      {nullptr, bot ? "Bot" : "General", bot ? &PopupRoomSettings::fillBot : &PopupRoomSettings::fillGeneral},
      {"match", "Match", &PopupRoomSettings::fillMatch},
      {"ball", "Ball", &PopupRoomSettings::fillBall},
      {"powers", "Powers", &PopupRoomSettings::fillPowers},
      {"rules", "Rules", &PopupRoomSettings::fillRules},
      {"characters", "Characters", &PopupRoomSettings::fillCharacters},
  };
  if (!bot) std::erase_if(plans, [](const PagePlan& plan) { return plan.tabSwitch && !delegate()->roomTabOn(plan.tabSwitch); });

  for (size_t i = 0; i < plans.size(); ++i) {
    const float x = 62_u * (float(i) - float(plans.size() - 1) / 2);
    auto* button = addButton(content(), {.at = {x, 113_u}, .width = 62_u, .height = 22_u, .name = sformat("tab %s", plans[i].title)},
                             "popup/friendsNew/tabDeactive.png", tr(plans[i].title), [this, i] { showPage(i); });
    button->setLabelOffset({});
    tabs.push_back({button, content()->add<Node>()});
    rowsOnPage_ = 0;
    (this->*plans[i].fill)(tabs.back().rows);
  }
}

void PopupRoomSettings::showPage(size_t shown) {
  engine::attachKeyboard(nullptr);
  for (size_t i = 0; i < tabs.size(); ++i) {
    const bool active = i == shown;
    tabs[i].rows->visible(active);
    tabs[i].button->setTexture(active ? "popup/friendsNew/tabActive.png" : "popup/friendsNew/tabDeactive.png");
    tabs[i].button->label->style(look(10_u, active ? Color{43, 47, 7} : ink::white).plain().within(54_u));
  }
}

void PopupRoomSettings::addActionButton() {
  const Vec2 at{0, -114_u};
  if (readOnly) {
    addText(content(), {.at = at}, tr("You are not the room owner"), look(13_u, {255, 210, 60}).within(380_u));
    return;
  }
  const Place place{.at = at, .height = 36_u, .name = "action"};
  const char* picture = "button/green-150x50.png";
  if (mode == RoomSettingsMode::robotMatch)
    addButton(content(), place, picture, tr("Play"), [this] { play(); });
  else
    addButton(content(), place, picture, tr(mode == RoomSettingsMode::create ? "Create Room" : "Save"), [this] { submit(); });
}

// ---- Pages

void PopupRoomSettings::fillGeneral(Node* page) {
  nameField = fieldRow(page, "Room Name", settings->roomName, RoomRules::longestName);
  nameField->allowSpaces = true;
  nameField->updateCursor();
  passwordField = fieldRow(page, "Password", settings->roomPassword, RoomRules::longestPassword);
  passwordField->input->setSecureTextEntry(true);
  // If the field stays empty, the server keeps the room's password.
  const bool staysLocked = mode == RoomSettingsMode::edit && RoomState::held().room().flag("locked");
  passwordField->input->setPlaceHolder(staysLocked ? "••••••" : tr("None"));
  passwordField->updateCursor();
  row(page, "Who can watch", settings->spectate);
}

void PopupRoomSettings::fillBot(Node* page) {
  row(page, "Bot Difficulty", settings->difficulty);
  row(page, "Room Rule", settings->rule);
  row(page, "Rule", settings->behaviour);
  row(page, "Goal", settings->goal);
}

void PopupRoomSettings::fillMatch(Node* page) {
  row(page, "Game Time", settings->time);
  row(page, "Goals to win", settings->goalLimit);
  if (mode != RoomSettingsMode::robotMatch) row(page, "Series", settings->matches);
  row(page, "Golden Goal", settings->goldenGoal);
  row(page, "Game Mode", settings->gameMode);
  row(page, "Stadium", settings->stadium);
  row(page, "Goal Size", settings->goalArea);
}

void PopupRoomSettings::fillBall(Node* page) {
  row(page, "Ball", settings->ball);
  row(page, "Gravity", settings->gravity);
  row(page, "Ball Speed", settings->ballSpeed);
  row(page, "Bounce", settings->bounce);
  row(page, "Ball Size", settings->ballSize);
}

void PopupRoomSettings::fillPowers(Node* page) {
  Option& least = settings->bombMin;
  Option& most = settings->bombMax;
  row(page, "Power Slots", settings->powerSlots);
  row(page, "Power Length", settings->powerSeconds);
  row(page, "Bomb at least", least, [&least, &most] { most.choose(std::max(least.value(), most.value())); });
  row(page, "Bomb at most", most, [&least, &most] { least.choose(std::min(least.value(), most.value())); });
  addPowerIcons(page);
}

void PopupRoomSettings::addPowerIcons(Node* page) {
  constexpr int inARow = 6;
  for (int i = 0; i < int(match::itemNames.size()); ++i) {
    const std::string power = match::itemNames[size_t(i)];
    const int line = i / inARow;
    const Vec2 at{40_u * float(i % inARow) - (line ? 80_u : 100_u), -26_u - 34_u * float(line)};
    auto* icon = addButton(page, {.at = at, .height = 30_u, .name = power}, getGameItemByName(power).picture(), nullptr);
    auto show = [this, icon, power] { icon->setOpacity(settings->allows(power) ? 255 : 70); };
    icon->onTap([this, power, show](ButtonImage*) {
      settings->togglePower(power);
      show();
    });
    if (readOnly) icon->disable();
    show();
  }
}

void PopupRoomSettings::fillRules(Node* page) {
  row(page, "Time Wasting Card", settings->timeWasting);
  row(page, "Kick Damage", settings->hits);
}

void PopupRoomSettings::fillCharacters(Node* page) {
  constexpr std::array titles{"Size", "Shoot", "Run", "Jump"};
  Node* skillRows = page->add<Node>({.hidden = !settings->skillsMode.on()});
  row(page, "Characters", settings->skillsMode, [this, skillRows] { skillRows->visible(settings->skillsMode.on()); });
  row(skillRows, "Player", settings->skillSide, [this] { settings->showSkills(); });
  for (size_t k = 0; k < titles.size(); ++k)
    row(skillRows, titles[k], settings->skillOptions[k],
        [this, k] { settings->skills[size_t(settings->skillSide.selectedIndex)][k] = settings->skillOptions[k].value(); });
}

// ---- Rows

Vec2 PopupRoomSettings::nextRowPlace() {
  const Vec2 place{0, 84_u - 26_u * float(rowsOnPage_)};
  ++rowsOnPage_;
  return place;
}

void PopupRoomSettings::row(Node* in, const char* title, Option& option, Fn onChange) {
  auto changed = [this, &option, onChange](int index) {
    option.selectedIndex = index;
    engine::fire(onChange);
    showValues();
  };
  const bool onlyLooks = &option == &settings->skillSide;  // changes only whose skills are shown, so a guest may use it, too
  auto* made = addOptionRow(in, tr(title), option.choiceLabels, option.selectedIndex, changed, {.readOnly = readOnly && !onlyLooks});
  made->pos(nextRowPlace());
  made->name(title);
  TextStyle letters = option.longText ? look(11_u).boxed({150_u, 22_u}) : look(11_u).within(144_u);
  letters.shrink = option.longText;
  made->valueLabel->style(letters);
  optionRows_[&option] = made;
}

void PopupRoomSettings::showValues() {
  for (auto [option, shown] : optionRows_)
    if (shown->selected() != option->selectedIndex) shown->select(option->selectedIndex);
}

MyTextField* PopupRoomSettings::fieldRow(Node* in, const char* title, const std::string& text, int maxLength) {
  const OptionLook shape;
  const Vec2 at = nextRowPlace();
  addText(in, {.at = at + Vec2{shape.titleRight, 1.5_u}, .anchor = engine::corner::right}, tr(title),
          look(shape.textSize).within(shape.titleWidth));
  auto* field = in->add<MyTextField>({.at = at + Vec2{shape.valueX, 0}, .name = title});
  field->maxLength = maxLength;
  field->overrun = false;
  field->asciiFilter = false;
  field->setFormSize(shape.box.x, shape.box.y);
  field->touchRect = {-shape.box.x / 2, -13_u, shape.box.x, 26_u};  // no higher, because the next field is close
  field->setTouchEnabled(!readOnly);
  field->input->setString(text);
  return field;
}

// ---- Leaving with the settings

void PopupRoomSettings::submit() {
  engine::attachKeyboard(nullptr);
  settings->roomName = trimmed(nameField->input->getString());
  settings->roomPassword = passwordField->input->getString();
  const bool creates = mode == RoomSettingsMode::create;
  storeRoomSettings(*settings, creates);
  if (creates) return PlayerRooms::getInstance()->enter(command::createRoom, settings->settingsJson(), this);

  auto answered = [editor = engine::Weak(this)](const Reply& reply) {
    if (refused(reply, tr("Info"))) return;
    PlayerRooms::getInstance()->takeRoom(reply);
    if (editor) editor->close();
    RoomState::held().onChanged.emit();
  };
  ask(engine::page()->alive, command::editRoom, settings->settingsJson(), answered, {.overlay = true});
}

void PopupRoomSettings::play() {
  const RoomRules& chosen = *settings;
  storeBotSettings(chosen);
  close();
  ZebCupManager::getInstance()->gotoCustomMatch(chosen.difficulty.whole(), chosen.roomFeature(), chosen.behaviour.whole(),
                                                chosen.goal.whole(), chosen.rules(), chosen.gameModeName(), chosen.stadium.whole() == 2,
                                                chosen.powerSlots.whole(), chosen.ball.whole(), chosen.skillsMode.on());
}
