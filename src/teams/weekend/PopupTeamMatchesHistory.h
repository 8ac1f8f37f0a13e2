// A team's past matches. No server lists them yet, so nothing opens it, and it waits until somebody fills its `list`.
#pragma once

#include "core/FPlayerStyle.h"
#include "ui/lists/PagedList.h"
#include "ui/popups/PopupBase.h"

struct TeamMatchDetail {
  struct Side {
    std::string userId{};
    std::string name{};
    std::string score{};
    FPlayerStyle style{};
  };
  int index = 0;
  Side first{};
  Side second{};
};
using LastTeamMatches = PageOf<TeamMatchDetail>;

class TeamMatchesScrollNode : public PagedList<TeamMatchDetail> {
 public:
  using PageSource = std::function<void(int page, std::function<void(LastTeamMatches)> done)>;
  void getPage(PageSource source) { source_ = std::move(source); }
  void addItems(LastTeamMatches firstPage);

  bool realStyles = true;  // or made-up ones

 private:
  Node* row(Node* in, const TeamMatchDetail& match, bool own) override;
  void fetch(int page, std::function<void(LastTeamMatches)> done) override { engine::fire(source_, page, std::move(done)); }

  PageSource source_;
};

class PopupTeamMatchesHistory : public OnlyPopup<PopupTeamMatchesHistory> {
 public:
  TeamMatchesScrollNode* list = nullptr;

 protected:
  void build() override;
};
