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
         goParentRegistered, goParentNotRegistered, button)
 public:
  enum class Fx { Unlocked, Changed, ParentRegistered };
  struct Listener {
    virtual ~Listener() = default;
    virtual void OnClickNode(RealmNode& node) = 0;
    virtual void ShowFx(Fx fx, Node& parent) = 0;
  };

  float focusScale = 1;
  const ResourceItem* resItem = nullptr;

  // Draws it and all that grows from it, and celebrates what has changed since the last time on the same page.
  void Refresh(const ResourceItem& resNodeItem, Listener& listener);

  bool IsLocked() const;
  bool IsRegistered() const;
  bool IsParentRegistered() const { return parentNode && parentNode->IsRegistered(); }
  bool IsChildrenNodeAllRegistered() const { return CountRegisteredChildren() == childCount; }
  bool IsNodeEffectApplied() const { return IsRegistered() && (!parentNode || IsParentRegistered()); }

 private:
  size_t CountRegisteredChildren() const;
  void RefreshChildren(Listener& listener);
  void Hide();
  void RefreshMarks();
  void RefreshFills(bool isFresh);
  void Celebrate(const network::TItem& before, Listener& listener);

  float fillDuration = 0.6f;
  Ease fillEase = Ease::OutCubic;
  std::vector<Ref<RealmNode>> childrenNode;
  Maybe<RealmNode> parentNode;
  Ref<Node> trBranch;
  Ref<Image> fillLine, imgIcon;
  Ref<Arc> imgRegisteredChildrenFill;
  Maybe<Node> goLocked, goEquipped, goNotEquipped, goFullConnected, goNotFullConnected, goParentRegistered,
      goParentNotRegistered;
  Ref<AnimatedButton> button;

  ItemPtr nodeItem;
  size_t childCount = 0;  // on this page; further places are hidden and do not count
  bool wasParentRegistered = false;
  Tween ringMotion, lineMotion;
};
