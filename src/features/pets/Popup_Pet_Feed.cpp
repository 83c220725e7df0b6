// Feeding: with what and when the lobby does it by itself (lobby/chores/AutoCare.h), and by hand.
#include <fmt/format.h>

#include "core/NumberTexts.h"
#include "engine/controls/CustomToggle.h"
#include "engine/figures/Particles.h"
#include "features/pets/PetCareRules.h"
#include "features/pets/PetParts.h"
#include "items/tooltip/Popup_ItemTooltip.h"
#include "net/messages/items.pb.h"
#include "prefs/GameSettings.h"
#include "prefs/PetAutoFeedType.h"
#include "shell/Ask.h"
#include "shell/player/MyPlayer.h"
#include "ui/lists/UITabBar_Old.h"

ENUM(FeedTab, AUTO, BY_HAND)

class Popup_Pet_Feed : public UIPopup {
  FIELDS(UIPopup, tabMain, cellMain, condition, fxFeed, txtAutoSettings, toggleAutoSettings, sliderAutoSettings,
         thresholds, cellAutoItem, txtAutoName, autoEffects, tableAutoItem, tableFeed, btFeed, pets)
  ACTIONS(OnFeed, OnToggleAuto, Redraw)
  REDRAWS_ON(MY_PLAYER_UPDATED, EDGE_SERVER_LOGINED)
 public:
  void InitializeUsingToken(const std::vector<std::string>& tokens) override { selectedID = FirstToken(tokens); }

  void Refresh() override {
    if (!FindPet(selectedID)) {
      const ItemList all = GetOrderedPetList();
      if (all.empty()) return Hide();
      auto first = std::ranges::find_if(all, [this](const ItemPtr& pet) { return pets->Passes(*pet); });
      selectedID = (first == all.end() ? all[0] : *first)->id();
    }
    const ItemPtr pet = FindPet(selectedID);
    cellMain->Refresh(pet);
    condition->Show(*pet);
    if (tabMain->Value<FeedTab>() == FeedTab::BY_HAND) return RefreshByHand();
    RefreshAutoFood();
    RefreshAutoThreshold();
  }

 private:
  void ShowFoods(UITableView& table, PetFoods foods, int chosenID, std::function<void(int)> choose) {
    table.Initialize(this, int(foods.size()), [=, this](int row, Node& place) {
      const ResourceItem* food = At(foods, row);
      const int64_t count = MyPlayer::Get()->GetItemCount(food->id);
      Cell_Item* cell = place.Find<Cell_Item>("Cell");
      cell->Refresh(food).ShowSelected(food->id == chosenID);
      place.Find<Label>("Owned")->SetText(tabMain->Value<FeedTab>() == FeedTab::BY_HAND ? L("CurrentCount_F", count)
                                                                                        : std::to_string(count));
      cell->bt->SetOnClick(this, [=, this] {
        Popup_ItemTooltip::Show(food->id);
        choose(food->id);
        Redraw();
      });
    });
  }

  // --- By hand

  void RefreshByHand() {
    const PetFoods foods = FoodsByHand();
    ShowFoods(*tableFeed, foods, selectedPotionDataID, [this](int dataID) { selectedPotionDataID = dataID; });
    btFeed->SetInteractable(std::ranges::count(foods, selectedPotionDataID, &ResourceItem::id) > 0);
    pets->Show(this, GetOrderedPetList(), selectedID, [this](int64_t id) {
      selectedID = id;
      Redraw();
    });
  }

  void OnFeed() {
    const ItemPtr pet = FindPet(selectedID);
    const ResourceItem* food = ResourceItem::Get(selectedPotionDataID);
    if (!pet || !food) return;
    if (const std::string whyNot = WhyNotFeed(*pet, *food); !whyNot.empty()) return Utility::ToToast(whyNot);
    UseCashItemByDataID(this, food->id, {.targetItemID = pet->id()});
    PlayFX("ui_dagger_up");
    fxFeed->Restart();
  }

  // --- By itself

  void RefreshAutoFood() {
    auto& setting = gameSettings.petAutoFeedItem;
    const PetFoods foods = FoodsForAuto();
    if (setting.Get() < 1 && !foods.empty()) setting.Set(foods[0]->id);
    ShowFoods(*tableAutoItem, foods, setting.Get(), [](int dataID) { gameSettings.petAutoFeedItem.Set(dataID); });
    const ResourceItem* food = setting.Get() > 0 ? ResourceItem::Get(setting.Get()) : nullptr;
    cellAutoItem->Refresh(food ? MyPlayer::Get()->GetOrCreateItem(food->id) : nullptr);
    txtAutoName->SetText(food ? std::string(food->name) : "-");
    auto line = [](const char* key, float more) {
      return PetStatLine{Utility::SFormat("* {0} : + {1}", L(key), more)};
    };
    ShowStats(*autoEffects, !food ? PetStatLines()
                                  : PetStatLines{line("Tab_Pet_Info_Satisfy", food->addPetFullness),
                                                 line("Tab_Pet_Info_Intimacy", food->addPetCloseness),
                                                 line("Tab_Pet_Info_Exp", food->addPetEXP)});
  }

  void RefreshAutoThreshold() {
    constexpr int steps = PetAutoFeedType::FEED_AT_80 + 1;
    const int type = std::clamp(gameSettings.petAutoFeed.Get(), PetAutoFeedType::NONE, PetAutoFeedType::FEED_AT_80);
    txtAutoSettings->SetText(L("Popup_Pet_Feed_Auto_At", PetAutoFeedType::GetFeedAt(type)));
    toggleAutoSettings->SetIsOnWithoutNotify(type != PetAutoFeedType::NONE);
    sliderAutoSettings->Set(float(type + 1) / steps);
    thresholds->Initialize(steps, [this, type](int step, AnimatedButton& button) {
      button.node->Find<Label>("Label")->SetText(fmt::format("{}%", PetAutoFeedType::GetFeedAt(step)));
      button.node->Get<Surface>()->SetLook(step == type ? "reward" : "plain");
      button.SetOnClick(this, [this, step] {
        gameSettings.petAutoFeed.Set(step);
        Redraw();
      });
    });
  }

  void OnToggleAuto() {
    auto& setting = gameSettings.petAutoFeed;
    setting.Set(toggleAutoSettings->IsOn() ? PetAutoFeedType::GetNext(setting.Get()) : PetAutoFeedType::NONE);
    Redraw();
  }

  Ref<UITabBar_Old> tabMain;
  Ref<Cell_Pet> cellMain;
  Ref<PetCondition> condition;
  Ref<Particles> fxFeed;
  Ref<Label> txtAutoSettings, txtAutoName;
  Ref<CustomToggle> toggleAutoSettings;
  Ref<Bar> sliderAutoSettings;
  Ref<GameObjectGenerator> thresholds, autoEffects;
  Ref<Cell_Item> cellAutoItem;
  Ref<UITableView> tableAutoItem, tableFeed;
  Ref<AnimatedButton> btFeed;
  Ref<PetGrid> pets;

  int64_t selectedID = 0;
  int selectedPotionDataID = -1;
};
REGISTER(Popup_Pet_Feed)
