#include "lobby/display/UnitInspector.h"

#include "core/Constants.h"
#include "core/Localization.h"
#include "core/NumberTexts.h"
#include "data/ResourceItem.h"
#include "data/ResourceMap.h"
#include "data/ResourceUnit.h"
#include "engine/elements/OnItsSide.h"
#include "engine/elements/Surface.h"
#include "engine/text/Markup.h"
#include "lobby/display/LobbyHud.h"
#include "lobby/display/RoomPanel.h"
#include "net/messages/rooms.pb.h"
#include "net/messages/units.pb.h"
#include "shell/player/PlayState.h"
#include "world/Room.h"

REGISTER(UnitInspector)

// Makes room while whom or what the player fights stands above it, as it does on an upright screen.
class BelowFightLine : public Component {
 public:
  void LateUpdate() override {
    constexpr float room = 145;
    const LobbyHud* hud = LobbyHud::Get();
    const bool isTaken = hud && (hud->HasMode() || hud->unitInspector->IsShown());
    node->SetY(isTaken && !LiesOnItsSide() ? -room : 0);
  }
};
REGISTER(BelowFightLine)

// What a mode shows in the boss's place as long as there is none, such as its stage and how far that is.
class InsteadOfBoss : public Component {
 public:
  void LateUpdate() override {
    const LobbyHud* hud = LobbyHud::Get();
    node->opacity = hud && hud->unitInspector->IsShown() ? 0 : 1;
    node->touchable = node->opacity > 0;
  }
};
REGISTER(InsteadOfBoss)

void UnitInspector::UpdateHP(const network::TUnit& unit, bool isOnOurSide, bool animated) {
  Listen();  // behind a screen that hides the display it has not started yet
  const bool isNew = unit.id() != id;
  if (isNew && id != 0 && (isAlly || unit.hp() < hp)) return;
  if (isNew) Take(unit);
  id = unit.id();
  hp = unit.hp();
  isAlly = isOnOurSide;
  SetUnitInspectorActive(true);

  float health = Ratio(float(unit.hp()), float(unit.max_hp()));
  sliderTargetHp->node->Find<Surface>("Level")->SetLook(isAlly ? "progress" : "enemy");
  animated && !isNew ? sliderTargetHp->Set(health) : sliderTargetHp->Jump(health);
  txtTargetHp->SetText(Utility::ToUnitString(unit.hp(), unit.extra_hp() > 0 ? 2 : 3));
  ShowExtraHp(unit);
}

void UnitInspector::UpdateShield(const network::TUnit& unit) {
  if (unit.id() == id) shield = Ratio(float(unit.shield()), float(unit.max_hp()));
}

void UnitInspector::UpdateSP(const network::TUnit& unit) {
  if (unit.id() != id) return;
  sliderSp->Set(Ratio(float(unit.sp()), float(unit.max_sp())));
  goEmptySp->SetActive(unit.sp() <= 0);
}

// The shield follows the end of the health as that glides. Where there is no room behind it, it covers it.
void UnitInspector::LateUpdate() {
  float health = sliderTargetHp->level->share;
  float end = sliderTargetHp->Share() + shield < 1 ? health + shield : health;
  goShield->SetActive(shield > 0);
  if (shield > 0) goShield->SetAnchors({std::max(end - shield, 0.0f), 0}, {end, 1});
}

void UnitInspector::Take(const network::TUnit& unit) {
  const ResourceUnit* kind = ResourceUnit::Get(unit.data_id());
  const ResourceItem* title = VariantTitle();
  const std::string variant = title ? InColorOf(*title, "[" + title->name + "]") + " " : "";
  if (kind && !kind->name.empty())
    txtTarget->SetText(variant + kind->name);
  else if (title)
    txtTarget->SetText(variant + EscapeTags(unit.name()));
  else
    txtTarget->SetLiteralText(unit.name());
  shield = 0;
  sliderSp->node->SetActive(unit.max_sp() > 0);
  goEmptySp->SetActive(false);
}

// Further full bars that stand behind the one that is seen.
void UnitInspector::ShowExtraHp(const network::TUnit& unit) {
  const ResourceUnit* kind = ResourceUnit::Get(unit.data_id());
  std::string text;
  if (kind && kind->ContainsTag(Tag::REVERSE_EXTRA_HP)) {
    text = L("ReverseExtraHP_F", unit.extra_hp() + 1);
  } else if (playState.map && playState.map->ContainsTag(Tag::INFINITE)) {
    text = L("ReverseExtraHP_F", unit.level());
  } else if (unit.extra_hp() > 0) {
    text = Utility::SFormat("X{0}", int64_t(unit.extra_hp()) + 1);
  }
  txtExtraHp->SetText(text);
}

void UnitInspector::HandleEvent(const GameEvent& event) {
  if (event.type == GameEventType::MY_ROOM_UPDATED) ShowEnd();
  if (event.type != GameEventType::UNIT_LEFT) return;
  const auto* kind = event.args[1].As<ResourceUnit>();
  if (!kind || !kind->ContainsTag(Tag::BOSS)) return;
  SetUnitInspectorActive(false);
  if (event.args[0].Number() == id) id = 0;  // a weaker one may follow
}

// The server ends a room before it tells the last health of who has lost.
void UnitInspector::ShowEnd() {
  const Room* room = Room::Get();
  bool isWon =
      room && room->State() > RoomState::PLAYING && room->TRoom().winner_team_tag() == Constants::TeamTag::PLAYER;
  if (!isWon || id == 0) return;
  hp = 0;
  shield = 0;
  sliderTargetHp->Set(0);
  txtTargetHp->SetText("0");
}
