#pragma once

#include <string>

#include "Page.h"

// A page that only says where one is, with the way out: for those whose screens are still to come.
class PlainPage : public Page {
 public:
  explicit PlainPage(std::string title) : title_(std::move(title)) {}

 protected:
  void build() override;
  void onBack() override;

 private:
  std::string title_;
};
