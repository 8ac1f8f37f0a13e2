// For tests of what is started from a shell.
#pragma once

#include <array>
#include <cstdio>
#include <string>

struct Answer {
  int status;
  std::string said;
};

inline Answer run(const std::string& command) {
  Answer answer{0, ""};
  FILE* pipe = popen(("(" + command + ") 2>&1").c_str(), "r");
  std::array<char, 512> part;
  while (fgets(part.data(), part.size(), pipe)) answer.said += part.data();
  answer.status = pclose(pipe);
  return answer;
}
