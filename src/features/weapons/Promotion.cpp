// Spare copies of a weapon at its highest level become weapons of the next grade: of one weapon, or of all at once.
#include "data/ResourceItem.h"
#include "data/ResourceManager.h"
#include "engine/controls/CustomDropdown.h"
#include "features/weapons/WeaponScreen.h"
#include "items/cells/Cell_Card.h"
#include "items/received/Received.h"
#include "net/messages/items/growth.pb.h"
#include "platform/PlatformManager.h"
#include "shell/player/MyPlayer.h"
#include "ui/GlobalData.h"

using Utility::SFormat;

static void ShowPromoted(const network::UpgradeItem::Result& result) {
  ShowReceived(result.add_items(), {.form = ReceivedForm::Grid, .title = L("Popup_ItemUpgrade_UpgradeSuccess")});
  UIPopup::PlayFX("ui_dagger_up");
  gameEvents.DispatchEvent(GameEventType::MY_PLAYER_UPDATED);
}

static std::string GradeName(int grade) { return L(SFormat("Grade_{0}", grade)); }

class Popup_WeaponUpgrade : public WeaponScreen {
  FIELDS(WeaponScreen, cell, imgUnknown, txtItemCount, txtUpgradeCount, btLess, btMore, btUpgrade)
  ACTIONS(OnUpgrade)
 public:
  void Created() override {
    WeaponScreen::Created();
    BindHold(*btLess, -1);
    BindHold(*btMore, 1);
  }

  void Started() override {
    const ResourceItem* row = ResourceItem::Get(int(subjectID));
    if (row && row->upgradeCount > 0) count = GetWeapon(row->id)->count() / row->upgradeCount;
    WeaponScreen::Started();
  }

  void Refresh() override {
    const ItemPtr& weapon = MyPlayer::Get()->GetItemByDataID(int(subjectID));
    const ResourceItem* row = weapon ? GetData(*weapon) : nullptr;
    if (!row) return Hide();
    const int64_t need = count * row->upgradeCount;
    const bool isEnough = weapon->count() >= need;
    cell->Refresh(weapon, {});
    imgUnknown->SetPicture(GlobalData::Get().GetGradeSprite(row->grade + 1));
    txtItemCount->SetText(
        SFormat("{0} <color={1}>(-{2})</color>", weapon->count(), isEnough ? "#CFFF0E" : "#C21515", need));
    txtUpgradeCount->SetText(std::to_string(count));
    btUpgrade->SetInteractable(isEnough && count > 0 && !IsAsking(this));
  }

 private:
  // A tap adds one. From half a second on a held button goes on by itself, ever faster.
  void BindHold(AnimatedButton& button, int value) {
    constexpr double tap = 0.4;
    button.SetOnPressed(this, [this, value] {
      if (held != 0) return;  // by another finger
      held = value;
      pressedAt = Time().real;
      hold = Run(Hold(value));
    });
    button.SetOnReleased(this, [this, value](bool) {
      if (held != value) return;
      held = 0;
      hold.Stop();
      if (Time().real < pressedAt + tap) OnCountAdd(value);
    });
  }

  Routine Hold(int value) {
    constexpr double wait = 0.5, most = 0.43, more = 0.008;
    co_await Seconds(wait);
    for (double updateTime = 0.35;; updateTime += updateTime < most ? more : 0) {
      pressedAt = Time().real - updateTime;  // letting go right after a repetition still counts as a tap
      OnCountAdd(value);
      co_await Seconds(wait - updateTime);
    }
  }

  void OnCountAdd(int value) {
    count = std::max<int64_t>(count + value, 0);
    Refresh();
  }

  void OnUpgrade() {
    btUpgrade->SetInteractable(false);
    if (MyPlayer::Get()->SkipRefreshEdge()) return;  // something else is under way
    network::UpgradeItem request;
    request.set_item_data_id(int(subjectID));
    request.set_count(Saturate<int>(double(count)));
    auto done = [this, request](auto& result) {
      ShowPromoted(result);
      PlatformManager::LogEvent("Promote_Item", {{"Item_Id", request.item_data_id()}, {"Count", request.count()}});
      if (Ref<UIPopup> info = GameManager::Get().GetPopup("Popup_WeaponInfo")) info->OnCancel();
      OnCancel();
    };
    Ask(this, request, done, {.notice = GameManager::Notice::CenterLabel});
  }

  Ref<Cell_Card> cell;
  Ref<Image> imgUnknown;
  Ref<Label> txtItemCount, txtUpgradeCount;
  Ref<AnimatedButton> btLess, btMore, btUpgrade;

  int64_t count = 0;
  int held = 0;  // the step of the button that is pressed
  RoutineHandle hold;
  double pressedAt = 0;
};
REGISTER(Popup_WeaponUpgrade)

class Popup_WeaponAutoUpgrade : public WeaponScreen {
  FIELDS(WeaponScreen, selector, txtDesc, btUpgrade)
  ACTIONS(Redraw, OnUpgrade)
 public:
  void Started() override {
    std::vector<CustomDropdown::Option> options;
    for (int grade = firstGrade; grade <= ResourceManager::Get().WeaponLastUpgradeableGrade() + 1; grade++) {
      const Picture* sprite = GlobalData::Get().GetGradeSprite(grade);
      options.push_back({GradeName(grade), sprite});
      if (!sprite) break;  // there are no such grades, whatever a weapon says
    }
    selector->SetOptions(std::move(options));
    selector->SetSilently(lastSelected.Get());
    WeaponScreen::Started();
  }

  void Refresh() override {
    txtDesc->SetText(L("Popup_WeaponAutoUpgrade_Desc", GradeName(Grade())));
    btUpgrade->SetInteractable(!IsAsking(this));
  }

  void OnCancel() override {
    lastSelected.Set(selector->Value());
    WeaponScreen::OnCancel();
  }

 private:
  static constexpr int firstGrade = 2;
  static inline GamePrefs<int> lastSelected{"Popup_WeaponAutoUpgrade_LastSelected", 0, {.autoSave = true}};

  int Grade() const { return selector->Value() + firstGrade; }

  void OnUpgrade() {
    if (MyPlayer::Get()->SkipRefreshEdge()) return;
    constexpr int allWeapons = -1;
    network::UpgradeItem request;
    request.set_item_data_id(allWeapons);
    request.set_max_grade(Grade());
    auto done = [this, grade = Grade()](auto& result) {
      ShowPromoted(result);
      PlatformManager::LogEvent("Auto_Promote_Item", {{"Item_Id", "Auto"}, {"Grade", grade}});
      OnCancel();
    };
    Confirm(this, L("Popup_WeaponAutoUpgrade_Warning", GradeName(Grade())),
            [=, this] { Ask(this, request, done, {.notice = GameManager::Notice::CenterLabel}); });
  }

  Ref<CustomDropdown> selector;
  Ref<Label> txtDesc;
  Ref<AnimatedButton> btUpgrade;
};
REGISTER(Popup_WeaponAutoUpgrade)
