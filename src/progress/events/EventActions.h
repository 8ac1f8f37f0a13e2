// What each of the server's words for an event means: its kind, and where its button leads.
#pragma once

#include <optional>

#include "Api.h"

struct EventAction {
  EventManager::EventType type;
  const char* buttonText;  // English
  Fn action;
};

std::optional<EventAction> eventActionOf(const Json& event);  // nothing for a word that this version does not know
