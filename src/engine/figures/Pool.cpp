#include "engine/figures/Pool.h"

#include <map>

#include "engine/files/Content.h"
#include "engine/frame/Tween.h"
#include "engine/template/Template.h"

namespace {

struct Store {
  std::vector<Node*> idle;      // without a parent, so that nobody else can destroy them
  std::vector<Ref<Node>> used;  // some may be gone with their parents
};

std::map<std::string, Store, std::less<>>& Stores() {
  static auto* stores = new std::map<std::string, Store, std::less<>>;
  return *stores;
}

class Pooled : public Component {
 public:
  Store* store = nullptr;
};

void StopMoving(const Node& node) {
  StopTweens(&node);
  for (const Node* child : node.Children()) StopMoving(*child);
}

// A tween, or whoever had it last, may have left it anyhow.
void Reset(Node& node, const Node& original) {
  node.SetScale(original.Scale());
  node.opacity = original.opacity;
  node.layer = original.layer;
  node.order = original.order;
  node.SetActive(true);
}

}  // namespace

Node* TakePooled(std::string_view name, Node* parent, Vec2 position, float rotation, int most) {
  auto found = Stores().find(name);
  Store& store = found == Stores().end() ? Stores()[std::string(name)] : found->second;
  if (store.used.size() == store.used.capacity() || int(store.used.size()) >= most) {
    std::erase_if(store.used, [](Ref<Node> node) { return !node; });
  }
  if (int(store.used.size()) >= most) return nullptr;

  const Node* original = FindTemplate(name);
  if (!original) return Instantiate(name, parent);  // which says so
  if (store.idle.empty()) {
    store.idle.push_back(original->Copy());
    store.idle.back()->Add<Pooled>()->store = &store;
  }
  Node* node = store.idle.back();
  store.idle.pop_back();
  store.used.push_back(node);
  Reset(*node, *original);
  node->SetPosition(position);
  node->SetRotation(rotation);
  node->SetParent(parent);
  return node;
}

void GiveBack(Node* node) {
  if (!node || !node->Alive()) return;
  Pooled* pooled = node->Get<Pooled>();
  if (!pooled || !pooled->store) return node->Destroy();              // a clone of one has no store
  if (std::erase(pooled->store->used, Ref<Node>(node)) == 0) return;  // is back already
  node->SetParent(nullptr);
  if (node->Parent()) return;  // it ends with the tree that it is in
  StopMoving(*node);
  pooled->store->idle.push_back(node);
}

void EmptyPools() {
  for (auto& [name, store] : Stores()) {
    for (Node* node : std::exchange(store.idle, {})) node->Destroy();
  }
}

// Those in use look like the old files, so they don't come back.
const OnOtherPacks forget{[] {
  EmptyPools();
  for (auto& [name, store] : Stores()) {
    for (Ref<Node>& node : std::exchange(store.used, {})) {
      if (node) node->Get<Pooled>()->store = nullptr;
    }
  }
}};
