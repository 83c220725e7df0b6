// Prints a line for each benchmark: name, figure, unit, aim.
#include <fmt/format.h>
#include <sys/wait.h>
#include <unistd.h>

#include <CLI/CLI.hpp>
#include <atomic>
#include <cstdlib>
#include <new>
#include <vector>

#include "Bench.h"
#include "engine/files/Content.h"
#include "engine/storage/UserFolder.h"
#include "game/autoplay/FrameWatch.h"

namespace {

// Counts every call of operator new in the process, from whichever thread it comes. MeasureFrames
// takes the difference of two readings, so nothing has to set it back to 0.
std::atomic<size_t> allocations;

// The list is made on the first call, so AddBenchmark works even before main, in whatever order
// the files' statics are set up.
std::vector<Benchmark>& Benchmarks() {
  static std::vector<Benchmark> list;
  return list;
}

// In a process of its own, so that what one leaves in memory does not slow the next down.
bool RunAlone(const Benchmark& benchmark) {
  pid_t child = fork();
  if (child == 0) {
    fmt::print("{} {:.3f} {} {}\n", benchmark.name, benchmark.measure(), benchmark.unit, benchmark.aim);
    // _exit does not empty stdio's buffers, so without this the line would be lost whenever the
    // output goes to a pipe or a file.
    std::fflush(stdout);
    _exit(0);
  }
  // Stays 1 if fork fails. A benchmark that throws or aborts ends its child with a status other
  // than 0, so both count as failures.
  int status = 1;
  if (child > 0) waitpid(child, &status, 0);
  if (status != 0) fmt::print(stderr, "{} has failed\n", benchmark.name);
  return status == 0;
}

}  // namespace

void* operator new(size_t size) {
  allocations.fetch_add(1, std::memory_order_relaxed);
  if (void* memory = std::malloc(size)) return memory;
  throw std::bad_alloc();
}
void operator delete(void* memory) noexcept { std::free(memory); }
void operator delete(void* memory, size_t) noexcept { std::free(memory); }

bool AddBenchmark(const Benchmark& benchmark) {
  Benchmarks().push_back(benchmark);
  return true;
}

// A tenth of the frames runs first, unmeasured, so that buffers have grown by then: 200 for a
// count of 2,000, none for one below 10. Both figures are divided by count, which must not be 0.
Measured MeasureFrames(int count, const std::function<void()>& frame) {
  for (int i = 0; i < count / 10; i++) frame();
  size_t allocationsBefore = allocations;
  double before = ThreadMilliseconds();
  for (int i = 0; i < count; i++) frame();
  return {(ThreadMilliseconds() - before) / count, double(allocations - allocationsBefore) / count};
}

int main(int argumentCount, char** arguments) {
  std::vector<std::string> wanted;
  bool draws = false;
  CLI::App app("Measures what the game costs");
  app.add_option("words", wanted, "only the figures whose name contains one of these");
  app.add_flag("--draw", draws, "includes the drawing itself, which phones leave to another chip");
  CLI11_PARSE(app, argumentCount, arguments);

  // These are set before the first fork, so each child inherits them. A last argument of 1
  // replaces what the caller has set; 0 leaves it.
  if (!draws) setenv("GALLIUM_NOOP", "true", 1);
  setenv("GALLIUM_THREAD", "0", 1);  // else one that skips fills new memory with every frame, which counts as ours
  setenv("SPDLOG_LEVEL", "error", 0);
  setenv("SDL_VIDEODRIVER", "offscreen", 0);
  ChooseUserFolder("bench", std::filesystem::temp_directory_path() / "bench_player");
  SetContentFolder("build/content");
  int found = 0, failed = 0;
  for (const Benchmark& benchmark : Benchmarks()) {
    bool isWanted = wanted.empty();
    for (const std::string& word : wanted) isWanted |= std::string_view(benchmark.name).find(word) != word.npos;
    found += isWanted;
    if (isWanted) failed += !RunAlone(benchmark);
  }
  if (found == 0) fmt::print(stderr, "No figure is called so\n");
  return found == 0 || failed > 0;
}
