// Every widget and dialog in its states, in each shape of frame and several languages. Looks whether all words stay
// where they belong; PICTURES=folder in the environment keeps the pictures.
#include "Stage.h"
#include "core/Busy.h"
#include "core/Delegate.h"
#include "ui/CurrencyBar.h"
#include "ui/LabelMarqueeNode.h"
#include "ui/LightedSprite.h"
#include "ui/Make.h"
#include "ui/ParallaxBackground.h"
#include "ui/fields/GenericTextField.h"
#include "ui/fields/MyTextField.h"
#include "ui/lists/SliderBar.h"
#include "ui/popups/Dialogs.h"
#include "ui/popups/PopupInfo.h"
#include "ui/popups/PopupManager.h"
#include "ui/popups/PopupTextInput.h"
#include "ui/popups/PopupWait.h"
#include "ui/popups/PopupWebView.h"

namespace {

struct Look {
  const char *shape, *language;
  Vec2 size;
};
void PrintTo(const Look& look, std::ostream* out) { *out << look.language << look.shape; }

std::vector<Look> looks() {
  std::vector<Look> all;
  for (const char* language : {"en", "de", "ru", "ar"})
    for (Look shape : {Look{"20x9", "", {1600, 720}}, {"16x9", "", {1280, 720}}, {"4x3", "", {960, 720}}})
      all.push_back({shape.shape, language, shape.size});
  return all;
}

template <class F>
void eachShown(Node* n, const F& visit) {
  if (!n->visible()) return;
  visit(n);
  for (Node* child : n->children()) eachShown(child, visit);
}

Rect onScreen(const Node& n, Rect box) {
  const Vec2 low = n.parent()->toScreen({box.x, box.y}), high = n.parent()->toScreen({box.right(), box.top()});
  return {low.x, low.y, high.x - low.x, high.y - low.y};
}
Rect onScreen(const Node& n) { return onScreen(n, n.box()); }

// Without the room that a message leaves above and below its lines.
Rect linesOnScreen(const Label& label) {
  const Rect box = label.box();
  const float room = label.style().box.y;
  const float filled = room > 0 ? box.h * float(label.lines()) * label.lineHeight() / room : box.h;
  return onScreen(label, {box.x, box.y + (box.h - filled) / 2, box.w, filled});
}

bool within(Rect inner, Rect outer) {
  return inner.x >= outer.x - 1 && inner.y >= outer.y - 1 && inner.right() <= outer.right() + 1 && inner.top() <= outer.top() + 1;
}

struct Gallery : Stage, testing::WithParamInterface<Look> {
  Gallery() : Stage({.size = GetParam().size, .language = GetParam().language}) {
    content()->add<ParallaxBackground>()->setup("page/splash/bgBlue.jpg");
  }

  void keep(const std::string& name, int frames = 20) {
    t.step(frames);
    checkWords(name);
    t.keepPicture(std::string(GetParam().language) + "-" + GetParam().shape + "-" + name);
  }

  void checkWords(const std::string& name) {
    eachShown(&page(), [&](Node* n) {
      auto* label = dynamic_cast<Label*>(n);
      if (!label || label->text().empty() || delegate()->keyboardOpen) return;
      EXPECT_TRUE(hasItsPlace(*label)) << name << ": " << label->text();
      EXPECT_FALSE(liesUnderAButton(*label)) << name << ": " << label->text();
    });
  }

  static bool hasItsPlace(const Label& label) {
    const float room = label.style().box.y;
    if (room > 0 && float(label.lines()) * label.lineHeight() > room + 1) return false;
    for (const Node* above = label.parent(); above; above = above->parent()) {
      if (dynamic_cast<const Clip*>(above) || dynamic_cast<const LabelMarqueeNode*>(above)) return true;
      if (dynamic_cast<const ButtonImage*>(above) && !within(onScreen(label), onScreen(*above))) return false;
    }
    return within(onScreen(label), {0, 0, 1_w, 1_h});
  }

  static bool liesUnderAButton(const Label& label) {
    bool hidden = false;
    const Rect words = linesOnScreen(label);
    eachShown(label.parent(), [&](Node* n) {
      if (!dynamic_cast<ButtonImage*>(n)) return;
      const Rect button = onScreen(*n);
      hidden |= words.right() > button.x && words.x < button.right() && words.top() > button.y && words.y < button.top();
    });
    return hidden;
  }

  template <class P>
  void show(const std::string& name, P* popup) {
    popup->openAndForget();
    keep(name);
    popup->close();
    t.step();
  }
  MyTextField* field(Vec2 at, std::string hint, std::string text = "") {
    auto* f = content()->add<MyTextField>({.at = at});
    f->asciiFilter = false;
    f->setFormSize(150_u, 28_u);
    f->input->setPlaceHolder(std::move(hint));
    f->input->setString(std::move(text));
    f->updateCursor();
    return f;
  }
};

std::string longText() {
  return tr(
      "We are working for a better gameplay experience. Please try again in a short while. You can continue playing offline during "
      "this period.");
}

TEST_P(Gallery, Widgets) {
  const float left = -.5_w + 95_u;
  field({left, 135_u}, tr("Username"));
  field({left, 102_u}, "", "Ağaçkakan Дуга");
  field({left, 69_u}, "", "secret")->input->setSecureTextEntry(true);
  field({left, 36_u}, "", "Goalkeeper")->makeGreen();
  auto* flashing = field({left, 3_u}, tr("Username"));
  flashing->enableFlash();
  auto* hint = addText(content(), {.at = {left, -30_u}}, tr("Server"), look(16_u));
  content()->add<GenericTextField>()->init(hint)->clear();

  for (auto [i, picture] : {std::pair{0, "button/green-150x50.png"}, {1, "button/orange-150x50.png"}, {2, "button/blue-150x50.png"}})
    addButton(content(), {.at = {20_u, 130_u - 40_u * float(i)}, .height = 34_u}, picture, tr(i ? "Try Again" : "Play Offline"), nullptr);
  auto* held = addButton(content(), {.at = {20_u, 5_u}, .height = 34_u}, "button/green-150x50.png", tr("Okay"), nullptr);
  addButton(content(), {.at = {0, -40_u}, .height = 34_u}, "button/close.png", nullptr);
  addInfoButton(content(), {40_u, -40_u}, Stored<bool>("galleryInfo"), "", "");
  t.press(held);

  for (auto type : {CurrencyBar::Gold, CurrencyBar::Diamond, CurrencyBar::Fans})
    content()
        ->add<CurrencyBar>({.at = {.5_w - 55_u, 135_u - 34_u * float(type)}})
        ->setup(28_u, type)
        ->button->setText(intFormat(type ? 7 : 1234567));
  content()->add<SliderBar>({.at = {.5_w - 60_u, 20_u}}, 85_u, 8_u)->setValue(.6f);
  content()->add<SliderBar>({.at = {.5_w - 60_u, -10_u}}, 85_u, 8_u);
  content()->add<LightedSprite>({.at = {.5_w - 60_u, -50_u}, .height = 40_u}, "popup/gameend/2x.png");
  content()->add<LabelMarqueeNode>({.at = {0, -.5_h}})->init({.stripColor = {0, 0, 0}, .text = longText(), .height = 22_u});
  content()->add<LabelMarqueeNode>({.at = {0, -.5_h + 30_u}})->init({.stripColor = {160, 30, 30}, .text = tr("Okay"), .height = 30_u});
  keep("widgets", 150);
}

TEST_P(Gallery, Alerts) {
  auto* alert = (new DialogSimpleAlert)->setUp();
  alert->setTitle(tr("Unable To Get Game Information"));
  alert->setMessage(tr("Auto login failed. Please make sure that your login information is correct."));
  show("alert", alert);

  auto* blue = (new DialogSimpleAlert)->setUp();
  blue->blueStyle = true;
  blue->setTitle(tr("Server Maintenance"));
  blue->setMessage(longText() + " " + longText() + " " + longText());
  show("alert-blue", blue);

  auto* info = (new PopupInfo)->setUp();
  info->setTitle(tr("Server Maintenance"));
  info->setMessage(longText() + " " + longText() + " " + longText());
  show("info", info);

  auto* wait = (new PopupWait)->setUp();
  wait->setTitle(tr("Connecting To The Server"));
  wait->setMessage(tr("Connection with the server could not be established."));
  show("wait", wait);

  Busy busy;
  keep("loading");
}

TEST_P(Gallery, Confirmations) {
  struct Case {
    const char* name;
    const char *title, *message;
    int diamonds = -1, gold = -1;
    bool team = false, goldTitle = false, country = false;
  };
  const char *offer = "Would you like to check this week's items at discount?",
             *match = "%s wants to play a match with you, do you want to play?";
  for (const Case& c : {Case{"confirm", "Exit Game", "Do you want to exit the game?"},
                        {"confirm-gold", "Match Request", match, -1, 1250000},
                        {"confirm-diamond", "Update", offer, 50},
                        {"confirm-team", "Create", offer, 100, -1, true},
                        {"confirm-entrance", "Match Request", match, -1, -1, false, true},
                        {"confirm-country", "Côte d'Ivoire", offer, -1, -1, false, false, true}}) {
    auto* popup = (new PopupConfirm)->setUp();
    popup->setMessage(tr(c.message, "Goalkeeper"));
    c.country ? popup->setCountryTitle(c.title) : popup->setTitle(tr(c.title) + (c.goldTitle ? " : 25.000" : ""));
    popup->diamondPrice = c.diamonds;
    popup->goldPrice = c.gold;
    popup->teamStyle = c.team;
    popup->goldTitle = c.goldTitle;
    show(c.name, popup);
  }
}

TEST_P(Gallery, Lines) {
  auto* line = (new PopupTextInput)->setUp(tr("Password"), tr("This room has a password:"), tr("Join"), 16);
  show("line", line);
  line = (new PopupTextInput)->setUp(tr("Password"), tr("This room has a password:"), tr("Join"), 16);
  line->openAndForget();
  t.step(10);
  t.tap(engine::frame() / 2 - Vec2{0, 24_u});
  t.type("goal");
  keep("line-typing", 30);
  line->close();
  t.step(20);
  show("web", (new PopupWebView)->setUp(tr("Logged on Another Device"), "https://example.org/terms-of-service"));
}

TEST_P(Gallery, Frames) {
  struct Framed : PopupBase {
    void build() override {
      dialogBody(this, tr("A New Version Is Available"), {.closeButton = true});
      addMessage(content(), {}, tr("You need to update the game in order to continue playing."), .05_h, {290_u, 75_u});
      addOkButton(this);
    }
  };
  show("body", new Framed);

  struct Listed : PopupBase {
    void build() override {
      auto frame = listFrame(this, tr("No servers found"));
      const Rect panel = frame.panel->box();
      auto* list = addList(frame);
      for (int i = 0; i < 30; ++i) {
        Node* row = list->addRow(36_u);
        row->add<Sprite>({.width = panel.w * .93f, .height = 33_u}, "empty.png")->opacity(i % 2 ? 20 : 40);
        addText(row, {.at = {-panel.w * .42f, 0}, .anchor = engine::corner::left}, sformat("%d.  Goalkeeper", i + 1), look(15_u));
        addButton(row, {.at = {panel.w * .36f, 0}, .height = 26_u}, "button/green-150x50.png", tr("Add"), nullptr);
      }
    }
  };
  show("list", new Listed);
}

INSTANTIATE_TEST_SUITE_P(Looks, Gallery, testing::ValuesIn(looks()),
                         [](const auto& info) { return std::string(info.param.language) + info.param.shape; });

}  // namespace
