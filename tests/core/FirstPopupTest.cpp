// The first popup that ARCHITECTURE.md shows, so that it stays true: tools/documents.sh compares them line by line.
#include "Visit.h"
#include "core/Ask.h"
#include "core/AudioManager.h"
#include "ui/Make.h"
#include "ui/popups/Dialogs.h"

namespace command {
constexpr int hello = 7799;
}

namespace {

class PopupHello : public PopupBase {
  void build() override {
    list_ = addList(listFrame(this, tr("Players")));
    list_->showLoading();
    ask(alive, command::hello, {}, [this](const Reply& reply) {
      list_->hideLoading();
      if (refused(reply, tr("Players"))) return close();  // says why
      for (const Json& name : reply.result.array("names")) addPlayer(name.text(""));
    });
  }
  void addPlayer(std::string name) {
    Node* row = list_->addRow(36_u);
    Label* label = addText(row, {.at = {-60_u, 0}}, std::move(name), look(16_u, ink::gold));
    addButton(row, {.at = {80_u, 0}, .height = 28_u}, "button/green-150x50.png", tr("Hello"), [label] {
      sound("correct.wav");
      label->run(engine::scaleTo(1.5f, .3f));
    });
  }
  CustomScrollNode* list_ = nullptr;
};

void openHello() { openPopup<PopupHello>(); }

struct FirstPopup : Visit {
  FirstPopup() {
    server.answer(command::hello, [](const Json&) {
      return Body{{"status", "ok"}, {"result", Body{{"names", std::vector<std::string>{"ada", "bob"}}}}}.text();
    });
  }
};

TEST_F(FirstPopup, GreetsWhoIsOnline) {
  openHello();
  ASSERT_TRUE(sees("bob"));
  tap("Hello");  // waits until it stands and can be reached
  EXPECT_EQ(played().back(), "audio/correct.wav");
}

TEST_F(FirstPopup, SaysWhyItClosed) {
  server.refuse(command::hello, "Not now");
  openHello();
  dismiss("Not now");
  EXPECT_EQ(popups(), 0u);
}

}  // namespace
