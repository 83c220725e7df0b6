/*
 * Runs what floats over a unit: name, title, clan, bars, respawn time and damage rates. Initialize
 * binds it to a unit and clears what the last one left, and ChooseHelper sets colours, sizes and
 * bars by the unit's kind, which other methods then read from helper. Refresh follows changes of
 * the record, while UpdateHP, UpdateMP and UpdateShield feed the bars. Update moves the plate and
 * lets the timers run out; Glide has to come before FollowBody there, since the position uses the
 * rise that it sets.
 */
#include "units/body/UnitStarter.h"

#include <fmt/format.h>

#include "core/Clock.h"
#include "core/Collections.h"
#include "core/Localization.h"
#include "core/NumberTexts.h"
#include "data/GameData.h"
#include "data/ResourceItem.h"
#include "data/ResourceUnit.h"
#include "engine/base/Guard.h"
#include "engine/frame/Time.h"
#include "engine/template/Template.h"
#include "engine/text/Markup.h"
#include "net/messages/players.pb.h"
#include "net/messages/units.pb.h"
#include "shell/player/MyPlayer.h"
#include "ui/GlobalData.h"
#include "ui/texts/GameTexts.h"
#include "ui/texts/Title.h"
#include "units/FieldHud.h"
#include "units/MyPlayerUnit.h"
#include "units/body/UnitSkin.h"
#include "units/effects/DamageSkin.h"
#include "world/GameContainer.h"
#include "world/Room.h"

REGISTER(UnitStarter)

using Constants::TeamTag::TEAM_AWAY, Constants::TeamTag::TEAM_HOME;

// Searched from the top, so a unit tagged both BOSS and ENEMY is a boss.
constexpr std::pair<Tag, UnitKind> kinds[] = {
    {Tag::BOSS, UnitKind::Boss}, {Tag::ENEMY, UnitKind::Enemy}, {Tag::NPC, UnitKind::NPC}, {Tag::PET, UnitKind::Pet}};

static bool HidesHP(const ResourceUnit& unit) {
  return unit.ContainsTag(Tag::NPC) || unit.ContainsTag(Tag::NOT_SHOW_HP) || unit.ContainsTag(Tag::HIDE_HP);
}

// Kept within 0 and 1, so 150 of 100 fills the bar and no more.
static float Share(int64_t value, int64_t most) { return Clamp01(Ratio(float(value), float(most))); }

static const network::TPlayer* FindPlayer(int64_t id) {
  return Room::Get() && id != 0 ? Room::Get()->GetRoomPlayer(id) : nullptr;
}

// A player's level, title and clan may come after the unit, and change without it. Of the hundred units on a field each
// hears of that only.
void UnitStarter::Created() {
  for (UnitSkin* preview : node->AllInChildren<UnitSkin>()) preview->node->Destroy();
  timeLeftRespawn->SetEndAction(this, [this] { timeLeftRespawn->node->SetActive(false); });
  gameEvents.AddGameEventListener(GameEventType::ROOM_PLAYER_UPDATED, this);
}

void UnitStarter::HandleEvent(const GameEvent&) {
  if (unit && !unit->IsMonster()) Refresh(*unit);
}

void UnitStarter::Initialize(MovableUnit& newUnit) {
  // Set first, since ChooseHelper and SetCanvasUIEnabled read it.
  unit = &newUnit;
  ChooseHelper();
  SetCanvasUIEnabled(false);
  damageMeter.Clear();
  damageStatisticsResetAt = 0;
  // Current and wanted values go back together, or the plate would glide in from where the last
  // unit had it.
  rise = wantedRise = 0;
  strength = wantedStrength = 1;
  for (const Maybe<Label>& rate : {txtDPS, txtDPM}) rate->node->SetActive(false);
  // The loop walks over a copy, because destroying a part can change the list of children.
  const auto overhead = canvasAlwaysOn->Children();
  for (Node* part : std::vector(overhead.begin(), overhead.end()))
    if (part != timeLeftRespawn->node) part->Destroy();  // what the last one has said
}

UnitKind UnitStarter::KindOf() const {
  const network::TUnit& record = unit->TUnit();
  // The team counts before all else: with one of these two, the player's own unit is not Me, and
  // Refresh then gives it neither title nor clan.
  if (record.team_tag() == TEAM_HOME) return UnitKind::TeamHome;
  if (record.team_tag() == TEAM_AWAY) return UnitKind::TeamAway;
  if (unit->isLocalPlayer) return UnitKind::Me;
  if (unit->UnitType() == MovableUnit::Type::PLAYER) return UnitKind::Player;
  for (auto [tag, kind] : kinds) {
    if (unit->resUnit->ContainsTag(tag)) return kind;
  }
  return UnitKind::None;
}

void UnitStarter::ChooseHelper() {
  const UnitKind kind = KindOf();
  auto found = std::ranges::find(helpers, kind, &UnitStarterUIHelper::kind);
  // A kind that is not listed gets the defaults but keeps its own name, else Refresh could see a
  // difference and choose again every time.
  helper = found == helpers.end() ? UnitStarterUIHelper{.kind = kind} : *found;
  if (HidesHP(*unit->resUnit)) helper.bars.hpSize = {};
  // Has to come before SetPanelStatusBarActive, which asks the bars whether they have a size.
  bars->SetStyle(helper.bars);
  canvasUI->order = helper.order;
  txtName->color = helper.color;
  txtName->font.units = helper.nameSize;
  damageTimer = 0;
  SetPanelStatusBarActive(kind != UnitKind::Player);  // those of other players are only seen after a hit
  ShowBossHP(unit->TUnit().hp(), unit->TUnit().extra_hp());
}

// --- names

void UnitStarter::Refresh(MovableUnit& updated) {
  unit = &updated;
  if (helper.kind != KindOf()) ChooseHelper();
  const network::TUnit& record = unit->TUnit();
  const bool isPlayer = helper.kind == UnitKind::Me || helper.kind == UnitKind::Player;
  const network::TPlayer* player = FindPlayer(isPlayer ? record.player_id() : record.parent_player_id());
  // This equals the escaped name when Name adds nothing to it, as for a pet with a name of its
  // own; then the raw name goes in literally, without the escapes.
  const std::string name = Name(player);
  // One that a player has chosen may happen to be the key of a text.
  name == EscapeTags(record.name()) ? txtName->SetLiteralText(record.name()) : txtName->SetText(name);

  // Without a player the empty record clears a title and clan shown before.
  const auto& known = isPlayer && player ? player->public_() : network::TPlayerPublic::default_instance();
  ShowTitle(known.title_data_id());
  ShowClan(known);
  GameContainer* field = GameContainer::Get();
  rescuePlayerArea->SetActive(isPlayer && unit->IsDead() && field && field->HasTag(Tag::RESCUE_PLAYER));
  timeLeftRespawn->node->SetActive(record.respawn_at() != 0);
  timeLeftRespawn->SetTargetTimeAt({edgeClock, record.respawn_at()});
}

std::string UnitStarter::Name(const network::TPlayer* player) const {
  const std::string given = EscapeTags(unit->TUnit().name());
  switch (helper.kind) {
    case UnitKind::None:
      return "";
    case UnitKind::Me:
    case UnitKind::Player:
      if (given.empty()) return "";
      return fmt::format("<color=#FFFD00>{}</color>  {}", player ? Utility::GetPlayerLevelText(player->public_()) : "",
                         given);
    case UnitKind::Pet:
      return player && given.empty() ? PetName(*player) : given;
    default:
      return unit->resUnit->name;
  }
}

std::string UnitStarter::PetName(const network::TPlayer& owner) const {
  const std::string& name = unit->resUnit->name;
  bool isMine = MyPlayer::Get() && MyPlayer::Get()->ID() == owner.id();
  if (isMine) return fmt::format("Lv.{}  {}", unit->TUnit().level(), name);
  const std::string& ownersName = owner.public_().name();  // chosen in town, where others see the pet already
  return ownersName.empty() ? name : L("Pet_F", EscapeTags(ownersName), name);
}

void UnitStarter::ShowTitle(int dataID) {
  // Refresh calls this each time, but the panel is rebuilt only when the title changes.
  if (std::exchange(titleDataID, dataID) == dataID) return;
  panelPlayerTitle->DestroyChildren();
  const ResourceItem* title = ResourceItem::Get(dataID);
  Utility::SetTitleUI(title && title->type == ItemType::TITLE ? dataID : 0, *panelPlayerTitle);
}

void UnitStarter::ShowClan(const network::TPlayerPublic& player) {
  clan->SetActive(!player.clan_name().empty());
  txtClanName->SetLiteralText(player.clan_name());
  const ResourceItem* emblem = player.clan_emblem_id() > 0 ? ResourceItem::Get(player.clan_emblem_id()) : nullptr;
  const Picture* sprite = emblem ? emblem->sprite.Get() : GlobalData::Get().spriteClanEmblemUnknown;
  iconClan->SetPicture(sprite);
}

// --- where it stands

void UnitStarter::RefreshScale() {
  float scale = unit->UnitScale();
  UnitSkin& skin = *unit->unitSkin;
  // The sign of the x scale is the side it faces, which a new size must not change. At a scale of
  // 2, the colliders of a unit that is no enemy get 0.5, which cancels the growth of the body that
  // holds them.
  bool looksLeft = skin.node->Scale().x < 0;
  skin.node->SetScale({looksLeft ? -scale : scale, scale});
  // Only the enemies are hit more easily when they grow.
  skin.groupColliders->SetScale(unit->resUnit->ContainsTag(Tag::ENEMY) ? 1 : Ratio(1.0f, scale));
  outline->figure = skin.node;
  outline->node->SetActive(unit->isLocalPlayer);
  overhead = skin.GetSize().y * scale;
  FollowBody();
}

void UnitStarter::FollowBody() {
  UnitSkin& skin = *unit->unitSkin;
  // Opacity is used because the active state belongs to SetCanvasUIEnabled; PlateRoom takes 0 to
  // mean that the plate needs no room.
  canvasUI->opacity = skin.HasAppeared() ? 1 : 0;
  for (const Maybe<Node>& canvas : {canvasUI, canvasAlwaysOn}) {
    if (skin.canvasTarget) {
      canvas->SetGlobalPosition(skin.canvasTarget->node->GlobalPosition() + Vec2{0, rise});
    } else {
      canvas->SetPosition({0, overhead + rise});
    }
  }
}

// --- in a crowd

Rect UnitStarter::PlateRoom() const {
  constexpr float holdsOn = 0.15f;  // one that has risen comes down only when there is clearly room again
  if (!canvasUI->IsActive() || canvasUI->opacity == 0) return {};
  const Rect plate = canvasUI->LaidRect();
  // The rise is taken off again, so the answer is the plate's place at rest; otherwise its own
  // lift would change the answer.
  const Vec2 place = canvasUI->GlobalPosition() - Vec2{0, rise}, scale = canvasUI->Scale();
  // A plate that has risen asks for 0.15 more on both sides: a width of 1 becomes 1.3.
  const float more = wantedRise > 0 ? holdsOn : 0;
  return {place.x + plate.x * scale.x - more, place.y + plate.y * scale.y, plate.width * scale.x + 2 * more,
          plate.height * scale.y};
}

void UnitStarter::GiveWay(float newRise, bool turnsPale) {
  constexpr float pale = 0.12f;
  wantedRise = newRise;
  wantedStrength = turnsPale ? pale : 1;
}

void UnitStarter::Glide() {
  constexpr float quickness = 12;  // the share of the way that it goes in a second
  // At 60 frames a second each covers 0.2 of what is left. The limit of 1 keeps a frame longer
  // than a twelfth of a second from overshooting.
  const float share = std::min(Time().delta * quickness, 1.0f);
  rise += (wantedRise - rise) * share;
  strength += (wantedStrength - strength) * share;
  // Only the words turn pale; the bars keep their strength in a crowd.
  for (Node* words : {panelPlayerTitle.Get(), clan.Get(), txtName->node}) words->opacity = strength;
}

// --- bars

void UnitStarter::UpdateHP(int64_t hp, int64_t maxHP, int extraHP, bool increase, bool animated) {
  constexpr float secondsAfterHit = 5;
  bars->SetHP(Share(hp, maxHP), increase, animated);
  UpdateShield(unit->TUnit().shield());
  ShowBossHP(hp, extraHP);
  bool isOtherPlayer = unit->UnitType() == MovableUnit::Type::PLAYER && !unit->isLocalPlayer;
  // Full health of another player does not bring up the bar. Less than that starts the 5 seconds
  // anew, and Update hides the bar when they run out.
  if (!isOtherPlayer || hp >= maxHP) return;
  SetPanelStatusBarActive(true);
  damageTimer = secondsAfterHit;
}

void UnitStarter::ShowBossHP(int64_t hp, int extraHP) {
  const bool isShown = helper.kind == UnitKind::Boss && !HidesHP(*unit->resUnit), hasMore = extraHP >= 1;
  txtBossHp->node->SetActive(isShown);
  txtBossExtraHp->node->SetActive(isShown && hasMore);
  if (!isShown) return;
  txtBossHp->SetText(Utility::ToUnitString(std::max<int64_t>(hp, 0), hasMore ? 1 : 2));
  // The bar in use counts as well: an extraHP of 2 reads x 3.
  txtBossExtraHp->SetText(Utility::SFormat("x {0}", int64_t(extraHP) + 1));
}

void UnitStarter::UpdateMP(int64_t mp, int64_t maxMP, bool, bool animated) { bars->SetMP(Share(mp, maxMP), animated); }

void UnitStarter::UpdateShield(int64_t shield) {
  // Measured against full health, so that a shield of 300 on 1000 fills 0.3 of the same bar; the
  // dead have none.
  bars->SetShield(unit->IsDead() ? 0 : Share(shield, unit->TUnit().max_hp()));
}

void UnitStarter::SetCanvasUIEnabled(bool enabled) {
  bool isHidden = unit->resUnit->ContainsTag(Tag::HIDE_UI) || unit->HasBuffByTag(Tag::INVISIBLE);
  canvasUI->SetActive(enabled && !isHidden);
}

void UnitStarter::SetPanelStatusBarActive(bool active) {
  bars->node->SetActive(active && bars->HasBars() && !unit->resUnit->ContainsTag(Tag::HIDE_UI));
}

Vec2 UnitStarter::StatusBarPosition() const {
  if (helper.kind == UnitKind::Boss) return txtBossHp->node->GlobalPosition();
  const float barHeight = bars->node->Height() * canvasUI->Scale().y;
  // With a bar 0.4 high the place is 0.5 above the scaled height of the body.
  return unit->position + Vec2{0, unit->unitSkin->GetSize().y * unit->UnitScale() + 1.25f * barHeight};
}

void UnitStarter::ShowDamage(int damageSkinID, int64_t damage, bool isCritical, float alpha) {
  GameContainer* field = GameContainer::Get();
  DamageSkin* number = field ? field->PopDamageSkin(damageSkinID) : nullptr;
  if (!number) return;
  number->Initialize(damage, isCritical, 1);
  // The number is borrowed from the field and goes back when its animation ends, so that it can be
  // used again.
  number->AnimateShowDamage(StatusBarPosition(), alpha).Then([field, number] { field->PushDamageSkin(*number); });
}

// --- the damage that a dummy takes

void UnitStarter::UpdateDamageStatistics(int64_t damage) {
  constexpr int firstDummyID = 1001;  // counts without the tag, and for ever
  const bool isDummy = unit->resUnit->ContainsTag(Tag::SHOW_DAMAGE_STAT);
  if (damage < 1 || (!isDummy && unit->resUnit->id != firstDummyID)) return;
  ShowRates(damageMeter.Add(double(damage), edgeClock.ServerTime()));
  SetPanelStatusBarActive(true);
  // Each counted hit puts the end off again, by 5 seconds unless the game data says otherwise. The
  // dummy known only by its ID sets no end, so Update does not clear its rates.
  if (isDummy) damageStatisticsResetAt = Time().utc + GameData::Get().GetFloat("UnitDamageStatResetSecond", 5);
}

void UnitStarter::ShowRates(const DamageMeter::Rates& rates) {
  auto show = [](Label& label, const char* name, double rate) {
    label.node->SetActive(true);
    label.color = GetColorByDamage(rate);
    label.SetText(fmt::format("{} : {}", name, Utility::ToUnitString(rate, 3)));
  };
  show(*txtDPS, "DPS", rates.perSecond);
  show(*txtDPM, "DPM", rates.perMinute);
}

Color UnitStarter::GetColorByDamage(double damage) {
  // From the greatest down, since the first that fits is taken: 2e8 misses 1e10 and gets entry 1.
  // Below 1e6 the plain colour is used.
  constexpr std::pair<double, int> entries[] = {{1e10, 3}, {1e8, 1}, {1e6, 0}};
  for (auto [least, entry] : entries) {
    if (damage >= least) return Utility::GetSafe(FieldHud::Get().colorsPowerUp, entry, Color{0, 0, 0, 0});
  }
  return {};
}

// --- what time does

void UnitStarter::Update() {
  if (!unit) return;
  Glide();
  FollowBody();
  if (damageTimer > 0) {
    damageTimer -= Time().delta;
    if (damageTimer <= 0) SetPanelStatusBarActive(false);
  }
  // Zero means that no end is set. Going back to zero makes this happen once, and the rates then
  // read 0 and stay visible.
  if (damageStatisticsResetAt > 0 && damageStatisticsResetAt < Time().utc) {
    damageStatisticsResetAt = 0;
    damageMeter.Clear();
    ShowRates({0, 0});
  }
}
