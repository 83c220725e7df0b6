// Prints each fault in the tables and texts of build/content; fails when there is one.
#include <fmt/format.h>

#include <algorithm>

#include "data/CheckData.h"
#include "engine/object/Node.h"
#include "engine/program/Program.h"
#include "pack/Joined.h"

namespace {

class Checker : public Component {
 public:
  Routine Check() {
    std::vector<std::string> faults;
    for (const Joined& document : JoinDocuments()) std::ranges::copy(document.faults, std::back_inserter(faults));
    co_await CheckData(&faults);
    for (const std::string& fault : faults) fmt::print("{}\n", fault);
    fmt::print("{} faults\n", faults.size());
    TheProgram().Quit(faults.empty() ? 0 : 1);
  }
};

}  // namespace

int main() {
  Program program({.name = "veraveda", .title = "Check", .content = "build/content", .userFolder = "build/check"});
  auto* checker = Always()->Add<Checker>();
  checker->Run(checker->Check());
  return program.Run();
}
