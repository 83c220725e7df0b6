/*
 * Splits a list of tasks among forked processes and gathers their lines through one shared pipe.
 * Each child builds the list itself and writes its lines with their task numbers in front. The
 * parent reads until all children have closed the pipe, and only then checks how they ended and
 * returns the lines sorted by number.
 */
#include "game/autoplay/Workers.h"

#include <fmt/format.h>
#include <sys/prctl.h>
#include <sys/wait.h>
#include <unistd.h>

#include <csignal>
#include <cstdio>
#include <cstdlib>
#include <map>
#include <memory>
#include <stdexcept>
#include <system_error>

static int Check(int result) {
  if (result < 0) throw std::system_error(errno, std::generic_category(), "workers");
  return result;
}

[[noreturn]] static void Work(int worker, int workers, const std::function<std::vector<Task>()>& list, int to) {
  // No worker outlives the parent.
  prctl(PR_SET_PDEATHSIG, SIGKILL);
  setenv("SDL_VIDEODRIVER", "offscreen", 1);
  setenv("SDL_AUDIODRIVER", "dummy", 1);
  const std::vector<Task> tasks = list();
  // Of three workers, number 1 takes tasks 1, 4, 7 and so on.
  for (size_t place = size_t(worker); place < tasks.size(); place += size_t(workers)) {
    const std::string line = fmt::format("{} {}\n", place, tasks[place]());
    if (write(to, line.data(), line.size()) < 0) break;
  }
  // Leaves without flushing or destroying what the fork has copied from the parent.
  std::_Exit(0);
}

std::vector<std::string> WorkSideBySide(int atOnce, const std::function<std::vector<Task>()>& list) {
  int ends[2];
  Check(pipe(ends));
  for (int worker = 0; worker < atOnce; worker++) {
    if (Check(fork()) == 0) Work(worker, atOnce, list, ends[1]);
  }
  // With this end open here, the reading below would never come to an end.
  close(ends[1]);

  std::map<size_t, std::string> lines;  // by their tasks
  std::unique_ptr<FILE, int (*)(FILE*)> from(fdopen(ends[0], "r"), std::fclose);
  for (char line[2000]; std::fgets(line, sizeof line, from.get());) {
    char* text = nullptr;
    const size_t place = std::strtoul(line, &text, 10);
    lines[place] = std::string(text + 1, std::char_traits<char>::length(text + 1) - 1);
    fmt::print("{}\n", lines[place]);
  }
  for (int status = 0; wait(&status) > 0;) {
    if (status != 0) throw std::runtime_error("a worker has died, and its lines are missing");
  }
  std::vector<std::string> inOrder;
  for (auto& [place, line] : lines) inOrder.push_back(std::move(line));
  return inOrder;
}
