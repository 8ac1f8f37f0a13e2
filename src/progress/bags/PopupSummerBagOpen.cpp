// The opening of a bought surprise bag, which holds one thing to wear.
#include "Api.h"
#include "BagReveal.h"
#include "core/AudioManager.h"
#include "core/Delegate.h"
#include "engine/App.h"
#include "progress/prizes/Ceremony.h"
#include "scenes/home/Api.h"
#include "store/seasonal/Api.h"
#include "ui/Make.h"

using namespace engine;

namespace {

class PopupSummerBagOpen : public BagReveal {
 public:
  void setUp(Prize item) {
    static Weak<Popup> current;
    if (current) current->close();
    current = popup;
    prizes = {std::move(item)};
    popup->onDestroy([](Popup*) { resumeMenuMusic(); });
  }

 private:
  ButtonImage* addBag() override {
    sack_ =
        addButton(content(), {.at = {0, -.24_h}, .z = 1, .height = .28_h, .name = "bagToOpen"}, "popup/specialbundle/bag-closed.png", {});
    return sack_;
  }

  void showBagOpen() override { sack_->setTexture("popup/specialbundle/bag-opened.png"); }

  Sprite* bagImage() const override { return sack_->image; }

  Item newItem(Node* holder, size_t) override {
    sound("bonusRise3.wav");
    Sprite* glow = holder->add<Sprite>({.height = .35_h}, "popup/searchmatch/goldFlash.png");
    glow->opacity(0);
    glow->run(fadeTo(255, .15f));
    addPrizePicture(holder, {}, prizes[0], .26_h);
    holder->run(together(scaleTo(1.4f, .15f), moveTo({0, .2_h}, .15f, ease::in(2.5f))));
    return {holder, GameManager::CosmeticReward};
  }

  void itemArrived() override {
    ModesScene::addNewItemBadgeToStore();
    after(page()->alive, .3f, [] {
      if (PopupSummerOffer::initialize())
        openPopup<PopupSummerOffer>();
      else
        delegate()->page("Modes");
    });
  }

  ButtonImage* sack_ = nullptr;
};

}  // namespace

void openSummerBag(std::string kind, int id) { openPopup<PopupSummerBagOpen>(Prize{std::move(kind), id}); }
