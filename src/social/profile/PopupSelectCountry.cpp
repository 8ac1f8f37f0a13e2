#include "PopupSelectCountry.h"

#include <array>

#include "core/Json.h"
#include "engine/Clock.h"
#include "engine/Files.h"
#include "ui/ClipShape.h"
#include "ui/Make.h"
#include "ui/lists/CustomScrollNode.h"
#include "ui/popups/PopupConfirm.h"

namespace {

constexpr int flagsInLine = 6;
constexpr std::string_view countriesLeftOut =
    "EH RH SH YT BL BQ CW GL GP KN MF MQ PM SX TC VC VG VI GF FK AX GG GI IM JE MC SJ VA CC CX IO KH FM KI MH MP NC NF NR NU PF PN PW TK "
    "TL TV UM WF";

std::string countryAdvice() { return tr("You have to select your country correctly for best gameplay experience."); }

}  // namespace

std::vector<Country> countriesOf(const std::string& continentName) {
  const Json data = Json::parse(engine::readFile("continentData"));
  const Json continents = data.object("continents");
  const Json countries = data.object("countries");
  std::vector<Country> found;
  for (const std::string& code : countries.keys()) {
    const Json country = countries.object(code);
    if (continents.text(country.text("continent")) == continentName && countriesLeftOut.find(code) == std::string_view::npos)
      found.push_back({code, country.text("native", code)});
  }
  return found;
}

void PopupSelectCountry::setUp(bool mayClose, Selected selected) {
  closable = mayClose;
  selectCallback = std::move(selected);
}

void PopupSelectCountry::build() {
  content()->scale(getSceneScale());
  auto* background = content()->add<Sprite>({.z = -1, .height = .75_h}, "popup/selectCountry/bg.png");
  const Rect panel = background->box();
  content()->add<Sprite>({.z = 100}, "popup/selectCountry/bgBorder.png")->scale(background->scale());
  closeButton =
      addButton(content(), {.at = {panel.right() - 10_u, panel.top() - 12_u}, .z = 105, .height = 47_u / getSceneScale(), .name = "close"},
                "button/close.png", [this] { goBack(); });
  closeButton->visible(closable);

  list_ = content()->add<CustomScrollNode>()->init(clipShape(.97f * panel.w, .97f * panel.h), 0, 8_u);
  list_->disableScrolling();
  textContainer = list_->addRow(70_u)->add<Node>();
  addText(textContainer, {.at = {0, 17_u}}, tr("Select Your Country"), look(18_u, ink::peach).within(270_u));
  const auto breath = engine::ease::inOut(2);
  addMessage(textContainer, {.at = {0, -14_u}}, countryAdvice(), 13_u, {320_u, 36_u})
      ->run(engine::forever(engine::sequence(engine::fadeTo(100, .5f, breath), engine::fadeTo(255, .5f, breath))));

  constexpr std::array continents{"North America", "Europe", "Asia", "South America", "Africa", "Oceania"};
  for (size_t i = 0; i < continents.size(); ++i) addContinent(int(i), continents[i]);
}

// The texts stay where they are while the flags are pulled down.
void PopupSelectCountry::step(float) { textContainer->pos({0, std::max(0.f, list_->minY - list_->content->pos().y)}); }

void PopupSelectCountry::addContinent(int index, const std::string& name) {
  const Vec2 at{float(index % 3 - 1) * .315_h, .05_h - float(index / 3) * .245_h};
  auto* button = addButton(content(), {.at = at, .height = 55_u}, "popup/selectCountry/" + stringReplace(name, " ", "") + ".png",
                           [this, name] { startTransition(name); });
  button->extraHitNode = addText(button->holder, {.at = {0, -35_u}}, tr(name), look(11_u).within(92_u));
  continentButtons.push_back(button);
}

void PopupSelectCountry::startTransition(const std::string& continentName) {
  for (ButtonImage* button : std::exchange(continentButtons, {})) {
    button->disable();
    setCascadeOpacityWithAction(button, 0, .1f);
    button->run(engine::sequence(engine::scaleTo(0, .1f, engine::ease::out(2)), engine::removeSelf()));
  }
  engine::after(alive, .1f, [this, continentName] { showFlags(continentName); });
}

void PopupSelectCountry::showFlags(const std::string& continentName) {
  flagsShown = true;
  closeButton->visible(true);
  list_->enableScrolling();
  Node* line = nullptr;
  for (int i = 0; const Country& country : countriesOf(continentName)) {
    if (i % flagsInLine == 0) line = list_->addRow(.22_h);
    addFlag(line, i++, country);
  }
}

void PopupSelectCountry::addFlag(Node* line, int index, const Country& country) {
  auto* button = addButton(line, {.at = {(float(index % flagsInLine) - 2.5f) * .17_h, 6_u}, .height = 50_u},
                           "popup/selectCountry/countryBorder.png", [this, country] { askToConfirm(country); });
  const std::string flag = "flags/" + toLower(country.code) + ".png";
  button->holder->add<Sprite>({.at = {0, .0035_h}, .z = -10, .height = 30_u}, engine::findFile(flag).empty() ? "flags/unknown.png" : flag);
  TextStyle nameLook = look(10_u, ink::white, "").within(50_u);
  if (country.native.find(' ') != std::string::npos) {  // a long name shrinks less in two lines
    nameLook = look(10_u, ink::white, "").boxed({52_u, 24_u}, engine::Align::Center, engine::Align::Start);
    nameLook.shrink = true;
  }
  addText(button->holder, {.at = {0, -21_u}, .anchor = engine::corner::top}, country.native, nameLook);

  constexpr int flagsInView = 3 * flagsInLine;  // actions of rows out of view are paused, so the others would grow only when scrolled to
  if (index >= flagsInView) return;
  button->scale(0);
  button->run(engine::sequence(engine::delay(.015f * float(index)), engine::scaleTo(1, .1f, engine::ease::out(2))));
}

void PopupSelectCountry::askToConfirm(const Country& country) {
  auto* question = (new PopupConfirm)->setUp();
  question->setCountryTitle(country.native);
  question->setMessage(countryAdvice() + " " + tr("Are you sure?"));
  question->onYes(engine::guard(alive, [this, code = country.code](PopupConfirm*) {
    engine::fire(selectCallback, code);
    close();
  }));
  question->openAndForget();
}

void PopupSelectCountry::goBack() {
  close();
  if (flagsShown) openPopup<PopupSelectCountry>(closable, selectCallback);
}
