// The looks of the numbers that hits show, and the screen on which one is tried out.
#include <fmt/format.h>

#include "core/ItemIDs.h"
#include "core/Random.h"
#include "data/ResourceManager.h"
#include "features/closet/Popup_Closet.h"
#include "items/cells/Cell_Item.h"
#include "net/messages/players.pb.h"
#include "net/records/Parameters.h"
#include "prefs/GameSettings.h"
#include "ui/lists/UITableView.h"
#include "units/effects/DamageSkin.h"

static bool IsHeld(const ResourceItem* skin) {
  // The default skin counts as held even when the player has no record of it.
  return skin->id == ItemIDs::DEFAULT_DAMAGE_SKIN || GetOwnedLook(skin->id);
}

// No worn skin, given as 0 or less, means the default one, so that one cell can still be marked as
// worn.
static int OrDefault(int wornID) { return wornID > 0 ? wornID : ItemIDs::DEFAULT_DAMAGE_SKIN; }

// `holder` counts in world units. The number belongs to its screen, and is drawn with that.
static DamageSkin* AddSample(Node& holder, const ResourceItem& skin, int64_t damage, bool isCritical) {
  const Node* look = skin.prefab.Get();
  // A skin without a prefab gives no number, so callers have to check the result.
  if (!look) return nullptr;
  Node* copy = look->Clone(&holder);
  copy->layer = Layer::Inherited;
  copy->order = InheritedOrder;
  auto* number = copy->GetOrAdd<DamageSkin>();
  number->Initialize(damage, isCritical, 3);
  return number;
}

class Popup_Closet_DamageSkins : public ClosetPage {
  FIELDS(ClosetPage, damageSkinTable)
 public:
  void Refresh() override {
    skins.clear();
    std::ranges::copy_if(ResourceManager::Get().GetItemsByType(ItemType::DAMAGE_SKIN), std::back_inserter(skins),
                         &ResourceItem::visible);
    // Held skins move to the front, and both parts keep the order of the table.
    std::ranges::stable_partition(skins, IsHeld);
    // The first function fills a cell, the second answers a click on its row. Both look the row up
    // in skins, which therefore has to stay a member.
    damageSkinTable->Initialize(
        this, int(skins.size()), [this](int row, Node& cell) { ShowCell(cell, *At(skins, row)); },
        [this](int row) {
          Popup_Closet::Get()->ShowPopup(fmt::format("Popup_Closet_DamageSkin:{}", int(At(skins, row)->id)));
        });
  }

 private:
  void ShowCell(Node& cell, const ResourceItem& skin) {
    const int wornID = OrDefault(ChosenLook(*MyPlayer::Get()->GetOrCreateItem(ItemIDs::DAMAGE_SKIN_0)));
    cell.Find<Image>("Icon")->SetPicture(GetIcon(skin));
    cell.Find("Disabled")->SetActive(!IsHeld(&skin));
    cell.Find("Equipment")->SetActive(skin.id == wornID);
  }

  Ref<UITableView> damageSkinTable;
  ItemRows skins;
};
REGISTER(Popup_Closet_DamageSkins)

// --- One of them

class Popup_Closet_DamageSkin : public UIPopup {
  FIELDS(UIPopup, traDefault, traCritical, imgIcon, txtName, btEquip, txtEquip)
  ACTIONS(OnDamageSkin, OnEquip)
  REDRAWS_ON(MY_PLAYER_UPDATED, ROOM_PLAYER_UPDATED, EDGE_SERVER_LOGINED)
 public:
  // Finds the skin named by the link and places two lasting samples, a plain and a critical one.
  // If the link gives no skin, Refresh hides the screen.
  void InitializeUsingToken(const std::vector<std::string>& tokens) override {
    resSkin = RowOfLink(tokens, ItemType::DAMAGE_SKIN);
    if (!resSkin) return;
    for (bool isCritical : {false, true}) {
      if (DamageSkin* number = AddSample(*(isCritical ? traCritical : traDefault), *resSkin, 123'456'789, isCritical))
        number->node->SetScale(FOV() + 0.333f);
    }
  }

  void Refresh() override {
    if (!resSkin) return Hide();
    imgIcon->SetPicture(GetIcon(*resSkin));
    txtName->SetText(resSkin->name);
    const bool isWorn = resSkin->id == WornID();
    btEquip->node->SetActive(IsHeld(resSkin));
    // Blocked while this skin is worn; OnEquip relies on that for the plain numbers.
    btEquip->SetInteractable(!isWorn);
    txtEquip->SetText(isWorn ? "Popup_Closet_Equipped" : "Popup_Closet_Equip");
  }

 private:
  static float FOV() { return gameSettings.FOV.Get(); }
  static int WornID() { return OrDefault(GetShownPlayer().damage_skin_data_id()); }

  void OnDamageSkin(bool isCritical) {
    constexpr double burst = 0.2, apart = 0.05;  // seconds
    const double now = Time().real;
    // The first hit opens a window of 0.2 seconds. Hits inside it get the places 1, 2 and so on
    // and appear after 0.05, 0.1 and more seconds. The first hit after the window resets the stack
    // and appears without delay at place 0, and the hit after that opens a new window.
    if (stackableTime == 0) stackableTime = now + burst;
    if (stackableTime > now) {
      stacked++;
    } else {
      stacked = 0;
      stackedHeight = 0;
      stackableTime = 0;
    }
    // The place is copied at the click, because further hits raise the counter before the delayed
    // call runs.
    After(this, stacked * apart,
          [=, this, place = stacked] { ShowDamage(Utility::RandomRange(100'000, 1'000'000), isCritical, place); });
  }

  void ShowDamage(int64_t damage, bool isCritical, int place) {
    DamageSkin* number = AddSample(*(isCritical ? traCritical : traDefault), *resSkin, damage, isCritical);
    if (!number) return;
    const float size = FOV() + 0.5f;
    Node* shown = number->node;
    // Odd places lean right and even ones left, so that stacked numbers do not hide each other.
    shown->SetPosition({place % 2 ? 0.05f : -0.05f, stackedHeight});
    shown->SetScale(0);
    // The next number starts 0.8 of a height further up, so neighbours overlap a little. With a
    // size of 1.5 and a height of 0.5 the step is 0.6.
    stackedHeight += size * number->Height() * 0.8f;
    ScaleTo(shown, size, 0.1f).SetEase(Ease::OutBack);
    MoveBy(shown, {0, 0.75f * size}, 1);
    // The fade waits half a second and takes another half, so it ends together with the rise of
    // one second, and the copy is then destroyed.
    FadeTo(shown, 0, 0.5f).SetDelay(0.5f).Then([shown] { shown->Destroy(); });
  }

  // The plain numbers are what is left when the others are taken off.
  void OnEquip() {
    const bool isPlain = resSkin->id == ItemIDs::DEFAULT_DAMAGE_SKIN;
    // Choosing the plain numbers sends the worn skin with false, to take it off. The button works
    // only while another skin is worn, so there is one to name.
    RequestLook(this, isPlain ? WornID() : int(resSkin->id), !isPlain);
  }

  Ref<Node> traDefault, traCritical;
  Ref<Image> imgIcon;
  Ref<Label> txtName, txtEquip;
  Ref<AnimatedButton> btEquip;

  const ResourceItem* resSkin = nullptr;
  // Hits in quick succession stand on each other.
  int stacked = 0;
  float stackedHeight = 0;
  double stackableTime = 0;
};
REGISTER(Popup_Closet_DamageSkin)
