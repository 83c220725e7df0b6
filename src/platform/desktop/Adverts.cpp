/*
 * Shows desktop adverts as pages made from templates, which count down and tell the caller's
 * events. Load marks a type as ready and Show takes the mark away, so IsReady says no until the
 * next Load. Each page is an Advert that gets its events right after it is made; only a banner is
 * remembered, for HideBanner and BannerHeight.
 */
#include <set>

#include "core/Localization.h"
#include "engine/elements/Bar.h"
#include "engine/elements/Entrance.h"
#include "engine/elements/Label.h"
#include "engine/frame/Routine.h"
#include "engine/stage/Stage.h"
#include "engine/template/Template.h"
#include "platform/desktop/Forms.h"

namespace {

// Desktop_Advert.xml and Desktop_Banner.xml
class Advert : public Component {
  FIELDS(Component, seconds, progress, words)
  ACTIONS(Tap, Close)
 public:
  int seconds = 5;  // until the reward is earned
  Maybe<Bar> progress;
  Maybe<Label> words;
  AdEvents events;

  void Started() override { Run(Play()); }
  void Tap() { Tell(events.tapped); }
  // The listener hears of the closing without waiting for Leave to end.
  void Close() {
    Leave(node).Then([node = Ref(node)] { node->Destroy(); });
    Tell(events.closed);
  }

 private:
  // With 5 seconds the bar goes through 0, 0.2, 0.4, 0.6 and 0.8 while the text counts from 5 to
  // 1; then it is full and the reward is told.
  Routine Play() {
    for (int left = seconds; left > 0; left--) {
      progress->Set(float(seconds - left) / float(seconds));
      words->SetText(std::to_string(left));
      co_await RealSeconds(1);
    }
    progress->Set(1);
    words->SetText(L("Desktop_Advert_Thanks"));
    Tell(events.rewarded);
  }

  static void Tell(const std::function<void()>& event) {
    if (event) event();
  }
};
REGISTER(Advert)

class DesktopAdverts : public Adverts {
 public:
  void Start(std::function<void()> ready) override { ready(); }

  void Load(AdType type, const std::string& unit, std::function<void(const AdResponse&)> done) override {
    loaded.insert(type);
    done({.text = "desktop"});
  }
  bool IsReady(AdType type) const override { return loaded.contains(type); }

  void Show(AdType type, AdEvents events) override {
    loaded.erase(type);
    // The banner before is closed, and its listener told, while the pointer still leads to it.
    if (type == AdType::Banner) HideBanner();
    Advert* advert = Instantiate<Advert>(type == AdType::Banner ? "Desktop_Banner" : "Desktop_Advert", AlwaysCanvas());
    advert->events = std::move(events);
    if (type == AdType::Banner) banner = advert;
  }
  void HideBanner() override {
    if (banner) banner->Close();
  }
  float BannerHeight() const override { return banner ? banner->node->Height() * TheScreen().scale : 0; }

 private:
  std::set<AdType> loaded;
  Ref<Advert> banner;
};

}  // namespace

std::unique_ptr<Adverts> MakeAdverts() { return std::make_unique<DesktopAdverts>(); }
