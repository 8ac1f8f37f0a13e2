// The whole live list, from which the player joins a room or watches a match.
#pragma once

#include "LiveList.h"
#include "ui/popups/PopupBase.h"

class CustomScrollNode;

class PopupLiveMatches : public PopupBase {
 private:
  void build() override;
  void addList(Vec2 panel);
  void show(const LiveList& live);
  void addRow(int index, std::function<void(Node* row, Vec2 size)> fill);
  void join(int64_t id, bool locked);

  CustomScrollNode* list = nullptr;
  Label* headerLabel = nullptr;
};
