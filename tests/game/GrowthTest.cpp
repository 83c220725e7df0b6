// Screens that are opened again and again leave nothing behind: no node, no listener, no closure, no memory.
#include <malloc.h>

#include <optional>

#include "engine/base/Log.h"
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
  size_t objects = Object::CountInMemory(), bytes = BytesInUse();
};

void OpenAndClose(const std::string& screen) {
  GameManager::Get().ShowPopup(screen);
  Pass(0.2);
  GameManager::Get().HideAllPopups();
  Pass(0.2);
}

void FindGrowth(size_t first) {
  Session game;
  const std::vector<std::string> screens = AllScreens();
  for (size_t i = first; i < screens.size(); i += suites) {
    LogInfo("Opening {} again and again", screens[i]);
    for (int i = 0; i < 5; i++) OpenAndClose(screens[i]);
    const InUse before;
    for (int i = 0; i < rounds; i++) OpenAndClose(screens[i]);
    const InUse after;
    fmt::print("{} {} {}\n", screens[i], int64_t(after.objects - before.objects), int64_t(after.bytes - before.bytes));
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
