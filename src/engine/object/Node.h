#pragma once
// World things and screens are trees of nodes. A node has a name, children, an active flag and a placement; components
// on it do the work. The parent owns its children; everybody else holds a Ref.
#include <span>
#include <string>
#include <string_view>
#include <vector>

#include "engine/base/Math.h"
#include "engine/object/Component.h"
#include "engine/object/ComponentType.h"

// What is drawn sorts by layer, then order, then place in the tree.
ENUM(Layer, Inherited = -1, Default, Game, Game_UI, UI, UI_Top)
constexpr int InheritedOrder = -32768;

// As a size: what the content wishes.
constexpr float Auto = -1e9f;

[[noreturn]] void ThrowMissing(const std::string& what);

// What a search by name gives. It serves as a Ref or a pointer, null when there was no such node; `->` then throws
// and says what was looked for.
template <class T>
class Found : public Ref<T> {
 public:
  explicit Found(T* found) : Ref<T>(found) {}
  static Found Missing(std::string_view name, std::string_view searched) {
    Found nothing(nullptr);
    nothing.missing.append(name).append(" in ").append(searched);
    return nothing;
  }

  operator T*() const { return this->Reachable() ? this->pointer : nullptr; }
  T* operator->() const { return &**this; }
  T& operator*() const {
    if (!this->pointer) ThrowMissing(missing);
    return Ref<T>::operator*();
  }

 private:
  std::string missing;
};

// What a copy takes along. What every frame reads of thousands of nodes stands first, here and below: a full field
// waits for memory, not for arithmetic.
class NodeState {
 protected:
  bool activeSelf = true, draws = false;
  Vec2 position, scale{1, 1};
  float sine = 0, cosine = 1;
  Vec2 laidSpot;  // by the layout: the pivot's place before `position` is added, seen from the parent's pivot
  Vec2 pivot{0.5f, 0.5f}, laidSize;

 public:
  // --- how the subtree shows
  float opacity = 1;
  float grey = 0;               // how much of its colour it has lost
  bool interactable = true;     // controls in it react
  bool touchable = true;        // presses and taps find it
  bool ignoresParents = false;  // none of the four above is that of the parents
  bool isGroup = false;         // its subtree sorts as one thing
  bool isLifted = false;        // it leaves the masks above it; see Lift
  Layer layer = Layer::Inherited;
  int order = InheritedOrder;  // among the things of its layer, or of the group it is in
  float depth = 0;             // kept for data that carries it; nothing is drawn by it

  std::string name;

  struct Share {  // how a parent's layout treats it
    Vec2 min{0, 0};
    Vec2 grow{0, 0};       // parts of the room that is left over
    bool ignored = false;  // stands by its anchors instead
    bool operator==(const Share&) const = default;
  };

 protected:
  Vec2 anchorMin{0.5f, 0.5f}, anchorMax{0.5f, 0.5f}, size{Auto, Auto};
  float rotation = 0;
  Share share;
};

class Node final : public Object, public NodeState {
  bool active = false, ending = false, layoutStale = false, staleBelow = false;
  Node* parent = nullptr;
  std::vector<Component*> components;
  std::vector<Node*> children;

 public:
  enum class Keeping { LocalPlace, GlobalPlace };

  // --- the tree
  // A node without a parent is inactive and belongs to the caller until it gets one.
  static Node* New(std::string_view name, Node* parent = nullptr);
  Node* Add(std::string_view name) { return New(name, this); }
  static Node* NewRoot(std::string_view name);  // active without a parent
  // A copy with its subtree as it stands: placements, active flags, fields and the listeners bound by files, with
  // references inside the subtree pointing into the copy. It becomes the last child of `parent` (default: of the
  // original's), active as asked.
  Node* Clone(Node* parent = nullptr, bool active = true) const;
  Node* Copy() const;  // the same without a parent
  // Leaves parent, look-ups, layout and hit tests at once, after the subtree's hooks have run; the memory stays until
  // the end of the frame.
  void Destroy();
  void DestroyChildren();

  Node* Parent() const { return parent; }
  std::span<Node* const> Children() const { return children; }
  std::vector<Ref<Node>> ChildrenNow() const;  // for walks whose body may change the tree
  bool IsBelow(const Node* other) const;       // a node is not below itself
  void SetParent(Node* parent, Keeping keeping = Keeping::LocalPlace);
  int SiblingIndex() const;
  void SetSiblingIndex(int index);  // clamped; -1 is the last
  // This node or the first below it with that name, depth first, inactive ones included.
  Found<Node> Find(std::string_view name);
  template <class T>
  Found<T> Find(std::string_view name);  // skips nodes of that name without a T

  // --- activity
  bool IsActiveSelf() const { return activeSelf; }
  bool IsActive() const { return active; }  // and so are all above it
  void SetActive(bool on);

  // --- components
  template <class T>
  T* Add();
  Component* Add(const ComponentType& type);
  template <class T>
  T* Get() const;
  template <class T>
  T* GetOrAdd();
  template <class T>
  T* GetInParents() const;  // this node first
  template <class T>
  T* GetInChildren() const;  // this node first, depth first, inactive ones included
  template <class T>
  std::vector<T*> AllInChildren() const;
  std::span<Component* const> Components() const { return components; }

  // --- placement, seen from the parent; canvas units on screens, world units in the field
  // The point of the parent's rectangle (as fractions) at which the pivot stands; two different points on an axis
  // stretch the node between them, and `size` is then added to that span.
  Vec2 AnchorMin() const { return anchorMin; }
  Vec2 AnchorMax() const { return anchorMax; }
  Vec2 Pivot() const { return pivot; }
  Vec2 Position() const { return position; }  // from the anchor, or from the place that the parent's layout gives
  float Rotation() const { return rotation; }
  Vec2 Scale() const { return scale; }
  Vec2 WantedSize() const { return size; }  // as set, maybe Auto
  void SetAnchors(Vec2 min, Vec2 max);
  void SetAnchor(Vec2 point) { SetAnchors(point, point); }
  void SetPivot(Vec2 pivot);
  void SetPosition(Vec2 position) { this->position = position; }
  void SetX(float x) { position.x = x; }
  void SetY(float y) { position.y = y; }
  void SetRotation(float degrees);
  void SetScale(Vec2 scale) { this->scale = scale; }
  void SetScale(float scale) { this->scale = {scale, scale}; }
  void SetSize(Vec2 size);
  void SetWidth(float width) { SetSize({width, size.y}); }
  void SetHeight(float height) { SetSize({size.x, height}); }
  // Distances of the edges from the anchors: left and bottom, right and top (negative = inside).
  Vec2 OffsetMin() const;
  Vec2 OffsetMax() const;
  void SetOffsets(Vec2 min, Vec2 max);
  void Stretch(float left = 0, float top = 0, float right = 0,
               float bottom = 0);  // fill the parent but for these edges

  // False when nothing at or below it has ever drawn anything.
  bool MayDraw() const { return draws; }

  const Share& LayoutShare() const { return share; }
  void SetLayoutShare(const Share& share);
  // Says that what decides sizes at or below this node has changed. Setters of this class do it by themselves.
  void LayoutChanged();

  // --- measures, true at this moment
  Vec2 Size() const;
  float Width() const { return Size().x; }
  float Height() const { return Size().y; }
  Rect LocalRect() const;  // seen from the pivot
  // The same, as the last layout left it.
  Rect LaidRect() const { return {-pivot.x * laidSize.x, -pivot.y * laidSize.y, laidSize.x, laidSize.y}; }
  Matrix LocalMatrix() const {  // from here to the parent's pivot
    return {{cosine * scale.x, sine * scale.x}, {-sine * scale.y, cosine * scale.y}, laidSpot + position};
  }
  Matrix GlobalMatrix() const;  // from here to the root: canvas units on screens, world units in the field
  Vec2 GlobalPosition() const;
  void SetGlobalPosition(Vec2 position);
  Rect GlobalRect() const;  // the smallest upright rectangle around it

  // --- for the layout
  struct Wish {
    float min = 0, preferred = 0, grow = 0;
  };
  Wish WishedWidth();
  Wish WishedHeight(float width);
  void PlaceIn(const Rect& rect);  // seen from the parent's pivot

 private:
  friend class Component;
  friend class Layout;
  friend class Tween;
  friend struct TweenState;
  friend void FreeDestroyed();

  template <class T>
  T* Search(std::string_view name);
  Node() = default;
  ~Node() override;
  void Release() override;
  void Bury(Component* component);
  void Attach(Node* parent);
  void Detach();
  template <class Call>
  void EachInTree(const Call& call);
  void ActivateTree();
  void DeactivateTree();
  void EndTree();
  void VanishTree();
  Node* CopyTree() const;
  void Place(Vec2 size, Vec2 spot);
  void MarkStale();
  void MarkDraws();
  template <class Ask>
  Wish Combined(float size, float min, float grow, const Ask& ask) const;

  std::vector<LayoutPart*> layoutParts;  // those of the components that are one

  int tweens = 0;  // how many run on this node

  // Results of the layout.
  Wish widthWish, heightWish;
  float heightWishFor = -1;
  bool knowsWidthWish = false;
};

// What the last Clone or Copy made of this; nullptr when it lay outside.
template <class T>
T* LastCopyOf(T* original) {
  return static_cast<T*>(CopyOf(original));
}

// Everything that ends with the scene, and what outlives scenes.
Node* Scene();
Node* Always();
// Ends the whole scene and begins an empty one.
void ResetScene();
// The frame loop calls this last: the memory of what was destroyed.
void FreeDestroyed();

template <class T>
T* PartOf(Node& node) {
  if constexpr (std::is_same_v<T, Node>) {
    return &node;
  } else {
    return node.Get<T>();
  }
}

template <class T>
T* Node::Add() {
  return static_cast<T*>(Add(ComponentType::Of<T>()));
}

template <class T>
T* Node::Get() const {
  for (Component* component : components) {
    if (auto* found = dynamic_cast<T*>(component)) return found;
  }
  return nullptr;
}

template <class T>
T* Node::GetOrAdd() {
  T* found = Get<T>();
  return found ? found : Add<T>();
}

template <class T>
T* Node::GetInParents() const {
  for (const Node* node = this; node; node = node->parent) {
    if (T* found = node->Get<T>()) return found;
  }
  return nullptr;
}

template <class T>
T* Node::GetInChildren() const {
  if (T* found = Get<T>()) return found;
  for (Node* child : children) {
    if (T* found = child->GetInChildren<T>()) return found;
  }
  return nullptr;
}

template <class T>
std::vector<T*> Node::AllInChildren() const {
  std::vector<T*> found;
  auto walk = [&](auto&& walk, const Node& node) -> void {
    for (Component* component : node.components) {
      if (auto* one = dynamic_cast<T*>(component)) found.push_back(one);
    }
    for (Node* child : node.children) walk(walk, *child);
  };
  walk(walk, *this);
  return found;
}

template <class T>
Found<T> Node::Find(std::string_view name) {
  T* found = Search<T>(name);
  return found ? Found<T>(found) : Found<T>::Missing(name, this->name);
}

template <class T>
T* Node::Search(std::string_view name) {
  if (this->name == name) {
    if (T* found = PartOf<T>(*this)) return found;
  }
  for (Node* child : children) {
    if (T* found = child->Search<T>(name)) return found;
  }
  return nullptr;
}

// An element that a file may leave out: calls on an absent one go to an inert instance, so nobody tests for it.
template <class T>
class Maybe : public Ref<T> {
 public:
  using Ref<T>::Ref;
  Maybe() = default;
  Maybe(const Found<T>& found) : Ref<T>(found) {}
  T* operator->() const { return &**this; }
  T& operator*() const {
    if (this->Reachable()) return *this->pointer;
    static T* inert = PartOf<T>(*InertNode<T>());
    return *inert;
  }

 private:
  template <class U>
  static Node* InertNode() {
    Node* node = Node::New("absent");
    if constexpr (!std::is_same_v<U, Node>) node->Add<U>();
    return node;
  }
};
