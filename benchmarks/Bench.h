#pragma once
// A benchmark measures one figure and names its aim:
//   BENCH(OpenWindow, "ms", 16) { return MeasureFrames(600, [] { ... }).milliseconds; }
#include <functional>

struct Benchmark {
  const char* name;
  const char* unit;
  double aim;
  double (*measure)();
};
bool AddBenchmark(const Benchmark& benchmark);

#define BENCH(Name, unit, aim)                                                            \
  static double Name();                                                                   \
  [[maybe_unused]] static const bool has##Name = AddBenchmark({#Name, unit, aim, &Name}); \
  static double Name()

struct Measured {
  double milliseconds;  // of this thread on a processor
  double allocations;   // of all threads, through operator new
};
// What one call costs, on average over `count` calls after a tenth of them as a warm-up.
Measured MeasureFrames(int count, const std::function<void()>& frame);
