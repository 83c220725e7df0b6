#include "core/NumberTexts.h"
#include "core/Parse.h"
#include "data/Localizer.h"
#include "data/ResourceItem.h"
#include "data/WeaponOptions.h"
#include "features/equipment/Equipment.h"
#include "features/equipment/options/OptionScreens.h"
#include "features/equipment/parts/Parts.h"
#include "features/inventory/InventoryRules.h"
#include "items/ItemScreen.h"
#include "items/Price.h"
#include "items/tooltip/Popup_ItemTooltip.h"
#include "net/messages/items/using.pb.h"
#include "platform/PlatformManager.h"
#include "shell/Ask.h"
#include "shell/scenes/Connections.h"
#include "ui/Nodes.h"
#include "ui/lists/UITabBar_Old.h"
#include "ui/popups/Popup_Text.h"

// In a sentence: "Attack +1%, Health" and "+1%"
static OptionText InOneLine(OptionText text) {
  for (size_t end; (end = text.name.find('\n')) != std::string::npos;) {
    const size_t valueEnd = text.value.find('\n');
    text.name.replace(end, 1, " " + text.value.substr(0, valueEnd) + ", ");
    text.value.erase(0, valueEnd + 1);
  }
  return text;
}

ENUM(OptionTab, SUB, SPECIAL)

// Re-rolls one option of an item and lets the player take the result or not; unlocks further ones. The result under
// review is read from the ticket's record.
class Popup_EquipmentSubOptionChange : public ItemScreen {
  FIELDS(ItemScreen, stage, mainOptions, bar, objOption, btTicketInfo, btUnlockTicketInfo, goRerollCount, txtDescInfo,
         txtLeftRerollLimit, btAddRerollCount, objActions, btTicket, btChooseChange, objConfirm, goClose)
  ACTIONS(OnTab, OnDescInfo, OnTicket, OnChooseChange, OnAddRerollCount, OnConfirm)
 public:
  void InitializeUsingToken(const std::vector<std::string>& tokens) override {
    ItemScreen::InitializeUsingToken(tokens);
    // The ticket holds one result, and what was paid for before is decided first.
    const ItemPtr waiting = HasItem() ? GetItemUnderReroll(Row().rerollUtilityID.Get(1)) : nullptr;
    if (waiting && waiting->id() != itemID) {
      itemID = waiting->id();
      Utility::ToToast("Refusal_ReviewWaits");
    }
    if (HasItem() && GetOptionReview(*Item())) state = State::DECIDING;
    if (!Item() || tokens.size() < 2 || Utility::TryParse<int>(tokens[1]) != int(OptionTab::SPECIAL)) return;
    slots = GetOptionSlots(*Item());
    if (std::ranges::any_of(slots, &OptionSlot::IsSpecial)) bar->SetSelected(OptionTab::SPECIAL);
  }

  void OnCancel() override {
    if (MayLeave()) ItemScreen::OnCancel();
  }

 private:
  enum class State {  // changed by replies only
    CHOOSING,
    DECIDING,  // a result waits: before anything else it is taken or not
    DECIDED,   // and the field has not heard of it yet
    UNSURE,    // a reply was lost, or a decision refused: the ticket's record holds, and the screen can be left
  };

  bool MayLeave() const { return state == State::CHOOSING || state == State::UNSURE; }
  bool ShowsSpecial() const { return bar->Value<OptionTab>() == OptionTab::SPECIAL; }
  bool MayChoose() const { return MayLeave() && !review; }
  bool IsBusy() const override { return ItemScreen::IsBusy() || IsAsking(this); }
  OptionSlot Selected() const { return Utility::GetSafe(slots, selected, OptionSlot{OptionSlot::EMPTY}); }

  void Draw() override {
    const bool isWaiting = state == State::DECIDING || state == State::UNSURE;
    review = isWaiting ? GetOptionReview(*Item()) : std::nullopt;
    if (state == State::DECIDING && !review) return ItemScreen::OnCancel();  // the server has withdrawn it
    slots = GetOptionSlots(*Item());
    if (review && review->slot >= 0) selected = review->slot;
    if (review) bar->SelectSilently(Selected().IsSpecial() ? OptionTab::SPECIAL : OptionTab::SUB);
    bar->node->SetActive(std::ranges::any_of(slots, &OptionSlot::IsSpecial));
    bar->node->touchable = MayChoose();

    stage->Show(Item());
    mainOptions->Show(ToRows(GetMainLines(*Item())));
    txtDescInfo->SetText(L("Popup_EquipmentSubOptionChange_Detail_Info"));
    RefreshTickets();
    rows = Utility::GetRecycleChildren(objOption.Get(), int(slots.size()));
    for (size_t i = 0; i < rows.size(); i++) RefreshRow(*rows[i], int(i));
    RefreshButtons();
  }

  void RefreshTickets() {
    auto show = [this](AnimatedButton& button, const ResourceItem* ticket) {
      button.node->SetActive(ticket);
      if (!ticket) return;
      button.node->Find<Image>("Icon")->SetPicture(GetIcon(*ticket));
      button.node->Find<Label>("Count")->SetText(Utility::ToMoneyNum(MyPlayer::Get()->GetItemCount(ticket->id)));
      button.SetOnClick(this, [ticket] { Popup_ItemTooltip::Show(ticket->name, ticket->desc); });
    };
    const bool unlocks = HasGradedOptions(Row()) && Row().type == ItemType::GEAR;
    show(*btTicketInfo, ResourceItem::Get(Row().rerollUtilityID.Get(1)));
    show(*btUnlockTicketInfo, unlocks ? ResourceItem::Get(Row().addOptionsUtilityID) : nullptr);
  }

  void RefreshRow(Node& row, int index) {
    const OptionSlot slot = At(slots, index);
    const bool isSelected = index == selected && slot.kind != OptionSlot::EMPTY;
    const OptionText now = slot.HasOption()                  ? DescribeOption(Row(), slot)
                           : slot.kind == OptionSlot::LOCKED ? OptionText{L("Popup_EquipmentSubOptionChange_Locked")}
                                                             : OptionText();
    OptionText after = slot.HasOption() ? now : OptionText();
    if (isSelected && review) {
      after = DescribeResult(Row(), review->resultID, std::max(slot.level, 1));
    } else if (isSelected) {
      after = {L("Popup_EquipmentSubOptionChange_Unknown_Name"), L("Popup_EquipmentSubOptionChange_Unknown_State")};
    }
    ShowOption(*row.Find("Before"), now);
    ShowOption(*row.Find("After"), after);

    int topLevel = 0;
    for (const OptionSlot& one : slots) topLevel = std::max(topLevel, one.kind == OptionSlot::SUB ? one.level : 0);
    const bool hasLevel = slot.kind == OptionSlot::SUB || slot.kind == OptionSlot::ELEMENT;
    row.Find("Star")->SetActive(hasLevel && slot.level == topLevel && !HasGradedOptions(Row()));
    row.Find("Lock")->SetActive(slot.kind == OptionSlot::LOCKED);
    row.Find("Selected")->SetActive(isSelected);
    row.Find("Arrow")->opacity = isSelected ? 1 : 0.2f;
    row.Find("After")->opacity = isSelected ? 1 : 0.45f;
    row.opacity = slot.kind == OptionSlot::EMPTY || (review && !isSelected) ? 0.4f : 1;
    row.touchable = slot.kind != OptionSlot::EMPTY && MayChoose();
    row.SetActive(slot.IsSpecial() == ShowsSpecial());
    row.Get<Button>()->SetOnClick(this, [this, index] {
      selected = index;
      Refresh();
    });
  }

  void RefreshButtons() {
    const OptionSlot slot = Selected();
    const bool isGraded = HasGradedOptions(Row()), unlocks = slot.kind == OptionSlot::LOCKED;
    const bool isInTab = isGraded || slot.IsSpecial() == ShowsSpecial();
    objActions->SetActive(MayChoose());
    objConfirm->SetActive(review.has_value());
    goClose->SetActive(MayLeave());
    goRerollCount->SetActive(!isGraded);
    btChooseChange->node->SetActive(!isGraded);
    txtLeftRerollLimit->SetText(GetChooseChangeLeftCountString(*Item()));
    btAddRerollCount->SetInteractable(MayChoose());

    const WeaponOptionGroup* group = slot.kind == OptionSlot::SUB ? FindOptionGroup(Row(), slot.id) : nullptr;
    const bool isDeprecated = group && group->deprecated;
    const int ticketID = unlocks ? int(Row().addOptionsUtilityID) : int(Row().rerollUtilityID.Get(1)),
              cost = unlocks ? Row().addOptionsUtilityCount : Row().rerollCost;
    const bool canPay = MyPlayer::Get()->GetItemCount(ticketID) >= cost;
    DrawPrice(*btTicket->node, ticketID, Utility::ToMoneyNum(cost));
    btTicket->node->Find<Label>("Label")->SetText(unlocks ? L("Popup_EquipmentSubOptionChange_Unlock")
                                                          : L("Popup_EquipmentSubOptionChange_Change"));
    btTicket->GetInteractor()
        .Update(isInTab && slot.kind != OptionSlot::EMPTY, unlocks
                                                               ? "Popup_EquipmentSubOptionChange_UnlockOption_Toast"
                                                               : "Popup_EquipmentSubOptionChange_ChooseOption_Toast")
        .Update(canPay, std::to_string(StatusCode::NOT_ENOUGH_TICKET))
        .Update(!isDeprecated || isGraded, "Popup_EquipmentSubOptionChange_DeprecatedOption_Toast")
        .Apply();
    btChooseChange->GetInteractor()
        .Update(isInTab && slot.HasOption(), "Popup_EquipmentSubOptionChange_ChooseOption_Toast")
        .Update(MayChooseOption(*Item(), slot.id))
        .Apply();
    btChooseChange->node->Find("Contents")->opacity = isInTab ? 1 : 0.7f;
  }

  void OnTab() {
    if (Item()) Refresh();
  }

  void OnDescInfo() {
    std::string key = "Popup_EquipmentSubOptionChange_Detail";
    std::string ofType = Utility::SFormat("Popup_EquipmentSubOptionChange_Detail_{0}", NameOf(Row().type));
    if (HasGradedOptions(Row()) && Localizer::Get().TryGetString(ofType)) key = ofType;
    GameManager::Get().ShowPopup<Popup_Text>()->Initialize(L(key), Localizer::Get().GetList(key + "_Tab"),
                                                           Localizer::Get().GetList(key + "_Text"));
  }

  void OnTicket() { Selected().kind == OptionSlot::LOCKED ? OnUnlock() : OnReroll(); }

  void OnReroll(std::optional<OptionSlot> target = {}, Ref<UIPopup> chooser = {}) {
    if (!target && MyPlayer::Get()->GetItemCount(Row().rerollUtilityID.Get(1)) < Row().rerollCost)
      return Utility::ToToast(std::to_string(StatusCode::NOT_ENOUGH_ITEM));
    const OptionText now = InOneLine(DescribeOption(Row(), Selected())),
                     wished = target ? InOneLine(DescribeChoice(Row(), *target, OptionStats::All)) : OptionText();
    const std::string key = std::string("Popup_EquipmentSubOptionChange_") + (target ? "Target" : "") + "Warning";
    const std::string question = Selected().kind == OptionSlot::WEAPON_SKILL
                                     ? L(key + "_Weapon", now.name, wished.name)
                                     : L(key, now.name, now.value, wished.name, wished.value);
    Confirm(this, question, [=, this] {
      if (chooser) chooser->Hide();
      UseUtilityReroll(target);
    });
  }

  void UseUtilityReroll(std::optional<OptionSlot> target) {
    network::UseCashItem request;
    NameRerollTicket(request, Row());
    request.set_param1(int32_t(uint32_t(Item()->id())));
    request.set_param2(Selected().ForRequest());
    request.set_target_item_id(Item()->id());
    request.set_cnt(target ? 0 : Row().rerollCost);
    if (target) request.set_param3(target->id);

    auto rolled = [this, isChosen = target.has_value()](auto&) {
      isChosen ? OnConfirm(true) : InitReroll();
      PlatformManager::LogEvent("Change_Option", {{"Grade", Row().grade}, {"Type", std::string(NameOf(Row().type))}});
    };
    Ask(this, request, rolled, {.lost = [this] { state = State::UNSURE; }, .skipRefreshEdge = true});
  }

  void InitReroll() {
    state = GetOptionReview(*Item()) ? State::DECIDING : State::UNSURE;  // it may be told later
    Refresh();
    Node* row = review ? Utility::GetSafe(rows, selected) : nullptr;
    if (!row) return;
    row->Find<Particles>("Success")->Restart();
    Pop(row->Find("After"), 1.5f, 0.4f).SetEase(Ease::OutBack);
  }

  // The field is told first. Until then what was decided cannot be decided again.
  void OnConfirm(bool takesResult) {
    network::UseCashItem request;
    NameRerollTicket(request, Row());
    request.set_param1(takesResult);
    request.set_param2(0);
    request.set_target_item_id(0);
    auto decided = [this](auto&) {
      state = State::DECIDED;
      auto reload = [this](bool) {
        state = State::CHOOSING;
        Redraw();
      };
      Connections::Get().LoginEdgeServer({this, reload}, {.showLoading = true});
    };
    Ask(this, request, decided, {.failed = [this] { state = State::UNSURE; }});
  }

  void OnUnlock() {
    if (MyPlayer::Get()->GetItemCount(Row().addOptionsUtilityID) < 1)
      return Utility::ToToast(std::to_string(StatusCode::NOT_ENOUGH_ITEM));
    Confirm(this, L("Popup_EquipmentSubOptionChange_UnlockWarning"), [this] {
      const ItemPtr& ticket = MyPlayer::Get()->GetItemByDataID(Row().addOptionsUtilityID);
      if (!ticket) return;
      network::UseCashItem request;
      request.set_item_id(ticket->id());
      request.set_target_item_id(Item()->id());
      request.set_cnt(Row().addOptionsUtilityCount);
      auto unlocked = [this, newest = Item()->option().weapon_options_size()](auto&) {
        auto reload = [this, newest](bool) {
          selected = newest;
          Redraw();
        };
        Connections::Get().LoginEdgeServer({this, reload}, {.showLoading = true});
        PlatformManager::LogEvent("Unlock_Option", {{"Grade", Row().grade}});
      };
      Ask(this, request, unlocked, {.skipRefreshEdge = true});
    });
  }

  void OnChooseChange() {
    auto picked = [this](OptionSlot target, Ref<UIPopup> chooser) {
      if (Alive()) OnReroll(target, chooser);
    };
    ShowChooseChange(Item(), Selected(), {this, picked});
  }

  void OnAddRerollCount() {
    ShowAddRerollCount(Item(), GetChooseChangeLeftCountString, {this, [this](const ItemPtr&) { Redraw(); }});
  }

  Ref<GearStage> stage;
  Ref<OptionList> mainOptions;
  Ref<UITabBar_Old> bar;
  Ref<Node> objOption, goRerollCount, objActions, objConfirm, goClose;
  Ref<Label> txtDescInfo, txtLeftRerollLimit;
  Ref<AnimatedButton> btTicketInfo, btUnlockTicketInfo, btAddRerollCount, btTicket, btChooseChange;

  std::vector<OptionSlot> slots;
  std::vector<Utility::RecycledChild> rows;  // one for each slot
  int selected = 0;
  State state = State::CHOOSING;
  std::optional<OptionReview> review;  // what there is to decide
};
REGISTER(Popup_EquipmentSubOptionChange)

void ShowOption(Node& words, const OptionText& text) {
  words.Find<Label>("Name")->SetText(text.name);
  words.Find<Label>("State")->SetText(text.value);
  words.Find<Image>("Icon")->SetPicture(text.icon);
}
