// One operation that a screen has asked `TeamManager` for. It may take several requests, and the overlay stays until the last has ended.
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
  // Both close the overlay, and return whether the asker still exists. If the player has waited for a reply that isn't ok, the second also
  // shows an alert.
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
