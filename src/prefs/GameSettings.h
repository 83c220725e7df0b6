#pragma once
// What the player has set, kept from run to run.
#include "core/Constants.h"
#include "prefs/GamePrefs.h"

struct GameSettings {
  // A setting that is stored as soon as it changes; one of a chain has a value for every chain.
  template <class T>
  struct Setting : GamePrefs<T> {
    Setting(const char* key, T otherwise, void (*apply)(T) = nullptr)
        : GamePrefs<T>(key, otherwise, {.autoSave = true}, apply) {}
  };
  template <class T>
  struct ChainSetting : GamePrefs<T> {
    ChainSetting(const char* key, T otherwise, void (*apply)(T) = nullptr)
        : GamePrefs<T>(key, otherwise, {.autoSave = true, .eachChain = true}, apply) {}
  };

  // --- Device
  Setting<float> bgmVolume{"VolumeBGM", 1, ApplyMusicVolume};
  Setting<float> fxVolume{"VolumeFX", 1, ApplyEffectVolume};
  Setting<float> FOV{"FOV", 0.5f, ApplyFOV};  // 0 near, 1 far
  Setting<bool> landscapeOrientation{"LandscapeOrientation", false, ApplyOrientation};
  Setting<bool> vibration{"Vibration", false};
  Setting<int> powerSavingMode{"GAME_MANAGER_POWER_SAVING_MODE", 2};

  // --- Field
  Setting<float> skillTransparency{"SkillTransparency", 1};  // 0 hides skills
  Setting<bool> hideAllySkillPrefabs{"HideAllySkillPrefabs", false};
  Setting<int> damageSkinMode{"DamageSkinMode", 0};
  Setting<bool> emotionAvailable{"EmotionAvailable", true};
  Setting<bool> afkAutoMove{"AFK_AUTO_MOVE_IF_COMPLETE_FOCUS_HUNT", true};
  ChainSetting<bool> autoMode{"GAME_MANAGER_AUTO_MODE", true};
  ChainSetting<bool> advancedAuto{"AdvancedAuto", false};

  // --- Potions: the share of health or mana below which each slot is used
  ChainSetting<float> autoPotionAt{"GAME_MANAGER_AUTO_POTION_AT", 0.5f};
  ChainSetting<bool> autoPotionForHP{"GAME_MANAGER_AUTO_POTION_FOR_HP", true};
  ChainSetting<bool> autoPotionForMP{"GAME_MANAGER_AUTO_POTION_FOR_MP", true};
  ChainSetting<float> autoPotionAt2{"GAME_MANAGER_AUTO_POTION_AT2", 0.5f};
  ChainSetting<bool> autoPotionForHP2{"GAME_MANAGER_AUTO_POTION_FOR_HP2", false};
  ChainSetting<bool> autoPotionForMP2{"GAME_MANAGER_AUTO_POTION_FOR_MP2", false};
  ChainSetting<int> petAutoFeed{"GAME_MANAGER_PET_AUTO_FEED", -1};
  ChainSetting<int> petAutoFeedItem{"GAME_MANAGER_PET_AUTO_FEED_ITEM", -1};

  // --- Lobby and chat
  ChainSetting<int> selectedGoodsDataId{Constants::Key::LOBBY_SELECTED_GOODS_DATA_ID, -1};
  Setting<bool> topBadge{"TopBadge", true}, bottomBadge{"BottomBadge", true};
  Setting<bool> chatAlarm{"GAME_MANAGER_CHAT_ALARM", true}, clanChatAlarm{"GAME_MANAGER_CLAN_CHAT_ALARM", true};

  Setting<int64_t> prevPlayerID{"PrevPlayerID", 0};  // who signed in last

  float CameraFOV() { return FOV.Get() * 5 + 10; }  // world units from the middle of the field to its upper edge
  void ApplySettings();                             // in a new scene

 private:
  static void ApplyMusicVolume(float volume);
  static void ApplyEffectVolume(float volume);
  static void ApplyFOV(float value);
  static void ApplyOrientation(bool isLandscape);
};
inline GameSettings gameSettings;
