#include "tour/Screens.h"

#include <cxxabi.h>
#include <dlfcn.h>
#include <link.h>

#include <algorithm>
#include <fstream>
#include <sstream>

#include "Shell.h"
#include "Sight.h"
#include "core/Page.h"
#include "tour/route/Stops.h"
#include "ui/popups/PopupBase.h"

namespace screens {
namespace {

namespace fs = std::filesystem;

const link_map& library() { return *static_cast<link_map*>(dlopen("libbrisko.so", RTLD_LAZY | RTLD_NOLOAD)); }

std::vector<const std::type_info*> parentsOf(const std::type_info& type) {
  std::vector<const std::type_info*> parents;
  if (const auto* child = dynamic_cast<const abi::__si_class_type_info*>(&type)) parents.push_back(child->__base_type);
  if (const auto* child = dynamic_cast<const abi::__vmi_class_type_info*>(&type))
    for (unsigned i = 0; i < child->__base_count; ++i) parents.push_back(child->__base_info[i].__base_type);
  return parents;
}

bool isScreen(const std::type_info& type) {
  return type == typeid(Page) || type == typeid(PopupBase) ||
         std::ranges::any_of(parentsOf(type), [](const std::type_info* parent) { return isScreen(*parent); });
}

// All screens of the game, without the base classes of others.
Names ofTheGame() {
  std::istringstream symbols(run(std::string("nm --defined-only ") + library().l_name + " | grep ' _ZTI[^$]*$'").said);
  Names all;
  Names parents;
  std::string kind;
  std::string symbol;
  for (size_t address = 0; symbols >> std::hex >> address >> kind >> symbol;) {
    const auto& type = *reinterpret_cast<const std::type_info*>(library().l_addr + address);
    if (!isScreen(type)) continue;
    all.insert(sight::readable(type.name()));
    for (const std::type_info* parent : parentsOf(type)) parents.insert(sight::readable(parent->name()));
  }
  for (const std::string& parent : parents) all.erase(parent);
  return all;
}

}  // namespace

Names open() {
  const std::vector<std::string> path = sight::screens();
  Names names(path.begin() + 1, path.end());
  names.insert(sight::readable(typeid(*engine::page()).name()));  // the page's class, because the path has the name that opens it
  return names;
}

Names neverShown(const fs::path& folder, const std::string& leg, const Names& shown) {
  const auto listOf = [&](const std::string& name) { return folder / (name + ".txt"); };
  fs::create_directories(folder);
  const fs::path part = listOf(leg + "-part");
  std::ofstream list(part);
  for (const std::string& name : shown) list << name << "\n";
  list.close();
  fs::rename(part, listOf(leg));  // another leg may be reading

  const auto built = std::max(fs::last_write_time(library().l_name), fs::last_write_time("/proc/self/exe"));
  Names missing = ofTheGame();
  for (const tour::Leg& each : tour::legs()) {
    if (!fs::exists(listOf(each.name)) || fs::last_write_time(listOf(each.name)) < built) return {};
    std::ifstream names(listOf(each.name));
    for (std::string name; names >> name;) missing.erase(name);
  }
  return missing;
}

}  // namespace screens
