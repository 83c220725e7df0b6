// The questions before a purchase. None of them sends anything.
#include "data/ResourceAchievement.h"
#include "data/ResourceItem.h"
#include "data/ResourceUnit.h"
#include "features/shop/Shop.h"
#include "items/Price.h"
#include "items/cells/Cell_Item.h"
#include "items/tooltip/Popup_ItemTooltip.h"
#include "prefs/GameSettings.h"
#include "shell/GameManager.h"
#include "shell/player/MyPlayer.h"
#include "ui/lists/GameObjectGenerator.h"
#include "units/body/UnitFigure.h"
#include "units/effects/DamageSkin.h"

// Answers once, and closes.
class PurchaseQuestion : public UIPopup {
  FIELDS(UIPopup, txtTitle, btOK)
 public:
  // The offer and the callback are stored before Show runs, because Show may already answer:
  // Popup_BuyItem_Avatar cancels from there when the skin has no unit. Show comes last so that it
  // can also redraw what was set here, as Popup_BuyItem does with ShowPrice(true).
  void Initialize(const Offer& asked, OwnedCall<int, int> answered) {
    offer = asked;
    callback = std::move(answered);
    txtTitle->SetText(offer.resItem->name);
    ShowPrice(false);
    Show(*offer.resItem);
  }
  // Questions with no lines to pick from answer with choice 0; Popup_BuyItem overrides this to
  // send its picked line.
  void OnOK() override { Answer(OK, 0); }
  void OnCancel() override {
    PlayClick();
    Answer(NO, 0);
  }

 protected:
  virtual void Show(const ResourceItem& row) = 0;
  void ShowPrice(bool useStrings) {
    Utility::ApplyPriceInfo(*offer.resItem, *btOK->node, {.monies = offer.monies, .useStrings = useStrings});
  }
  // The callback is moved out first, so a second answer cannot reach it again, and the local copy
  // does not depend on the popup once Hide has run. The hearer is called last, so whatever it
  // opens comes after Hide.
  void Answer(int answer, int choice) {
    const auto hearer = std::exchange(callback, {});
    Hide();
    hearer(answer, choice);
  }

  Offer offer;
  Ref<Label> txtTitle;
  Ref<AnimatedButton> btOK;

 private:
  OwnedCall<int, int> callback;
};

// Lists the contents of an offer. For a SELECTION_SET the buyer picks one line first, and its
// index in addItems goes to the callback as the choice; for other offers the choice stays -1.
class Popup_BuyItem : public PurchaseQuestion {
  FIELDS(PurchaseQuestion, goVFX, goBenefit, txtBenefit, txtMinLevel, goPicture, imgVertical, imgHorizontal, txtDesc,
         txtAchDesc, panelItems, goItemsFrame)
 public:
  // Draws what depends on the pick, so a tap on a line runs it again. Without an offer there is
  // nothing to draw and the popup closes.
  void Refresh() override {
    if (!offer.resItem) return Hide();
    const std::vector<AddItem>& lines = offer.resItem->addItems.Values();
    btOK->GetInteractor().Update(!IsSelectionRequired() || selected >= 0, "Purchase_SelectionRequired").Apply();
    goItemsFrame->SetActive(std::ranges::any_of(lines, IsForMe));
    // Lines that are not for this player get a cell too, and ShowLine hides it. That keeps i equal
    // to the index in addItems, on which selected relies.
    panelItems->Initialize(int(lines.size()), [&](int i, Cell_Item& cell) { ShowLine(i, lines[size_t(i)], cell); });
  }

  void OnOK() override {
    // Level requirements are checked at the tap on OK. If one is unmet, a toast names it and the
    // popup closes without calling the callback, so no purchase follows.
    const std::string lack = GetUnmetRequirementText(*offer.resItem);
    if (lack.empty()) return Answer(OK, selected);
    GameManager::Get().ShowToast(lack);
    Hide();
  }

 private:
  void Show(const ResourceItem& row) override {
    ShowPrice(true);
    goBenefit->SetActive(row.benefitCount > 0);
    txtBenefit->SetText(Utility::SFormat("{0}%", row.benefitCount));
    if (const Node* effect = row.effectPrefab.Get()) effect->Clone(goVFX.Get());
    std::string terms = GetRequirementText(row);
    if (IsSelectionRequired()) terms += (terms.empty() ? "" : "\n") + L("Purchase_SelectionRequired");
    txtMinLevel->SetText(terms);
    // An offer tied to an achievement shows the achievement's description in place of its own, and
    // OK is hidden for ids from 1 up.
    const ResourceAchievement* lock = ResourceAchievement::Get(row.achievementID);
    txtDesc->SetText(lock ? "" : row.desc);
    txtAchDesc->SetText(lock ? lock->desc : "");
    btOK->node->SetActive(row.achievementID < 1);
    ShowPicture(row);
  }

  void ShowPicture(const ResourceItem& row) {
    constexpr float wideWidth = 768;
    const Picture* picture = row.spriteDetail.Get() ? row.spriteDetail.Get() : GetIcon(row);
    const float ratio = picture ? Ratio(picture->size.x, picture->size.y) : 0;
    // A missing picture has ratio 0 and so counts as not wide. The comparison is made in double:
    // 1.1 as a float lies slightly above 1.1 as a double, so a ratio that rounds to it is still
    // wide.
    const bool isWide = double(ratio) > 1.1;
    imgVertical->SetPicture(picture);
    imgHorizontal->SetPicture(picture);
    imgVertical->node->SetActive(isWide);
    goPicture->SetActive(!isWide);
    if (!isWide) return;
    // The height follows from the ratio: at ratio 2 the picture is drawn 768 by 384. The return
    // above keeps the ratio 0 of a missing picture away from this division.
    imgVertical->node->SetSize({wideWidth, wideWidth / ratio});
    goBenefit->SetParent(imgVertical->node);
    txtDesc->align = TextAlign::Center;
  }

  void ShowLine(int index, const AddItem& line, Cell_Item& cell) {
    const ResourceItem* reward = IsForMe(line) ? ResourceItem::Get(line.id) : nullptr;
    cell.node->SetActive(reward);
    if (!reward) return;
    const std::string name = WithCount(reward->name, line.GetCountText());
    cell.Refresh(reward);
    cell.txtName->SetText(line.clientBold ? "<color=#DEFF2D>" + name + "</color>" : name);
    cell.node->Get<Surface>()->SetLook(index == selected ? "on" : "rest");
    cell.node->Find("Picked")->SetActive(index == selected);
    auto info = cell.node->Find<AnimatedButton>("Info");
    info->node->SetActive(!reward->desc.empty());
    info->SetOnClick(this, [reward] { Popup_ItemTooltip::Show(reward->id); });
    auto pick = cell.node->Find<AnimatedButton>("Pick");
    pick->node->SetActive(IsSelectionRequired());
    pick->SetOnClick(this, [this, index, reward] {
      selected = selected == index ? -1 : index;
      if (selected >= 0) Utility::ToToast("Purchase_Selected_F", reward->name);
      Refresh();
    });
  }

  bool IsSelectionRequired() const { return offer.resItem->ContainsTag(Tag::SELECTION_SET); }

  Ref<Node> goVFX, goBenefit, goPicture, goItemsFrame;
  Ref<Label> txtBenefit, txtMinLevel, txtDesc, txtAchDesc;
  Ref<Image> imgVertical, imgHorizontal;  // above the words, or beside them
  Ref<GameObjectGenerator> panelItems;
  int selected = -1;
};
REGISTER(Popup_BuyItem)

// A skin, tried on.
class Popup_BuyItem_Avatar : public PurchaseQuestion {
  FIELDS(PurchaseQuestion, cellItem, figure, txtDesc, txtWarning)
  ACTIONS(OnClickAvatar)

 private:
  void Show(const ResourceItem& row) override {
    // Reads the first line without a check. ConfirmPurchase opens this popup only for offers with
    // exactly one line whose item exists.
    const ResourceItem* skin = ResourceItem::Get(row.addItems.Values()[0].id);
    const ResourceUnit* unit = skin->Unit();
    // Without a unit there is nothing to try on, so the question answers NO by itself.
    if (!unit) return OnCancel();
    figure->Show(unit);
    cellItem->Refresh(&row);
    txtDesc->SetText(unit->desc);
    txtWarning->SetText(skin->parentID == skin->id ? "Popup_BuyItem_Avatar_BuyWarning"
                        : skin->parentID != 0      ? "Popup_BuyItem_Avatar_SkinBuyWarning"
                                                   : "");
    Run(Parade());
  }

  Routine Parade() {
    // Repeats the three motions for as long as at least one of them played in the last round. A
    // figure that has none ends the routine after one pass; otherwise the loop would spin without
    // ever reaching the wait.
    for (bool hasAny = true; std::exchange(hasAny, false);) {
      for (const char* motion : {"Idle", "Run", "Attack1"}) {
        if (!figure->avatar->Loop(motion)) continue;
        hasAny = true;
        co_await Seconds(1.5);
      }
    }
  }

  void OnClickAvatar() { figure->Poke(); }

  Ref<Cell_Item> cellItem;
  Ref<UnitFigure> figure;
  Ref<Label> txtDesc, txtWarning;
};
REGISTER(Popup_BuyItem_Avatar)

// Numbers of hits, as large as they would be on the field.
class Popup_BuyItem_DamageSkin : public PurchaseQuestion {
  FIELDS(PurchaseQuestion, cellItem, goDefault, goCritical, baseScale, fovRatio)

 private:
  void Show(const ResourceItem& row) override {
    constexpr float unitsOfWorld = 76.8f;
    const ResourceItem* skin = ResourceItem::Get(row.addItems.Values()[0].id);
    cellItem->Refresh(skin);
    const Node* file = skin->prefab.Get();
    // Without a prefab the cell is still drawn, but no sample numbers appear.
    if (!file) return;
    for (Node* place : {goDefault.Get(), goCritical.Get()}) {
      // The scale grows with the player's FOV setting. With baseScale and fovRatio both 1 and a
      // FOV of 0.5 it is 76.8 * 1.5 = 115.2.
      place->SetScale(unitsOfWorld * (baseScale + fovRatio * gameSettings.FOV.Get()));
      Node* sample = file->Clone(place);
      sample->layer = Layer::Inherited;
      sample->order = InheritedOrder;
      auto* number = sample->GetOrAdd<DamageSkin>();
      number->Initialize(123'456'789, place == goCritical.Get(), 3);
    }
  }

  Ref<Cell_Item> cellItem;
  Ref<Node> goDefault, goCritical;
  float baseScale = 1, fovRatio = 1;
};
REGISTER(Popup_BuyItem_DamageSkin)

class Popup_BuyItemMultiple : public UIPopup {
  FIELDS(UIPopup, txtTitle, cellItem, listCounts)
 public:
  void Initialize(const ResourceItem& row, OwnedCall<int> chosen) {
    // Rows without the tag or with fewer than three counts close the popup at once, before the
    // callback is stored, so chosen is never called for them.
    if (!row.ContainsTag(Tag::BUY_MULTIPLE) || row.buyCount.Count() < 3) return Hide();
    callback = std::move(chosen);
    txtTitle->SetText(row.name);
    cellItem->Refresh(&row);
    listCounts->Initialize(row.buyCount.Count(), [&](int i, AnimatedButton& button) {
      const int quantity = row.buyCount.Get(i + 1);
      button.node->Find<Label>("Label")->SetText(L("Popup_BuyItemMultiple_Count", quantity));
      Utility::ApplyPriceInfo(row, *button.node, {.count = quantity, .useStrings = true});
      button.SetOnClick(this, [this, quantity] { OnBuy(quantity); });
    });
  }

 private:
  // The popup stays open after a choice, so the callback may be called several times, but not
  // twice within half a second.
  void OnBuy(int quantity) {
    if (std::exchange(isBuying, true)) return;
    After(this, 0.5, [this] { isBuying = false; });
    callback(quantity);
  }

  Ref<Label> txtTitle;
  Ref<Cell_Item> cellItem;
  Ref<GameObjectGenerator> listCounts;
  OwnedCall<int> callback;
  bool isBuying = false;  // for a moment, so that a double tap buys once
};
REGISTER(Popup_BuyItemMultiple)

void ConfirmPurchase(const Offer& offer, OwnedCall<int, int> answered) {
  const AddItems& lines = offer.resItem->addItems;
  // The type that picks the popup is that of the item inside, not of the offer itself. Offers with
  // no line or several lines leave single null and get the general Popup_BuyItem.
  const ResourceItem* single = lines.Count() == 1 ? ResourceItem::Get(lines.Values()[0].id) : nullptr;
  GameManager& game = GameManager::Get();
  if (single && single->type == ItemType::AVATAR)
    game.ShowPopup<Popup_BuyItem_Avatar>()->Initialize(offer, std::move(answered));
  else if (single && single->type == ItemType::DAMAGE_SKIN)
    game.ShowPopup<Popup_BuyItem_DamageSkin>()->Initialize(offer, std::move(answered));
  else
    game.ShowPopup<Popup_BuyItem>()->Initialize(offer, std::move(answered));
}

void ConfirmQuantity(const ResourceItem& row, OwnedCall<int> chosen) {
  GameManager::Get().ShowPopup<Popup_BuyItemMultiple>()->Initialize(row, std::move(chosen));
}
