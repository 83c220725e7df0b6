// One weapon: what it does, and all that the player can do with it. Or the candidate of an item under review.
#include "core/ItemIDs.h"
#include "data/AddStats.h"
#include "data/Localizer.h"
#include "data/ResourceItem.h"
#include "data/ResourceManager.h"
#include "engine/base/Log.h"
#include "engine/elements/OnItsSide.h"
#include "engine/elements/Rows.h"
#include "engine/figures/Clips.h"
#include "engine/figures/Particles.h"
#include "features/weapons/WeaponMarks.h"
#include "features/weapons/WeaponPanels.h"
#include "items/Price.h"
#include "items/ValueTexts.h"
#include "items/cells/Cell_Card.h"
#include "items/tooltip/Popup_ItemTooltip.h"
#include "net/AchIDs.h"
#include "net/messages/items.pb.h"
#include "net/messages/items/growth.pb.h"
#include "platform/PlatformManager.h"
#include "prefs/GamePrefs.h"
#include "shell/player/MyPlayer.h"
#include "ui/GlobalData.h"
#include "ui/texts/GameTexts.h"

using network::TItem;
using Utility::SFormat;

static void ShowCount(const AnimatedButton& button, const ResourceItem* item, const std::string& text) {
  button.node->Find<Image>("Coin")->SetPicture(item ? GetIcon(*item) : nullptr);
  button.node->Find<Label>("Amount")->SetText(text);
}

ENUM(WeaponInfoTab, STATS, OPTIONS)

class Popup_WeaponInfo : public WeaponScreen {
  FIELDS(WeaponScreen, cell, txtName, imgGrade, txtGrade, imgWeaponType, txtUltimateLevel, anim, fxLevelUps, tab,
         tableStats, panelDescs, panelOptions, groupUnderReview, groupDefault, goGrowth, btLevelUp, btUpgrade, btAwaken,
         btUltimateLevelUp, goControlLevel, btDecompose, btEquip)
  ACTIONS(Redraw, OnWeaponType, OnLevelUp, OnUpgrade, OnAwaken, OnAwakenBlocked, OnUltimateLevelUp, OnDecompose,
          OnGymLevel, OnEquip)
 public:
  void InitializeUsingToken(const std::vector<std::string>& tokens) override {
    WeaponScreen::InitializeUsingToken(tokens);
    isUnderReview = !tokens.empty() && tokens[0] == "REVIEW";
  }

  void Refresh() override {
    if (!FindWeapon()) {
      if (!weapon) LogWarning("There is no weapon to show for {}", subjectID);
      return Hide();
    }
    groupUnderReview->node->SetActive(isUnderReview);
    if (!keepsCell) cell->Refresh(weapon, {});
    SetPanelIcon();
    const bool hasOptions = row->shurikenOptionEnabled || row->ultimateShurikenOptionEnabled;
    tab->node->SetActive(hasOptions);
    tab->GetTab(WeaponInfoTab::OPTIONS)
        ->label->SetText(L(IsUltimate(*weapon) ? "Popup_WeaponInfo_UltimateStats" : "Popup_WeaponInfo_AwakenStats"));
    const bool canChangeOptions = IsInGym() ? row->testable : IsOwned(*weapon) && row->grade >= awakenGrade;
    panelOptions->Show(weapon, canChangeOptions && !isUnderReview);
    SetStats();
    panelDescs->Show(weapon);
    SetButtons();
    const bool hasRoom = !isUnderReview && !groupDefault->IsActiveSelf();  // where there is nothing to do yet
    const bool isSmall = hasOptions && !LiesOnItsSide();                   // the stats below need the height
    const float usual = LiesOnItsSide() ? 410 : 450;                       // there at least: all buttons are below it
    anim->node->SetHeight((isSmall ? 260 : usual) + (hasRoom ? 250 : 0));
    cell->node->SetScale(hasRoom ? 1.7f : isSmall ? 1.3f : 1.5f);
  }

  void Resized() override { Redraw(); }  // the phone was turned
  bool IsBusy() const override { return isAwakening; }

 private:
  // --- Drawing

  bool FindWeapon() {
    if (!isUnderReview) {
      row = ResourceItem::Get(int(subjectID));
      if (row) weapon = GetWeapon(row->id);
      return row && row->type == ItemType::WEAPON;
    }
    const ItemPtr& item = MyPlayer::Get()->GetItem(subjectID);
    row = item && item->count() > 0 ? GetCandidate(*item) : nullptr;
    if (!row) return false;
    groupUnderReview->Show(item);
    if (weapon && weapon->data_id() == row->id) return true;
    auto candidate = std::make_shared<TItem>();
    candidate->set_data_id(row->id);
    weapon = candidate;
    return true;
  }

  void SetPanelIcon() {
    const GlobalData& pictures = GlobalData::Get();
    imgGrade->SetPicture(pictures.GetLabelGradeSprite(row->grade));
    txtGrade->SetText(L(SFormat("Grade_{0}", row->grade)));
    txtName->SetText((weapon->level() >= 1 ? SFormat("Lv.{0} ", weapon->level()) : "") + row->name +
                     (isUnderReview ? " " + L("Popup_WeaponInfo_UnderReview") : ""));
    imgWeaponType->SetPicture(pictures.GetElementSprite(Utility::GetElementTag(*row)));
    anim->node->Find<Image>("Rays")->color = pictures.GetGradeColor(row->grade);
  }

  void SetStats() {
    using Line = std::pair<const AddStats::AddStat*, bool>;
    std::vector<Line> lines;
    for (auto& stat : row->equipAddStats.Stats()) lines.emplace_back(&stat, true);
    for (auto& stat : row->addStats.Stats()) lines.emplace_back(&stat, false);
    const float mul = 1 + GetAwakenBonuses(*weapon).stats / 100;
    const int level = GetDisplayLevel(*weapon);
    tableStats->Initialize(lines, [&](const Line& line, Node& shown) {
      auto [stat, isEquip] = line;
      std::string key;
      const bool isPercent = ReplacePercent(stat->key, key);
      const bool isAdded = stat->key == UnitStat::MULTI_SHOT_CNT || stat->key == UnitStat::PENETRATION_CNT;
      const std::string format = std::string(isAdded ? "+" : "") + "{0:0.#}" + (isPercent ? "%" : "");
      shown.Find<Label>("Name")->SetText(L(key));
      shown.Find<Label>("Desc")->SetText(ColorStatMul(format, stat->value, level, mul));
      shown.Find("Equip")->SetActive(isEquip);
      shown.Find("Own")->SetActive(!isEquip);
      shown.Get<AnimatedButton>()->SetOnClick(this,
                                              [key, descKey = key + "_DESC", value = mul * stat->value.Get(level)] {
                                                if (L(descKey) != descKey)
                                                  Popup_ItemTooltip::Show(L(key), L(descKey, value));
                                              });
    });
  }

  void SetButtons() {
    const bool isTried =
        IsInGym() && !isUnderReview && row->testable && tab->Value<WeaponInfoTab>() != WeaponInfoTab::OPTIONS;
    const bool canGrow = !IsInGym() && IsOwned(*weapon), isUltimate = IsUltimate(*weapon);
    const int grade = row->grade;
    groupDefault->SetActive(isTried || canGrow);
    goControlLevel->SetActive(isTried);
    goGrowth->SetActive(canGrow);
    btDecompose->node->SetActive(canGrow && grade >= decomposeGrade &&
                                 (grade != awakenGrade || isUltimate || weapon->level() >= row->maxLevel));
    btLevelUp->node->SetActive(!isUltimate);
    btUpgrade->node->SetActive(grade < decomposeGrade || grade > awakenGrade);
    btAwaken->node->SetActive(grade >= awakenGrade);
    btAwaken->SetInteractable(weapon->level() >= row->awakenMinLevel.Get(1));
    btUltimateLevelUp->node->SetActive(isUltimate);
    txtUltimateLevel->SetText("");
    if (!canGrow) return;
    SetLevelUpButton();
    SetUpgradeButton();
    if (isUltimate) SetUltimateLevelUpButton();
  }

  void SetLevelUpButton() {
    const int level = weapon->level(), required = row->levelUpCount.Get(level);
    const bool isHighest = level >= row->maxLevel, isPossible = level < GetLevelCap(*weapon, *row);
    ShowCount(*btLevelUp, row,
              isHighest    ? "MAX"
              : isPossible ? SFormat("{0}/{1}", weapon->count(), required)
                           : SFormat("{0}/???", weapon->count()));
    Found<Node> money = btLevelUp->node->Find("Money");
    money->SetActive(isPossible);
    ShowPrice(*money, ItemIDs::COIN, row->levelUpPrice.Get(level));
    const bool isFree = !IsAsking(this) || btLevelUp->IsPressed();  // one that is held goes on
    btLevelUp->SetInteractable(isFree && MayRaiseWeapon(*MyPlayer::Get(), *weapon));
  }

  void SetUpgradeButton() {
    const bool isUpgradable = ResourceManager::Get().IsWeaponUpgradable(*row);
    btUpgrade->SetInteractable(isUpgradable);
    ShowCount(
        *btUpgrade, row,
        isUpgradable ? SFormat("{0}/{1}", weapon->count(), row->upgradeCount) : SFormat("{0}/???", weapon->count()));
  }

  void SetUltimateLevelUpButton() {
    const int level = weapon->option().ultimate_shuriken_option().level(),
              material = row->levelUpUltimateItemID.Get(level);
    const int64_t held = MyPlayer::Get()->GetItemCount(material), required = row->levelUpUltimateCount.Get(level);
    const bool hasNext = HasNextUltimateLevel(*weapon, *row);
    txtUltimateLevel->SetText(L("Popup_WeaponInfo_UltimateLevel_F", level));
    ShowCount(*btUltimateLevelUp, ResourceItem::Get(material), hasNext ? SFormat("{0}/{1}", held, required) : "MAX");
    btUltimateLevelUp->SetInteractable(hasNext && held >= required && !IsAsking(this));
  }

  void OnWeaponType() { Open("Popup_ElementInfo"); }

  // --- What the buttons do

  void PlayFXLevelUp() {
    anim->Play("LevelUp");
    Particles::RestartAll(*fxLevelUps);
  }

  void OnLevelUp() {
    network::LevelUpItem request;
    request.set_item_data_id(row->id);
    request.set_cnt(1);
    auto done = [this](auto&) {
      MyPlayer& me = *MyPlayer::Get();
      const ItemPtr raised = me.GetOrCreateItem(row->id);
      PlayFX("ui_dagger_up");
      ShowInField();
      PlatformManager::LogEvent("Upgrade_Item",
                                {{"Item_Id", std::to_string(raised->id())}, {"Level", raised->level()}});
      const bool canAwakenNow = row->grade == awakenGrade && raised->level() == row->awakenMinLevel.Get(1);
      if (canAwakenNow && !me.IsAchievementCompletedOrGotReward(AchIDs::CONTENTS_GUIDE_AWAKE_WEAPON)) {
        me.ClearAchievement(AchIDs::CONTENTS_GUIDE_AWAKE_WEAPON);
      }
      PlayFXLevelUp();
    };
    Ask(this, request, done, {.withLoading = false, .notice = GameManager::Notice::CenterLabel});
  }

  void OnUpgrade() {
    weapon->level() < row->maxLevel ? GameManager::Get().ShowToast(L("Popup_WeaponInfo_AlertMaxLevel"))
                                    : void(Open("Popup_WeaponUpgrade"));
  }

  void OnDecompose() {
    row->grade == decomposeGrade && !MyPlayer::Get()->IsNormalWeaponMaster()
        ? GameManager::Get().ShowToast(L("Popup_WeaponInfo_DivineDecomposeBlocked"))
        : void(Open("Popup_DecomposeWeapon"));
  }

  void OnAwakenBlocked() {
    GameManager::Get().ShowToast(L("Popup_WeaponInfo_AwakenBlocked", row->awakenMinLevel.Get(1)));
  }

  void OnAwaken() {
    Ref<UIPopup> awakening = Open("Popup_Awaken");
    if (!awakening) return;
    isAwakening = true;
    awakening->onHide.Add(this, [this, before = GetAwakenStage(*weapon)] { Run(ShowAwakened(before)); });
  }

  Routine ShowAwakened(int stageBefore) {
    const int stage = GetAwakenStage(*GetWeapon(row->id));
    if (stage != stageBefore) tab->SetSelected(WeaponInfoTab::OPTIONS);
    if (stage != stageBefore && stage == row->awakenMaxLevel.Count() && row->ultimateShurikenOptionEnabled) {
      anim->Play("Change");
      co_await Seconds(0.1f);
      isAwakening = false;
      keepsCell = true;
      Redraw();
      co_await Seconds(0.25f);
    }
    isAwakening = keepsCell = false;
    Redraw();
  }

  void OnUltimateLevelUp() {
    network::UltimateLevelUpItem request;
    request.set_item_id(weapon->id());
    request.set_cnt(1);
    auto done = [this](auto&) {
      ShowInField();
      if (!IsOpen()) return;
      PlayFX("ui_dagger_up");
      anim->Play("Upgrade");
      tab->SetSelected(WeaponInfoTab::OPTIONS);
    };
    Ask(this, request, done, {.withLoading = false, .notice = GameManager::Notice::CenterLabel, .outlives = true});
  }

  void OnGymLevel(int by) {
    TItem lent = *weapon;
    const int cap = std::max(GetLevelCap(lent, *row), lent.level());
    lent.set_level(by > 0 ? std::min(lent.level() + 1, cap) : std::max(lent.level() - 1, 1));
    network::TItemShurikenOption& points = *lent.mutable_option()->mutable_shuriken_option();
    Utility::ClearOptionPoint(points);
    points.set_option_point(lent.level());
    TryInGym(lent);
    if (by > 0) PlayFXLevelUp();
  }

  void OnEquip() {
    const ItemPtr chosen = weapon;
    blockHide = false;
    Hide();
    gameEvents.DispatchEvent(GameEventType::TAB_ITEMS_EQUIP_CARD, chosen);
  }

  Ref<UIPopup> Open(std::string screen) { return ShowPopup(screen + ":" + std::to_string(row->id)); }

  Ref<Cell_Card> cell;
  Ref<Label> txtName, txtGrade, txtUltimateLevel;
  Ref<Surface> imgGrade;
  Ref<Image> imgWeaponType;
  Ref<Clips> anim;
  Ref<Node> fxLevelUps, groupDefault, goGrowth, goControlLevel;
  Ref<UITabBar_Old> tab;
  Ref<GameObjectGenerator> tableStats;
  Ref<Panel_WeaponDescs> panelDescs;
  Ref<Panel_WeaponOptions> panelOptions;
  Ref<Panel_WeaponReview> groupUnderReview;
  Ref<AnimatedButton> btLevelUp, btUpgrade, btAwaken, btUltimateLevelUp, btDecompose, btEquip;

  bool isUnderReview = false;
  bool isAwakening = false, keepsCell = false;  // what an awakening changes shows only when its screen has closed
  ItemPtr weapon;
  const ResourceItem* row = nullptr;
};
REGISTER(Popup_WeaponInfo)

int GetDisplayLevel(const TItem& weapon) {
  const bool isSpent = GetData(weapon)->grade == awakenGrade && weapon.level() == 1 && weapon.count() == 0;
  return isSpent ? 0 : weapon.level();
}
