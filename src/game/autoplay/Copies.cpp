#include "game/autoplay/Copies.h"

#include <fmt/format.h>
#include <sys/wait.h>
#include <unistd.h>

#include <algorithm>
#include <csignal>
#include <cstdio>
#include <sstream>
#include <system_error>

#include "engine/files/Threads.h"
#include "engine/storage/PreferenceStore.h"
#include "game/autoplay/Steps.h"
#include "server/LocalServers.h"

std::vector<std::string> InACopy(unsigned mostSeconds, const std::function<std::vector<std::string>()>& work) {
  // A write that has begun would never end in the copy.
  if (Session::Get().servers) TheServers().accounts.SaveNow();
  Preferences().WriteNow();

  int ends[2];
  if (pipe(ends) != 0) throw std::system_error(errno, std::generic_category(), "pipe");
  const pid_t child = fork();
  if (child < 0) throw std::system_error(errno, std::generic_category(), "fork");
  if (child == 0) {
    alarm(mostSeconds);
    hasThreads = false;
    std::vector<std::string> lines;
    try {
      lines = work();
    } catch (const std::exception& error) {
      lines = {std::string("failed: ") + error.what()};
    }
    FILE* out = fdopen(ends[1], "w");
    for (std::string& line : lines) fmt::print(out, "{}\n", (std::ranges::replace(line, '\n', ' '), line));
    std::fclose(out);
    _exit(0);
  }
  close(ends[1]);
  FILE* in = fdopen(ends[0], "r");
  std::string text;
  for (int letter; (letter = std::getc(in)) != EOF;) text += char(letter);
  std::fclose(in);
  int status = 0;
  waitpid(child, &status, 0);
  const bool isLate = WIFSIGNALED(status) && WTERMSIG(status) == SIGALRM;
  if (status != 0 && !isLate) return {std::string(crashed)};
  std::vector<std::string> lines;
  std::istringstream rows(text);
  for (std::string line; std::getline(rows, line);) lines.push_back(line);
  return lines;
}
