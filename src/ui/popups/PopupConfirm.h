#pragma once

#include "PopupBase.h"

// A yes-or-no question. Every way out but Yes runs the no callback, once.
class PopupConfirm : public PopupBase {
 public:
  using Answer = std::function<void(PopupConfirm*)>;
  PopupConfirm* setUp();
  void setTitle(std::string text) { title = std::move(text); }
  void setMessage(std::string text) { message = std::move(text); }
  void setCountryTitle(std::string text);
  void onYes(Answer fn) { yes_ = std::move(fn); }
  void onNo(Answer fn) { no_ = std::move(fn); }

  bool goldTitle = false, diamondTitle = false;  // a coin or diamond beside the title
  bool teamStyle = false;
  bool systemFontTitle = false;
  int diamondPrice = -1, goldPrice = -1;  // on the Yes button; diamonds win
  std::string title, message;

 protected:
  void build() override;
  void closed() override;

 private:
  void addYes();
  void answerNo();
  Answer yes_, no_;
  bool answered_ = false;  // since it was opened
};
