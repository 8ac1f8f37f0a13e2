#include "PopupServerList.h"

#include <algorithm>

#include "PopupServerAddress.h"
#include "engine/Clock.h"
#include "ui/ClipShape.h"
#include "ui/Make.h"
#include "ui/popups/Dialogs.h"

using namespace engine;

PopupServerList* PopupServerList::setUp() {
  popup->closableByBackKey = false;
  popup->hasOverlay = false;  // players see this first, so don't darken the title's picture behind it
  return this;
}

void PopupServerList::build() {
  const float width = dialogBody(this, tr("Servers"), {.panel = "popup/com/bg-new-title2.png"}).panel->box().w;
  content()->scale(getSceneScale() * 1.2f);
  buildTable(.86f * width);
  auto button = [&](float x, const char* picture, std::string words, Fn tap) {
    auto* b = addButton(content(), {.at = {x * width, -.3_h}, .height = .13_h}, picture, std::move(words), std::move(tap));
    b->labelFitH(.042_h);
  };
  button(-.22f, "button/blue-150x50.png", tr("IP:Port"), [this] {
    auto* address = new PopupServerAddress;
    address->onConnect(guard(alive, [this](const std::string& host, int port) { choose(host, port); }));
    address->openAndForget();
  });
  button(.22f, "button/green-150x50.png", tr("Play Offline"), [this] { leave(offline_); });

  refresh();
  after(alive, .5f, [this] { refresh(); });
  every(alive, 3, [this] { refresh(); });
}

void PopupServerList::buildTable(float width) {
  rowWidth_ = width;
  rowHeight_ = .08_h;
  rows_.clear();
  const TextStyle style = look(.04_h);
  Label* headers[] = {addText(content(), {.at = {-rowWidth_ / 2 + .02_h, .165_h}, .anchor = corner::left}, tr("Server"), style),
                      addText(content(), {.at = {.16f * rowWidth_, .165_h}}, tr("Players"), style),
                      addText(content(), {.at = {.31f * rowWidth_, .165_h}}, tr("Ping"), style)};
  // The centres of the last two headers are .15 of the row's width apart. If they are too wide for that, all headers become smaller.
  const float wide = (headers[1]->size().x + headers[2]->size().x) / 2, room = .125f * rowWidth_;
  for (Label* header : headers) header->fontSize(.04_h * std::min(1.f, room / wide));

  list_ = content()->add<CustomScrollNode>({.at = {0, -.04_h}})->init(clipShape(rowWidth_, .34_h));
  list_->setPriority(popup->priorityForElements());
  status_ = addText(content(), {.at = list_->pos()}, "", look(.045_h).boxed({.8f * rowWidth_, 0}));
}

void PopupServerList::choose(const std::string& host, int port) {
  leave([chosen = chosen_, host, port] { fire(chosen, host, port); });
}

void PopupServerList::leave(Fn then) {
  if (std::exchange(left_, true)) return;
  ServerBrowser::getInstance()->stop();
  close();
  fire(then);
}

void PopupServerList::refresh() {
  const auto servers = ServerBrowser::getInstance()->servers();
  if (!std::ranges::equal(rows_, servers, {}, &Row::address, &ServerBrowser::Server::address)) buildRows(servers);
  for (size_t i = 0; i < rows_.size(); ++i) write(rows_[i], servers[i]);
  if (!servers.empty()) return status_->text("");
  status_->text(ServerBrowser::getInstance()->masterAnswered() ? tr("No servers found") : tr("Could not connect to the master server"));
}

void PopupServerList::buildRows(const std::vector<ServerBrowser::Server>& servers) {
  const float scrolled = list_->content->pos().y;
  list_->reset();
  rows_.clear();
  for (const auto& server : servers) rows_.push_back(addRow(server, int(rows_.size())));
  list_->calculateLimitsWithHeight(true, float(rows_.size()) * rowHeight_);
  list_->content->pos({0, std::clamp(scrolled, list_->minY, list_->maxY)});
}

PopupServerList::Row PopupServerList::addRow(const ServerBrowser::Server& server, int i) {
  auto* button = addButton(list_->content, {.at = {0, -(float(i) + .5f) * rowHeight_}, .width = rowWidth_, .height = .92f * rowHeight_},
                           "empty.png", [this, host = server.host, port = server.port] { choose(host, port); });
  button->image->tint({0, 0, 0});
  button->setOpacity(i % 2 ? 70 : 110);
  Node* on = button->holder;
  const float right = rowWidth_ / 2;
  auto* arrow = on->add<Sprite>({.height = .8f * rowHeight_}, "button/enter.png");
  arrow->pos({right - .7f * arrow->box().w, 0});
  TextStyle name = look(.042_h).within(.52f * rowWidth_);
  name.font = "riffic-bold.ttf";  // names come in any letters
  return {server.address, addText(on, {.at = {-right + .02_h, 0}, .anchor = corner::left}, "", name),
          addText(on, {.at = {.16f * rowWidth_, 0}}, "", look(.042_h)), addText(on, {.at = {.31f * rowWidth_, 0}}, "", look(.042_h))};
}

void PopupServerList::write(const Row& row, const ServerBrowser::Server& server) const {
  constexpr Color unknown{170, 170, 170}, quick{120, 230, 90};
  const bool named = !server.name.empty(), answers = server.ping >= 0;
  row.name->text(named ? server.name : server.address);
  row.players->text(named ? to_string(server.players) : "-");
  row.ping->text(answers ? to_string(server.ping) : "-");
  row.ping->tint(answers ? pingColor(server.ping, quick) : unknown);
}
