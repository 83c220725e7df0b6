// Packs what stands in content/ into build/content/, from which the game reads. Only what has changed is made anew.
#include <fmt/format.h>

#include <atomic>
#include <exception>
#include <iterator>

#include "pack/Kinds.h"
#include "pack/Pack.h"

namespace {

constexpr struct {
  const char* name;
  void (*pack)(Target&);
} kinds[] = {{"art", PackArt}, {"icons", PackIcons}, {"layouts", PackLayouts}, {"sounds", PackSounds}};

bool Pack(const char* name, void (*pack)(Target&), Target& target) try {
  pack(target);
  return true;
} catch (const std::exception& fault) {
  fmt::print(stderr, "{}: {}\n", name, fault.what());
  return false;
}

}  // namespace

int main() {
  Target target("build/content", "build/pack");
  std::atomic<bool> good = true;
  InParallel(std::size(kinds), [&](size_t i) {
    if (!Pack(kinds[i].name, kinds[i].pack, target)) good = false;
  });
  if (good) target.DeleteOthers();
  return good ? 0 : 1;
}
