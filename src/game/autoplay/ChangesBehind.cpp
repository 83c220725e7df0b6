#include "game/autoplay/ChangesBehind.h"

#include <fmt/format.h>

#include <cmath>

#include "core/ItemIDs.h"
#include "data/ResourceAchievement.h"
#include "data/ResourceItem.h"
#include "engine/controls/CustomDropdown.h"
#include "engine/controls/ScrollRectEx.h"
#include "engine/controls/TextInput.h"
#include "engine/frame/DeviceClock.h"
#include "game/autoplay/Copies.h"
#include "game/autoplay/Elements.h"
#include "game/autoplay/Samples.h"
#include "game/autoplay/Steps.h"
#include "net/messages/items.pb.h"
#include "net/messages/players.pb.h"
#include "rules/Dice.h"
#include "rules/Items.h"
#include "server/Accounts.h"
#include "server/accounts.pb.h"
#include "server/model/Goals.h"
#include "server/model/Items.h"
#include "server/model/Levels.h"
#include "shell/GameManager.h"
#include "ui/controls/Stepper.h"

namespace {

template <class Change>
void ForEachStack(Account& me, Change change) {
  for (network::TItem& item : *me.Player().mutable_private_bag()->mutable_items()) {
    const ResourceItem* row = GetData(item);
    if (row && !IsPiece(*row) && row->type != ItemType::SYSTEM && item.count() > 0) change(item);
  }
}

void Enrich(Account& me) {
  Give(me, ItemIDs::COIN, 1'234'567);
  Give(me, ItemIDs::RUBY, 4321);
  ForEachStack(me, [](network::TItem& item) { item.set_count(item.count() + 7); });
}

void Impoverish(Account& me) {
  Pay(me, ItemIDs::COIN, CountOf(me, ItemIDs::COIN));
  Pay(me, ItemIDs::RUBY, CountOf(me, ItemIDs::RUBY));
  ForEachStack(me, [](network::TItem& item) { item.set_count(0); });
}

void Improve(Account& me) {
  for (network::TItem& item : *me.Player().mutable_private_bag()->mutable_items()) {
    if (item.level() > 0) item.set_level(item.level() + 1);
  }
}

void ReachGoals(Account& me) {
  for (const network::TAchievement& own :
       std::vector(me.Record().achievements().begin(), me.Record().achievements().end())) {
    const ResourceAchievement* goal = ResourceAchievement::Get(own.id());
    if (goal && own.state() == GoalState::DOING) AdvanceGoal(me, *goal, TargetOf(*goal));
  }
}

void EndDay(Account&) { StopClock((std::floor(DeviceTime() / oneDay) + 1) * oneDay); }

constexpr struct {
  const char* name;
  void (*make)(Account& me);
} changes[] = {{"more of everything", Enrich},
               {"nothing left", Impoverish},
               {"a level more of everything", Improve},
               {"all goals reached", ReachGoals},
               {"a new day", EndDay}};

constexpr std::string_view unopened = "failed";  // such a screen has no subject any more

// What the screen goes on showing, and what it should.
Differences DifferencesAfter(const std::string& screen, void (*make)(Account&)) {
  constexpr double toOpen = 1.5, toArrive = 3;  // seconds
  constexpr unsigned patience = 60;
  auto change = [make] {
    make(MyAccount());
    Pass(toArrive);
  };
  auto open = [&screen] {
    Dice::Seed(1);
    OpenSample(screen);
    Pass(toOpen);
  };
  const Lines kept = InACopy(patience, [&] { return open(), change(), DescribeScreen(screen); });
  const Lines afresh = InACopy(patience, [&] { return change(), open(), DescribeScreen(screen); });
  if (!afresh.empty() && afresh[0] == crashed) return {{screen, {"it was open", afresh[0]}}};
  const bool hasBoth = !kept.empty() && !afresh.empty() && !afresh[0].starts_with(unopened);
  return hasBoth ? Compare(kept, afresh) : Differences();
}

// --- What the player has scrolled to, typed and chosen stays.

template <class Part>
void ForEachShown(const std::string& screen, const std::function<void(Part&)>& use) {
  const Ref<UIPopup> popup = GameManager::Get().GetPopup(screen);
  if (!popup) return;
  for (Part* part : popup->node->AllInChildren<Part>()) {
    if (part->IsActive()) use(*part);
  }
}

void Choose(const std::string& screen) {
  ForEachShown<CustomDropdown>(screen, [](CustomDropdown& one) { one.Set(int(one.Options().size()) - 1); });
  ForEachShown<Stepper>(screen, [](Stepper& one) { one.Set(one.Value() + 1); });
  ForEachShown<TextInput>(screen, [](TextInput& one) { one.Set("abc"); });
  ForEachShown<ScrollRectEx>(screen, [](ScrollRectEx& one) { one.OnWheel({0, -3}); });
}

Lines Choices(const std::string& screen) {
  Lines lines;
  auto add = [&](const Component& part, const auto& value) {
    lines.push_back(fmt::format("{} stands at {}", PathOf(*part.node), value));
  };
  ForEachShown<CustomDropdown>(screen, [&](CustomDropdown& one) { add(one, one.Value()); });
  ForEachShown<Stepper>(screen, [&](Stepper& one) { add(one, one.Value()); });
  ForEachShown<TextInput>(screen, [&](TextInput& one) { add(one, one.Value()); });
  ForEachShown<ScrollRectEx>(screen, [&](ScrollRectEx& one) {
    if (one.content) add(one, std::lround(one.content->GlobalRect().Max().y));
  });
  return lines;
}

Lines LostChoices(const std::string& screen) {
  constexpr double toOpen = 1.5, toRest = 2, toArrive = 0.8;
  return InACopy(60, [&] {
    OpenSample(screen);
    Pass(toOpen);
    Choose(screen);
    Pass(toRest);
    const Lines chosen = Choices(screen);
    Enrich(MyAccount());
    RaiseTo(MyAccount(), MyAccount().Player().public_().level() + 1);
    EndDay(MyAccount());
    Pass(toArrive);
    return OnlyIn(chosen, Choices(screen));
  });
}

}  // namespace

Lines TryChangesBehind(const std::string& screen) {
  Lines faults;
  const Differences passing = DifferencesAfter(screen, [](Account&) {});  // what moves by itself
  for (auto [name, make] : changes) {
    for (auto& [subject, lines] : DifferencesAfter(screen, make)) {
      if (!passing.contains(subject))
        faults.push_back(fmt::format("{}: \"{}\", and afresh \"{}\"", name, lines.first, lines.second));
    }
  }
  for (const std::string& lost : LostChoices(screen)) faults.push_back("a new level, a new day, and no more: " + lost);
  return faults;
}
