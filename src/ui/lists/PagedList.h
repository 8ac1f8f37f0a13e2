// A list of any length that costs as much as a short one: only rows near the view exist, and pages are fetched as they come near.
#pragma once

#include <algorithm>
#include <deque>

#include "CustomScrollNode.h"
#include "PageOf.h"
#include "engine/Clock.h"

// The part that doesn't depend on the type of record. Row 0 is the first of the page that was opened; those above have negative numbers.
class PagedRows : public CustomScrollNode {
 public:
  float rowStep = 33_u + .007_h;
  bool unfolds = true;  // the first rows open one after another

 protected:
  void begin(int count, int page, int pages, int ownRow);  // `ownRow` -1: none
  void pageCame(int page, int count, int pages);
  void pageFailed();
  int firstKnown() const { return firstKnown_; }
  void update(float dt) override;

  Alive filling = Alive::under(alive);  // ends when the list is opened anew

 private:
  virtual Node* makeRow(Node* in, int index) = 0;
  virtual void askPage(int page, bool below) = 0;
  Node* placeRow(int index);
  int rowAt(float y) const;
  void setLimits();
  void moveWindow();
  void askIfShort();

  std::deque<Node*> window_;
  int firstShown_ = 0;
  int firstKnown_ = 0, endKnown_ = 0;
  int topPage_ = 1;
  int bottomPage_ = 1;
  int pages_ = 0;
  bool asking_ = false;
  engine::Backoff pauses_;
};

// Override `row`, and `fetch` for more than one page; make it with `addList<Yours>(frame)`, set `rowStep`, and `open` it.
template <class R>
class PagedList : public PagedRows {
 public:
  void open(PageOf<R> first) {  // call it again to replace all records
    records_.assign(first.rows.begin(), first.rows.end());
    const auto found = std::ranges::find_if(records_, [this](const R& record) { return own(record); });
    begin(int(records_.size()), first.page, first.pages, found == records_.end() ? -1 : int(found - records_.begin()));
  }
  const std::deque<R>& records() const { return records_; }

 protected:
  virtual Node* row(Node* in, const R& record, bool own) = 0;  // builds the row in `in`, whose origin is the middle of its place
  virtual bool own(const R&) const { return false; }
  virtual bool same(const R&, const R&) const { return false; }  // so that nobody shows twice if a ranking changes between two pages
  // Must call `done`, with `ok` false after a failure. A list of one page needn't override it.
  virtual void fetch(int /*page*/, std::function<void(PageOf<R>)> done) { done({.ok = false}); }

 private:
  Node* makeRow(Node* in, int index) final {
    const R& record = records_[size_t(index - firstKnown())];
    return row(in, record, own(record));
  }
  void askPage(int page, bool below) final {
    fetch(page, engine::guard(filling, [this, page, below](PageOf<R> got) {
            if (!got.ok) return pageFailed();
            const int pages = got.rows.empty() && below ? page : got.pages;  // an empty page is the last, whatever the server says
            std::erase_if(got.rows, [this](const R& record) { return known(record); });
            records_.insert(below ? records_.end() : records_.begin(), got.rows.begin(), got.rows.end());
            pageCame(page, int(got.rows.size()), pages);
          }));
  }
  bool known(const R& record) const {
    return std::ranges::any_of(records_, [&](const R& other) { return same(record, other); });
  }

  std::deque<R> records_;
};
