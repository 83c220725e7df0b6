// Another sub-option for a skin: by chance, and once enough of those were rolled, by choice.
#include "core/NumberTexts.h"
#include "core/Parse.h"
#include "data/Localizer.h"
#include "features/closet/ClosetParts.h"
#include "features/equipment/Equipment.h"
#include "features/equipment/OptionRules.h"
#include "features/inventory/InventoryRules.h"
#include "items/ItemScreen.h"
#include "items/cells/Cell_Skin.h"
#include "items/tooltip/Popup_ItemTooltip.h"
#include "net/StatusCode.h"
#include "net/messages/items.pb.h"
#include "net/messages/items/using.pb.h"
#include "platform/PlatformManager.h"
#include "shell/Ask.h"
#include "shell/items/ItemOptions.h"
#include "shell/scenes/Connections.h"
#include "ui/Nodes.h"

// Rolls a new sub-option for one skin and then lets the player take or refuse it. The result that
// waits is kept on the ticket's record, so Draw asks GetOptionReview on each redraw which of the
// two faces to show, the roll or the decision. UseUtilityReroll starts a roll and OnConfirm ends
// it; a roll with a chosen target goes from the first to the second without asking again. Two
// flags remember a failed roll and a failed decision, and change what the screen says and whether
// it may be closed.
class Popup_SkinSubOptionChange : public ItemScreen {
  FIELDS(ItemScreen, stage, cellSkin, txtDesc, txtBeforeOption, goAfterOption, txtConfirmAfterOption, imgTickets,
         txtTicketCount, txtTicketCost, btChooseChange, objNotConfirms, objConfirms, txtLeftRerollLimit, goClose)
  ACTIONS(OnReroll, OnConfirm, OnAddRerollCount, OnTicketInfo)
 public:
  // `countHexColor` is that of the number, or ""
  static std::string GetChooseChangeLeftCountString(const network::TItem& skin, std::string_view countHexColor) {
    // With 3 left and the colour "cf4e00" the count becomes "<color=#cf4e00>3</color>"; without a
    // colour it is plain "3". Below 1 the colour is not used, as the text then says that choosing
    // is open.
    const int64_t left = GetRerollsLeft(skin);
    if (left < 1) return L("Popup_SkinSubOptionChange_ChooseChange_LeftCount_Rerollable", 0);
    const std::string count =
        Utility::SFormat(countHexColor.empty() ? "{0}" : "<color=#{1}>{0}</color>", left, countHexColor);
    return L(skin.option().reroll_limit_cnt() > 0 ? "Popup_SkinSubOptionChange_ChooseChange_LeftCount_Rerolled"
                                                  : "Popup_SkinSubOptionChange_ChooseChange_LeftCount",
             count);
  }

  void InitializeUsingToken(const std::vector<std::string>& tokens) override {
    ItemScreen::InitializeUsingToken(tokens);
    // HasItem comes first because TicketID reads the row of the item. If a result already waits on
    // this ticket, the popup turns to the skin it belongs to, whichever skin it was opened for.
    const ItemPtr waiting = HasItem() ? GetItemUnderReroll(TicketID()) : nullptr;
    if (waiting) itemID = waiting->id();
    // A token that is no number gives -1, which makes Draw close the popup unless a review
    // supplies the slot.
    selectedOptionIndex = Utility::TryParse<int>(Utility::GetSafe(tokens, 1)).value_or(-1);
  }

  void OnCancel() override {
    // While a result waits the popup stays open, so that the player decides. After a failed
    // decision it may close, or the player would be stuck here.
    if (!IsRerolling() || confirmFailed) UIPopup::OnCancel();
  }

 private:
  // Whether a result waits is read from the ticket, so that it is also found after a reply was lost.
  void Draw() override {
    const std::optional<OptionReview> review = GetOptionReview(*Item());
    // GetOptionSlots puts the sub-options first, in the order of weapon_options, so the slot
    // number of a sub-option is also an index into that list. A review that names no known slot
    // gives -1 and ends at the check below.
    if (review) selectedOptionIndex = review->slot;
    // OptionID indexes the list without a check of its own, so this has to stand before the first
    // use of it further down.
    if (selectedOptionIndex < 0 || selectedOptionIndex >= Item()->option().weapon_options_size())
      return UIPopup::OnCancel();
    std::vector<SkinLine> lines;
    for (const OptionData& line : ToMainOptionStats(*Item()))
      lines.push_back({.option = SkinLine::plain, .name = line.optionName + " " + line.valueString});
    cellSkin->Initialize(&Row());
    stage->Show(Row(), lines);
    stage->figure->Show(&Row());
    stage->btStory->node->SetActive(false);
    std::string desc;
    // The line break goes in front of a line only when there is text already, so empty entries
    // leave no blank lines.
    for (auto& line : Localizer::Get().GetList("Popup_SkinSubOptionChange_Desc"))
      if (!line.empty()) desc += (desc.empty() ? "" : "\n") + line;
    txtDesc->SetText(desc);

    const ResourceItem* ticket = ResourceItem::Get(TicketID());
    for (auto& image : imgTickets) image->SetPicture(ticket ? GetIcon(*ticket) : nullptr);
    txtTicketCount->SetLiteralText(Utility::ToMoneyNum(MyPlayer::Get()->GetItemCount(TicketID())));
    txtTicketCost->SetLiteralText(Utility::ToMoneyNum(Row().rerollCost));
    // After a failed roll the label switches to the wording for the rolls left, until the next
    // roll starts or the count is refreshed.
    txtLeftRerollLimit->SetText(rerollFailed ? L("Popup_SkinSubOptionChange_LeftRerollCount", GetRerollsLeft(*Item()))
                                             : GetChooseChangeLeftCountString(*Item(), ""));
    btChooseChange->GetInteractor().Update(MayChooseOption(*Item(), OptionID())).Apply();

    InitSubOption();
    if (review) txtConfirmAfterOption->SetText(TextOf(review->resultID));
    // The two groups are exact opposites: one is for rolling, the other for taking or refusing the
    // result.
    for (auto& part : objNotConfirms) part->SetActive(!review);
    for (auto& part : objConfirms) part->SetActive(bool(review));
    // Has to agree with OnCancel, which lets the popup close under the same condition.
    goClose->SetActive(!review || confirmFailed);
  }

  int TicketID() const { return Row().rerollUtilityID.Get(1); }
  // Needs selectedOptionIndex to be within weapon_options; Draw closes the popup when it is not.
  int OptionID() const { return Item()->option().weapon_options(selectedOptionIndex).id(); }
  bool IsRerolling() const { return Item() && GetOptionReview(*Item()); }

  // An id that names no group of this skin gives an empty text.
  std::string TextOf(int groupID, bool isLine = true) const {
    const WeaponOptionGroup* group = FindOptionGroup(Row(), groupID);
    return group ? group->addStats.GetStatText(0, 1, {.isLine = isLine, .withStatName = true}) : "";
  }

  void InitSubOption() {
    txtBeforeOption->SetText(TextOf(OptionID()));
    const auto candidates = GetOptionCandidates(*Item(), OptionID());
    // The loop gets as many rows as there are candidates, and `i` walks the candidates in step
    // with the rows. The click handler copies `id`, because `candidates` is gone by the time of a
    // click.
    for (size_t i = 0; Node * row : Utility::GetRecycleChildren(goAfterOption.Get(), int(candidates.size()))) {
      const int id = candidates[i++]->id;
      row->Find<Label>("Words")->SetText(TextOf(id));
      row->Get<Surface>()->SetLook(id == selectedAfterOption ? "on" : "quiet");
      row->Get<AnimatedButton>()->SetOnClick(this, [this, id] { OnSelect(id); });
    }
  }

  // A targetID of 0 means a roll by chance; another value is the group that the player chose.
  void UseUtilityReroll(int targetID) {
    network::UseCashItem request;
    NameRerollTicket(request, Row());
    request.set_param1(int32_t(itemID));
    request.set_param2(OptionID());
    request.set_target_item_id(itemID);
    // Only a roll by chance names a number of tickets. With a rerollCost of 5 it sends a cnt of 5
    // and no param3; a chosen option sends a cnt of 0 and its group as param3.
    request.set_cnt(targetID ? 0 : Row().rerollCost);
    if (targetID) request.set_param3(targetID);
    auto rolled = [this, targetID](auto&) {
      PlatformManager::LogEvent("Change_Option", {{"Grade", Row().grade}, {"Type", std::string(NameOf(Row().type))}});
      // The player has already agreed to this very option, so it is taken at once. After a roll by
      // chance the popup stays for the decision, and closes if no result waits.
      if (targetID) return OnConfirm(true);
      if (!IsRerolling()) OnCancel();
    };
    // Cleared before asking, so that the flag tells only of the latest roll.
    rerollFailed = false;
    Ask(this, request, rolled, {.failed = [this] { rerollFailed = true; }, .lost = [] {}, .skipRefreshEdge = true});
  }

  void OnSelect(int groupID) {
    // Rows can be tapped even while choosing is not open yet, so the tap itself has to be refused
    // here.
    if (!MayChooseOption(*Item(), OptionID()))
      return Utility::ToToast("Popup_SkinSubOptionChange_Toast_Choose_Disabled");
    selectedAfterOption = groupID;
    // Only the list is filled again, which moves the highlight; the rest of the screen does not
    // depend on the selection.
    InitSubOption();
  }

  void OnReroll(bool isTargetReroll) {
    const int targetID = isTargetReroll ? selectedAfterOption : 0;
    if (isTargetReroll && targetID == 0) return Utility::ToToast("Popup_SkinSubOptionChange_Toast_ChooseOption");
    // The tickets are counted only for a roll by chance, since a chosen option is sent with a cnt
    // of 0.
    if (!isTargetReroll && MyPlayer::Get()->GetItemCount(TicketID()) < Row().rerollCost)
      return Utility::ToToast(std::to_string(StatusCode::NOT_ENOUGH_ITEM));
    const char* question =
        isTargetReroll ? "Popup_SkinSubOptionChange_Alert_Target_Warning" : "Popup_SkinSubOptionChange_Alert_Warning";
    // targetID is copied into the answer, so the request carries the option that was named in the
    // question.
    Confirm(this, L(question, TextOf(OptionID(), false), TextOf(targetID, false)),
            [this, targetID] { UseUtilityReroll(targetID); });
  }

  // The decision is sent as a use of the ticket, because the waiting result is on its record:
  // param1 is 1 to take the new option and 0 to keep the old one. Without a ticket nothing is
  // sent.
  void OnConfirm(bool take) {
    const ItemPtr ticket = GetRerollTicket(Row());
    if (!ticket) return;
    // The selection is dropped because the list of candidates depends on the current option, which
    // may just have changed.
    auto decided = [this] {
      confirmFailed = false;
      selectedAfterOption = 0;
      Connections::Get().LoginEdgeServer({}, {.showLoading = true});
    };
    UseCashItem(this, ticket->id(), {.param1 = int(take), .param2 = 0, .targetItemID = 0}, decided,
                {.failed = [this] { confirmFailed = true; }});
  }

  void OnAddRerollCount() {
    // Clearing the flag brings back the usual wording of the count. The item passed in is not
    // needed, as Draw reads Item() itself.
    auto refresh = [this](const ItemPtr&) {
      rerollFailed = false;
      Redraw();
    };
    ShowAddRerollCount(Item(), GetChooseChangeLeftCountString, {this, refresh});
  }

  void OnTicketInfo() {
    if (const ResourceItem* ticket = ResourceItem::Get(TicketID())) Popup_ItemTooltip::Show(ticket->name, ticket->desc);
  }

  Ref<SkinStage> stage;
  Ref<Cell_Skin> cellSkin;
  Ref<Label> txtDesc, txtBeforeOption, txtConfirmAfterOption, txtTicketCount, txtTicketCost, txtLeftRerollLimit;
  Ref<Node> goAfterOption, goClose;
  std::vector<Ref<Image>> imgTickets;
  Ref<AnimatedButton> btChooseChange;
  std::vector<Ref<Node>> objNotConfirms, objConfirms;

  // An index into weapon_options, not the id of a group; -1 while none is known.
  int selectedOptionIndex = -1;
  int selectedAfterOption = 0;  // a group; 0: none
  bool rerollFailed = false;    // then it says what is left
  bool confirmFailed = false;   // then the review may be left for later
};
REGISTER(Popup_SkinSubOptionChange)
