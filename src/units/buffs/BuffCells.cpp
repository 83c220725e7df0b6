#include "units/buffs/BuffCells.h"

#include "core/Clock.h"
#include "core/Format.h"
#include "core/TimeTexts.h"
#include "data/ResourceBuff.h"
#include "engine/frame/Time.h"
#include "net/messages/units.pb.h"
#include "shell/items/ItemScreens.h"
#include "ui/Nodes.h"
#include "units/MyPlayerUnit.h"

REGISTER(Cell_Buff)
REGISTER(Panel_Buffs)
REGISTER(Popup_Buffs)

namespace {

// First those with an order, then those that end next, then those that never do.
int64_t OrderOf(const network::TBuff* buff) {
  const ResourceBuff* data = ResourceBuff::Get(buff->data_id());
  if (data->order > 0) return data->order;
  return data->ContainsTag(Tag::INFINITE) ? INT64_MAX : buff->until_at();
}

std::vector<const network::TBuff*> ShownBuffs() {
  MyPlayerUnit* me = MyPlayerUnit::Get();
  std::vector<const network::TBuff*> shown;
  if (!me) return shown;
  for (const network::TBuff& buff : me->TUnit().buffs().buffs()) {
    const ResourceBuff* data = ResourceBuff::Get(buff.data_id());
    if (data && data->visible) shown.push_back(&buff);
  }
  std::ranges::stable_sort(shown, {}, OrderOf);
  return shown;
}

// Ten times a second
bool IsDue(double& nextUpdate) {
  if (Time().utc < nextUpdate) return false;
  nextUpdate = Time().utc + 0.1;
  return true;
}

}  // namespace

void Cell_Buff::Created() {
  if (!bt) return;
  bt->SetOnClick(this, [this] {
    if (tbuff) showBuffTooltip(*tbuff);
  });
}

void Cell_Buff::Refresh(const network::TBuff& buff) {
  const ResourceBuff& data = *ResourceBuff::Get(buff.data_id());
  const bool isEndless = data.ContainsTag(Tag::INFINITE);
  tbuff = std::make_shared<const network::TBuff>(buff);
  imgIcon->SetPicture(data.sprite.Get());
  imgIcon2->SetPicture(data.sprite.Get());
  imgIcon->share = isEndless || data.clientMaxStack < 1 ? 1 : Clamp01(float(buff.stack()) / float(data.clientMaxStack));
  txtName->SetText(data.name);
  txtDesc->SetText(data.desc.empty() ? "" : Utility::SFormat(data.desc, buff.stack()));
  txtStack->SetText(buff.stack() > 1 ? std::to_string(buff.stack()) : "");

  double left = std::clamp<double>(buff.until_at() - worldClock.Time(), 0, INT_MAX);
  float whole = data.time.Get({buff.out_level(), buff.in_level()}, 1, 1);
  sliderTime->share = isEndless ? 1 : Clamp01(Ratio(float(left), whole));
  txtTimeLeft->SetText(isEndless ? "-" : Utility::BeautyTimeHHMMSS(int(left), 2));
}

void Panel_Buffs::Update() {
  if (!IsDue(nextUpdate)) return;
  const auto buffs = ShownBuffs();
  auto next = buffs.begin();
  for (Ref<Cell_Buff>& cell : cellPrimaryBuffs) {
    cell->node->SetActive(next != buffs.end());
    if (next != buffs.end()) cell->Refresh(**next++);
  }
  for (Node* icon : Utility::GetRecycleChildren(cellBuff->node, int(buffs.end() - next))) {
    icon->Get<Image>()->SetPicture(ResourceBuff::Get((*next++)->data_id())->sprite.Get());
  }
  node->touchable = !buffs.empty();  // else a tap is meant for the field
}

void Panel_Buffs::OnList() {
  if (!ShownBuffs().empty()) PopupHost::Get().ShowPopup<Popup_Buffs>();
}

void Popup_Buffs::Refresh() {
  const auto buffs = ShownBuffs();
  const auto rows = Utility::GetRecycleChildren(cellBuff->node, int(buffs.size()), txtEmpty->node);
  for (size_t i = 0; i < rows.size(); i++) {
    rows[i]->Get<Cell_Buff>()->Refresh(*buffs[i]);
    rows[i]->Get<Image>()->color = i % 2 ? oddRowColor : Color();
  }
}

void Popup_Buffs::Update() {
  if (IsDue(nextUpdate)) Refresh();
}
