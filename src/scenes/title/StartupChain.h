// Fetches what is needed between login and home page, one step after the other. A step without an answer is skipped, and its data stay
// as they were. The chain ends early if the line is lost, or if the server refuses or doesn't send what nobody can play without.
#pragma once

#include <functional>
#include <map>
#include <vector>

#include "core/Words.h"
#include "engine/Clock.h"

class StartupChain {
 public:
  using Progress = std::function<void(float percent)>;
  struct Step {
    std::function<void(Fn next, const Progress& progress)> run;  // runs `next` once, now or later
    bool needed = false;                                         // nobody can play without it
  };
  static std::vector<Step> toHomePage();

  StartupChain(Alive::Token owner, std::vector<Step> steps, Progress progress, Fn failed)
      : steps_(std::move(steps)), progress_(std::move(progress)), failed_(std::move(failed)), alive_(Alive::under(std::move(owner))) {}
  void start();

 private:
  void watch(int command);
  void go(size_t step);
  void waitFor(size_t step);

  const std::vector<Step> steps_;
  const Progress progress_;
  const Fn failed_;
  std::map<int, int> refusals_;  // in a row, by command
  engine::Timer patience_{};
  Alive alive_;
  Alive step_ = Alive::under(alive_);  // renewed with each step, so that a late answer doesn't start the next one again
};
