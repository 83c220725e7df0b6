#include "ui/badges/NoticeSystem.h"

#include <algorithm>
#include <map>

#include "engine/base/Log.h"
#include "engine/frame/Frame.h"
#include "engine/frame/Time.h"

constexpr double noticeRefreshDelayByEvent = 0.5;  // seconds
constexpr int lazyRefreshLimit = 10;

static bool HasNotice(const ResourceBase* record) {
  bool has = false;
  if (record) Guard("NoticeSystem", "a record", [&] { has = NoticeSystem::hasRelevanceNotice(*record); });
  return has;
}

NoticeSystem& NoticeSystem::Inst() {
  static NoticeSystem& system = *new NoticeSystem;
  return system;
}

NoticeSystem::NoticeSystem() {
  LogInfo("NoticeSystem Initialize");
  for (EventPublisher* one : {&gameEvents, &edgeEvents, &worldEvents}) one->AddListener(this);
  Every(Moment::Badges, [this] {
    if (lazyRefreshAt <= 0 || lazyRefreshAt > Time().real) return;
    lazyRefreshAt = 0;
    Refresh();
  });
}

void NoticeSystem::Release() {
  for (EventPublisher* one : {&worldEvents, &gameEvents, &edgeEvents}) one->RemoveListener(this);
  lazyRefreshAt = 0;
}

void NoticeSystem::Add(Registration added, const std::vector<const ResourceBase*>& records) {
  if (!added.listener) return;
  ClearListener(added.listener);
  for (const ResourceBase* record : records) {
    if (record) added.records.push_back({record->resourceType, record->id});
  }
  if (!added.records.empty()) listeners.push_back(added);
  added.listener->RefreshNotice(std::ranges::any_of(records, HasNotice));
}

void NoticeSystem::ClearListener(const INoticeListener* listener) {
  std::erase_if(Inst().listeners, [&](const Registration& one) { return one.listener == listener; });
}

void NoticeSystem::ShrinkNoticeObjects() {
  std::erase_if(Inst().listeners, [](const Registration& one) { return !one.component; });
}

void NoticeSystem::HandleEvent(const GameEvent& event) {
  switch (event.type) {
    case GameEventType::MY_PLAYER_ITEM_UPDATED:
    case GameEventType::MY_ACHIEVEMENT_UPDATED:
    case GameEventType::MAP_LOADED:
      if (++lazyRefreshRequestCount > lazyRefreshLimit) Refresh();
      lazyRefreshAt = Time().real + noticeRefreshDelayByEvent;
      if (event.type == GameEventType::MAP_LOADED) ShrinkNoticeObjects();
      break;
    default:
      break;
  }
}

void NoticeSystem::Refresh() {
  lazyRefreshRequestCount = 0;
  LogInfo("NoticeSystem RefreshNotice");
  ShrinkNoticeObjects();
  std::map<RecordID, bool> known;  // many buttons may share a record
  auto hasNotice = [&](const RecordID& id) {
    auto [place, isNew] = known.emplace(id, false);
    if (isNew) place->second = HasNotice(ResourceExtensions::Get(id.type, id.id));
    return place->second;
  };
  for (const Registration& one : std::vector(listeners)) {
    if (!one.component) continue;
    const bool isActive = std::ranges::any_of(one.records, hasNotice);
    Guard(one.component->TypeName(), "RefreshNotice", [&] { one.listener->RefreshNotice(isActive); });
  }
}
