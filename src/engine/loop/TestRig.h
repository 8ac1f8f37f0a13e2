#pragma once

#include <functional>
#include <string>
#include <vector>

#include "engine/Life.h"

// Where a test takes the place of the outside world. The desktop leaves all this alone.
namespace engine {

void testClock(double epoch);  // from now on time stands still
void passTime(double s);
Signal<>& beforeTestFrame();

void afterTestFrames(std::function<void()> fn);  // for benchmarks that look at each frame; an empty one ends it

void testSound();  // no device: each sound takes its own length, in test time
const std::vector<std::string>& soundsPlayed();

void testWeb(std::function<struct HttpReply(const std::string& url)> answer);

void saveFolder(std::string folder);  // "" = the user's own
void closeStore();                    // flushed, to be opened anew

}  // namespace engine
