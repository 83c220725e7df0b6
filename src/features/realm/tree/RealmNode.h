#pragma once
// One node of the realm tree, with the branch that leads from it to its parent. The layout says who is whose child.
#include "engine/elements/Image.h"
#include "engine/elements/Plain.h"
#include "engine/frame/Tween.h"
#include "shell/items/ItemRules.h"
#include "ui/controls/AnimatedButton.h"

class RealmNode : public Component {
  FIELDS(Component, focusScale, fillDuration, fillEase, childrenNode, parentNode, trBranch, fillLine,
         imgRegisteredChildrenFill, imgIcon, goLocked, goEquipped, goNotEquipped, goFullConnected, goNotFullConnected,
         goParentRegistered, goParentNotRegistered, trParentUnlocked, trParentChanged, trParentParentNodeRegistered,
         button)
 public:
  using Action = std::function<void(RealmNode& node)>;

  float focusScale = 1;
  const ResourceItem* resItem = nullptr;

  // Draws all that grows from it and then the node itself, and celebrates what has changed since the last time on the
  // same page. `onNodeRefreshed` hears of each.
  void Refresh(const ResourceItem& resNodeItem, const Action& onNodeClicked, const Action& onNodeRefreshed = {});
  void OnClickNode();

  bool IsLocked() const;
  bool IsRegistered() const;
  bool IsParentRegistered() const { return parentNode && parentNode->IsRegistered(); }
  bool IsChildrenNodeAllRegistered() const { return GetRegisteredChildrenNodes().size() == childCount; }
  std::vector<Ref<RealmNode>> GetRegisteredChildrenNodes() const;
  bool IsNodeEffectApplied() const { return IsRegistered() && (!parentNode || IsParentRegistered()); }

 private:
  void RefreshChildren(const Action& onNodeClicked, const Action& onNodeRefreshed);
  void Hide();
  void RefreshMarks();
  void RefreshFills(bool isFresh);
  void Celebrate(const network::TItem& before);

  float fillDuration = 0.6f;
  Ease fillEase = Ease::OutCubic;
  std::vector<Ref<RealmNode>> childrenNode;
  Maybe<RealmNode> parentNode;
  Ref<Node> trBranch;
  Ref<Node> trParentUnlocked, trParentChanged, trParentParentNodeRegistered;  // where it is celebrated
  Ref<Image> imgIcon;
  Maybe<Image> fillLine;
  Maybe<Arc> imgRegisteredChildrenFill;
  Maybe<Node> goLocked, goEquipped, goNotEquipped, goFullConnected, goNotFullConnected, goParentRegistered,
      goParentNotRegistered;
  Ref<AnimatedButton> button;

  Action onClicked;
  ItemPtr nodeItem;
  size_t childCount = 0;  // on this page; further places are hidden and do not count
  bool wasParentRegistered = false;
  Tween ringMotion, lineMotion;
};

// Effects of the tree's screen at a node: it was unlocked, got another seal, or its parent got one.
void ShowFxUnlocked(Node& parent);
void ShowFxChanged(Node& parent);
void ShowFxParentRegistered(Node& parent);
