#pragma once
// How the parts of the game tell each other what happened. Three publishers say it: the game itself and the connections
// to both servers. All of this belongs to the main thread.
// Nothing in the game calls RemoveListener yet.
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

ENUM(GameEventType,
     // Of the connection to the world server
     SOCKET_CONNECTED, SOCKET_DISCONNECTED, SOCKET_CONNECT_FAILED,
     // Of both connections: the Packet
     SOCKET_GOT_PACKET,
     // Of the connection to the edge server
     EDGE_SOCKET_CONNECTED, EDGE_SOCKET_DISCONNECTED, EDGE_SOCKET_CONNECT_FAILED,

     // All others are the game's.
     EDGE_SERVER_LOGINED,
     // The player
     MY_PLAYER_UPDATED,
     MY_PLAYER_ITEM_UPDATED,   // the item's data id, the TItem; nothing when the whole bag is new
     MY_PLAYER_ITEM_LEVEL_UP,  // the TItem
     MY_PLAYER_LEVEL_UP, MY_STATS_UPDATED,
     MY_ACHIEVEMENT_UPDATED,  // the TAchievement
     TRACKED_ACHIEVEMENTS_UPDATED, MY_BADGES_UPDATED, LOCKED_EQUIPMENT_UPDATED, TAB_ITEMS_NEW_CARD_UPDATED,
     TAB_ITEMS_EQUIP_CARD,  // the TItem
     // The player's unit and others
     MY_UNIT_UPDATED, MY_UNIT_CLOTHES_UPDATED, MY_UNIT_DEAD, MY_UNIT_REVIVED,
     BOSS_UNIT_UPDATED,  // the unit
     UNIT_LEFT,          // the unit's id, that of its kind in the game tables
     // The clan: it may have changed, and what is known of it has
     UPDATE_MY_CLAN, MY_CLAN_UPDATED,
     // The room and its map
     MY_ROOM_UPDATED,
     MY_MODE_VARIABLES_UPDATED,  // the TRoomModeVariables before
     ROOM_STATE_UPDATED,         // the new state
     ROOM_PLAYER_UPDATED,
     ROOM_WAVE_UPDATED,  // the new wave, the one before
     MAP_LOADED,
     // Screens
     POPUP_SHOWN,   // its name
     DIALOG_ENDED,  // the dialog's id, the answers
     GUIDE_ENDED,
     SHOW_CENTER_LABEL,  // its kind, its text
     BANNER_CLICKED,
     // Chats and friends
     CHAT_UPDATED,           // the chat
     CHAT_MESSAGES_READ,     // the chat, the message that is new
     CHAT_MESSAGES_UPDATED,  // the chat, the message
     CHAT_LIST_UPDATED, FRIEND_LIST_CHANGED,
     FRIEND_SENT_GIFT,  // the friend's id
     // The shop
     BUY_ITEM_SUCCESS,
     PURCHASE_COMPLETED,  // the store's record, its receipt
     PURCHASE_CANCELLED, TIME_SPECIALS_TIME_UPDATED)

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
