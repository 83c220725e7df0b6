// When no draws are left for an item under review, the player may pay for any of its other weapons.
#include "data/AddItems.h"
#include "data/ResourceItem.h"
#include "features/weapons/WeaponScreen.h"
#include "items/Price.h"
#include "items/cells/Cell_Card.h"
#include "net/messages/items.pb.h"
#include "net/records/Parameters.h"
#include "shell/player/MyPlayer.h"
#include "ui/GlobalData.h"
#include "ui/lists/GameObjectGenerator.h"

class Popup_WeaponInfo_SelectReroll : public WeaponScreen {
  FIELDS(WeaponScreen, table, btSelect)
  ACTIONS(OnSelect)
 public:
  void Refresh() override {
    const ItemPtr& underReview = MyPlayer::Get()->GetItem(subjectID);
    const ResourceItem* shown = underReview ? GetCandidate(*underReview) : nullptr;
    if (!shown) return Hide();
    std::vector<const AddItemGroup*> groups;
    for (const AddItemGroup& group : GetData(*underReview)->addItemGroups) {
      if (GetCandidate(&group)) groups.push_back(&group);
    }
    std::ranges::stable_sort(groups, {}, [](const AddItemGroup* group) { return GetCandidate(group)->order; });
    table->Initialize(groups, [&](const AddItemGroup* const& group, Cell_Card& card) {
      const bool isBlocked = GetCandidate(group) == shown;
      card.Refresh(MyPlayer::Get()->GetOrCreateItem(GetCandidate(group)->id), {.selected = group == selected})
          .ShowDimmed(isBlocked);
      card.bt->SetOnClick(this, [this, group = group, isBlocked] {
        if (isBlocked)
          return GameManager::Get().ShowToast(L("Popup_WeaponInfo_SelectReroll_Content_Blocked_Duplicated"));
        selected = group;
        Redraw();
      });
    });
    DrawPrice(*btSelect->node, GlobalData::Get().spriteRuby, std::to_string(CandidatePrice(*underReview)));
    btSelect->GetInteractor().Update(selected, "Popup_WeaponInfo_SelectReroll_Content_Blocked_NoneSelected").Apply();
  }

 private:
  void OnSelect() {
    const ItemPtr& underReview = MyPlayer::Get()->GetItem(subjectID);
    const ResourceItem* chosen = GetCandidate(selected);
    const PurchaseOrder reroll{.offerID = underReview->data_id(), .param1 = int32_t(subjectID), .param2 = selected->id};
    auto accept = [id = subjectID] {
      if (MyPlayer::Get()) UseCashItem(nullptr, id, {}, [] { ShowInField(true); });
    };
    auto done = [this, chosen, accept](bool hasBought) {
      if (!hasBought) return;
      Hide();
      if (Ref<UIPopup> info = GameManager::Get().GetPopup("Popup_WeaponInfo")) info->Hide();
      Reveal(*chosen, {this, accept});
    };
    Confirm(this, L("Popup_WeaponInfo_SelectReroll_Content_Confirm", chosen->name), [=, this] {
      Buy(this, reroll, done);
    })->SetCashBuyInfo(CandidatePrice(*underReview));
  }

  Ref<GameObjectGenerator> table;
  Ref<AnimatedButton> btSelect;

  const AddItemGroup* selected = nullptr;
};
REGISTER(Popup_WeaponInfo_SelectReroll)
