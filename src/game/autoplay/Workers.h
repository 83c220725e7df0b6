#pragma once
// Tasks that need a Session each, side by side: in processes of their own, since a program has one session at a time.
#include <functional>
#include <string>
#include <vector>

using Task = std::function<std::string()>;  // gives back one line

// `list` is asked in each process, and always gives the same tasks. Their lines come back in the tasks' order, and are
// printed as they come. Wants a program that has not begun yet; throws when a process has died.
std::vector<std::string> WorkSideBySide(int atOnce, const std::function<std::vector<Task>()>& list);
