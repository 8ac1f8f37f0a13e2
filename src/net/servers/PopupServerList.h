#pragma once

#include <functional>
#include <string>
#include <vector>

#include "ServerBrowser.h"
#include "ui/lists/CustomScrollNode.h"
#include "ui/popups/PopupBase.h"

// The game servers that the browser finds, kept up to date; or an address of one's own, or offline play.
class PopupServerList : public PopupBase {
 public:
  PopupServerList* setUp();
  void onChoose(std::function<void(const std::string& host, int port)> fn) { chosen_ = std::move(fn); }
  void onOffline(Fn fn) { offline_ = std::move(fn); }
  void choose(const std::string& host, int port);
  void refresh();

 protected:
  void build() override;

 private:
  struct Row {
    std::string address;
    Label *name, *players, *ping;
  };
  void buildTable(float width);
  void buildRows(const std::vector<ServerBrowser::Server>& servers);
  Row addRow(const ServerBrowser::Server& server, int i);
  void write(const Row& row, const ServerBrowser::Server& server) const;
  void leave(Fn then);

  std::function<void(const std::string&, int)> chosen_;
  Fn offline_;
  CustomScrollNode* list_ = nullptr;
  Label* status_ = nullptr;
  std::vector<Row> rows_;
  float rowWidth_ = 0, rowHeight_ = 0;
  bool left_ = false;  // the first choice counts
};
