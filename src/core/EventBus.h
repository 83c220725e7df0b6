#pragma once
// How the parts of the game tell each other what happened. Three publishers say it: the game itself and the connections
// to both servers. All of this belongs to the main thread.
#include <array>
#include <concepts>
#include <map>
#include <memory>
#include <string>
#include <string_view>
#include <type_traits>
#include <typeinfo>
#include <utility>
#include <vector>

#include "engine/base/Enum.h"

// With what each event has beside its type. The numbers stay; nobody raises those at the end.
ENUM(GameEventType,
     // Of the connection to the world server
     SOCKET_CONNECTED = 0, SOCKET_DISCONNECTED = 1, SOCKET_CONNECT_FAILED = 2,
     // Of both connections: the Packet
     SOCKET_GOT_PACKET = 3,
     // Of the connection to the edge server
     EDGE_SOCKET_CONNECTED = 5, EDGE_SOCKET_DISCONNECTED = 6, EDGE_SOCKET_CONNECT_FAILED = 7,

     // All others are the game's.
     EDGE_SERVER_LOGINED = 4,
     // The player
     MY_PLAYER_UPDATED = 8,
     MY_PLAYER_ITEM_UPDATED = 9,    // the item's data id, the TItem; nothing when the whole bag is new
     MY_PLAYER_ITEM_LEVEL_UP = 10,  // the TItem
     MY_PLAYER_LEVEL_UP = 11, MY_STATS_UPDATED = 12,
     MY_ACHIEVEMENT_UPDATED = 13,  // the TAchievement
     TAB_ITEMS_NEW_CARD_UPDATED = 29,
     TAB_ITEMS_EQUIP_CARD = 30,  // the TItem
     LOCKED_EQUIPMENT_UPDATED = 55,
     // The player's unit and others
     MY_UNIT_UPDATED = 14, MY_UNIT_CLOTHES_UPDATED = 15, MY_UNIT_DEAD = 16, MY_UNIT_REVIVED = 17,
     BOSS_UNIT_UPDATED = 18,  // the unit
     UNIT_LEFT = 57,          // the unit's id, the ResourceUnit
     // The clan: it may have changed, and what is known of it has
     UPDATE_MY_CLAN = 19, MY_CLAN_UPDATED = 20,
     // The room and its map
     MY_ROOM_UPDATED = 21,
     MY_MODE_VARIABLES_UPDATED = 22,  // the TRoomModeVariables before
     ROOM_STATE_UPDATED = 23,         // the new state
     ROOM_PLAYER_UPDATED = 24,
     ROOM_WAVE_UPDATED = 25,  // the new wave, the one before
     MAP_LOADED = 51,
     // Screens
     POPUP_SHOWN = 26,   // see GameManager::shownNow
     DIALOG_ENDED = 27,  // the dialog's id, the answers
     GUIDE_ENDED = 28,
     SHOW_CENTER_LABEL = 37,  // its kind, its text
     BANNER_CLICKED = 48,
     // Chats and friends
     CHAT_UPDATED = 32,           // the chat
     CHAT_MESSAGES_READ = 33,     // the chat, the message that is new
     CHAT_MESSAGES_UPDATED = 34,  // the chat, the message
     CHAT_LIST_UPDATED = 35, FRIEND_LIST_CHANGED = 52,
     FRIEND_SENT_GIFT = 53,   // the friend's id
     MY_BADGES_UPDATED = 36,  // there are new friends, or no longer
     // The shop
     BUY_ITEM_SUCCESS = 31,
     PURCHASE_COMPLETED = 41,  // the store's record, its receipt
     PURCHASE_CANCELLED = 42, TIME_SPECIALS_TIME_UPDATED = 58,

     PICKED_IMAGE = 38, POSTED_KAKAO_STORY = 39, EDGE_LATENCY_UPDATED = 43, KEY_SETTINGS_CHANGED = 44,
     LOBBY_SHOW_TAB = 45, LOBBY_SHOW_TAB_SHOP = 46, CHANNEL_JOINED = 47, TOUCHED_ITEM = 49, WORLD_TILE_SELECTED = 50,
     SOCIAL_RE_LOGIN = 54, UNIT_JOINED = 56)

// A number, a text or a value of any other type; or nothing. Copies share the value.
class EventArgument {
 public:
  EventArgument() = default;
  template <class T>
  EventArgument(T given) {
    if constexpr (std::integral<T>) {
      Hold(int64_t(given));
    } else if constexpr (std::convertible_to<T, std::string_view>) {
      Hold(std::string(std::string_view(given)));
    } else {
      static_assert(!std::is_pointer_v<T>, "A screen may keep the event until it shows again: pass a value or a Ref");
      Hold(std::move(given));
    }
  }
  template <class T>
  EventArgument(std::shared_ptr<const T> given) : value(std::move(given)), type(value ? &typeid(T) : nullptr) {}

  // Null when it is something else. All whole numbers are int64_t and all texts std::string.
  template <class T>
  const T* As() const {
    static_assert(!std::integral<T> || std::same_as<T, int64_t>);
    return type && *type == typeid(T) ? static_cast<const T*>(value.get()) : nullptr;
  }
  // The same for who wants to keep it.
  template <class T>
  std::shared_ptr<const T> Share() const {
    return As<T>() ? std::static_pointer_cast<const T>(value) : nullptr;
  }
  int64_t Number(int64_t otherwise = 0) const {
    auto number = As<int64_t>();
    return number ? *number : otherwise;
  }

 private:
  template <class T>
  void Hold(T held) {
    value = std::make_shared<const T>(std::move(held));
    type = &typeid(T);
  }

  std::shared_ptr<const void> value;
  const std::type_info* type = nullptr;
};

struct GameEvent {
  GameEventType type;
  std::array<EventArgument, 2> args;
};

class EventListener {
 public:
  EventListener(const EventListener&) = delete;
  virtual void HandleEvent(const GameEvent& event) = 0;
  virtual bool IsListening() const { return true; }  // once false, publishers forget the listener

 protected:
  EventListener() = default;
  virtual ~EventListener() { *self = nullptr; }

 private:
  friend class EventPublisher;
  std::shared_ptr<EventListener*> self = std::make_shared<EventListener*>(this);
};

class EventPublisher {
 public:
  EventPublisher();
  ~EventPublisher();

  void AddListener(EventListener* listener);  // for every event
  // For this type, beside others added in this way, and no longer for every event.
  void AddGameEventListener(GameEventType type, EventListener* listener);
  void RemoveListener(EventListener* listener);

  // Tells those who listen to every event first. Who is added or removed meanwhile notices from the next event on.
  void DispatchEvent(const GameEvent& event);
  void DispatchEvent(GameEventType type, EventArgument first = {}, EventArgument second = {}) {
    DispatchEvent({type, {std::move(first), std::move(second)}});
  }

  // Who reports how long things take fills this in. It hears of few dispatches, and of none with a packet.
  static inline void (*trace)(GameEventType type, double seconds) = nullptr;
  static inline float traceShare = 0.00001f;

 private:
  using Listeners = std::vector<std::shared_ptr<EventListener*>>;
  static void Deliver(Listeners& listeners, const GameEvent& event);

  Listeners general;
  std::map<GameEventType, Listeners> byType;
};

inline EventPublisher gameEvents, worldEvents, edgeEvents;
