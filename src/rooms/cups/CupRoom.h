// A cup's card in the list: its name, reward and length, and how far the player has come.
#pragma once

#include "core/Words.h"

class CupRoom : public Node {
 public:
  explicit CupRoom(int cup);
  void convertStatus(bool continuing);
  void cupCompleted();

 private:
  void addFace(int cup);
  Node* newStatus(const char* plate);  // in place of the last one
  void showEntrance();

  Node* status_ = nullptr;
  int entrance_ = 0;
};
