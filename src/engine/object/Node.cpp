/*
 * Runs the life of the node tree: building, moving, waking, cloning, destroying and measuring.
 * Attach, SetParent and SetActive keep `active` in step with the parents through ActivateTree and
 * DeactivateTree, which set flags first and call components afterwards. Destruction has two
 * stages: Destroy ends a subtree and lists it, and FreeDestroyed later frees what nobody keeps.
 * Copying builds the whole tree before it redirects references inside it. Setters that affect
 * sizes report to the layout, and measuring methods bring it up to date before they read.
 */
#include "engine/object/Node.h"

#include <algorithm>

#include "engine/base/Log.h"
#include "engine/frame/Tween.h"
#include "engine/object/Layout.h"

namespace {

// They outlast the program, so that what its last frame destroyed does not count as a leak.
[[clang::no_destroy]] std::vector<Node*> graves;           // roots of subtrees that were destroyed in this frame
[[clang::no_destroy]] std::vector<Component*> loneGraves;  // components destroyed without their nodes

Node* sceneRoot = nullptr;

// Children before their parents, so that a part is ready when what it is part of wakes.
void CollectComponents(const Node& node, std::vector<Component*>& list) {
  for (Node* child : node.Children()) CollectComponents(*child, list);
  for (Component* component : node.Components()) list.push_back(component);
}

}  // namespace

Node* Node::NewRoot(std::string_view name) {
  Node* root = New(name);
  root->active = true;
  return root;
}

Node* Scene() { return sceneRoot ? sceneRoot : sceneRoot = Node::NewRoot("Scene"); }

Node* Always() {
  static Node* root = Node::NewRoot("Always");
  return root;
}

void ResetScene() {
  // The old root is unhooked first, so a component that calls Scene() during the teardown gets a
  // new scene instead of the dying one.
  if (Node* old = std::exchange(sceneRoot, nullptr)) old->Destroy();
}

Node* Node::New(std::string_view name, Node* parent) {
  Node* node = new Node;
  node->name = name;
  if (parent) node->Attach(parent);
  return node;
}

Node::~Node() = default;

// --- the tree

void Node::Attach(Node* parent) {
  this->parent = parent;
  parent->children.push_back(this);
  LayoutChanged();
  if (draws) parent->MarkDraws();
  // The parent's components may already have had their End, so a late child is ended on its own;
  // its memory goes with the parent's.
  if (parent->ending) return EndTree();
  const bool wakes = activeSelf && parent->active;
  // Moving between two active parents calls neither, so components notice nothing.
  if (wakes && !active) ActivateTree();
  if (!wakes && active) DeactivateTree();
}

void Node::Detach() {
  if (!parent) return;
  // Where nothing arranges children they do not matter to each other; here, in SetSiblingIndex and in SetActive.
  if (!parent->layoutParts.empty()) parent->LayoutChanged();
  std::erase(parent->children, this);
  parent = nullptr;
}

void Node::SetParent(Node* newParent, Keeping keeping) {
  // Refuses the present parent, the node itself and anything below it, which would close a cycle.
  // It is asked again after hooks have run.
  auto mayMove = [&] { return newParent != parent && newParent != this && !(newParent && newParent->IsBelow(this)); };
  if (!mayMove()) return;
  if (ending) return LogWarning("{} is being destroyed and can't be moved", name);
  const Matrix before = keeping == Keeping::GlobalPlace ? GlobalMatrix() : Matrix();
  if (active && !(newParent && newParent->active)) {
    DeactivateTree();  // its hooks still see where it was, and may change that
    if (ending) return;
    if (!mayMove()) {
      // The hooks made the move impossible, so the node wakes again if it still stands under an
      // active parent.
      if (activeSelf && parent && parent->active) ActivateTree();
      return;
    }
  }
  Detach();
  if (newParent) Attach(newParent);
  if (!newParent && active) DeactivateTree();  // a hook had woken it
  // Attach can run hooks that move the node on; the old global place is then not forced on it.
  if (keeping == Keeping::LocalPlace || !newParent || parent != newParent) return;
  Matrix local = parent->GlobalMatrix().Inverse() * before;
  SetRotation(ToDegrees(std::atan2(local.right.y, local.right.x)));
  float width = local.right.Length();
  // Mirroring ends up in the y scale: a right axis of length 2 and a determinant of -6 give {2,
  // -3}. A width of zero would divide by zero, so y becomes 0 too.
  SetScale({width, width > 0 ? local.Determinant() / width : 0});
  SetGlobalPosition(before.origin);
}

std::vector<Ref<Node>> Node::ChildrenNow() const { return {children.begin(), children.end()}; }

bool Node::IsBelow(const Node* other) const {
  for (const Node* above = parent; above; above = above->parent) {
    if (above == other) return true;
  }
  return false;
}

int Node::SiblingIndex() const {
  return parent ? int(std::ranges::find(parent->children, this) - parent->children.begin()) : 0;
}

void Node::SetSiblingIndex(int index) {
  if (!parent) return;
  auto& siblings = parent->children;
  // `to` is the final index, counted without the node itself: moving A to 2 in [A, B, C, D] leaves
  // [B, C, D] after the erase and [B, C, A, D] after the insert.
  int last = int(siblings.size()) - 1, from = SiblingIndex(), to = index < 0 ? last : std::min(index, last);
  if (from == to) return;
  siblings.erase(siblings.begin() + from);
  siblings.insert(siblings.begin() + to, this);
  if (!parent->layoutParts.empty()) parent->LayoutChanged();
}

void ThrowMissing(const std::string& what) { throw std::logic_error("there is no such element: " + what); }

Found<Node> Node::Find(std::string_view name) { return Find<Node>(name); }

// --- activity

void Node::SetActive(bool on) {
  if (activeSelf == on || ending) return;
  activeSelf = on;
  if (parent && !parent->layoutParts.empty()) parent->LayoutChanged();
  // Refresh passes over inactive nodes and clears the trail above them, so a waking node has to be
  // marked afresh.
  if (on) LayoutChanged();
  // Under an inactive parent only `activeSelf` is noted, and the node wakes together with the
  // parent.
  if (on && parent && parent->active) ActivateTree();
  if (!on && active) DeactivateTree();
}

// This node and all below it, children first.
template <class Call>
void Node::EachInTree(const Call& call) {
  for (Node* child : children) child->EachInTree(call);
  call(*this);
}

void Node::ActivateTree() {
  auto mark = [](auto&& mark, Node& node) -> void {
    node.active = true;
    for (Node* child : node.children) {
      if (child->activeSelf) mark(mark, *child);
    }
  };
  // The flags of the whole subtree are set before the first call, so components see each other's
  // nodes as active. Branches with `activeSelf` off stay asleep.
  mark(mark, *this);
  std::vector<Component*> list;
  CollectComponents(*this, list);
  for (Component* component : list) {
    // The list also holds components of sleeping branches, and an earlier Create may have put more
    // to sleep, so the flag is read at each step. All Create calls come before the first Activate.
    if (component->node->active && component->enabled) component->Create();
  }
  for (Component* component : list) component->Activate();
}

void Node::DeactivateTree() {
  EachInTree([](Node& node) { node.active = false; });
  std::vector<Component*> list;
  CollectComponents(*this, list);
  for (Component* component : list) {
    // An earlier Deactivate may have woken a node again; its components are then left alone.
    if (!component->node->active) component->Deactivate();
  }
}

// --- components

Component* Node::Add(const ComponentType& type) {
  Component* component = type.Make(this);
  components.push_back(component);
  if (LayoutPart* part = component->AsLayoutPart()) {
    layoutParts.push_back(part);
    LayoutChanged();
  }
  if (component->AsDrawable()) MarkDraws();
  // The round of End calls in EndTree may already be over, so a newcomer on an ending node gets
  // its own.
  if (ending) component->End();
  if (active) {
    component->Create();
    component->Activate();
  }
  return component;
}

void Node::MarkDraws() {
  // A marked node has only marked nodes above it, so the climb can stop there. Attach keeps this
  // true by passing the mark to a new parent.
  for (Node* node = this; node && !node->draws; node = node->parent) node->draws = true;
}

void Node::Bury(Component* component) {
  std::erase(components, component);
  // For a component that is no layout part this searches for null, which the list never holds.
  std::erase(layoutParts, component->AsLayoutPart());
  LayoutChanged();
  loneGraves.push_back(component);
}

// --- the end

void Node::Destroy() {
  if (ending) return;
  // Ended before it is detached, so the hooks still find the node under its parent. `ending` makes
  // a second Destroy from within them return at once.
  EndTree();
  Detach();
  graves.push_back(this);
}

void Node::DestroyChildren() {
  // Each Destroy shrinks `children`, and its hooks may destroy siblings as well, so the walk uses
  // a list of Refs and tests each.
  for (Ref<Node> child : ChildrenNow()) {
    if (child) child->Destroy();
  }
}

void Node::EndTree() {
  // Set on the whole subtree before any hook runs: from here on SetActive, SetParent and Destroy
  // refuse these nodes.
  EachInTree([](Node& node) { node.ending = true; });
  activeSelf = false;
  if (active) DeactivateTree();
  // Collected only after the deactivation, so that components added by its hooks are included.
  std::vector<Component*> list;
  CollectComponents(*this, list);
  for (Component* component : list) component->End();
  EachInTree([](Node& node) {
    Tween::TargetEnded(node);
    node.EndLife();
  });
}

void FreeDestroyed() {
  // Both lists are taken out before the walk, so what is destroyed meanwhile waits for the next
  // call.
  for (Component* component : std::exchange(loneGraves, {})) {
    component->Vanish();
    if (!component->IsKept()) component->Release();
  }
  for (Node* node : std::exchange(graves, {})) node->VanishTree();
}

void Node::VanishTree() {
  for (Node* child : std::exchange(children, {})) child->VanishTree();
  parent = nullptr;
  Vanish();
  Release();
}

// A node and its components go together, when nobody keeps any of them.
void Node::Release() {
  for (Component* component : components) component->Vanish();
  // One kept component holds back the node and all its other components, since they are freed as a
  // whole.
  if (IsKept() || std::ranges::any_of(components, [](Component* component) { return component->IsKept(); })) return;
  for (Node* child : std::exchange(children, {})) child->VanishTree();  // added since by who kept it
  for (Component* component : std::exchange(components, {})) delete component;
  delete this;
}

// --- cloning

namespace {
std::vector<std::pair<const Object*, Object*>> copies;  // sorted by the originals
}

Object* CopyOf(Object* original) {
  // The binary search needs the order that Copy establishes after CopyTree; std::less orders
  // pointers even to unrelated objects. The table lasts until the next Copy.
  auto found = std::ranges::lower_bound(copies, original, std::less(), &std::pair<const Object*, Object*>::first);
  return found == copies.end() || found->first != original ? nullptr : found->second;
}

Node* Node::Clone(Node* parent, bool active) const {
  Node* copy = Copy();
  // Must precede Attach, which reads it to decide whether the copy wakes.
  copy->activeSelf = active;
  if (!parent) parent = this->parent;
  if (parent) copy->Attach(parent);
  return copy;
}

Node* Node::Copy() const {
  copies.clear();
  Node* copy = CopyTree();
  std::ranges::sort(copies, std::less(), &std::pair<const Object*, Object*>::first);
  // References are redirected only when the whole tree exists, because a field may point to a node
  // that is copied later.
  copy->EachInTree([](Node& node) {
    for (Component* component : node.components) {
      for (const ComponentType::Field& field : component->type->Fields()) {
        if (field.type->kind != FieldType::Kind::Value) field.type->Remap(field.In(*component));
      }
    }
  });
  return copy;
}

Node* Node::CopyTree() const {
  Node* copy = new Node;
  copies.emplace_back(this, copy);
  // Takes over the NodeState part alone; links, `active`, `ending`, the tween count and cached
  // wishes start fresh.
  static_cast<NodeState&>(*copy) = *this;
  copy->layoutStale = true;
  Tween::TakeEndValues(*this, *copy);
  copy->components.reserve(components.size());
  copy->layoutParts.reserve(layoutParts.size());
  copy->children.reserve(children.size());
  for (Component* component : components) {
    Component* made = component->type->Make(copy);
    copies.emplace_back(component, made);
    made->enabled = component->enabled;
    for (const ComponentType::Field& field : component->type->Fields()) {
      field.type->Copy(field.In(*made), field.In(*component));
    }
    copy->components.push_back(made);
    if (LayoutPart* part = made->AsLayoutPart()) copy->layoutParts.push_back(part);
  }
  for (Node* child : children) {
    Node* childCopy = child->CopyTree();
    // Linked directly instead of by Attach, so no hooks run and the copy stays inactive until it
    // gets a parent.
    childCopy->parent = copy;
    copy->children.push_back(childCopy);
  }
  return copy;
}

// --- placement

void Node::SetAnchors(Vec2 min, Vec2 max) {
  if (anchorMin == min && anchorMax == max) return;
  anchorMin = min;
  anchorMax = max;
  LayoutChanged();
}

void Node::SetPivot(Vec2 newPivot) {
  if (pivot == newPivot) return;
  pivot = newPivot;
  LayoutChanged();
}

void Node::SetSize(Vec2 newSize) {
  if (size == newSize) return;
  size = newSize;
  LayoutChanged();
}

void Node::SetRotation(float degrees) {
  if (rotation == degrees) return;
  rotation = degrees;
  // Kept so that LocalMatrix needs no trigonometry. Rotation does not enter the layout, so nothing
  // is marked stale.
  sine = std::sin(ToRadians(degrees));
  cosine = std::cos(ToRadians(degrees));
}

void Node::SetLayoutShare(const Share& newShare) {
  if (share == newShare) return;
  // Once ignored, the node no longer passes its changes up, so the parent is told separately that
  // its children share the room anew.
  if (parent && share.ignored != newShare.ignored) parent->LayoutChanged();
  share = newShare;
  LayoutChanged();
}

Vec2 Node::OffsetMin() const {
  Vec2 own{size.x == Auto ? 0 : size.x, size.y == Auto ? 0 : size.y};
  return position - own * pivot;
}

Vec2 Node::OffsetMax() const {
  Vec2 own{size.x == Auto ? 0 : size.x, size.y == Auto ? 0 : size.y};
  return position + own * (Vec2{1, 1} - pivot);
}

void Node::SetOffsets(Vec2 min, Vec2 max) {
  SetSize(max - min);
  position = min + size * pivot;
}

void Node::Stretch(float left, float top, float right, float bottom) {
  SetAnchors({0, 0}, {1, 1});
  // Stretch(10, 0, 30, 0) with pivot 0.5 gives x offsets 10 and -30, so size -40 and position -10.
  // In a parent 200 wide the node is 160 wide and leaves 10 on the left and 30 on the right.
  SetOffsets({left, bottom}, {-right, -top});
}

Vec2 Node::Size() const {
  // Const for the caller, yet it may lay out stale nodes first, so a size set a moment ago already
  // counts.
  Layout::BringSizeUpToDate(const_cast<Node&>(*this));
  return laidSize;
}

Rect Node::LocalRect() const {
  Vec2 now = Size();
  return {-pivot.x * now.x, -pivot.y * now.y, now.x, now.y};
}

Matrix Node::GlobalMatrix() const {
  Layout::BringSizeUpToDate(const_cast<Node&>(*this));
  Matrix matrix = LocalMatrix();
  for (const Node* above = parent; above; above = above->parent) matrix = above->LocalMatrix() * matrix;
  return matrix;
}

Vec2 Node::GlobalPosition() const {
  Layout::BringSizeUpToDate(const_cast<Node&>(*this));
  Vec2 place = laidSpot + position;
  // `place` starts in the parent's coordinates, so the node's own rotation and scale play no part.
  for (const Node* above = parent; above; above = above->parent) place = above->LocalMatrix() * place;
  return place;
}

void Node::SetGlobalPosition(Vec2 global) {
  Layout::BringSizeUpToDate(*this);
  // The reverse of GlobalPosition: the layout's spot is taken off, since it is added again on
  // reading.
  position = (parent ? parent->GlobalMatrix().Inverse() * global : global) - laidSpot;
}

Rect Node::GlobalRect() const {
  Rect local = LocalRect();
  Matrix matrix = GlobalMatrix();
  // After a rotation any corner can be the outermost, so all four are compared: a square of side 2
  // turned by 45 degrees gives a rectangle about 2.83 wide.
  Vec2 min = matrix * local.Min(), max = min;
  for (Vec2 corner :
       {matrix * local.Max(), matrix * Vec2{local.x, local.Max().y}, matrix * Vec2{local.Max().x, local.y}}) {
    min = {std::min(min.x, corner.x), std::min(min.y, corner.y)};
    max = {std::max(max.x, corner.x), std::max(max.y, corner.y)};
  }
  return Rect::Between(min, max);
}
