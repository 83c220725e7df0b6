/*
 * Checks when a reward advert may be shown and what the player gets for it. The tests ask through
 * PlatformManager, with a fake advert service behind it and a clock that moves by hand. The
 * service, the hooks and the reward callback write to the same list of lines, so the order between
 * them is checked as well.
 */
#include <algorithm>

#include "PlatformTest.h"
#include "engine/frame/Time.h"
#include "platform/AdManager.h"

namespace {

// Keeps the events of a shown advert until Play ends it, so the test chooses the moment and the
// outcome. Loading answers at once, and showing uses up what was loaded.
struct FakeAdverts : Adverts {
  Lines& told;
  bool hasAny = true, isLoaded = false;
  AdEvents shown;

  explicit FakeAdverts(Lines& told) : told(told) {}
  void Start(std::function<void()> ready) override { ready(); }
  void Load(AdType, const std::string&, std::function<void(const AdResponse&)> done) override {
    told.push_back("load");
    isLoaded = hasAny;
    done({.error = hasAny ? "" : "nothing to sell"});
  }
  bool IsReady(AdType) const override { return isLoaded; }
  void Show(AdType, AdEvents events) override {
    told.push_back("show");
    isLoaded = false;
    shown = std::move(events);
  }
  void HideBanner() override {}
  float BannerHeight() const override { return 0; }

  void Play(bool toItsEnd = true) {
    // Taken out before the callbacks run: a second Play then finds nothing, and an advert shown
    // from within a callback keeps its own events.
    const AdEvents advert = std::exchange(shown, {});
    if (!advert.closed) return;
    if (toItsEnd) advert.rewarded();
    // Noted before the call, so that a reward that is given on closing comes after it in the list.
    told.push_back("close");
    advert.closed();
  }
};

class AdvertTest : public PlatformTest {
 protected:
  AdvertTest() {
    Platform().adverts.reset(service);
    StopClock(1000);
    Pass(100);
  }
  static void Pass(double seconds) {
    AdvanceClock(seconds);
    SampleClock();
  }
  static void AskForReward(bool forced = false) {
    PlatformManager::ShowVideoAD(
        nullptr, [](bool isEarned) { told.push_back(isEarned ? "reward" : "no reward"); }, forced);
  }

  // Made before the constructor's body runs, which hands it to Platform() as its owner.
  FakeAdverts* service = new FakeAdverts(told);
};

}  // namespace

TEST_F(AdvertTest, GateDecides) {
  // The refusal in the field and the early end leave the callback uncalled, so neither "reward"
  // nor "no reward" is expected. A missing advert does call it, with false.
  struct Case {
    const char* what;
    bool ownsAdFree, isInLobby, forced, hasAny;
    Lines expected;
    bool toItsEnd = true;
  };
  const Case cases[] = {
      {"an owner of an ad-free item anywhere", true, false, false, true, {"toast ShowVideoAd_AD_FREE", "reward"}},
      {"in the lobby", false, true, false, true, {"show", "load", "close", "reward"}},
      {"in the field", false, false, false, true, {"toast ShowVideoAd_AlertHuntingUsers"}},
      {"dying in the field", false, false, true, true, {"show", "load", "close", "reward"}},
      {"closed early", false, true, false, true, {"show", "load", "close"}, false},
      {"without any advert", false, true, false, false, {"alert Alert_VideoAD_NotReady", "no reward"}},
  };
  for (const Case& one : cases) {
    SCOPED_TRACE(one.what);
    platformHooks.ownsAdFree = [&] { return one.ownsAdFree; };
    platformHooks.isInLobby = [&] { return one.isInLobby; };
    service->hasAny = one.hasAny;
    AdManager::Initialize();
    // Drops what starting up has noted, such as its own load, so that the lines of the request
    // remain.
    Told();
    AskForReward(one.forced);
    service->Play(one.toItsEnd);
    EXPECT_EQ(Told(), one.expected);
  }
}

TEST_F(AdvertTest, FailedLoadsAreNotRepeatedAtOnce) {
  service->hasAny = false;
  AdManager::Initialize();
  // Asks once and counts the loads that this has caused.
  auto loads = [] {
    AskForReward();
    return std::ranges::count(Told(), "load");
  };
  Told();
  EXPECT_EQ(loads(), 0);
  // Asking right after a failure loads nothing, 11 seconds later it loads and fails again, and 3
  // seconds after that it is too early once more.
  Pass(11);
  EXPECT_EQ(loads(), 1);
  Pass(3);
  EXPECT_EQ(loads(), 0);
}
