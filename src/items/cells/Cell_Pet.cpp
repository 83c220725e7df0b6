/*
 * Draws a pet with its marks over a Cell_Item. DrawKind switches the marks off, finds the goal of
 * owning the pet and works out its promotion step. DrawOwned then sets level, given name and marks
 * from the record, MyPlayer and the server time. DrawMarks uses achGotPet, so DrawKind must have
 * run before it.
 */
#include "items/cells/Cell_Pet.h"

#include <fmt/format.h>

#include "core/Clock.h"
#include "data/ResourceAchievement.h"
#include "data/ResourceItem.h"
#include "data/ResourceManager.h"
#include "net/messages/players.pb.h"
#include "shell/player/MyPlayer.h"
#include "ui/GlobalData.h"

REGISTER(Cell_Pet)

static const ResourceAchievement* GoalOfOwning(int dataID) {
  for (const ResourceAchievement* goal : ResourceManager::Get().GetAchievementsByTag(Tag::ACH_GOT_ITEM)) {
    if (goal->param1 == dataID) return goal;
  }
  return nullptr;
}

void Cell_Pet::DrawKind() {
  Cell_Item::DrawKind();
  if (resItem) imgGrade->SetPicture(GlobalData::Get().GetPetGradeSprite(resItem->grade));
  for (auto& mark : {goDead, goDispatched, goSpawned, goMastered, goNew, goNone}) mark->SetActive(false);
  achGotPet = resItem ? GoalOfOwning(resItem->id) : nullptr;
  const ResourceItem* parent = resItem ? ResourceItem::Get(resItem->parentID) : nullptr;
  // The step is the gain in grade over the parent: from grade 3 to 5 it is 2, which lights
  // goPromoted[2]. Without a parent it is -1 and lights none.
  int step = parent ? resItem->grade - parent->grade : -1;
  for (int i = 0; i < int(goPromoted.size()); i++) goPromoted[size_t(i)]->SetActive(i == step);
  if (!renderer) return;
  // Only a record with a real id is drawn as itself; otherwise the renderer gets the kind, which
  // may be null.
  resItem&& titem && titem->id() > 0 ? renderer->Initialize(titem.get()) : renderer->Initialize(resItem);
}

void Cell_Pet::DrawOwned() {
  // A level of 0 is shown as 1.
  RefreshLevelText(fmt::format("Lv.{}", std::max(titem->level(), 1)));
  const std::string& givenName = titem->option().pet_option().name();
  if (titem->id() > 0 && !givenName.empty()) txtName->SetLiteralText(givenName);
  DrawMarks();
}

void Cell_Pet::DrawMarks() {
  goMastered->SetActive(titem->level() >= resItem->maxLevel);
  goDead->SetActive(titem->option().pet_option().respawn_at() > worldClock.ServerTime());
  const MyPlayer* me = MyPlayer::Get();
  int64_t id = titem->id();
  // A pet of the tables is marked as not owned even without a MyPlayer; a real id needs one to be
  // looked up.
  goNone->SetActive(id < 1 || (me && !me->GetItem(id)));
  if (!me) return;
  goNew->SetActive(achGotPet && me->IsAchievementCompleted(achGotPet->id));
  if (id < 1) return;
  goSpawned->SetActive(me->IsSpawned(id));
  goDispatched->SetActive(std::ranges::count(me->Private().conquer_pets(), id, &network::TItem::id) > 0);
}
