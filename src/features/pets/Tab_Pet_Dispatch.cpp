// The page of the pet screen from which pets are sent to conquer a map and to bring back what it yields.
#include <fmt/format.h>

#include "core/ItemIDs.h"
#include "core/NumberTexts.h"
#include "core/TimeTexts.h"
#include "data/ResourceItem.h"
#include "data/ResourceMap.h"
#include "features/pets/DispatchRules.h"
#include "features/pets/PetParts.h"
#include "features/pets/Pets.h"
#include "items/received/Received.h"
#include "modes/travel/TravelRules.h"
#include "net/messages/items/using.pb.h"
#include "net/messages/players.pb.h"
#include "net/records/Parameters.h"
#include "rules/Dispatches.h"
#include "shell/Ask.h"
#include "shell/player/MyPlayer.h"
#include "ui/Refused.h"

// One row of the page, for one slot. Show fills it from the slot's dispatch, and between those
// calls Update keeps the countdown going from endsAt alone.
class Cell_PetDispatch : public Component {
  FIELDS(Component, goEmpty, goOccupied, btNone, btNoneInfo, figure, txtName, txtMap, txtDuration, btClosenessInfo,
         closenessSlider, goClosenessLow, goConquerInProgress, goConquerCompleted, tableRewards, btChangePet,
         btChangeMap, btSubmit, txtSubmit)
 public:
  void Show(int slot) {
    const std::optional<Dispatch> dispatch = DispatchInSlot(slot);
    goEmpty->SetActive(!dispatch);
    goOccupied->SetActive(bool(dispatch));
    ExplainOnTap(*btNoneInfo, "Tab_Pet_Dispatch_List_None", "Tab_Pet_Dispatch_List_None_Desc");
    ExplainOnTap(*btClosenessInfo, "Tab_Pet_Dispatch_List_Closeness", "Tab_Pet_Dispatch_List_Closeness_Desc");
    // A slot can be empty, prepared or away. A prepared one has a record whose created_at is still
    // 0, and only then can pet and map be changed.
    const bool isAway = dispatch && dispatch->record->created_at() != 0;
    for (auto& button : {btChangePet, btChangeMap}) button->node->SetActive(dispatch && !isAway);
    // Stands in when the slot is empty or no map has been chosen, so that the reference below has
    // something to refer to.
    static const ResourceMap unknown;
    const ResourceMap& map = dispatch && dispatch->map ? *dispatch->map : unknown;
    // The last argument selects between the total so far (false) and the gain per minute (true),
    // which is asked for further down.
    const DispatchEstimate total = dispatch ? EstimateRewards(*dispatch->record, map, false) : DispatchEstimate();
    goConquerInProgress->SetActive(isAway && !total.isRewarding);
    goConquerCompleted->SetActive(isAway && total.isRewarding);
    endsAt = isAway ? total.endsAt : 0;
    // Called before the return below, so that an empty slot also gets its texts and button look.
    ShowTimeLeft();
    if (!dispatch) return;

    const ResourceItem& kind = *GetData(*dispatch->pet);
    const int closeness = ShownCloseness(*dispatch->pet);
    figure->Initialize(dispatch->pet.get());
    figure->skeletonGraphic->Loop(isAway ? "run" : "idle");
    txtName->SetText(Utility::SFormat("Lv.{0} {1}", dispatch->record->level(), kind.name));
    txtMap->SetText(L("Tab_Pet_Dispatch_List_Map", dispatch->map ? std::string(map.name) : "-"));
    ShowAmounts(*closenessSlider, closeness, kind.maxCloseness);
    goClosenessLow->SetActive(closeness < kind.conquerMinCloseness);
    // Before setting off both estimates are empty, which leaves the table without lines.
    isAway ? ShowRewards(total, EstimateRewards(*dispatch->record, map, true)) : ShowRewards({}, {});
  }

  void Update() override {
    if (SecondsLeft() != shownSeconds) ShowTimeLeft();
  }

  Ref<AnimatedButton> btNone, btChangePet, btChangeMap, btSubmit;

 private:
  // --- A row

  void ShowRewards(const DispatchEstimate& total, const DispatchEstimate& rate) {
    struct Line {
      int dataID;
      float amount, perMinute;
    };
    std::vector<Line> rewards{{ItemIDs::RUBY, total.cash, rate.cash},
                              {ItemIDs::COIN, total.coin, rate.coin},
                              {ItemIDs::EXP, total.exp, rate.exp},
                              {ItemIDs::WORLD_EXP, total.worldExp, rate.worldExp},
                              {ItemIDs::REALM_EXP, total.realmExp, rate.realmExp}};
    // These are filtered by rate and not by amount, so a reward shows from the start, while its
    // amount is still 0.
    std::erase_if(rewards, [](const Line& reward) { return reward.perMinute <= 0; });
    // The other items have no known rate and carry 0. They must be added after the filter above,
    // which would remove them.
    for (auto [dataID, amount] : total.others) {
      if (amount > 0) rewards.push_back({dataID, amount, 0});
    }
    tableRewards->Initialize(rewards, [](const Line& reward, Node& line) {
      // Rubies come in small fractions, so they keep one decimal, in the amount as well as in the
      // rate.
      auto toText = [&](float amount) {
        return reward.dataID == ItemIDs::RUBY ? Utility::SFormat("{0:F1}", amount) : Utility::ToUnitString(amount);
      };
      line.Find<Cell_Item>("Item")->Refresh(ResourceItem::Get(reward.dataID));
      line.Find<Label>("Amount")->SetText(toText(reward.amount));
      line.Find<Label>("Rate")->SetText(
          reward.perMinute > 0 ? fmt::format("(+{}/{})", toText(reward.perMinute), L("Time_Minute")) : "");
    });
  }

  void ShowTimeLeft() {
    // Remembered so that Update can tell when the whole second has changed and skip the other
    // frames.
    shownSeconds = SecondsLeft();
    // Text and look follow three states: endsAt 0 offers the start, time left offers to stop, and
    // no time left offers to complete. The test for 0 matters because SecondsLeft is 0 as well
    // when nobody is away.
    const bool isOver = endsAt != 0 && shownSeconds < 1;
    txtDuration->SetText(
        isOver ? L("Tab_Pet_Dispatch_List_Duration_Ended")
               : L("Tab_Pet_Dispatch_List_Duration", endsAt != 0 ? Utility::BeautyTime3(shownSeconds) : "-"));
    txtSubmit->SetText(L(isOver   ? "Tab_Pet_Dispatch_Complete"
                         : endsAt ? "Tab_Pet_Dispatch_Stop"
                                  : "Tab_Pet_Dispatch_Start"));
    btSubmit->node->Get<Surface>()->SetLook(isOver ? "reward" : endsAt ? "plain" : "main");
  }

  // Rounding up keeps the last second on display: with endsAt 1000, a server time of 998.7 gives
  // 2, 999.9 gives 1 and 1000 gives 0. The result is never below 0, also when endsAt is 0.
  int SecondsLeft() const { return std::max(Saturate<int>(std::ceil(double(endsAt) - worldClock.ServerTime())), 0); }

  Ref<Node> goEmpty, goOccupied, goClosenessLow, goConquerInProgress, goConquerCompleted;
  Ref<AnimatedButton> btNoneInfo, btClosenessInfo;
  Ref<UIPetRenderer> figure;
  Ref<Label> txtName, txtMap, txtDuration, txtSubmit;
  Ref<Bar> closenessSlider;
  Ref<GameObjectGenerator> tableRewards;

  int64_t endsAt = 0;  // 0 while nobody is away
  int shownSeconds = 0;
};
REGISTER(Cell_PetDispatch)

class Tab_Pet_Dispatch : public EventBehaviour {
  FIELDS(EventBehaviour, table)
  REDRAWS_ON(MY_PLAYER_UPDATED, EDGE_SERVER_LOGINED)
 public:
  // --- The page

  void Update() override {
    constexpr double period = 10;
    // redrawsAt starts at 0, so the first call redraws at once and then every ten seconds. The
    // rows move only their countdown by themselves, so this is what brings their reward amounts up
    // to date.
    if (worldClock.ServerTime() < redrawsAt) return;
    redrawsAt = worldClock.ServerTime() + period;
    Redraw();
  }

  void Refresh() override {
    constexpr int64_t mostSlots = 100;
    // The count is clamped while it still has 64 bits, so a huge one becomes 100 rows and does not
    // overflow the int.
    const int slots = int(std::clamp<int64_t>(MyPlayer::Get()->GetItemCount(ItemIDs::PET_CONQUER_SLOT), 0, mostSlots));
    table->Initialize(this, slots, [this](int slot, Cell_PetDispatch& row) {
      row.Show(slot);
      for (auto& button : {row.btNone, row.btChangePet}) button->SetOnClick(this, [this, slot] { OnChangePet(slot); });
      row.btChangeMap->SetOnClick(this, [this, slot] {
        // The dispatch is looked up at the moment of the tap, since the slot may have changed
        // since the row was drawn.
        if (auto dispatch = DispatchInSlot(slot)) ChooseMap(slot, dispatch->pet->id());
      });
      row.btSubmit->SetOnClick(this, [this, slot] { OnSubmit(slot); });
    });
  }

 private:
  void OnChangePet(int slot) {
    const std::optional<Dispatch> before = DispatchInSlot(slot);
    // A negative id changes nothing, 0 empties the slot and a positive one is the pet to send. In
    // a filled slot the new pet takes over the old map. In an empty slot a map has to be chosen
    // first, and 0 has no effect.
    auto chosen = [this, slot, before](int64_t id) {
      // The choice comes back later, when this page may already be gone.
      if (id < 0 || !Alive()) return;
      if (before)
        UsePet(this, id ? id : before->pet->id(), id ? PetUse::JOIN_DISPATCH : PetUse::LEAVE_DISPATCH, slot,
               DispatchMap(*before->record));
      else if (id > 0)
        ChooseMap(slot, id);
    };
    ChooseDispatchPet(before ? before->pet->id() : 0, {this, chosen});
  }

  void ChooseMap(int slot, int64_t petID) {
    auto place = [this, slot, petID](int mapID) {
      auto isThere = [mapID](const network::TItem& record) { return DispatchMap(record) == mapID; };
      // One map takes one pet. The check covers all slots, so choosing the map that this slot
      // already has is refused as well.
      if (std::ranges::any_of(MyPlayer::Get()->Private().conquer_pets(), isThere))
        return Utility::ToToast(std::to_string(StatusCode::ALREADY_PET_CONQUERING_MAP));
      UsePet(this, petID, PetUse::JOIN_DISPATCH, slot, mapID);
    };
    PickDispatchMap(petID, {this, place});
  }

  void OnSubmit(int slot) {
    const std::optional<Dispatch> dispatch = DispatchInSlot(slot);
    if (!dispatch) return Utility::ToToast("Tab_Pet_Dispatch_DispatchFailed_None");
    const bool isAway = dispatch->record->created_at() != 0;
    // The conditions for setting off concern only a pet that is still here. One that is away can
    // be called back regardless of them.
    if (!isAway && IsRefused(MaySetOff(*dispatch->pet))) return;
    // The dispatch is copied into the call, because the player may take a while to confirm.
    // Setting off needs no confirmation and runs at once.
    auto go = [=, this] { StartOrStop(slot, *dispatch); };
    isAway ? void(Confirm(this, L("Tab_Pet_Dispatch_StopDispatchAlert"), go)) : go();
  }

  // Who has come home leaves the slot.
  void StartOrStop(int slot, const Dispatch& dispatch) {
    // Derived from the copied record, so the request and the handling of its answer agree even if
    // the player's data changes in between.
    const bool stops = dispatch.record->created_at() != 0;
    network::StartStopPetConquers request;
    request.set_idx(slot);
    stops ? request.set_stop(true) : request.set_start(true);
    auto done = [this, slot, stops, dispatch](auto& result) {
      ShowReceived(result.add_items());
      // The slot is freed in the answer to the stop request, after the rewards are shown. Pet and
      // map come from the record as it was before the request.
      if (stops) UsePet(this, dispatch.pet->id(), PetUse::LEAVE_DISPATCH, slot, DispatchMap(*dispatch.record));
    };
    Ask(this, request, done);
  }

  Ref<UITableView> table;
  double redrawsAt = 0;
};
REGISTER(Tab_Pet_Dispatch)
