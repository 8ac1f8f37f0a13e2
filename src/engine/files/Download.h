#pragma once

#include <string>

#include "engine/Http.h"

namespace engine {

// Waits for the answer, so never call it on the main thread. `authorities`: a file of certificate authorities to trust instead of the
// system's.
HttpReply download(const std::string& url, const std::string& authorities = {});

}  // namespace engine
