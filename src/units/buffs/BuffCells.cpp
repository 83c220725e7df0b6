/*
 * Draws buffs as cells with icon, texts and remaining time, both on the display and in a list. The
 * panel copies the records it is given, leaves out what the tables hide or do not know, fills its
 * fixed cells first and turns the rest into small icons. It then hands the same copies to a list
 * that is open for the player's own unit. Each cell keeps its shared copy, so it can count down by
 * itself between two refreshes.
 */
#include "units/buffs/BuffCells.h"

#include <climits>

#include "core/Clock.h"
#include "core/Format.h"
#include "core/ServerMoment.h"
#include "core/TimeTexts.h"
#include "data/ResourceBuff.h"
#include "engine/frame/Time.h"
#include "net/messages/units.pb.h"
#include "shell/GameManager.h"
#include "shell/items/ItemScreens.h"
#include "ui/Nodes.h"
#include "units/MyPlayerUnit.h"

REGISTER(Cell_Buff)
REGISTER(Panel_Buffs)
REGISTER(Popup_Buffs)

// First those with an order, then those that end next, then those that never do.
static int64_t OrderOf(const BuffPtr& buff) {
  // Needs no check for null, as InOrder drops unknown buffs before it sorts.
  const ResourceBuff* data = ResourceBuff::Get(buff->data_id());
  if (data->order > 0) return data->order;
  return data->ContainsTag(Tag::INFINITE) ? INT_MAX : buff->until_at();
}

static std::vector<BuffPtr> InOrder(std::vector<BuffPtr> buffs) {
  std::erase_if(buffs, [](const BuffPtr& buff) {
    const ResourceBuff* data = ResourceBuff::Get(buff->data_id());
    return !data || !data->visible;
  });
  // Stable, so that buffs with equal keys stay in the order in which they came.
  std::ranges::stable_sort(buffs, {}, OrderOf);
  return buffs;
}

// --- one of them

void Cell_Buff::Created() {
  if (!bt) return;
  bt->SetOnClick(this, [this] {
    if (tbuff) showBuffTooltip(*tbuff);
  });
}

void Cell_Buff::Refresh(const BuffPtr& buff) {
  tbuff = buff;
  resBuff = ResourceBuff::Get(buff->data_id());
  imgIcon->SetPicture(resBuff->sprite.Get());
  imgIcon2->SetPicture(resBuff->sprite.Get());
  // A stack of 2 with a maximum of 5 fills 0.4 of the icon; a maximum below 1 shows it whole and
  // avoids dividing by zero.
  imgIcon->share = resBuff->clientMaxStack < 1 ? 1 : Clamp01(float(buff->stack()) / float(resBuff->clientMaxStack));
  txtName->SetText(resBuff->name);
  txtDesc->SetText(resBuff->desc.empty() ? "" : Utility::SFormat(resBuff->desc, buff->stack()));
  RefreshTimerRelated();
}

void Cell_Buff::Update() {
  constexpr double period = 0.1;
  if (Time().utc < nextUpdate) return;
  nextUpdate = Time().utc + period;
  RefreshTimerRelated();
}

void Cell_Buff::RefreshTimerRelated() {
  // Update may come before the first Refresh, when there is no buff to count down.
  if (!resBuff) return;
  if (resBuff->ContainsTag(Tag::INFINITE)) {
    sliderTime->share = imgIcon->share = 1;
    return txtTimeLeft->SetText("-");
  }
  // An end that has passed counts as 0, and the upper bound keeps the cast to int below in range.
  // With 3 seconds left of 12 the slider shows 0.25.
  const double left = std::clamp<double>(ServerMoment(edgeClock, tbuff->until_at()).Left(), 0, INT_MAX);
  sliderTime->share = Clamp01(Ratio(float(left), resBuff->time.Get({tbuff->out_level(), tbuff->in_level()}, 1, 1)));
  txtTimeLeft->SetText(Utility::BeautyTimeHHMMSS(int(left), 2));
}

// --- on the display

void Panel_Buffs::Started() {
  if (MyPlayerUnit* me = MyPlayerUnit::Get()) Refresh(me->Buffs());
}

void Panel_Buffs::Refresh(std::span<const network::TBuff* const> present) {
  buffs.clear();
  for (const network::TBuff* buff : present) buffs.push_back(std::make_shared<const network::TBuff>(*buff));
  const std::vector<BuffPtr> shown = InOrder(buffs);
  auto next = shown.begin();
  for (Ref<Cell_Buff>& cell : cellPrimaryBuffs) {
    cell->node->SetActive(next != shown.end());
    if (next != shown.end()) cell->Refresh(*next++);
  }
  // `next` now stands at the first buff that found no cell: 7 shown buffs and 4 cells leave 3
  // icons.
  for (Node* icon : Utility::GetRecycleChildren(*cellBuff, int(shown.end() - next))) {
    icon->Get<Image>()->SetPicture(ResourceBuff::Get((*next++)->data_id())->sprite.Get());
  }
  node->touchable = !buffs.empty();  // else a tap is meant for the field
  Ref<Popup_Buffs> list = GameManager::Get().GetPopup<Popup_Buffs>();
  // A list that shows another unit's buffs is left alone.
  if (isMyPlayer && list && list->isMyPlayer) list->Refresh(buffs, isMyPlayer);
}

void Panel_Buffs::OnList() {
  if (buffs.empty()) return;
  if (Ref<Popup_Buffs> list = PopupHost::Get().ShowPopup<Popup_Buffs>()) list->Refresh(buffs, isMyPlayer);
}

// --- as a list

void Popup_Buffs::Refresh(const std::vector<BuffPtr>& buffs, bool ofMyPlayer) {
  isMyPlayer = ofMyPlayer;
  const std::vector<BuffPtr> shown = InOrder(buffs);
  const auto rows = Utility::GetRecycleChildren(*cellBuff, int(shown.size()));
  for (size_t i = 0; i < rows.size(); i++) {
    rows[i]->Get<Cell_Buff>()->Refresh(shown[i]);
    rows[i]->Get<Image>()->SetPicture(i % 2 ? spriteBuffCell2 : spriteBuffCell1);
  }
}
