#include "features/settings/developer/DamageRecorder.h"

#include <fmt/format.h>

#include "core/NumberTexts.h"
#include "core/TimeTexts.h"
#include "data/ResourceBuff.h"
#include "data/ResourceManager.h"
#include "data/ResourceSkill.h"
#include "data/ResourceUnit.h"
#include "engine/input/Input.h"
#include "engine/stage/Stage.h"
#include "net/messages/field.pb.h"
#include "net/messages/players.pb.h"
#include "shell/player/MyPlayer.h"
#include "ui/lists/UITabBar_Old.h"
#include "ui/lists/UITableView.h"
#include "units/MyPlayerUnit.h"
#include "world/GameContainer.h"
#include "world/UnitWatcher.h"

namespace {

std::string Numbered(int64_t id, const auto* row) {
  return fmt::format("#{} {}", id, row ? std::string_view(row->name) : std::string_view());
}

std::string UnitText(int64_t id) {
  const MovableUnit* unit = GameContainer::Get() ? GameContainer::Get()->GetUnitByID(id) : nullptr;
  return Numbered(id, unit ? unit->resUnit : nullptr);
}

std::string MethodText(int skillID, int buffID) {
  if (skillID) return Numbered(skillID, ResourceSkill::Get(skillID));
  return buffID ? "<color=blue>" + Numbered(buffID, ResourceBuff::Get(buffID)) + "</color>" : "";
}

bool IsOwn(int64_t unitID) {
  for (int index = 0; index < DamageRecorder::ownUnits; index++) {
    if (DamageRecorder::OwnUnitID(index) == unitID) return true;
  }
  return false;
}

}  // namespace

DamageRecorder& DamageRecorder::Get() {
  static DamageRecorder recorder;
  return recorder;
}

int64_t DamageRecorder::OwnUnitID(int index) {
  if (index == 0) return MyPlayerUnit::id;
  if (index < 0 || index >= ownUnits || !MyPlayer::Get() || !GameContainer::Get()) return -1;
  const auto& pets = index <= 2 ? MyPlayer::Get()->Public().support_pets() : MyPlayer::Get()->Public().combat_pets();
  const int slot = (index - 1) % 2;
  if (slot >= pets.size() || pets[slot].id() <= 0) return -1;
  for (const MovableUnit* unit : GameContainer::Get()->Units()) {
    if (unit->TUnit().item_id() == pets[slot].id()) return unit->ID();
  }
  return -1;
}

void DamageRecorder::Start() {
  if (std::exchange(isStarted, true)) return;
  runsSince = Time().game;
  unitWatcher = {[](auto& attack) { Get().RecordAttacked(attack); }, [](auto& part) { Get().RecordHealed(part); }};
  changes++;
}

void DamageRecorder::TogglePause() {
  if (!isStarted) return;
  ranBefore = RunningTime();
  runsSince = runsSince ? std::nullopt : std::optional(Time().game);
}

void DamageRecorder::Stop() {
  isStarted = false;
  runsSince.reset();
  ranBefore = 0;
  changes++;
}

void DamageRecorder::Reset() {
  Stop();
  rows.clear();
}

double DamageRecorder::RunningTime() const { return ranBefore + (runsSince ? Time().game - *runsSince : 0); }

void DamageRecorder::RecordAttacked(const network::UnitAttacked& attack) {
  if (!runsSince) return;
  const int64_t attacker = attack.attacker_id(), target = attack.target_id();
  Add(Dealt, attacker, attacker, attack.data_skill_id(), attack.data_buff_id(), attack.damage());
  if (target != attacker) Add(Taken, target, attacker, attack.data_skill_id(), attack.data_buff_id(), attack.damage());
}

void DamageRecorder::RecordHealed(const network::UnitPartUpdated& heal) {
  if (!runsSince || (!heal.skill_data_id() && !heal.buff_data_id())) return;
  Add(Healed, heal.unit().id(), heal.unit().id(), heal.skill_data_id(), heal.buff_data_id(), heal.amount());
}

void DamageRecorder::Add(Kind kind, int64_t unitID, int64_t namedUnitID, int skillID, int buffID, int64_t amount) {
  if (!IsOwn(unitID)) return;
  std::vector<DebugItem>& list = rows[{kind, unitID}];
  auto row = std::ranges::find_if(list, [&](auto& one) { return one.skillID == skillID && one.buffID == buffID; });
  if (row == list.end()) row = list.insert(row, {skillID, buffID, UnitText(namedUnitID), MethodText(skillID, buffID)});
  row->value += double(amount);
  changes++;
}

const std::vector<DebugItem>& DamageRecorder::Rows(Kind kind, int64_t unitID) const {
  static const std::vector<DebugItem> none;
  auto found = rows.find({kind, unitID});
  return found == rows.end() ? none : found->second;
}

// --- Its panel

class Panel_Debug : public Component {
  FIELDS(Component, tabUnit, tabKind, txtTotal, txtTime, table, btStart, btPause, btStop)
  ACTIONS(Refresh, OnStart, OnPause, OnStop, OnReset)
 public:
  void Started() override { Refresh(); }
  void Update() override { DOUpdate(); }

 private:
  void DOUpdate() {
    if (shownChanges != recorder.changes) Refresh();
    txtTime->SetText(recorder.IsStarted() ? Utility::BeautyTime3(int(recorder.RunningTime())) : "");
    if (KeyIsHeld(Key::Control) && KeyWentDown(Key::D)) node->SetActive(false);
  }

  int64_t SelectedUnitID() const { return DamageRecorder::OwnUnitID(tabUnit->Selected()); }

  void Refresh() {
    shownChanges = recorder.changes;
    shown = recorder.Rows(tabKind->Value<RecordedKind>(), SelectedUnitID());
    double total = 0;
    for (const DebugItem& row : shown) total += row.value;
    txtTotal->SetText("VALUE " + Utility::ToUnitString(total, 3));
    table->Initialize(this, int(shown.size()), [this](int row, Node& line) {
      const DebugItem& item = At(shown, row);
      line.Find<Label>("0")->SetText(item.unit);
      line.Find<Label>("1")->SetText(item.method);
      line.Find<Label>("2")->SetLiteralText(Utility::ToUnitString(item.value, 3));
    });
    btStart->SetInteractable(!recorder.IsStarted());
    btPause->node->SetActive(recorder.IsStarted());
    btStop->SetInteractable(recorder.IsStarted());
  }

  void OnStart() { recorder.Start(); }
  void OnPause() { recorder.TogglePause(); }
  void OnStop() { recorder.Stop(); }
  void OnReset() { recorder.Reset(); }

  Ref<UITabBar_Old> tabUnit, tabKind;
  Ref<Label> txtTotal, txtTime;
  Ref<UITableView> table;
  Ref<AnimatedButton> btStart, btPause, btStop;

  DamageRecorder& recorder = DamageRecorder::Get();
  std::vector<DebugItem> shown;
  int shownChanges = 0;
};
REGISTER(Panel_Debug)

void ShowDamageRecorder() {
  static Ref<Node> panel;
  if (!panel) panel = Instantiate("Panel_Debug", SceneCanvas());
  panel->SetActive(true);
}
