// The farm: sow, feed, harvest. "Popup_Event_SummerFarm:ITEM"
// A field is an item of the player, which says what grows there; `until_at` is when it is ripe.
#include "core/ServerMoment.h"
#include "core/TimeTexts.h"
#include "data/ResourceManager.h"
#include "features/events/farm/Acquisition.h"
#include "features/events/parts/Parts.h"
#include "items/cells/GoodsStrip.h"
#include "items/cells/IGoodsViewer.h"
#include "items/tooltip/Popup_ItemTooltip.h"
#include "net/messages/items/using.pb.h"
#include "net/records/Parameters.h"
#include "rules/Games.h"
#include "shell/Sounds.h"
#include "shell/items/ItemScreens.h"
#include "shell/items/ItemTexts.h"
#include "ui/Nodes.h"
#include "ui/controls/Stepper.h"

static const ItemPtr& Owned(int dataID) { return MyPlayer::Get()->GetOrCreateItem(dataID, {.checkUntilAt = false}); }

static double SecondsLeft(const network::TItem& field) {
  return std::max(ServerMoment(worldClock, field.until_at()).Left(), 0.0);
}

static float GrownShare(const network::TItem& field, double secondsLeft) {
  return 1 - std::clamp(float(Ratio(secondsLeft, GrowthMinutes(field) * 60.0)), 0.0f, 1.0f);
}

class Popup_PlantSeed : public UIPopup {
  FIELDS(UIPopup, btSelect, cellSeed, txtSeedDesc)
  ACTIONS(OnSelect)
  REDRAWS_ON(MY_PLAYER_ITEM_UPDATED)

 public:
  using CALLBACK = OwnedCall<int64_t>;  // hears the id of the seed's record
  Popup_PlantSeed& SetTargetField(const ItemPtr& field) { return tField = field, *this; }
  Popup_PlantSeed& SetCallback(CALLBACK chosen) { return callback = std::move(chosen), *this; }

  void Refresh() override {
    const ItemRows& seeds = ResourceManager::Get().GetItemsByTag(Tag::SEED);
    if (seeds.empty() || !callback) return Hide();
    if (!resSelectedSeed) resSelectedSeed = seeds[0];
    auto next = seeds.begin();
    for (Node* cell : Utility::GetRecycleChildren(cellSeed.Get(), int(seeds.size()))) {
      const ResourceItem* seed = *next++;
      cell->Find<Image>("Ground")->SetPicture(seed->sprite2.Get());
      cell->Find<Image>("Icon")->SetPicture(seed->sprite.Get());
      cell->Find<Label>("Text_Name")->SetText(seed->name);
      cell->Find<Label>("Text_Count")->SetText(MyPlayer::Get()->GetItemCountText(seed->id));
      cell->Find("Selected")->SetActive(seed == resSelectedSeed);
      cell->Get<Button>()->SetOnClick(this, [this, seed] {
        resSelectedSeed = seed;
        Refresh();
      });
    }
    txtSeedDesc->SetText(resSelectedSeed->desc);
    btSelect->SetInteractable(Owned(resSelectedSeed->id)->count() > 0);
  }

 private:
  void OnSelect() {
    PlayFX("fx_plant_seed");
    callback(Owned(resSelectedSeed->id)->id());
    Hide();
  }

  Ref<AnimatedButton> btSelect;
  Ref<Node> cellSeed;
  Ref<Label> txtSeedDesc;
  ItemPtr tField;
  CALLBACK callback;
  const ResourceItem* resSelectedSeed = nullptr;
};
REGISTER(Popup_PlantSeed)

class Popup_SpreadFertilizer : public UIPopup {
  FIELDS(UIPopup, btUse, imgSack, imgGround, txtOwned, txtDesc, useCount, txtTimeLeft, sliderRemainTime,
         sliderRemainTimeWithoutFertilizer)
  ACTIONS(OnUse)
  REDRAWS_ON(MY_PLAYER_ITEM_UPDATED)

 public:
  using CALLBACK = OwnedCall<int64_t, int>;  // hears the id of the fertilizer's record, and how many
  Popup_SpreadFertilizer& SetTargetField(const ItemPtr& field) { return tField = field, *this; }
  Popup_SpreadFertilizer& SetCallback(CALLBACK chosen) { return callback = std::move(chosen), *this; }

  void Refresh() override {
    resFertilizer = Utility::GetSafe(ResourceManager::Get().GetItemsByTag(Tag::FERTILIZER), 0);
    if (!resFertilizer || !tField) return Hide();
    imgSack->SetPicture(resFertilizer->sprite.Get());
    imgGround->SetPicture(resFertilizer->sprite2.Get());
    txtOwned->SetText(MyPlayer::Get()->GetItemCountText(resFertilizer->id));
    txtDesc->SetText(resFertilizer->desc);
    Update();
  }

  void Update() override {
    if (!resFertilizer || !tField) return;
    constexpr double leastSeconds = 5;
    const double remaining = SecondsLeft(*tField);
    useCount->SetRange(0, GetMostFertilizers(remaining, resFertilizer->minutes, Owned(resFertilizer->id)->count()));
    const double after = GrowthLeft(remaining, *resFertilizer, useCount->Value());
    auto clock = [](double seconds) { return Utility::BeautyTime3(Saturate<int>(std::ceil(seconds))); };
    txtTimeLeft->SetText(clock(remaining) + " > " + clock(after));
    sliderRemainTimeWithoutFertilizer->Jump(GrownShare(*tField, remaining));
    sliderRemainTime->Jump(GrownShare(*tField, after));
    btUse->GetInteractor()
        .Update(remaining >= leastSeconds, "Popup_SpreadFertilizer_Toast_HasNotEnoughTimeToUseFertilizer")
        .Update(useCount->Value() > 0, "Popup_SpreadFertilizer_Toast_NoFertilizer")
        .Apply();
  }

 private:
  void OnUse() {
    PlayFX("fx_spread_fertilizer");
    callback(Owned(resFertilizer->id)->id(), useCount->Value());
    Hide();
  }

  Ref<AnimatedButton> btUse;
  Ref<Image> imgSack, imgGround;
  Ref<Label> txtOwned, txtDesc, txtTimeLeft;
  Ref<Stepper> useCount;
  Ref<Bar> sliderRemainTime, sliderRemainTimeWithoutFertilizer;
  const ResourceItem* resFertilizer = nullptr;
  ItemPtr tField;
  CALLBACK callback;
};
REGISTER(Popup_SpreadFertilizer)

class FieldObject : public EventBehaviour {
  FIELDS(EventBehaviour, imgStateIcon, goRemainTime, goStateBubble, sliderHarvest, ttlHarvest, goSprouts, goCrops,
         fieldStateBubbleMoveEndY, fieldStateBubbleMoveDuration, fieldStateBubbleMoveEase)
  ACTIONS(OnClickField, OnClickLockedField)
  REDRAWS_ON(MY_PLAYER_ITEM_UPDATED, MY_ACHIEVEMENT_UPDATED)

 public:
  void Initialize(const ResourceItem& field) { resField = &field; }

  void Plant(int64_t seedID) {
    if (!Alive() || isWaiting || PlantedSeed(Field()) != 0) return;
    if (!IsLastDayOfWeek()) return Use(seedID);
    GameManager::Get().ShowToast(GetDescByKey(Event(), "Toast_SummerFarm_Plant_SundayLimit"));
  }

  void SpreadFertilizer(int64_t fertilizerID, int count) {
    if (Alive() && !isWaiting && PlantedSeed(Field()) != 0) Use(fertilizerID, count);
  }

  void Started() override {
    ttlHarvest->SetEndAction(this, [this] { Redraw(); });
    ttlHarvest->SetUpdateAction(this, [this](int) { sliderHarvest->Set(GrownShare(Field(), SecondsLeft(Field()))); });
    MoveYTo(goStateBubble.Get(), fieldStateBubbleMoveEndY, fieldStateBubbleMoveDuration)
        .SetEase(fieldStateBubbleMoveEase)
        .BackAndForth();
    EventBehaviour::Started();
  }

  void Refresh() override {
    const FieldState state = State();
    goRemainTime->SetActive(state == FieldState::PLANTED);
    ttlHarvest->SetTargetTimeAt({worldClock, Field().until_at()});
    imgStateIcon->SetPicture(GetSprite(Event(), Utility::SFormat("FIELD_STATE_{0}", state)));
    goStateBubble->SetActive(state != FieldState::NONE || !IsLastDayOfWeek());
    goSprouts->SetActive(state == FieldState::PLANTED);
    goCrops->SetActive(state == FieldState::CAN_HARVEST);
    node->Get<AnimatedButton>()->SetInteractable(state != FieldState::LOCKED);
  }

 private:
  const network::TItem& Field() const { return *Owned(resField->id); }
  const ResourceItem& Event() const { return *GetEventItem(*resField); }
  FieldState State() const { return GetFieldState(*resField, Field()); }

  void OnClickField() {
    GameManager& game = GameManager::Get();
    if (State() == FieldState::NONE) {
      game.ShowPopup<Popup_PlantSeed>()->SetTargetField(Owned(resField->id)).SetCallback({this, [this](int64_t seedID) {
                                                                                            Plant(seedID);
                                                                                          }});
    } else if (State() == FieldState::PLANTED) {
      game.ShowPopup<Popup_SpreadFertilizer>()
          ->SetTargetField(Owned(resField->id))
          .SetCallback({this, [this](int64_t id, int count) { SpreadFertilizer(id, count); }});
    } else if (State() == FieldState::CAN_HARVEST) {
      Harvest();
    }
  }

  void OnClickLockedField() {
    const ResourceAchievement* key = ResourceAchievement::Get(resField->availableAchievementID);
    if (key) GameManager::Get().ShowToast(key->descForLocker);
    FinishTweens(node);
    Shake(node, 1, 5);
  }

  void Use(int64_t itemID, int count = 0) {
    network::UseCashItem request;
    request.set_item_id(Field().id());
    request.set_target_item_id(itemID);
    if (count > 0) request.set_cnt(count);
    Send(request, [](auto&) {});
  }

  void Harvest() {
    UIPopup::PlayFX("fx_plant_harverst");
    if (isWaiting) return;
    const ResourceItem* seed = ResourceItem::Get(PlantedSeed(Field()));
    const AddItemGroup* crops = seed ? seed->AddItemGroupsByID(GrowingCrops(Field())) : nullptr;
    network::UseCashItem request;
    request.set_item_id(Field().id());
    auto harvested = [this, crops](const network::UseCashItem::Result& result) {
      if (result.add_items().empty()) return;
      const ResourceItem* board = GetEventRankingItem(Event());
      auto show = [this, crops, crop = ToPointers(result.add_items())[0]](int rank) {
        isWaiting = false;
        const ItemPtr& own = MyPlayer::Get()->GetItemByDataID(crop->data_id());  // may come later than the reply
        ShowAcquisition(own ? own : crop, crops ? crops->addItems : AddItems(), rank);
      };
      if (!board) return show(0);
      isWaiting = true;
      AskMyRank(this, board, board->rankingID, show, [this] { isWaiting = false; });
    };
    Send(request, harvested);
  }

  // Each field waits for itself, so that one can go on to the next.
  void Send(const network::UseCashItem& request, Answered<network::UseCashItem> done) {
    isWaiting = true;
    auto answered = [this, done](const network::UseCashItem::Result& result) {
      isWaiting = false;
      done(result);
    };
    Load(this, request, answered, {.failed = [this] { isWaiting = false; }, .withLoading = false});
  }

  Ref<Image> imgStateIcon;
  Ref<Node> goRemainTime, goStateBubble, goSprouts, goCrops;
  Ref<Bar> sliderHarvest;
  Ref<TextTimeLeft> ttlHarvest;
  float fieldStateBubbleMoveEndY = 30, fieldStateBubbleMoveDuration = 2;
  Ease fieldStateBubbleMoveEase = Ease::InOutSine;
  const ResourceItem* resField = nullptr;
  bool isWaiting = false;
};
REGISTER(FieldObject)

class Popup_Event_SummerFarm : public UIPopup, public IGoodsViewer {
  FIELDS(UIPopup, txtTitle, goods, cellField, txtFarmLevel, txtFarmRemainLevelPoint, sliderFarmLevel, btWiki, btCat,
         txtCatName, pressedScale, pressedDuration)
  ACTIONS(OnWiki, OnEventPoint, OnCat)
  REDRAWS_ON(MY_PLAYER_ITEM_UPDATED, MY_ACHIEVEMENT_UPDATED)

 public:
  void InitializeUsingToken(const std::vector<std::string>& tokens) override {
    resEvent = GetLinkedEvent(tokens);
    resPoint = resEvent ? GetEventPointItem(*resEvent) : nullptr;
    if (resPoint) PlayPopupMusic(resEvent->BGM);
  }

  void Started() override {
    UIPopup::Started();
    auto scale = [this](float to) { ScaleTo(btCat->node, to, pressedDuration); };
    btCat->SetOnPressed(this, [scale, this] {
      PlayFX("cat_purr");
      scale(pressedScale);
    });
    btCat->SetOnReleased(this, [scale](bool) { scale(1); });
  }

  void Refresh() override {
    if (!resPoint) return Hide();
    RefreshGoods();
    txtTitle->SetText(resEvent->name);
    ItemRows fields = ResourceManager::Get().GetItemsByEventID(resEvent->id);
    std::erase_if(fields, [](auto* row) { return row->type != ItemType::FARM; });
    auto field = fields.begin();
    for (Node* cell : Utility::GetRecycleChildren(cellField.Get(), int(fields.size())))
      cell->Get<FieldObject>()->Initialize(**field++);
    const ResourceItem* shop = GetEventShopItem(*resEvent);
    txtCatName->SetText(shop ? shop->shortName : "");
    RefreshLevel();
  }

  void RefreshGoods() override { goods->RefreshGoods("Popup_Event_SummerFarm"); }
  void RefreshGoods(std::vector<int> goodsIDs) override { goods->RefreshGoods(std::move(goodsIDs)); }

  void Hide() override {
    PlayBGMAuto();
    UIPopup::Hide();
  }

 private:
  void RefreshLevel() {
    const network::TItem& points = *Owned(resPoint->id);
    const bool isMax = IsDefaultMaxLevel(points);
    txtFarmLevel->SetText(L("Level_F02", points.level()));
    sliderFarmLevel->Set(GetExpRatio(points));
    txtFarmRemainLevelPoint->SetText(Utility::SFormat(
        GetDescByKey(*resEvent, isMax ? "Wiki_EventPoint_MaxLevel" : "Wiki_EventPoint_RemaininigPoint"),
        GetLevelUpRemainExp(points)));
    btWiki->SetBadges(AcquisitionWiki::IsNotice(resEvent->id));
  }

  void OnWiki() { ShowAcquisitionWiki(resEvent->id); }
  void OnEventPoint() { Popup_ItemTooltip::Show(resPoint->id); }
  void OnCat() {
    if (const ResourceItem* shop = GetEventShopItem(*resEvent)) ::ShowPopup(*shop);
  }

  Ref<GoodsStrip> goods;
  Ref<Label> txtTitle, txtFarmLevel, txtFarmRemainLevelPoint, txtCatName;
  Ref<Node> cellField;
  Ref<Bar> sliderFarmLevel;
  Ref<AnimatedButton> btWiki, btCat;
  float pressedScale = 1, pressedDuration = 0.1f;
  const ResourceItem *resEvent = nullptr, *resPoint = nullptr;
};
REGISTER(Popup_Event_SummerFarm)
