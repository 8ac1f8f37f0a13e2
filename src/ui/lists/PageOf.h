// One page of a long list that the server hands out in pages.
#pragma once

#include <vector>

template <class R>
struct PageOf {
  std::vector<R> rows{};
  int page = 1;
  int pages = 1;
  bool ok = true;
};
