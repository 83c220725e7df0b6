// Screens that are opened again and again leave nothing behind: no node, no listener, no closure, no memory.
#include <malloc.h>

#include "engine/base/Log.h"
#include "engine/object/Census.h"
#include "game/autoplay/Samples.h"
#include "shell/GameManager.h"
#include "tests/Playing.h"

#if __has_feature(address_sanitizer)
#include <sanitizer/allocator_interface.h>
static size_t BytesInUse() { return __sanitizer_get_current_allocated_bytes(); }
constexpr int rounds = 10;
#else
static size_t BytesInUse() { return mallinfo2().uordblks; }
constexpr int rounds = 100;
#endif

namespace {

constexpr int suites = 8;

struct InUse {
  int64_t objects = int64_t(ObjectsInMemory()), bytes = int64_t(BytesInUse());
};

void OpenAndClose(const std::string& screen) {
  GameManager::Get().ShowPopup(screen);
  Pass(0.2);
  GameManager::Get().HideAllPopups();
  Pass(0.2);
}

// What one opening leaves. A list that has grown its memory for long does so only once.
InUse Left(const std::string& screen) {
  InUse least;
  for (int tries = 0; tries < 3; tries++) {
    const InUse before;
    for (int round = 0; round < rounds; round++) OpenAndClose(screen);
    const InUse after;
    least.objects = std::min(least.objects, (after.objects - before.objects) / rounds);
    least.bytes = std::min(least.bytes, (after.bytes - before.bytes) / rounds);
  }
  return least;
}

void FindGrowth(size_t first) {
  Session game;
  const std::vector<std::string> screens = AllScreens();
  for (size_t i = first; i < screens.size(); i += suites) {
    LogInfo("Opening {} again and again", screens[i]);
    auto [objects, bytes] = Left(screens[i]);
    EXPECT_LE(objects, 0) << screens[i];  // what the town takes away meanwhile is no fault
    EXPECT_LT(bytes, 100) << screens[i];
  }
}

}  // namespace

TEST(Growth1, IsNone) { FindGrowth(0); }
TEST(Growth2, IsNone) { FindGrowth(1); }
TEST(Growth3, IsNone) { FindGrowth(2); }
TEST(Growth4, IsNone) { FindGrowth(3); }
TEST(Growth5, IsNone) { FindGrowth(4); }
TEST(Growth6, IsNone) { FindGrowth(5); }
TEST(Growth7, IsNone) { FindGrowth(6); }
TEST(Growth8, IsNone) { FindGrowth(7); }
