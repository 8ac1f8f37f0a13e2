#include "Drawing.h"

#include <algorithm>
#include <array>
#include <optional>
#include <span>
#include <sstream>
#include <stdexcept>
#include <tuple>
#include <utility>

#include "Text.h"

namespace {

constexpr std::array kEffects = {"outline", "lip", "bevel", "glow", "flat", "edge", "opacity"};

bool isEffect(std::string_view key) { return std::ranges::find(kEffects, key) != kEffects.end(); }

bool hasEffects(const Element& e) {
  return std::ranges::any_of(e.attributes, [](const auto& a) { return isEffect(a.first) && a.first != "opacity"; });
}

bool isGroup(const Element& e) {
  return e.name == "g" &&
         std::ranges::all_of(e.attributes, [](const auto& a) { return a.first == "if" || a.first == "id" || a.first == "reach"; });
}

struct Area {
  double x = 0, y = 0, width = 0, height = 0;
  double fit(double w, double h) const { return std::min(w / width, h / height); }
};

std::optional<Area> pictureArea(const Element& root) {
  Area area;
  std::istringstream box{std::string(root.get("viewBox"))};
  if (box >> area.x >> area.y >> area.width >> area.height) return area;
  return std::nullopt;
}

void resize(Effects& effects, double by) {
  for (double* length : {&effects.outline, &effects.lip, &effects.bevel, &effects.glow}) *length *= by;
}

std::string text(double value) {
  std::ostringstream out;
  out << value;
  return out.str();
}

}  // namespace

// Walks one drawing and collects its layers.
class Artist {
 public:
  Artist(Studio& studio, Drawing& out) : studio_(studio), out_(out) {}

  // The file's own picture area, if it has one, is fitted into the box; otherwise the drawing measures itself by w and h.
  void place(const std::string& source, Scope values, double w, double h, const std::string& where, double scale, const Effects& over) {
    const auto hash = source.find('#');
    const Element& root = studio_.file(source.substr(0, hash));
    const Element* part = hash == source.npos ? nullptr : root.find(source.substr(hash + 1));
    if (hash != source.npos && !part) throw std::runtime_error(source + ": no such part");
    std::string transform = where;
    if (const auto area = pictureArea(root)) {
      const double fit = area->fit(w, h);
      transform += " translate(" + text((w - area->width * fit) / 2) + " " + text((h - area->height * fit) / 2) + ") scale(" + text(fit) +
                   ") translate(" + text(-area->x) + " " + text(-area->y) + ")";
      scale *= fit;
      w = area->width, h = area->height;
    }
    values["w"] = text(w), values["h"] = text(h);
    for (auto& [key, value] : words(fill(root.get("defaults"), values))) values.try_emplace(key, value);
    const Frame outer = std::exchange(frame_, {transform, scale, over, ""});
    try {
      if (part)
        for (const auto& child : root.children)
          if (child.name == "let" || child.name == "defs") preparation(child, values);
      layers(part ? std::span(part, 1) : std::span(root.children), values);
    } catch (const std::runtime_error& e) {
      frame_ = outer;
      throw std::runtime_error(source + ": " + e.what());
    }
    frame_ = outer;
  }

 private:
  struct Frame {
    std::string transform;
    double scale = 1;
    Effects over;
    std::string defs;
  };

  // Effects apply to whole layers: below an element that has some, or within plain SVG, nothing may open a layer of its own.
  bool oneLayer() const { return frame_.over.any() || !prefix_.empty(); }

  void layers(std::span<const Element> elements, Scope values) {
    std::string plain;
    const auto flush = [&] {
      if (!plain.empty()) add(std::exchange(plain, {}), frame_.over);
    };
    for (const auto& child : elements) {
      if (!wanted(child, values)) continue;
      if (child.name == "let" || child.name == "defs") {
        preparation(child, values);
      } else if (isGroup(child) && !oneLayer()) {
        flush();
        layers(child.children, values);
      } else if (child.name == "for" && !oneLayer()) {
        flush();
        repeat(child, values, [&](const Scope& inner) { layers(child.children, inner); });
      } else if (child.name == "art" && !oneLayer()) {
        flush();
        art(child, values);
      } else if (hasEffects(child) && !oneLayer()) {
        flush();
        add(written(child, values), effects(child, values));
      } else {
        plain += written(child, values);
      }
    }
    flush();
  }

  void preparation(const Element& e, Scope& values) {
    if (e.name == "let")
      let(e, values);
    else
      frame_.defs += written(e, values);
  }

  void add(const std::string& content, Effects effects) {
    resize(effects, frame_.scale);
    const auto box = " width=\"" + text(out_.width) + "\" height=\"" + text(out_.height) + "\" viewBox=\"0 0 " + text(out_.width) + " " +
                     text(out_.height) + "\"";
    out_.layers.push_back({"<svg xmlns=\"http://www.w3.org/2000/svg\"" + box + ">" + frame_.defs + "<g transform=\"" + frame_.transform +
                               "\">" + content + "</g></svg>",
                           effects});
  }

  Effects effects(const Element& e, const Scope& values) const {
    Effects made;
    const auto length = [&](const char* key, double& value) {
      if (const auto given = fill(e.get(key), values); !given.empty()) value = number(given);
    };
    length("outline", made.outline);
    length("lip", made.lip);
    length("bevel", made.bevel);
    length("glow", made.glow);
    length("opacity", made.opacity);
    if (const auto edge = fill(e.get("edge"), values); !edge.empty()) made.edge = edge;
    made.flat = fill(e.get("flat"), values);
    return made;
  }

  static bool wanted(const Element& e, const Scope& values) {
    for (const auto& [key, value] : e.attributes)
      if (key == "if") {
        const auto answer = fill(value, values);
        return !answer.empty() && answer != "0";
      }
    return true;
  }

  static void let(const Element& e, Scope& values) {
    for (const auto& [key, value] : e.attributes)
      if (key != "if") values[key] = fill(value, values);
  }

  template <class Each>
  static void repeat(const Element& e, const Scope& values, Each each) {
    const auto& [name, range] = e.attributes.at(0);
    Scope inner = values;
    for (auto& value : choices(fill(range, values))) {
      inner[name] = std::move(value);
      each(inner);
    }
  }

  struct Placed {
    std::string source, transform;
    Scope values;
    double w, h, scale;
  };

  Placed placed(const Element& e, const Scope& outer) const {
    Placed made{fill(e.get("src"), outer), "", {}, 0, 0, 1};
    if (made.source.find('#') != std::string::npos) made.values = outer;
    Scope box{{"x", "0"}, {"y", "0"}, {"w", outer.at("w")}, {"h", outer.at("h")}, {"rotate", "0"}, {"flip", "0"}, {"scale", "1"}};
    if (const auto known = studio_.pictures_.find(made.source); known != studio_.pictures_.end()) {
      std::tie(made.source, made.values) = known->second;
      if (made.values.contains("mirror")) box["flip"] = made.values["mirror"];
    }
    for (const auto& [key, value] : e.attributes) {
      if (key == "src" || key == "if" || isEffect(key)) continue;
      const auto own = box.find(key);
      (own != box.end() ? own->second : made.values[key]) = fill(value, outer);
    }
    made.w = number(box["w"]), made.h = number(box["h"]);
    made.scale = number(box["scale"]);
    made.transform = " translate(" + box["x"] + " " + box["y"] + ")";
    if (made.scale != 1) made.transform += " scale(" + box["scale"] + ")";
    if (box["rotate"] != "0") made.transform += " rotate(" + box["rotate"] + " " + text(made.w / 2) + " " + text(made.h / 2) + ")";
    if (box["flip"] == "1") made.transform += " translate(" + text(made.w) + " 0) scale(-1 1)";
    return made;
  }

  void art(const Element& e, const Scope& outer) {
    auto to = placed(e, outer);
    auto over = effects(e, outer);
    // Widths of borders are in the caller's points, so the scaling of the drawing must not change them.
    if (const auto area = pictureArea(studio_.file(to.source.substr(0, to.source.find('#'))))) resize(over, 1 / area->fit(to.w, to.h));
    place(to.source, std::move(to.values), to.w, to.h, frame_.transform + to.transform, frame_.scale * to.scale, over);
  }

  // The element, with all that it holds, as plain SVG.
  std::string written(const Element& e, const Scope& values) {
    if (e.name.empty()) return fill(e.text, values);
    if (!wanted(e, values)) return {};
    if (e.name == "for") {
      std::string all;
      repeat(e, values, [&](const Scope& inner) { all += children(e, inner); });
      return all;
    }
    if (e.name == "art") return inlined(e, values);
    std::string out = "<" + e.name;
    for (const auto& [key, value] : e.attributes) {
      if (key == "if" || (isEffect(key) && (key != "opacity" || hasEffects(e)))) continue;
      out += " " + key + "=\"" + owned(key, fill(value, values)) + "\"";
    }
    return out + ">" + children(e, values) + "</" + e.name + ">";
  }

  std::string children(const Element& e, Scope values) {
    std::string all;
    for (const auto& child : e.children) {
      if (!oneLayer() && hasEffects(child) && wanted(child, values))
        throw std::runtime_error("the border of <" + child.name + "> would get lost within <" + e.name +
                                 ">: only outermost groups have one");
      if (child.name == "let" && wanted(child, values))
        let(child, values);
      else
        all += written(child, values);
    }
    return all;
  }

  std::string inlined(const Element& e, const Scope& outer) {
    const auto to = placed(e, outer);
    Drawing inner{to.w, to.h, {}};
    Artist artist(studio_, inner);
    artist.prefix_ = prefix_ + "i" + std::to_string(++count_);
    artist.place(to.source, to.values, to.w, to.h, "", 1, {});
    std::string all = "<g transform=\"" + to.transform + "\">";
    for (const auto& layer : inner.layers) {
      const auto start = layer.svg.find('>') + 1;
      all += layer.svg.substr(start, layer.svg.size() - start - std::string_view("</svg>").size());
    }
    return all + "</g>";
  }

  // Gives the ids in an inlined drawing a prefix, so that they don't clash with those of its neighbours.
  std::string owned(const std::string& key, std::string value) const {
    if (prefix_.empty()) return value;
    if (key == "id") return prefix_ + value;
    if (key.ends_with("href") && value.starts_with('#')) return "#" + prefix_ + value.substr(1);
    if (const auto at = value.find("url(#"); at != value.npos) value.insert(at + 5, prefix_);
    return value;
  }

  Studio& studio_;
  Drawing& out_;
  Frame frame_;
  std::string prefix_;
  int count_ = 0;
};

Drawing Studio::draw(const std::string& name, const Scope& values, double width, double height) {
  Drawing made{width, height, {}};
  const auto mirrored = values.find("mirror");
  const std::string where = mirrored != values.end() && mirrored->second == "1" ? " translate(" + text(width) + " 0) scale(-1 1)" : "";
  Artist(*this, made).place(name, values, width, height, where, 1, {});
  return made;
}

bool Studio::reachesEdge(const std::string& name) {
  const auto hash = name.find('#');
  const Element& root = file(name.substr(0, hash));
  const Element* part = hash == name.npos ? nullptr : root.find(name.substr(hash + 1));
  return root.get("reach") == "edge" || (part && part->get("reach") == "edge");
}

const Element& Studio::file(const std::string& name) {
  const std::lock_guard hold(lock_);
  auto& kept = files_[name];
  if (!kept) {
    const auto path = folder_ / (name.find('/') == name.npos ? "tpl/" + name + ".svg" : name + ".svg");
    const auto content = readFile(path);
    if (!content) throw std::runtime_error("there is no drawing " + path.string());
    try {
      kept = std::make_unique<Element>(parseXml(*content));
    } catch (const std::runtime_error& e) { throw std::runtime_error(path.string() + ", " + e.what()); }
  }
  return *kept;
}
