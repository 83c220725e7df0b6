/*
 * Shows the lobby's display for a made-up player, with no server behind it. Fill loads the data,
 * puts up the HUD and sends the first events; Fight, Hit and Earn need that HUD. These actions
 * change health, earned or isFighting, from which ShowPlayer and ShowBoss build whole records
 * anew.
 */
#include "game/gallery/GalleryLobby.h"

#include "core/ItemIDs.h"
#include "core/TownMap.h"
#include "data/LoadData.h"
#include "data/Localizer.h"
#include "data/ResourceManager.h"
#include "data/ResourceMap.h"
#include "engine/template/Template.h"
#include "lobby/display/LobbyHud.h"
#include "lobby/display/ScreenButton.h"
#include "net/messages/account.pb.h"
#include "net/messages/players.pb.h"
#include "net/messages/units.pb.h"
#include "net/records/Parameters.h"
#include "shell/player/MyPlayer.h"
#include "shell/player/PlayState.h"
#include "units/controls/FieldButtons.h"

REGISTER(GalleryLobby)

// There is no field here that would do it.
static void FillButtons(Node& display) {
  auto made = [](int dataID, int count) {
    auto item = std::make_shared<network::TItem>();
    item->set_data_id(dataID);
    item->set_count(count);
    return item;
  };
  int weapon = ItemIDs::TUTORIAL_FIRST_EQUIP_WEAPON, potion = ItemIDs::TUTORIAL_FIRST_EQUIP_POTION;
  // The counters go on from button to button, so each one gets the item with the next ID.
  for (ShotSkillButton* button : display.AllInChildren<ShotSkillButton>()) button->Refresh(made(weapon++, 1));
  for (UseItemButton* button : display.AllInChildren<UseItemButton>()) button->Refresh(made(potion++, 24));
}

void GalleryLobby::Started() { Run(Fill()); }

void GalleryLobby::Destroyed() {
  // Both outlive the page, and would otherwise still hold the made-up player after it.
  MyPlayer::Destroy();
  playState = {};
}

Routine GalleryLobby::Fill() {
  if (ResourceManager::Get().Units().empty()) {
    co_await LoadData();
  } else {
    co_await Localizer::Initialize();  // other pages load the tables alone
  }
  // Comes before ShowPlayer, which writes to LobbyHud::Get().
  Instantiate("LobbyHud", display.Get())->Find("Minimap")->SetActive(false);
  playState.map = ResourceMap::Get(MapIDs::LOBBY);
  playState.power = 128'400;
  ShowPlayer();
  FillButtons(*display);
  gameEvents.DispatchEvent(GameEventType::MAP_LOADED);
}

void GalleryLobby::ShowPlayer() {
  network::LoginResult login;
  network::TPlayerPublic& who = *login.mutable_player()->mutable_public_();
  who.set_name("Wick");
  who.set_level(48);
  who.mutable_avatar()->set_data_id(ItemIDs::DEFAULT_AVATAR1);
  network::TPlayerPrivate& own = *login.mutable_player()->mutable_private_();
  own.set_game_money(12'408'350 + earned * 10'000'000);
  own.set_cash_money(3'250 + earned * 100);
  own.set_exp(630 + earned * 90);
  own.set_max_exp(1'000);
  network::TAchievement& quest = *login.add_achievements();
  quest.set_id(1001);
  // Progress runs 3, 4, 5 and stays at 5; the state turns to 100 at the second Earn, just when 5
  // is reached.
  GoalProgress.Set(quest, std::min(3 + earned, 5));
  quest.set_state(earned >= 2 ? 100 : 0);
  MyPlayer::Create(login);
  gameEvents.DispatchEvent(GameEventType::MY_PLAYER_UPDATED);
  gameEvents.DispatchEvent(GameEventType::MY_ACHIEVEMENT_UPDATED);

  network::TUnit me;
  // Multiplied before the division, as health / 820 in whole numbers would be 0 below 820: health
  // 100 gives 1,521.
  me.set_hp(12'480 * health / 820);
  me.set_max_hp(15'220);
  me.set_mp(860);
  me.set_max_mp(1'480);
  LobbyHud::Get()->playerBlock->ShowUnit(me);
}

void GalleryLobby::Earn() {
  earned++;
  playState.power += 9'000;
  for (auto* button : LobbyHud::Get()->node->AllInChildren<ScreenButton>()) {
    // An odd number of earnings puts 1 on these badges, an even one 0.
    if (button->badge == "Inventory" || button->badge == "Mailbox")
      button->node->Get<AnimatedButton>()->SetBadges(earned % 2);
  }
  ShowPlayer();
}

void GalleryLobby::Fight() {
  isFighting = !isFighting;
  if (isFighting)
    ShowBoss();
  else
    LobbyHud::Get()->unitInspector->SetUnitInspectorActive(false);
}

void GalleryLobby::Hit() {
  // Goes 820, 730 and on down to 100, then back to 820. Hurt comes from the fifth hit, at 370, to
  // the eighth.
  health = health > 100 ? health - 90 : 820;
  ShowPlayer();
  if (health < 400) LobbyHud::Get()->playerBlock->Hurt();
  if (isFighting) ShowBoss();
}

void GalleryLobby::ShowBoss() {
  network::TUnit boss;
  boss.set_id(9);
  boss.set_data_id(2003);
  // The boss shares the player's health: 820 gives 820,000 of 1,200,000.
  boss.set_hp(1'000 * health);
  boss.set_max_hp(1'200'000);
  boss.set_extra_hp(7);
  boss.set_shield(150'000);
  LobbyHud::Get()->unitInspector->UpdateHP(boss, false);
  LobbyHud::Get()->unitInspector->UpdateShield(boss);
}
