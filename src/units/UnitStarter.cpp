/*
 * Keeps the signs around a unit: name, title, clan, bars, respawn countdown and, for units with
 * the right tag, damage rates. Initialize binds it to a unit and picks the helper with the colours
 * and bar sizes for that unit's kind; the other methods need that unit. The Refresh and Update
 * calls for single values read the unit's record afresh, while Update runs the timers that hide
 * the bars, clear the rates and count down the respawn.
 */
#include "units/UnitStarter.h"

#include <fmt/format.h>

#include "core/Clock.h"
#include "core/Localization.h"
#include "core/NumberTexts.h"
#include "core/TimeTexts.h"
#include "data/GameData.h"
#include "data/ResourceItem.h"
#include "data/ResourceUnit.h"
#include "engine/frame/Time.h"
#include "engine/text/Markup.h"
#include "net/messages/players.pb.h"
#include "net/messages/units.pb.h"
#include "shell/MyPlayer.h"
#include "ui/GlobalData.h"
#include "ui/texts/GameTexts.h"
#include "units/DamageSkin.h"
#include "units/MyPlayerUnit.h"
#include "units/UnitSkin.h"
#include "world/Room.h"

REGISTER(UnitStarter)

namespace {

using Constants::TeamTag::TEAM_AWAY, Constants::TeamTag::TEAM_HOME;

// The order is the priority: a unit tagged both BOSS and ENEMY counts as a boss.
constexpr std::pair<Tag, UnitKind> kinds[] = {
    {Tag::BOSS, UnitKind::Boss}, {Tag::ENEMY, UnitKind::Enemy}, {Tag::NPC, UnitKind::NPC}, {Tag::PET, UnitKind::Pet}};

bool HidesHP(const ResourceUnit& unit) {
  return unit.ContainsTag(Tag::NPC) || unit.ContainsTag(Tag::NOT_SHOW_HP) || unit.ContainsTag(Tag::HIDE_HP);
}

const network::TPlayer* FindPlayer(int64_t id) { return Room::Get() ? Room::Get()->GetRoomPlayer(id) : nullptr; }

}  // namespace

UnitKind UnitStarter::KindOf() const {
  const network::TUnit& record = unit->TUnit();
  // Teams come before everything else, so in a team match even the player's own unit gets its
  // team's kind and not Me.
  if (record.team_tag() == TEAM_HOME) return UnitKind::TeamHome;
  if (record.team_tag() == TEAM_AWAY) return UnitKind::TeamAway;
  if (unit->isLocalPlayer) return UnitKind::Me;
  if (unit->UnitType() == MovableUnit::Type::PLAYER) return UnitKind::Player;
  for (auto [tag, kind] : kinds) {
    if (unit->resUnit->ContainsTag(tag)) return kind;
  }
  return UnitKind::None;
}

void UnitStarter::Initialize(MovableUnit& newUnit) {
  unit = &newUnit;
  damageTimer = 0;
  auto found = std::ranges::find(helpers, KindOf(), &Helper::kind);
  // This points into helpers and copies nothing. A kind without an entry has no helper, and so
  // empty bars and an invisible name.
  helper = found == helpers.end() ? nullptr : &*found;

  UnitBars::Style style = helper ? helper->bars : UnitBars::Style();
  // Only the health bar goes; a mana bar from the style stays, and UnitBars then leaves out the
  // gap.
  if (HidesHP(*unit->resUnit)) style.hpSize = {};
  bars->SetStyle(style);
  // Those of other players are only seen after a hit.
  SetPanelStatusBarActive(bars->HasBars() && KindOf() != UnitKind::Player);
  SetCanvasUIEnabled(true);
  damageMeter.Clear();
  for (const Maybe<Label>& rate : {txtDPS, txtDPM}) rate->SetText("");
}

// --- names

void UnitStarter::Refresh() {
  const network::TUnit& record = unit->TUnit();
  bool isPet = KindOf() == UnitKind::Pet, isPlayer = unit->UnitType() == MovableUnit::Type::PLAYER;
  const network::TPlayer* player = FindPlayer(isPet ? record.parent_player_id() : record.player_id());
  // The label reads markup, so tags in a name must be escaped before the colour tag is put around
  // it.
  std::string name = EscapeTags(record.name());
  // A player's name gets the level in front, a nameless pet with a known owner is called after
  // that owner, and other nameless units take the name from their data. A player without a name
  // stays nameless, which hides the plate below.
  if (isPlayer && player && !name.empty()) {
    name = fmt::format("<color=#FFFD00>{}</color>  {}", Utility::GetPlayerLevelText(player->public_()), name);
  } else if (isPet && player && name.empty()) {
    name = PetName(*player);
  } else if (!isPlayer && name.empty()) {
    name = unit->resUnit->name;
  }
  txtName->SetText(name);
  txtName->color = helper ? helper->color : Color{0, 0, 0, 0};
  // For units that are not players, an empty record clears the title and clan left from before.
  ShowTitleAndClan(isPlayer && player ? player->public_() : network::TPlayerPublic());
  plate->SetActive(txtName->color.a > 0 && !name.empty());
  txtRespawn->node->SetActive(record.respawn_at() > edgeClock.Time());
}

std::string UnitStarter::PetName(const network::TPlayer& owner) const {
  const std::string& name = unit->resUnit->name;
  bool isMine = MyPlayer::Get() && MyPlayer::Get()->ID() == owner.id();
  // The owner sees the pet's level, others see whose pet it is.
  if (isMine) return fmt::format("Lv.{}  {}", unit->TUnit().level(), name);
  return L("Pet_F", EscapeTags(owner.public_().name()), name);
}

void UnitStarter::ShowTitleAndClan(const network::TPlayerPublic& player) {
  const ResourceItem* title = ResourceItem::Get(player.title_data_id());
  bool hasTitle = title && title->type == ItemType::TITLE;
  // A title item without a title text of its own shows its name; an item of another type shows
  // nothing.
  txtTitle->SetText(!hasTitle ? "" : title->title.empty() ? title->name : title->title);
  txtClanName->SetLiteralText(player.clan_name());
  const ResourceItem* emblem = ResourceItem::Get(player.clan_emblem_id());
  // A clan whose emblem is not found gets the unknown one; without a clan name there is no picture
  // at all.
  const Picture* sprite = emblem ? emblem->sprite.Get() : GlobalData::Get().spriteClanEmblemUnknown;
  iconClan->SetPicture(player.clan_name().empty() ? nullptr : sprite);
}

void UnitStarter::RefreshScale() {
  float scale = unit->UnitScale();
  UnitSkin& skin = *unit->unitSkin;
  bool looksLeft = skin.node->Scale().x < 0;
  // The sign of the width is the side to which the unit looks, so it must survive the new scale.
  skin.node->SetScale({looksLeft ? -scale : scale, scale});
  // Only the enemies are hit more easily when they grow.
  skin.groupColliders->SetScale(unit->resUnit->ContainsTag(Tag::ENEMY) ? 1 : Ratio(1.0f, scale));

  Node* top = skin.Target(UnitSkinPosition::CANVAS);
  // The inverse matrix takes the scale out of the height again, and GetSize is without it too, so
  // both are multiplied below: a height of 2 at a scale of 1.5 puts the canvases at 3.
  float height = top ? (skin.node->GlobalMatrix().Inverse() * top->GlobalPosition()).y : skin.GetSize().y;
  for (const Maybe<Node>& canvas : {canvasUI, canvasAlwaysOn}) canvas->SetY(height * scale);
}

void UnitStarter::UpdateHP(bool animated) {
  constexpr float secondsAfterHit = 5;
  const network::TUnit& record = unit->TUnit();
  bars->SetHP(std::max(Ratio(float(record.hp()), float(record.max_hp())), 0.0f), animated);
  UpdateShield();
  // For other players a record below full health counts as a hit: it shows the bars and starts the
  // five seconds anew. Other kinds keep the visibility that Initialize gave them.
  if (record.hp() >= record.max_hp() || KindOf() != UnitKind::Player) return;
  SetPanelStatusBarActive(bars->HasBars());
  damageTimer = secondsAfterHit;
}

void UnitStarter::UpdateMP(bool animated) {
  const network::TUnit& record = unit->TUnit();
  bars->SetMP(std::max(Ratio(float(record.mp()), float(record.max_mp())), 0.0f), animated);
}

void UnitStarter::UpdateShield() {
  const network::TUnit& record = unit->TUnit();
  // The shield is measured against full health, so that it fits on the same bar: 100 with a
  // maximum of 400 is 0.25.
  bars->SetShield(unit->IsDead() ? 0 : Ratio(float(record.shield()), float(record.max_hp())));
}

void UnitStarter::SetCanvasUIEnabled(bool enabled) {
  canvasUI->SetActive(enabled && !unit->resUnit->ContainsTag(Tag::HIDE_UI));
}

void UnitStarter::SetPanelStatusBarActive(bool active) {
  // The HIDE_UI tag wins over whatever the caller asks for.
  bars->node->SetActive(active && !unit->resUnit->ContainsTag(Tag::HIDE_UI));
}

void UnitStarter::ShowDamage(int damageSkinID, int64_t damage, bool isCritical, float opacity) {
  DamageSkin::Show(damageSkinID, damage, isCritical, opacity, canvasUI->GlobalPosition());
}

// --- the damage that a dummy takes

void UnitStarter::UpdateDamageStatistics(int64_t damage) {
  if (damage < 1 || !unit->resUnit->ContainsTag(Tag::SHOW_DAMAGE_STAT)) return;
  ShowRates(damageMeter.Add(double(damage), edgeClock.Time()));
  // Every counted hit moves the reset further away. The deadline is in Time().utc, as Update
  // compares it, while the meter runs on the edge clock.
  damageStatisticsResetAt = Time().utc + GameData::Get().GetInt("UnitDamageStatResetSecond", 5);
}

void UnitStarter::ShowRates(const DamageMeter::Rates& rates) {
  auto show = [](Label& label, const char* name, double rate) {
    constexpr std::pair<double, const char*> colors[] = {
        {1e10, "grade8"}, {1e8, "grade6"}, {1e6, "grade5"}, {0, "white"}};
    // The limits fall from high to low and the first one reached decides: 5e7 misses 1e8 but
    // reaches 1e6, so it gets grade5. The 0 at the end catches the rest, so a rate that is not
    // negative finds a colour.
    auto color = std::ranges::find_if(colors, [&](auto& one) { return rate >= one.first; });
    Color::Parse(color->second, label.color);
    label.SetText(fmt::format("{} : {}", name, Utility::ToUnitString(rate, 3)));
  };
  show(*txtDPS, "DPS", rates.perSecond);
  show(*txtDPM, "DPM", rates.perMinute);
}

void UnitStarter::Update() {
  if (!unit) return;
  // Zero means that no timer runs; the bars are hidden once, in the step in which it runs out.
  if (damageTimer > 0) {
    damageTimer -= Time().delta;
    if (damageTimer <= 0) SetPanelStatusBarActive(false);
  }
  // Setting the deadline to 0 makes the reset happen once, until a new hit sets another.
  if (damageStatisticsResetAt > 0 && damageStatisticsResetAt < Time().utc) {
    damageStatisticsResetAt = 0;
    damageMeter.Clear();
    ShowRates({0, 0});
  }
  if (txtRespawn->node->IsActive()) ShowRespawn();
}

void UnitStarter::ShowRespawn() {
  // Rounding up shows 1 while 0.2 seconds are left. At 0 the text is switched off, and Update
  // stops calling this until Refresh switches it on again.
  int left = int(std::ceil(unit->TUnit().respawn_at() - edgeClock.Time()));
  if (left <= 0) return txtRespawn->node->SetActive(false);
  txtRespawn->SetText(Utility::BeautyTime(left));
}
