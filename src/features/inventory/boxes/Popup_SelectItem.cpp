// A box from which the player chooses.
#include "data/AddItems.h"
#include "data/ResourceItem.h"
#include "engine/controls/Slider.h"
#include "features/inventory/OwnedItemScreen.h"
#include "net/messages/items.pb.h"
#include "shell/Ask.h"
#include "shell/player/MyPlayer.h"
#include "ui/controls/Stepper.h"
#include "ui/lists/UITableView.h"

// A group is represented by its first item. An empty group, or one whose item is unknown, gives
// null and is left out of the offers.
static const ResourceItem* OfferedBy(const AddItemGroup& group) {
  const AddItem* first = group.addItems.GetSafe(0);
  return first ? ResourceItem::Get(first->id) : nullptr;
}

// Only of a character a second one is of no use.
static bool IsCharacter(const ResourceItem& item) { return item.type == ItemType::AVATAR; }

static bool IsOwned(const ResourceItem& item) { return IsCharacter(item) && MyPlayer::Get()->GetItemByDataID(item.id); }

// A tap on an offer stores it in `selected` and redraws, which sets the range of the count, marks
// the row and enables the button. OnSelect then asks for confirmation before the boxes are used.
class Popup_SelectItem : public OwnedItemScreen {
  FIELDS(OwnedItemScreen, tableOffers, count, sliderCount, btSelect)
  ACTIONS(OnSelect)
 public:
  void Created() override {
    OwnedItemScreen::Created();
    // The stepper and the slider mirror each other. Setting the partner silently keeps the two
    // handlers from calling each other back and forth.
    count->onValueChanged.Set(this, [this](int to) { sliderCount->SetSilently(float(to)); });
    sliderCount->onValueChanged.Set(this, [this](float to) { count->SetSilently(int(std::lrint(to))); });
  }

 private:
  void Draw() override {
    OwnedItemScreen::Draw();
    // With 5 boxes the range is 1 to 5, but it shrinks to 1 once a character is selected.
    // OfferedBy cannot be null here, since `selected` comes from the filtered offers.
    const int most = selected && IsCharacter(*OfferedBy(*selected)) ? 1 : Item()->count();
    count->SetRange(1, most);
    sliderCount->SetRange(1, float(most));
    btSelect->SetInteractable(selected);

    offers.clear();
    for (const AddItemGroup& group : Row().addItemGroups) {
      if (OfferedBy(group)) offers.push_back(&group);
    }
    auto fill = [this](int row, Cell_Item& offer) {
      const AddItemGroup* group = At(offers, row);
      offer.Refresh(OfferedBy(*group)).txtDesc->SetText("");
      // Compared by address: offers point into the recipe row's own groups, not at copies.
      offer.node->Get<Surface>()->SetLook(group == selected ? "on" : "rest");
      offer.node->Find("Chosen")->SetActive(group == selected);
      offer.node->Find("Owned")->SetActive(IsOwned(*offer.resItem));
    };
    tableOffers->Initialize(this, int(offers.size()), fill, [this](int row) { OnOffer(row); });
  }

  void OnOffer(int row) {
    // A character the player already has cannot be selected, so the tap changes nothing.
    if (IsOwned(*OfferedBy(*At(offers, row)))) return;
    selected = At(offers, row);
    Redraw();
  }

  void OnSelect() {
    int boxes = count->Value();
    std::string question =
        boxes < 2 ? L("Popup_SelectItem_Alert") : L("Popup_SelectItem_Alert2", OfferedBy(*selected)->name, boxes);
    // The number and the group id are captured by value, so the answer uses what the question
    // named.
    Confirm(this, question, [this, boxes, choice = selected->id] { Use(boxes, choice); });
  }

  Ref<UITableView> tableOffers;
  Ref<Stepper> count;
  Ref<Slider> sliderCount;
  Ref<AnimatedButton> btSelect;

  std::vector<const AddItemGroup*> offers;
  // Null until an offer is tapped; the button stays disabled meanwhile, because OnSelect
  // dereferences this.
  const AddItemGroup* selected = nullptr;
};
REGISTER(Popup_SelectItem)
