#pragma once
#include <filesystem>
#include <map>
#include <memory>
#include <mutex>
#include <string>
#include <vector>

#include "Formula.h"
#include "Xml.h"

// What is done to a whole layer once it is pixels. Lengths are points on the screen.
struct Effects {
  double outline = 0, lip = 0;  // border all round, and that much more below
  double bevel = 0;             // light upper and dark lower edge
  double glow = 0;              // soft border in the outline's colour
  double opacity = 1;
  std::string edge = "#14213D";
  std::string flat;  // one colour in place of all
  bool any() const { return outline || lip || bevel || glow || opacity != 1 || !flat.empty(); }
};

struct Layer {
  std::string svg;
  Effects effects;
};

struct Drawing {
  double width = 0, height = 0;
  std::vector<Layer> layers;
};

// Reads the drawings of a folder and fills them in.
//
// A drawing is an SVG file with ${formulas}. The width and height asked for are w and h; the root's attribute `defaults` gives the others;
// mirror=1 turns the whole to the other side.
// Besides what SVG has it may hold:
//   <let r="${h/2}"/>                               a value for what follows
//   <for i="0..5">...</for>  <for c="red,blue">     repeats
//   if="${icon}" on any element                     leaves it out when empty or 0
//   <art src="icons/star" x="4" y="4" w="20" h="20" rotate="15" flip="1" key="value"/>    another drawing,
//                                                   a part of one: "hair#crop", or a picture of the list: "player/head/3.png",
//                                                   "game/atlas.png@81,327,50,50"
//   <g outline="2" lip="2" bevel="1" glow="4" flat="#fff" opacity=".5" edge="#fff">         see Effects; outermost groups and art only
class Studio {
 public:
  using Pictures = std::map<std::string, std::pair<std::string, Scope>>;  // with which drawing and values each is made

  explicit Studio(std::filesystem::path folder, Pictures pictures = {}) : folder_(std::move(folder)), pictures_(std::move(pictures)) {}
  Drawing draw(const std::string& name, const Scope& values, double width, double height);
  bool reachesEdge(const std::string& name);  // if its attribute reach="edge" says so, as for a strip, a backdrop or something that hangs

 private:
  const Element& file(const std::string& name);

  std::filesystem::path folder_;
  Pictures pictures_;
  std::mutex lock_;
  std::map<std::string, std::unique_ptr<Element>> files_;

  friend class Artist;
};
