/*
 * Shows the buffs of the player's own unit. Panel_Buffs asks ShownBuffs for the visible ones in
 * their order, gets as many cells as there are buffs, and has each Cell_Buff fill itself. Cells
 * are reused for other buffs, so Refresh writes every part anew, emptying those that do not apply.
 */
#include "units/BuffCells.h"

#include "core/Clock.h"
#include "core/Format.h"
#include "core/TimeTexts.h"
#include "data/ResourceBuff.h"
#include "engine/controls/Button.h"
#include "engine/frame/Time.h"
#include "net/messages/units.pb.h"
#include "ui/Nodes.h"
#include "units/MyPlayerUnit.h"

REGISTER(Cell_Buff)
REGISTER(Panel_Buffs)
REGISTER(Popup_Buffs)

namespace {

// First those with an order, then those that end next, then those that never do.
int64_t OrderOf(const network::TBuff& buff) {
  const ResourceBuff* data = ResourceBuff::Get(buff.data_id());
  // Orders and end times are compared on one scale, so an order comes first only while it is the
  // smaller number.
  if (data->order > 0) return data->order;
  return data->ContainsTag(Tag::INFINITE) ? INT64_MAX : buff.until_at();
}

std::vector<network::TBuff> ShownBuffs() {
  MyPlayerUnit* me = MyPlayerUnit::Get();
  std::vector<network::TBuff> shown;
  if (!me) return shown;
  for (const network::TBuff& buff : me->TUnit().buffs().buffs()) {
    const ResourceBuff* data = ResourceBuff::Get(buff.data_id());
    // OrderOf reads the data without a check and relies on this one.
    if (data && data->visible) shown.push_back(buff);
  }
  // Equal buffs keep the order the unit has them in, so cells do not change places between
  // refreshes.
  std::ranges::stable_sort(shown, {}, OrderOf);
  return shown;
}

}  // namespace

void Cell_Buff::Refresh(const network::TBuff& buff) {
  const ResourceBuff& data = *ResourceBuff::Get(buff.data_id());
  imgIcon->SetPicture(data.sprite.Get());
  txtName->SetText(data.name);
  txtDesc->SetText(data.desc.empty() ? "" : Utility::SFormat(data.desc, buff.stack()));
  txtStack->SetText(buff.stack() > 1 ? std::to_string(buff.stack()) : "");
  if (data.ContainsTag(Tag::INFINITE)) {
    sliderTime->share = 1;
    return txtTimeLeft->SetText("-");
  }
  double left = std::max(buff.until_at() - worldClock.Time(), 0.0);
  float whole = data.time.Get({buff.out_level(), buff.in_level()}, 1, 1);
  // With 3 of 12 seconds left the share is 0.25. The clamp covers a buff with more time left than
  // its levels give.
  sliderTime->share = std::clamp(float(Ratio(left, double(whole))), 0.0f, 1.0f);
  txtTimeLeft->SetText(Utility::BeautyTime(int(left)));
}

void Panel_Buffs::Created() {
  cellBuff->SetActive(false);
  if (auto* button = node->Get<Button>()) {
    button->click.Set(this, [] { PopupHost::Get().ShowPopup("Popup_Buffs"); });
  }
}

void Panel_Buffs::Update() {
  constexpr double period = 0.1;
  if (Time().utc < nextUpdate) return;
  // Ten refreshes a second are enough for the times shown, and spare the copying and sorting in
  // other frames.
  nextUpdate = Time().utc + period;
  std::vector<network::TBuff> buffs = ShownBuffs();
  auto buff = buffs.begin();
  for (Node* cell : Utility::GetRecycleChildren(cellBuff.Get(), int(buffs.size()))) {
    cell->GetOrAdd<Cell_Buff>()->Refresh(*buff++);
  }
}
