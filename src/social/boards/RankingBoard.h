// The list of the season board and of the fan board: it opens at the top or at one player, and pages both ways.
#pragma once

#include "BoardRecords.h"
#include "ui/lists/PagedList.h"
#include "ui/popups/Dialogs.h"

struct RankingSource {
  int pageCommand = 0;
  int rankCommand = 0;
  RankedPlayer (*read)(const Json&) = nullptr;
  std::string season = "current";
};

class RankingBoard : public PagedList<RankedPlayer> {
 public:
  void start(RankingSource source, const std::string& focusUserId);  // without an id: at the top
  void searchName(const std::string& username);

  std::function<void(int players)> onCount;
  Fn onAnswered;  // the server has answered a search, whatever it found
  Fn onUnranked;  // the user has read that the wanted player has no rank; without this callback the list then shows the top

 private:
  Node* row(Node* in, const RankedPlayer& record, bool own) override;
  bool own(const RankedPlayer& record) const override;
  bool same(const RankedPlayer& a, const RankedPlayer& b) const override { return !a.player.id.empty() && a.player.id == b.player.id; }
  void fetch(int page, std::function<void(PageOf<RankedPlayer>)> done) override;

  void search(const char* key, const std::string& text, Fn unranked);
  void load(int page, std::string focus);
  Body pageBody(int page) const;
  PageOf<RankedPlayer> ranked(const Reply& reply, int page) const;

  RankingSource source_;
  std::string focusUser;  // an id or a name
  Alive searching_ = Alive::under(alive);
  Alive loading_ = Alive::under(alive);
};

// The frame of a list, with a band high enough for a title and the headings of the columns. Put things on it with z 95.
DialogFrame boardFrame(PopupBase* popup, std::string title);
void addBoardSearch(const DialogFrame& frame, RankingBoard* board);
Node* addPlayerHead(Node* in, const BoardPlayer& player, float height, Vec2 at, bool facesLeft = false);
