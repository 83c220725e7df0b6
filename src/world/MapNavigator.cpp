#include "world/MapNavigator.h"

#include <algorithm>
#include <ranges>

#include "core/Localization.h"
#include "core/Parse.h"
#include "core/TownMap.h"
#include "data/ResourceDialog.h"
#include "data/ResourceManager.h"
#include "data/ResourceMap.h"
#include "data/ResourceUnit.h"
#include "engine/elements/Image.h"
#include "engine/elements/Label.h"
#include "engine/stage/Stage.h"
#include "engine/template/Template.h"
#include "net/Client.h"
#include "net/messages/field.pb.h"
#include "platform/PlatformManager.h"
#include "shell/GameManager.h"
#include "shell/Sounds.h"
#include "shell/rooms/MapLocks.h"
#include "shell/rooms/QuickMove.h"
#include "shell/scenes/Connections.h"
#include "shell/scenes/Scene_Base.h"
#include "units/MyPlayerUnit.h"
#include "units/body/UnitSkin.h"
#include "world/CoversField.h"
#include "world/GameContainer.h"

REGISTER(MapNavigator)

using Type = MapNavigatorType;

constexpr const char* needsUpdate = "UpdateRequired";

static bool IsLocked(const ResourceMap& map, std::string& reasons) {
  if (!Utility::CheckLock(map, reasons)) return false;
  const ResourceMap* other = ResourceMap::Get(map.secondaryMapID);
  return !other || Utility::CheckLock(*other, reasons, {.navigatorDesc = true, .includeMainDesc = true});
}

static std::vector<const ResourceMap*> MapsOf(int group) {
  auto& maps = ResourceManager::Get().GetMapsByGroup(MapRank::Sub, group);
  return {maps.begin(), maps.end()};
}

const ResourceMap* MapNavigator::GetMap(const ResourceMap& current, bool previous) {
  auto own = MapsOf(current.group);
  std::erase_if(own, [](const ResourceMap* one) { return !one->IsHuntable(); });
  if (auto at = std::ranges::find(own, &current); at != own.end()) {
    if (previous && at != own.begin()) return *(at - 1);
    if (!previous && at + 1 != own.end()) return *(at + 1);
  }
  std::optional<int> nearest;  // group
  for (const ResourceMap* main : ResourceManager::Get().GetMapsByTag(Tag::MAIN)) {
    bool isBeyond = previous ? main->group < current.group : main->group > current.group;
    bool isNearer = !nearest || (previous ? main->group > nearest : main->group < nearest);
    if (main->IsHuntable() && isBeyond && isNearer) nearest = main->group;
  }
  const auto others = nearest ? MapsOf(*nearest) : std::vector<const ResourceMap*>();
  if (others.empty()) return ResourceMap::Get(MapIDs::LOBBY);
  if (!previous) return others.front();
  bool isEasier = current.ContainsTag(Tag::HARD) && !others.back()->ContainsTag(Tag::HARD);
  return isEasier ? ResourceMap::Get(MapIDs::LOBBY) : others.back();
}

// --- When it is there

bool MapNavigator::ServerTimeRange::Allows(int minuteOfDay) const {
  int start = startAtHour * 60 + startAtMinute, until = untilAtHour * 60 + untilAtMinute;
  return (minuteOfDay >= start && minuteOfDay < until) != invert;
}

// Not switched off in the body of a unit, which may serve on another map later.
void MapNavigator::Started() {
  EventBehaviour::Started();
  if (!IsOnThisMap() && !node->GetInParents<MovableUnit>()) node->SetActive(false);
}

bool MapNavigator::IsOnThisMap() const {
  const ResourceMap* map = CurrentMap();
  return !map || (!map->ContainsTag(Tag::DISABLE_PORTAL) && !std::ranges::count(disableMapIDs, map->id));
}

bool MapNavigator::IsFaced() const {
  const MyPlayerUnit* me = MyPlayerUnit::Get();
  return me && (direction == 0 || me->IsLeft() == (direction == 1));
}

bool MapNavigator::IsOpenNow() const {
  const MovableUnit* unit = node->GetInParents<MovableUnit>();
  const bool isFoe = unit && unit->resUnit->ContainsTag(Tag::ENEMY) && !unit->IsAllyWith(MyPlayerUnit::Get());
  if (!IsOnThisMap() || isFoe || (unit && unit->IsDead())) return false;
  int minute = int(edgeClock.ServerTime() / 60) % (24 * 60);
  return serverTimeRanges.empty() || std::ranges::any_of(serverTimeRanges, [&](const ServerTimeRange& range) {
           return range.serverID == Connections::Get().edgeServerID && range.Allows(minute);
         });
}

bool MapNavigator::WaitsForScreen() const {
  auto isOpen = [](const std::string& link) { return bool(GameManager::Get().GetPopup(link)); };
  return (popup && popup->IsOpen()) || std::ranges::any_of(followers, isOpen);
}

void MapNavigator::HandleEvent(const GameEvent& event) {
  bool isOwn =
      type == Type::SHOW_DIALOG2 && event.type == GameEventType::DIALOG_ENDED && event.args[0].Number() == dialogDataID;
  auto* answers = isOwn ? event.args[1].As<std::map<int, int>>() : nullptr;
  if (!answers) return;
  followers.clear();
  for (int id : std::views::keys(*answers)) {
    const ResourceDialog* dialog = ResourceDialog::Get(id);
    if (!dialog) continue;
    for (const ResourceDialog::Action& action : dialog->actions) {
      for (const ScreenLink& link : action.showPopupNames) followers.emplace_back(link);
    }
  }
}

void MapNavigator::ContactBegan(const Contact& contact) {
  MyPlayerUnit* me = Other<MyPlayerUnit>(contact);
  if (me && !accessKey.empty()) me->mapNavigatorsByAccessKey[accessKey] = this;
  ContactLasts(contact);
}

void MapNavigator::ContactLasts(const Contact& contact) {
  MyPlayerUnit* me = Other<MyPlayerUnit>(contact);
  if (!me) return;
  if (!IsOpenNow()) {
    if (cell && !isCellLeaving) Forget(*me);
    return;
  }
  if (!IsFaced()) return HideCell();
  WaitsForScreen() || LiesUnderPanel() ? HideCell() : ShowCell();
}

void MapNavigator::ContactEnded(const Contact& contact) {
  if (MyPlayerUnit* me = Other<MyPlayerUnit>(contact)) Forget(*me);
}

void MapNavigator::Forget(MyPlayerUnit& me) {
  me.mapNavigatorsByAccessKey.erase(accessKey);
  HideCell();
}

void MapNavigator::Deactivated() {
  if (cell) cell->node->Destroy();
}

// --- What it does

const ResourceMap* MapNavigator::CurrentMap() const {
  return GameContainer::Get() ? GameContainer::Get()->resMap : nullptr;
}

const ResourceMap* MapNavigator::PrevMap() const { return CurrentMap() ? GetMap(*CurrentMap(), true) : nullptr; }
const ResourceMap* MapNavigator::NextMap() const { return CurrentMap() ? GetMap(*CurrentMap(), false) : nullptr; }
const ResourceMap* MapNavigator::PortalMap() const { return ResourceMap::Get(mapID); }

const ResourceMap* MapNavigator::Destination() const {
  switch (type) {
    case Type::PORTAL_NEXT:
      return NextMap();
    case Type::PORTAL_PREV:
      return PrevMap();
    case Type::PORTAL:
      return PortalMap();
    default:
      return nullptr;
  }
}

std::string MapNavigator::Link() const {
  switch (type) {
    case Type::SHOP:
      return "Popup_Shop";
    case Type::BOARD:
      return "Popup_Board";
    case Type::SHOW_POPUP:
      return popupName;
    case Type::SHOW_DIALOG:
      return "Popup_Dialog:" + std::to_string(dialogUnitDataID);
    case Type::SHOW_DIALOG2:
      return "Popup_Dialog2:" + std::to_string(dialogDataID);
    default:
      return "";
  }
}

std::string MapNavigator::Words(const ResourceMap* destination, const std::string& reasons) const {
  if (!replaceText.empty()) return L(replaceText);
  if (destination) return reasons.empty() ? destination->name : reasons;
  switch (type) {
    case Type::PORTAL:
      return "";
    case Type::SHOP:
      return L("Popup_Shop");
    case Type::BOARD:
      return L("Board");
    case Type::COMING_SOON:
      return L("ComingSoon");
    case Type::SHOW_POPUP:
      return L(Utility::WithoutToken(popupName));
    case Type::SHOW_DIALOG:
    case Type::SHOW_DIALOG2:
      return L("ShowDialog");
    default:
      return L(needsUpdate);
  }
}

void MapNavigator::OnClickCell() {
  if (!IsFaced() || WaitsForScreen()) return;
  GameManager::Get().PlayClick();
  const ResourceMap* destination = Destination();
  std::string reasons;
  if (destination && !IsLocked(*destination, reasons)) Travel(*destination);
  if (!Link().empty()) OpenScreen();
  if (type == Type::UNKNOWN) PlatformManager::OpenURL(PlatformManager::GetMarketURL(true));
  if (auto* unit = type == Type::TRIGGER ? node->GetInParents<MovableUnit>() : nullptr) {
    network::UnitTriggered trigger;
    trigger.set_unit_id(unit->ID());
    EdgeClient::Get().SendPacket(trigger);
  }
}

void MapNavigator::Travel(const ResourceMap& destination) const {
  if (type != Type::PORTAL) {
    const char* arrival = type == Type::PORTAL_NEXT ? "PortalPrev" : "PortalNext";
    QuickMove::JoinRoom(destination, {.spawner = arrival, .name = "SINGLE"});
  } else if (destination.id == MapIDs::LOBBY) {
    QuickMove::JoinTown();
  } else if (destination.ContainsTag(Tag::MAIN)) {
    QuickMove::JoinRoomByMapID(destination.id, destination.mode, {.spawner = portalSpawner, .isForce = true});
  } else if (portalSpawner.empty()) {
    QuickMove::JoinRoom(destination);
  } else {
    QuickMove::JoinField(mapID, portalSpawner);
  }
}

void MapNavigator::OpenScreen() {
  popup = GameManager::Get().ShowPopup(Link());
  if (popup) {
    HideCell();
    if (type == Type::SHOW_POPUP) onPopup();
  } else if (cell) {
    cell->node->Find<Label>("Label")->SetText(L(needsUpdate));
  }
}

// --- The label

Vec2 MapNavigator::LabelPlace() const {
  MyPlayerUnit* me = isMineTarget ? MyPlayerUnit::Get() : nullptr;
  if (me) {
    const Node* head = me->node;
    for (const UnitSkinTarget* point : me->unitSkin->node->AllInChildren<UnitSkinTarget>()) {
      if (point->position == UnitSkinPosition::HEAD) head = point->node;  // the last one counts
    }
    return head->GlobalPosition();
  }
  return trTarget ? trTarget->GlobalPosition() : node->GlobalPosition();
}

bool MapNavigator::LiesUnderPanel() const {
  constexpr Vec2 usual{300, 90};
  const Vec2 place = ToCanvas(LabelPlace());
  return CoversField::Hides({place.x - usual.x / 2, place.y, usual.x, usual.y});
}

void MapNavigator::Follow() {
  if (cell) cell->node->SetPosition(ToCanvas(LabelPlace()));
}

void MapNavigator::ShowCell() {
  if (cell) return;
  isCellLeaving = false;
  followers.clear();
  const ResourceMap* destination = Destination();
  std::string reasons;
  bool isLocked = destination && IsLocked(*destination, reasons);
  cell = Instantiate<AnimatedButton>("NavigatorCell", SceneCanvas());
  cell->node->name = "Sign";
  if (Ref<Scene_Base> scene = GameManager::Get().scene; scene && scene->trPopup) {  // above the display, below screens
    cell->node->SetParent(scene->trPopup->Parent());
    cell->node->SetSiblingIndex(scene->trPopup->SiblingIndex());
  }
  cell->SetLocked(isLocked);
  cell->onClick.Add(this, [this] { OnClickCell(); });
  cell->node->Find<Image>("Image")->SetPicture(replaceImage);
  cell->node->Find<Label>("Label")->SetText(replaceImage ? "" : Words(destination, reasons));
  PlayFX("Charack_Check", *node);
  cell->node->SetScale(0);
  cell->node->opacity = 0;
  FadeTo(cell->node, 1, 0.2f);
  ScaleTo(cell->node, 1, 0.5f).SetEase(Ease::OutBack);
}

void MapNavigator::HideCell() {
  if (!cell || std::exchange(isCellLeaving, true)) return;
  Node* leaving = cell->node;
  leaving->touchable = false;
  StopTweens(leaving);
  ScaleTo(leaving, 0, 0.3f).SetEase(Ease::InBack).Then([leaving] { leaving->Destroy(); });
}
