#include "core/NumberTexts.h"
#include "data/ResourceItem.h"
#include "features/equipment/Equipment.h"
#include "features/equipment/EquipmentRules.h"
#include "features/equipment/OptionRules.h"
#include "features/equipment/parts/Parts.h"
#include "items/ItemScreen.h"
#include "net/messages/items.pb.h"
#include "net/messages/items/growth.pb.h"
#include "platform/PlatformManager.h"
#include "shell/Ask.h"
#include "shell/items/ItemTexts.h"
#include "shell/player/MyPlayer.h"
#include "ui/lists/UITableView.h"

// True when they suffice.
static bool ShowTickets(const ResourceItem& target, Image& icon, Label& count) {
  const ResourceItem* ticket = ResourceItem::Get(target.inheritOptionItemID);
  const int64_t owned = MyPlayer::Get()->GetItemCount(target.inheritOptionItemID);
  const bool isEnough = owned >= target.inheritOptionCount;
  icon.SetPicture(ticket ? GetIcon(*ticket) : nullptr);
  count.SetText(Utility::SFormat("<color={0}>{1}</color>/{2}", isEnough ? "white" : "red", Utility::ToMoneyNum(owned),
                                 Utility::ToMoneyNum(target.inheritOptionCount)));
  return isEnough;
}

// Asks once more, and sends the request.
class Popup_EquipmentInherit_Alert : public UIPopup {
  FIELDS(UIPopup, cellSource, cellTarget, txtSourceItem, txtTargetItem, imgTicket, txtTicketCnt)
  ACTIONS(OnInherit)
  REDRAWS_ON(MY_PLAYER_ITEM_UPDATED)
 public:
  void Initialize(const ItemPtr& targetItem, const ItemPtr& sourceItem, UIPopup* parentPopup) {
    target = targetItem;
    source = sourceItem;
    parent = parentPopup;
    cellSource->Refresh(source);
    cellTarget->Refresh(target);
    txtSourceItem->SetText(L("Popup_EquipmentInherit_Alert_Source", GetGearName(*source)));
    txtTargetItem->SetText(L("Popup_EquipmentInherit_Alert_Target", GetGearName(*target)));
  }

  void Refresh() override {
    if (target) ShowTickets(*GetData(*target), *imgTicket, *txtTicketCnt);
  }

 private:
  void OnInherit() {
    if (!target) return Hide();
    network::InheritOptionItem request;
    request.set_source_item_id(source->id());
    request.set_target_item_id(target->id());
    auto inherited = [this](auto&) {
      PlatformManager::LogEvent("Inherit_Option", {{"TargetQuality", GetData(*target)->quality},
                                                   {"SourceQuality", GetData(*source)->quality}});
      if (parent) parent->Hide();
      ShowEquipmentInfo(MyPlayer::Get()->GetItem(target->id()));
      Hide();
    };
    Ask(this, request, inherited, {.failed = [this] { Hide(); }, .notice = GameManager::Notice::None});
  }

  Ref<Cell_Equipment> cellSource, cellTarget;
  Ref<Label> txtSourceItem, txtTargetItem;
  Ref<Image> imgTicket;
  Ref<Label> txtTicketCnt;
  ItemPtr target, source;
  Ref<UIPopup> parent;
};
REGISTER(Popup_EquipmentInherit_Alert)

// Hands the level and the options of other gear down to this one.
class Popup_EquipmentInherit : public ItemScreen {
  FIELDS(ItemScreen, cellTarget, cellRegistered, btDeselect, txtName, txtLevel, goSelectTable, table, goInheritInfo,
         goBefore, goAfter, imgTicket, txtTicketCnt, btInherit)
  ACTIONS(OnDeselect, OnInherit)
 private:
  void Draw() override {
    const ItemList sources = GetInheritSources(*Item());
    if (std::ranges::count(sources, source) == 0) source = nullptr;
    cellTarget->Refresh(Item());
    cellRegistered->Refresh(source);
    cellRegistered->node->SetActive(bool(source));
    txtName->SetText(GetGearName(*Item()));
    txtLevel->SetText(source ? Utility::SFormat("Lv.{0}", source->level()) : "");
    btDeselect->node->SetActive(bool(source));
    goInheritInfo->SetActive(bool(source));
    goSelectTable->SetActive(!source);
    if (source) {
      RefreshColumn(*goBefore, *Item());
      RefreshColumn(*goAfter, *source);
    } else {
      RefreshTable(sources);
    }

    const bool canPay = ShowTickets(Row(), *imgTicket, *txtTicketCnt);
    auto tellWhyNot = [this] {
      const ResourceItem* ticket = ResourceItem::Get(Row().inheritOptionItemID);
      GameManager::Get().ShowToast(!source ? L("Popup_EquipmentInherit_Alert_NULL_ITEM")
                                           : L("Popup_EquipmentInherit_NoTicket", ticket ? ticket->name : ""),
                                   2);
    };
    btInherit->GetInteractor().Update(this, source && canPay, tellWhyNot).Apply();
  }

  void RefreshTable(const ItemList& sources) {
    table->Initialize(this, int(sources.size()), [this, sources](int row, Cell_Equipment& cell) {
      const ItemPtr& item = At(sources, row);
      cell.Refresh(item).ShowEquipped(IsWorn(*item));
      cell.bt->SetOnClick(this, [this, item] {
        IsWorn(*item) ? Utility::ToToast("Popup_RegisterEquipment_EquippedAlert") : Choose(item);
      });
    });
  }

  // The target, with the levels and the sub-options of `giver`.
  void RefreshColumn(Node& column, const network::TItem& giver) {
    const OptionLines own = ToMainOptionStats(*Item());
    const OptionLines lines = ToMainOptionStats(*Item(), giver.level(), giver.option().main_option_level());
    auto damage = std::ranges::find(lines, UnitStat::SUB_ATTACK_2_PERCENT, &OptionData::stat);
    std::string damageText = damage == lines.end() ? "-" : damage->valueString;
    std::erase(damageText, '+');
    auto judged = [&](const std::string& text, bool isLoss) {
      return &giver == Item().get() ? text
                                    : Utility::SFormat("<color={0}>{1}</color>", isLoss ? "#FF2567" : "#A0FF3A", text);
    };
    column.Find<Label>("Level")->SetText(judged(std::to_string(giver.level()), Item()->level() > giver.level()));
    column.Find<Label>("Damage")->SetText(judged(damageText, !own.empty() && own[0].value > lines[0].value));

    OptionRows rows;
    for (const OptionSlot& slot : GetOptionSlots(giver)) {
      if (slot.kind != OptionSlot::SUB) continue;
      OptionText text = DescribeOption(*GetData(giver), slot);
      rows.push_back({text.name + "\t" + text.value, text.icon});
    }
    rows.resize(size_t(std::max(Row().optionMaxCount, 0)), {.isLocked = true});
    column.Find<OptionList>("Options")->Show(rows);
  }

  void Choose(const ItemPtr& item) {
    source = item;
    Refresh();
  }

  void OnDeselect() { Choose(nullptr); }

  void OnInherit() { GameManager::Get().ShowPopup<Popup_EquipmentInherit_Alert>()->Initialize(Item(), source, this); }

  Ref<Cell_Equipment> cellTarget, cellRegistered;
  Ref<AnimatedButton> btDeselect, btInherit;
  Ref<Image> imgTicket;
  Ref<Label> txtName, txtLevel, txtTicketCnt;
  Ref<Node> goSelectTable, goInheritInfo, goBefore, goAfter;
  Ref<UITableView> table;
  ItemPtr source;  // as it was chosen; once it has changed it may have nothing left to hand down
};
REGISTER(Popup_EquipmentInherit)
