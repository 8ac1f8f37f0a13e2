// One operation of the manager on behalf of an asker. It may take several requests; the overlay stays over all of them.
#pragma once

#include <memory>
#include <optional>

#include "TeamManager.h"
#include "core/Ask.h"
#include "core/Busy.h"

class Errand {
 public:
  explicit Errand(const TeamAsker& asker) : asker_(asker), overlay_(std::make_shared<std::optional<Busy>>()) {
    if (asker.waits) overlay_->emplace();
  }
  // Both take the overlay down, and tell whether the asker is still there. The second says why, if he has waited for nothing.
  bool end() const {
    overlay_->reset();
    return bool(asker_.owner);
  }
  bool end(const Reply& reply) const {
    if (!end()) return false;
    if (asker_.waits) refused(reply, tr("Info"));
    return true;
  }

 private:
  TeamAsker asker_;
  std::shared_ptr<std::optional<Busy>> overlay_;
};
