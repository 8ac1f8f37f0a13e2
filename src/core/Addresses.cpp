#include "Addresses.h"

#include "Json.h"
#include "engine/Files.h"

std::string webAddress(const std::string& page) { return Json::parse(engine::readFile("legal.json")).text(page); }
