/*
 * Covers the running game with a screen that shows the time, the battery, the character's
 * condition and what has been gained since it opened. Enable creates the overlay, and Started
 * mutes the game and takes snapshots of the player's totals, from which Refresh works out the
 * gains. Update moves the picture in each frame and does the slower work about ten times a second.
 * A lost connection, the end of the covered scene or a long touch leads to Disable, and Destroyed
 * gives back the flag, the drawing and the sounds that Started took.
 */
#include "features/settings/PowerSavingManager.h"

#include <fmt/format.h>

#include "core/Clock.h"
#include "core/NumberTexts.h"
#include "core/Random.h"
#include "core/TimeTexts.h"
#include "data/ResourceItem.h"
#include "data/ResourceUnit.h"
#include "engine/elements/Bar.h"
#include "engine/input/Input.h"
#include "engine/program/Program.h"
#include "engine/stage/DrawList.h"
#include "engine/template/Template.h"
#include "lobby/Scene_Lobby.h"
#include "net/messages/players.pb.h"
#include "net/messages/units.pb.h"
#include "platform/PlatformManager.h"
#include "prefs/GameSettings.h"
#include "shell/player/MyPlayer.h"
#include "shell/player/PlayState.h"
#include "ui/UIPopup.h"
#include "ui/controls/AnimatedButton.h"
#include "ui/texts/GameTexts.h"
#include "units/MyPlayerUnit.h"

REGISTER(PowerSavingManager)

// On a button of the lobby's menu.
class PowerSavingButton : public Component {
 public:
  void Created() override {
    node->Get<AnimatedButton>()->onClick.Add(this, [this] {
      node->GetInParents<UIPopup>()->Hide();
      PowerSavingManager::Enable();
    });
  }
};
REGISTER(PowerSavingButton)

namespace {

// The stored volumes are only read and never changed, so the sounds come back as the player had
// set them.
void FadeSounds(bool areHeard) {
  constexpr float seconds = 0.5f;
  // Destroyed calls this as well, possibly when the program itself is already going.
  if (!HasProgram()) return;
  TheProgram().sounds.SetVolume(SoundCategory::BGM, areHeard ? gameSettings.bgmVolume.Get() : 0, seconds);
  TheProgram().sounds.SetVolume(SoundCategory::FX, areHeard ? gameSettings.fxVolume.Get() : 0, seconds);
}

void ShowGain(Node& line, bool isThere, const std::string& text) {
  line.SetActive(isThere);
  line.Find<Label>("Text")->SetText(text);
}

void ShowMoney(Node& line, const char* key, int64_t gain) {
  // The mark is added once the gain reaches the limit. A gain of 0 or less hides the whole line.
  const char* mark = gain >= Constants::MAX_GAME_MONEY ? " <color=#ffd700>(MAX)</color>" : "";
  ShowGain(line, gain > 0, L(key, Utility::ToUnitString(gain, 3)) + mark);
}

int64_t CountFinds(const TemporaryGotItems& gains) {
  int64_t all = 0;
  // Adds up the counts over all IDs: 2 of one kind and 3 of another make 5.
  for (auto [id, count] : gains.gacha) all += count;
  return all;
}

void ShowVital(Slider& bar, int64_t now, int64_t most) {
  // A maximum of 0 gives an empty bar instead of a division by zero. With 50 out of 200 the bar
  // stands at 0.25.
  bar.Set(most > 0 ? float(double(now) / double(most)) : 0);
  bar.node->Find<Label>("Label")->SetLiteralText(std::to_string(now));
}

}  // namespace

void PowerSavingManager::Enable() {
  static Ref<Node> overlay;
  // While an overlay exists, another call does nothing. Once it is gone the reference is empty,
  // and a new one can be made.
  if (!overlay) overlay = Instantiate("PowerSavingManager", AlwaysCanvas());
}

void PowerSavingManager::Started() {
  playState.powerSaving = true;
  isSceneDrawn = false;
  // The snapshots must be taken before the first Refresh, or all that was gained earlier would
  // count as gained here.
  if (MyPlayer::Get()) ShowPlayer(*MyPlayer::Get());
  EventBehaviour::Started();
  RefreshLayoutByMode();
  RefreshTimeBattery();
  Run(AOD());
  Run(FadeLoop());
  FadeSounds(false);
  PlatformManager::LogEvent("PowerSaving_Enabled");
}

void PowerSavingManager::Destroyed() {
  EventBehaviour::Destroyed();
  playState.powerSaving = false;
  isSceneDrawn = true;
  FadeSounds(true);
  // The toast appears only if the covered scene is still there and is a lobby, so a change of
  // scene brings none.
  if (coveredScene && Scene_Lobby::Get()) Utility::ToToast("PowerSaving_Disabled");
  PlatformManager::LogEvent("PowerSaving_Disabled");
}

void PowerSavingManager::HandleEvent(const GameEvent& event) {
  using enum GameEventType;
  if (event.type == SOCKET_DISCONNECTED || event.type == EDGE_SOCKET_DISCONNECTED) Disable();
}

void PowerSavingManager::ShowPlayer(const MyPlayer& me) {
  lifetimeSnapshot = MyPlayerUnit::Lifetime();
  gainsSnapshot = me.temporaryGotItems;
  const ResourceItem* avatar = GetData(me.Public().avatar());
  const Picture* face = avatar ? avatar->sprite.Get() : nullptr;
  const Picture* figure = MyPlayerUnit::Get() ? MyPlayerUnit::Get()->resUnit->sprite.Get() : nullptr;
  // The figure of the unit in the field is preferred. Without such a unit or its picture, the
  // avatar's face stands in.
  imgCharacter->SetPicture(figure ? figure : face);
  imgProfile->SetPicture(face);
  txtName->SetLiteralText(me.Name());
}

void PowerSavingManager::Refresh() {
  const MyPlayer* me = MyPlayer::Get();
  if (!me) return;
  txtLevel->SetText(
      Utility::SFormat("{0} ({1:F2}%)", Utility::GetPlayerLevelText(me->Public()), ExperienceBar::Share() * 100));
  const TemporaryGotItems& gains = me->temporaryGotItems;
  ShowMoney(*panelAcquiredGold, "PowerSaving_AcquiredGold", gains.gold - gainsSnapshot.gold);
  ShowMoney(*panelAcquiredOniGem, "PowerSaving_AcquiredOniGem", gains.oniGem - gainsSnapshot.oniGem);
  ShowMoney(*panelAcquiredBounty, "PowerSaving_AcquiredBounty", gains.bounty - gainsSnapshot.bounty);
  // The totals are compared, not the single kinds: 12 now and 9 in the snapshot give 3.
  const int64_t finds = CountFinds(gains) - CountFinds(gainsSnapshot);
  ShowGain(*panelAcquiredGacha, finds > 0, L("PowerSaving_AcquiredGacha", Utility::ToMoneyNum(finds)));
  RefreshLevelGain(*me);
}

// Of the highest kind of level that the player has reached.
void PowerSavingManager::RefreshLevelGain(const MyPlayer& me) {
  using Gains = TemporaryGotItems;
  // Pointers to members pick the fields once, so that one calculation serves every kind. A player
  // with realm level 0 and world level 5 gets the world fields.
  auto [level, gainedExp, key] =
      me.RealmLevel() > 0   ? std::tuple(&Gains::realmLevel, &Gains::realmExp, "PowerSaving_AcquiredRealmLevel")
      : me.WorldLevel() > 0 ? std::tuple(&Gains::worldLevel, &Gains::worldExp, "PowerSaving_AcquiredWorldLevel")
                            : std::tuple(&Gains::level, &Gains::exp, "PowerSaving_AcquiredLevel");
  const Gains &now = me.temporaryGotItems, &before = gainsSnapshot;
  const int levels = now.*level - before.*level;
  const double exp = now.*gainedExp - before.*gainedExp;
  // Fewer levels than in the snapshot cannot be shown as a gain, so the line stays as it was.
  if (levels < 0) return;
  ShowGain(*panelAcquiredLevel, levels > 0 || exp > 0,
           "+ " + Utility::ToUnitString(exp, 3) + " EXP" + (levels > 0 ? " (" + L(key, levels) + ")" : ""));
}

void PowerSavingManager::OnChange() {
  // Goes through the modes in a circle: after the highest comes the lowest again.
  gameSettings.powerSavingMode.Set(Mode() == MODE_MAX ? int(MODE_MIN) : Mode() + 1);
  RefreshLayoutByMode();
}

void PowerSavingManager::RefreshLayoutByMode() {
  // Compared by rank and not by equality, so a higher mode keeps the panels of those below it.
  panelInfo1->SetActive(Mode() >= MODE_INFO1);
  panelInfo2->SetActive(Mode() >= MODE_INFO2);
}

void PowerSavingManager::Update() {
  constexpr double slowStep = 0.1;  // seconds
  // The touch is counted inside this call, so it has to be made in every frame, before the slow
  // part is skipped.
  if (!coveredScene || IsHeldLongEnough()) return Disable();
  imgCharacter->node->SetPosition(imgCharacter->node->Position() + speed * Time().delta);
  if (Time().real < nextUpdate) return;
  // Counted from now and not from the last due time, so a long pause is not followed by a burst of
  // updates.
  nextUpdate = Time().real + slowStep;
  Bounce();
  RefreshTimeBattery();
  RefreshMyPlayerUnitInfo();
  txtUsageTime->SetText("~ " + Utility::BeautyTimeHHMMSS(int(MyPlayerUnit::Lifetime() - lifetimeSnapshot)));
}

// touchLeft has a value only while a press lasts. Pressing fills it, each frame takes its real
// duration off, and lifting the finger empties it, so the next press starts from the full time. A
// finger that was already down when the screen opened does not count.
bool PowerSavingManager::IsHeldLongEnough() {
  if (PointerWentDown())
    touchLeft = touchTimer;
  else if (!PointerIsHeld())
    touchLeft.reset();
  txtBeforeTouch->node->SetActive(!touchLeft);
  txtAfterTouch->node->SetActive(touchLeft.has_value());
  if (!touchLeft) return false;
  *touchLeft -= Time().realDelta;
  txtAfterTouch->SetText(L("PowerSaving_DisableTimeLeft", Utility::SFormat("{0:F1}", *touchLeft)));
  return *touchLeft <= 0;
}

void PowerSavingManager::Bounce() {
  auto turn = [](float& at, float& velocity, float room) {
    // Positions are measured from the middle, so half of the free room lies on each side. If the
    // picture is larger than its parent, the room is negative and the reach becomes 0.
    const float reach = std::max(room / 2, 0.0f);
    if (std::abs(at) <= reach) return;
    velocity = -velocity;
    // With a reach of 100, a picture at 104 turns round and is put back to 100. Left outside, it
    // could turn again at the next step and get stuck at the edge.
    at = std::clamp(at, -reach, reach);
  };
  Node& picture = *imgCharacter->node;
  Vec2 at = picture.Position(), room = picture.Parent()->Size() - picture.Size();
  turn(at.x, speed.x, room.x);
  turn(at.y, speed.y, room.y);
  picture.SetPosition(at);
}

void PowerSavingManager::RefreshTimeBattery() {
  const int64_t minutes = int64_t(Utility::ToSeconds(Utility::ToLocalTime(Utility::FromSeconds(Time().utc)))) / 60;
  const float battery = std::max(PlatformManager::GetBatteryLevel(), 0.0f);
  // The minutes run on over days, hence the remainder by 24. At 90061 seconds there are 1501
  // minutes, or 25 hours and 1 minute, shown as 01:01.
  txtTime->SetText(fmt::format("{:02}:{:02}", minutes / 60 % 24, minutes % 60));
  sliderBattery->Set(battery);
  txtBattery->SetText(Utility::SFormat("{0:F0}%", battery * 100));
}

void PowerSavingManager::RefreshMyPlayerUnitInfo() {
  if (!MyPlayerUnit::Get()) return;
  const network::TUnit& unit = MyPlayerUnit::Get()->TUnit();
  const bool isDead = MyPlayerUnit::Get()->IsDead();
  // A dead unit is shown with 0, whatever its data still says.
  ShowVital(*sliderHp, isDead ? 0 : unit.hp(), unit.max_hp());
  ShowVital(*sliderMp, isDead ? 0 : unit.mp(), unit.max_mp());
  goDead->SetActive(isDead);

  Node* picture = imgCharacter->node;
  // Goes on only when life or death has just changed: the picture is active exactly while the unit
  // was last seen alive.
  if (picture->IsActiveSelf() != isDead) return;
  // A fade that is still running would raise the opacity again after it is set to 0.
  StopTweens(picture);
  picture->opacity = 0;
  picture->SetActive(!isDead);
  if (!isDead) FadeTo(picture, 1, 1);
}

// What never moves burns into the display.
Routine PowerSavingManager::AOD() {
  while (true) {
    co_await Seconds(60);
    // Each shift is set from the origin and not added to the last one, so the content stays within
    // 3 units of its place.
    goContent->SetPosition({Utility::RandomRange(-3.0f, 3.0f), Utility::RandomRange(-3.0f, 3.0f)});
  }
}

Routine PowerSavingManager::FadeLoop() {
  while (true) {
    co_await Seconds(10);
    // Each round starts from full opacity, wherever the last fade has left it.
    cgDefault->opacity = 1;
    FadeTo(cgDefault.Get(), 0, 0.5f).BackAndForth(2);
  }
}
