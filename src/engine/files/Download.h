#pragma once

#include <string>

#include "engine/Http.h"

namespace engine {

// Waits for the answer, on any thread but the main one. `authorities`: a file of those to trust in place of the system's.
HttpReply download(const std::string& url, const std::string& authorities = {});

}  // namespace engine
