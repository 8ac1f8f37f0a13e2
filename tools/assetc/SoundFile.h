#pragma once
#include <string>

#include "Samples.h"

std::string wav(const std::vector<Samples>& channels);
std::string ogg(const std::vector<Samples>& channels);  // for long sounds: a tenth of the size
std::vector<Samples> readSound(std::string bytes);      // both
