// The realm tree. A node is unlocked, by a record with a count, once its page is open and all its children hold a
// seal. Its own seal counts when its parent holds one too.
#include "core/ItemIDs.h"
#include "data/ResourceItem.h"
#include "data/ResourceManager.h"
#include "net/records/Parameters.h"
#include "rules/Seals.h"
#include "server/Prepared.h"
#include "server/Subjects.h"
#include "server/model/Goals.h"
#include "server/world/items/Requests.h"

using network::TItem;

namespace {

auto& Nodes() { return ResourceManager::Get().GetItemsByType(ItemType::NODE); }

// Gives 0 both for a node without a record and for one without a seal, so callers need not tell
// them apart.
int SealOn(Account& account, int nodeID) {
  const TItem* node = account.FindItemByDataID(nodeID);
  return node ? RegisteredSeal(*node) : 0;
}

// Goes depth first, from the leaves up. A leaf has no children to wait for and is always reached;
// a node with two children needs a seal on both. Nodes are only ever unlocked here, never locked
// again.
void UnlockFrom(Account& account, const ResourceItem& node) {
  bool isReached = true;
  for (const ResourceItem* child : ResourceManager::Get().GetItemsByParent(node.id)) {
    if (child->type != ItemType::NODE) continue;
    // Comes before the check, and for every child, so that nodes deeper down are unlocked even
    // when this one is not reached.
    UnlockFrom(account, *child);
    isReached &= SealOn(account, child->id) != 0;
  }
  if (isReached) RecordOf(account, node.id).set_count(1);
}

void UnlockNodes(Account& account) {
  for (const ResourceItem* node : Nodes()) {
    bool isRoot = node->ContainsTag(Tag::ROOT) && node->parentID == 0;
    // The first page is always open, any other once its achievement is there. Nodes are reached
    // only through their root, so a closed page stays untouched as a whole.
    if (isRoot && (node->group == 1 || HasAchieved(account, node->achievementID))) UnlockFrom(account, *node);
  }
}

void RegisterSeal(Using& use) {
  TItem& node = OwnedPiece(use.me, use.request.target_item_id());
  const ResourceItem& row = RowOf(node.data_id());
  // Asked before the seal leaves the player's hands, so a refusal here changes nothing.
  Demand(MaySetSeal(use.me, use.row, row));
  Remove(use.me, use.Owned());
  // Read before the new seal overwrites it, as it decides between a first seal and an exchange.
  const int former = RegisteredSeal(node);
  RegisteredSeal.Set(node, use.row.id);
  // An exchange gives the old seal back and ends here: it costs no more, gains no level and
  // unlocks nothing, since the node held a seal before.
  if (former != 0) return use.Show(Give(use.me, former));
  Pay(use.me, SealBill(row));
  GainLevel(use.me, node);
  // The first seal on a node may have been the last one its parent waited for.
  UnlockNodes(use.me);
}

void AddSeals(Account& account, std::vector<float>& stats) {
  for (const ResourceItem* node : Nodes()) {
    const int sealID = SealOn(account, node->id);
    const ResourceItem* seal = sealID != 0 ? ResourceItem::Get(sealID) : nullptr;
    // Only the direct parent is asked. A root has none and counts by its own seal alone.
    if (seal && (node->parentID == 0 || SealOn(account, node->parentID) != 0)) seal->addStats.Apply(stats, 1, 1);
  }
}

// The left bough is lit, and a leaf of the middle one.
void PrepareVeteran(Account& account) {
  constexpr std::pair<int, int> lit[] = {
      {2502110, 2501021}, {2502111, 2501011}, {2502112, 2501011}, {2502113, 2501021}, {2502121, 2501012}};
  // Fewer of the higher grades: grade 1 gives 9, grade 3 gives 3, and from grade 4 on it is 1.
  for (const ResourceItem* seal : ResourceManager::Get().GetItemsByTag(Tag::SEAL))
    Give(account, seal->id, std::max(12 - 3 * seal->grade, 1));
  Give(account, ItemIDs::REALM_LEVEL_POINT, 40);
  // The seals go straight onto the records, without cost or checks, and the nodes above are
  // unlocked afterwards in one go.
  for (auto [node, seal] : lit) RegisteredSeal.Set(RecordOf(account, node), seal);
  UnlockNodes(account);
}

const RulesByKind rules{{Tag::SEAL, RegisterSeal}};
const OnSignIn onSignIn{UnlockNodes};
const StatSource statSource{AddSeals};
const Prepared veteran("veteran", PrepareVeteran);

}  // namespace
