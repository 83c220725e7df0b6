// Packs what stands in content/ into build/content/, then divides that into what comes with the program and the packs
// that players download: build/packs/. Only what has changed is made anew.
#include <fmt/format.h>

#include <atomic>
#include <exception>
#include <iterator>

#include "pack/Kinds.h"
#include "pack/Pack.h"
#include "pack/Packs.h"

constexpr struct {
  const char* name;
  void (*pack)(Target&);
} kinds[] = {{"art", PackArt},
             {"documents", PackDocuments},
             {"icons", PackIcons},
             {"layouts", PackLayouts},
             {"sounds", PackSounds}};

static bool Succeeds(const char* name, const std::function<void()>& step) try {
  step();
  return true;
} catch (const std::exception& fault) {
  fmt::print(stderr, "{}: {}\n", name, fault.what());
  return false;
}

int main() {
  Target target("build/content", "build/pack");
  std::atomic<bool> good = true;
  InParallel(std::size(kinds), [&](size_t i) {
    if (!Succeeds(kinds[i].name, [&] { kinds[i].pack(target); })) good = false;
  });
  if (!good || !Succeeds("minimaps", [&] { PackMinimaps(target); })) return 1;
  target.DeleteOthers();
  if (!Succeeds("packs", [] { MakePacks("build/content", ReadText("content/packs.txt"), "build/packs"); })) return 1;
  return Succeeds("banners", [] { OfferBanners("build/art/events", "build/packs/server/banners"); }) ? 0 : 1;
}
