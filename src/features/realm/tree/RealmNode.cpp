/*
 * Draws a node with all that grows from it, and celebrates what is new in the player's record.
 * Refresh goes down the tree: each node fetches its item, refreshes its children, and then draws
 * its own marks and fills, which depend on how many children hold a seal. The item from the time
 * before is kept until Celebrate has compared the two. A node that is fresh, on its first draw,
 * after being hidden or on another page, is drawn without celebration.
 */
#include "features/realm/tree/RealmNode.h"

#include <numbers>

#include "core/Geometry.h"
#include "data/ResourceItem.h"
#include "data/ResourceManager.h"
#include "features/realm/tree/TreeRules.h"
#include "items/cells/Cell_Item.h"
#include "net/messages/items.pb.h"
#include "net/records/Parameters.h"
#include "shell/Sounds.h"
#include "shell/player/MyPlayer.h"

REGISTER(RealmNode)

bool RealmNode::IsLocked() const { return !nodeItem || GetItemCount(*nodeItem) < 1; }

bool RealmNode::IsRegistered() const { return !IsLocked() && RegisteredSeal(*nodeItem) != 0; }

std::vector<Ref<RealmNode>> RealmNode::GetRegisteredChildrenNodes() const {
  std::vector<Ref<RealmNode>> registered;
  std::ranges::copy_if(childrenNode, std::back_inserter(registered),
                       [](auto& child) { return child && child->IsRegistered(); });
  return registered;
}

void RealmNode::OnClickNode() {
  if (onClicked) onClicked(*this);
}

void RealmNode::Refresh(const ResourceItem& resNodeItem, const Action& onNodeClicked, const Action& onNodeRefreshed) {
  // Must be worked out before the next two lines overwrite what it reads. It also covers a null
  // `before`, which Celebrate could not take.
  const bool isFresh = !nodeItem || resItem->group != resNodeItem.group;
  const ItemPtr before = std::exchange(nodeItem, MyPlayer::Get()->GetOrCreateItem(resNodeItem.id));
  resItem = &resNodeItem;
  node->SetActive(true);
  onClicked = onNodeClicked;
  // The new item is in place by now, so the children see this node's present state when they ask
  // for their parent's.
  RefreshChildren(onNodeClicked, onNodeRefreshed);
  button->SetOnClick(this, [this] { OnClickNode(); });
  RefreshMarks();
  RefreshFills(isFresh);
  if (!isFresh) Celebrate(*before);
  // Updated after Celebrate, which needs the old value to notice that the parent has just got its
  // seal.
  wasParentRegistered = IsParentRegistered();
  if (onNodeRefreshed) onNodeRefreshed(*this);
}

void RealmNode::RefreshChildren(const Action& onNodeClicked, const Action& onNodeRefreshed) {
  auto& rows = ResourceManager::Get().GetItemsByParent(resItem->id);
  // With five rows but four places, four count.
  childCount = std::min(rows.size(), childrenNode.size());
  for (size_t i = 0; i < childrenNode.size(); i++) {
    if (!childrenNode[i]) continue;
    i < childCount ? childrenNode[i]->Refresh(*rows[i], onNodeClicked, onNodeRefreshed) : childrenNode[i]->Hide();
  }
}

void RealmNode::Hide() {
  // Without an item the node counts as locked, and its next Refresh as fresh.
  nodeItem = nullptr;
  node->SetActive(false);
  for (auto& child : childrenNode) {
    if (child) child->Hide();
  }
}

void RealmNode::RefreshMarks() {
  const bool isOpen = !IsLocked(), isConnected = IsChildrenNodeAllRegistered(), hasSeal = IsRegistered();
  goLocked->SetActive(!isOpen);
  goFullConnected->SetActive(isOpen && isConnected);
  goNotFullConnected->SetActive(isOpen && !isConnected);
  goEquipped->SetActive(hasSeal);
  goNotEquipped->SetActive(isOpen && !hasSeal);
  goParentRegistered->SetActive(hasSeal && IsParentRegistered());
  goParentNotRegistered->SetActive(hasSeal && parentNode && !IsParentRegistered());
  const ResourceItem* seal = GetSealOn(*resItem);
  imgIcon->SetPicture(GetIcon(seal ? *seal : *resItem));
  imgIcon->node->opacity = seal ? 1 : 0.45f;
}

void RealmNode::RefreshFills(bool isFresh) {
  const float share = Utility::ToFitted(Ratio(float(GetRegisteredChildrenNodes().size()), float(childCount)));
  ringMotion.Stop();
  // A fresh ring starts at its goal, so the motion below stands still; otherwise it runs on from
  // where it is.
  if (isFresh) imgRegisteredChildrenFill->share = share;
  ringMotion = Animate(this, imgRegisteredChildrenFill->share, share, fillDuration, [this](float now) {
                 imgRegisteredChildrenFill->share = now;
               }).SetEase(fillEase);

  if (isFresh || !IsRegistered()) lineMotion.Stop();
  // A line that is still filling is left alone, so a redraw does not cut it short.
  if (!lineMotion.IsRunning()) fillLine->share = IsRegistered();
  trBranch->SetActive(bool(parentNode));
  if (!parentNode) return;
  // A parent at (30, 40) from here gives a branch 50 long, turned by about 53 degrees.
  const Vec2 way = parentNode->node->Position() - node->Position();
  trBranch->SetWidth(std::hypot(way.x, way.y));
  trBranch->SetRotation(std::atan2(way.y, way.x) * 180 / std::numbers::pi_v<float>);
}

void RealmNode::Celebrate(const network::TItem& before) {
  const bool countChanged = GetItemCount(before) != GetItemCount(*nodeItem);
  if (countChanged && !IsLocked()) {
    ShowFxUnlocked(*trParentUnlocked);
    PlayFX("realm_node_2");
  }
  // A changed count is celebrated as unlocking alone, and losing a seal is not celebrated.
  if (!countChanged && RegisteredSeal(before) != RegisteredSeal(*nodeItem) && RegisteredSeal(*nodeItem) != 0) {
    lineMotion.Stop();
    // RefreshFills has already drawn the line full, so it is emptied again to be seen filling.
    fillLine->share = 0;
    lineMotion = Animate(this, 0, 1, fillDuration, [this](float now) { fillLine->share = now; }).SetEase(fillEase);
    ShowFxChanged(*trParentChanged);
    PlayFX("realm_node_1");
    if (IsChildrenNodeAllRegistered()) PlayFX("realm_node_3");
  }
  if (IsParentRegistered() && !wasParentRegistered) ShowFxParentRegistered(*trParentParentNodeRegistered);
}
