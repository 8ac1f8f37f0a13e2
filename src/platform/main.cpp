#include "Activity.h"
#include "engine/App.h"
#include "engine/Label.h"

namespace {

struct Greeting : engine::App {
  bool onStart() override {
    auto page = engine::make<engine::Node>();
    page->add<engine::Label>({.at = engine::frame() / 2}, "Online Brisko", engine::TextStyle{.size = engine::frame().y / 8});
    engine::showPage(page);
    return true;
  }
};

}  // namespace

int main(int argc, char** argv) {
  platform::answerAsDesktop();
  int status;
  {
    Greeting app;
    status = engine::run(app, argc, argv);
  }  // which ends its session with the server
  engine::quit(status);
}
