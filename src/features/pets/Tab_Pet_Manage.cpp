// The page of the pet screen on which pets are let go, for what they leave behind.
#include "core/NumberTexts.h"
#include "features/pets/PetCareRules.h"
#include "features/pets/PetParts.h"
#include "features/pets/Pets.h"
#include "items/received/Received.h"
#include "net/messages/items.pb.h"
#include "net/messages/items/making.pb.h"
#include "shell/Ask.h"
#include "shell/Sounds.h"

using network::TItem;

// Pets up to this grade go without a question: one of grade 3 is released at once, one of grade 4
// asks first.
constexpr int highestUnasked = 3;  // grade

// Given to the pet chooser as its `accepts` test. A pet tagged NFT is refused, and the alert comes
// up just when `verbose` asks for it, so that the test can also run silently.
static bool MayRelease(const TItem& pet, const PetIDs&, bool verbose) {
  if (!GetData(pet)->ContainsTag(Tag::NFT)) return true;
  if (verbose) GameManager::Get().ShowAlert(L("Tab_Pet_Manage_ReleaseSelectFailed_NFT"));
  return false;
}

class Tab_Pet_Manage : public EventBehaviour {
  FIELDS(EventBehaviour, cellReleases, tableReleaseResult, btRelease)
  ACTIONS(OnSelect, OnRelease)
  REDRAWS_ON(MY_PLAYER_UPDATED, EDGE_SERVER_LOGINED)
 public:
  // The choice is emptied before drawing, so pets picked on an earlier visit are not still chosen
  // when the page comes back.
  void Activated() override {
    EventBehaviour::Activated();
    Clear();
    Redraw();
  }

  void Refresh() override {
    const ItemList pets = Selected();
    cellReleases->Show(this, pets, 0, {});
    const auto rewards = ReleaseRewardsOf(pets);
    // The row callback holds its own copy of the rewards, because the local list ends with this
    // method.
    tableReleaseResult->Initialize(this, int(rewards.size()), [rewards](int i, Node& row) {
      auto [dataID, count] = At(rewards, i);
      const ResourceItem& item = *ResourceItem::Get(dataID);
      row.Find<Image>("Image")->SetPicture(GetIcon(item));
      row.Find<Label>("Name")->SetText(item.name);
      row.Find<Label>("Count")->SetText(Utility::ToMoneyNum(count));
    });
    btRelease->SetInteractable(!pets.empty());
  }

  void Clear() { selectedIDs.clear(); }

 private:
  // Looks the pets up anew at each call. An ID whose pet is gone is skipped, so the cells, the
  // rewards and the request leave it out without `selectedIDs` being tidied.
  ItemList Selected() const {
    ItemList pets;
    for (int64_t id : selectedIDs) {
      if (ItemPtr pet = FindPet(id)) pets.push_back(pet);
    }
    return pets;
  }

  void OnSelect() {
    PetChoice choice{.selected = selectedIDs, .accepts = MayRelease, .defaultSelectedGrade = 1};
    for (const ItemPtr& pet : GetOrderedPetList()) choice.available.push_back(pet->id());
    choice.confirmed = {this, [this](const PetIDs& ids) {
                          selectedIDs = ids;
                          Redraw();
                        }};
    SelectPets(std::move(choice));
  }

  void OnRelease() {
    auto isPrecious = [](const ItemPtr& pet) { return GetData(*pet)->grade > highestUnasked; };
    // An empty choice has no precious pet either and goes on to SendRelease, which then sends
    // nothing.
    if (std::ranges::none_of(Selected(), isPrecious)) return SendRelease();
    Confirm(this, L("Tab_Pet_Manage_ReleaseAlert"), [this] { SendRelease(); });
  }

  void SendRelease() {
    network::DecomposeItem request;
    // The pets are looked up again here, since some may have gone while the confirmation was open.
    for (const ItemPtr& pet : Selected()) request.add_item_ids(pet->id());
    if (request.item_ids().empty()) return;
    auto done = [](auto& result) {
      if (result.add_items().empty()) return;
      PlayFX("getReward");
      ShowReceived(result.add_items());
      ForgetChosenPet();
    };
    Ask(this, request, done);
    // Emptied without waiting for the result: a second tap then finds no pets and sends no second
    // request.
    Clear();
    Redraw();
  }

  Ref<PetGrid> cellReleases;
  Ref<UITableView> tableReleaseResult;
  Ref<AnimatedButton> btRelease;

  PetIDs selectedIDs;
};
REGISTER(Tab_Pet_Manage)
