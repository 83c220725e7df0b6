#include "lobby/PlayerBlock.h"

#include <fmt/format.h>

#include "data/GameData.h"
#include "data/ResourceItem.h"
#include "data/ResourceMap.h"
#include "lobby/ScreenButton.h"
#include "lobby/ShortAmount.h"
#include "net/messages/items.pb.h"
#include "net/messages/players.pb.h"
#include "net/messages/units.pb.h"
#include "shell/MyPlayer.h"
#include "shell/PlayState.h"

REGISTER(PlayerBlock)
REGISTER(ExperienceBar)

namespace {

// The highest kind of level that the player has reached.
int ShownLevel(const MyPlayer& me) {
  return me.RealmLevel() > 0 ? me.RealmLevel() : me.WorldLevel() > 0 ? me.WorldLevel() : me.Level();
}

void Fill(Bar& bar, Label& label, int64_t value, int64_t of) {
  bar.Set(Ratio(float(value), float(of)));
  label.SetText(ShortAmount(value));
}

}  // namespace

void PlayerBlock::HandleEvent(const GameEvent& event) {
  if (event.type == GameEventType::MY_PLAYER_UPDATED) Refresh();
  if (event.type == GameEventType::MY_STATS_UPDATED || event.type == GameEventType::ROOM_PLAYER_UPDATED) RefreshPower();
}

void PlayerBlock::Refresh() {
  const MyPlayer* me = MyPlayer::Get();
  if (!me || !me->Player()) return;
  txtName->SetLiteralText(me->Name());
  txtLevel->SetText(std::to_string(ShownLevel(*me)));
  const ResourceItem* avatar = ResourceItem::Get(me->Public().avatar().data_id());
  if (avatar) imgProfile->SetPicture(avatar->sprite.Get());
  txtExp->SetText(ExperienceBar::Text());
  RefreshPower();
}

void PlayerBlock::ShowUnit(const network::TUnit& unit) {
  Fill(*sliderHp, *txtHp, unit.dead() ? 0 : unit.hp(), unit.max_hp());
  Fill(*sliderMp, *txtMp, unit.mp(), unit.max_mp());
}

void PlayerBlock::Hurt() {
  if (hurting.IsRunning()) return;
  constexpr float seconds = 0.35f;
  animHurt->opacity = 0;
  hurting = FadeTo(animHurt.Get(), 1, seconds).SetLoops(2, true);
}

// --- Power

void PlayerBlock::RefreshPower() {
  constexpr float least = 1;  // smaller changes are not worth a word
  if (playState.map && playState.map->ContainsTag(Tag::GYM)) return txtPower->SetText(playState.map->name);
  float now = playState.power;
  goPower->SetActive(now > 0);
  if (now <= 0) return;
  CelebratePower(std::exchange(celebratedPower, now), now);
  if (std::abs(now - power) < least) return;
  bool hasGrown = power > 0 && now > power;
  power = now;
  txtPower->SetText(ShortAmount(int64_t(now)));
  if (!hasGrown) return;
  // It stays large until some time after the last of several changes.
  constexpr float large = 1.25f, growth = 0.1f, stay = 0.34f;
  growing.Stop();
  growing = ScaleTo(goPower.Get(), large, growth).Then([this] {
    growing = ScaleTo(goPower.Get(), 1, growth).SetDelay(stay);
  });
}

void PlayerBlock::CelebratePower(float before, float now) {
  if (before <= 0 || now - before < 1) return;
  int from = GameData::Get().GetInt("UpgradedPowerFxAvailableAchievementID", 0);
  if (from != 0 && !MyPlayer::Get()->IsAchievementCompletedOrGotReward(from)) {
    celebratedPower = before;  // once it is reached, all of it counts
  } else {
    OpenScreen(fmt::format("Popup_PowerUp:{:.0f}:{:.0f}", before, now));
  }
}

// --- Experience

float ExperienceBar::Share() {
  const MyPlayer* me = MyPlayer::Get();
  if (!me || !me->Player()) return 0;
  const network::TPlayerPrivate& own = me->Private();
  auto share = [](int64_t done, int64_t of) {
    return std::clamp(float(double(done) / double(std::max<int64_t>(of, 1))), 0.0f, 1.0f);
  };
  if (me->RealmLevel() > 0) return share(own.realm_exp(), own.max_realm_exp());
  if (me->WorldLevel() > 0) return share(own.world_exp(), own.max_world_exp());
  return own.max_exp() < 1 ? 1 : share(own.exp(), own.max_exp());
}

std::string ExperienceBar::Text() {
  const MyPlayer* me = MyPlayer::Get();
  bool isHighest = me && me->RealmLevel() < 1 && me->WorldLevel() < 1 && me->Private().max_exp() < 1;
  return isHighest ? "MAX" : fmt::format("EXP {:.2f}%", Share() * 100);
}

void ExperienceBar::HandleEvent(const GameEvent& event) {
  if (event.type == GameEventType::MY_PLAYER_UPDATED) Refresh();
}

void ExperienceBar::Refresh() {
  float share = Share();
  gliding.Stop();
  if (shown < 0)
    Show(share);
  else if (share != shown)
    gliding = Animate(this, shown, share, 0.35f, [this](float value) { Show(value); }).SetEase(Ease::OutCubic);
}

void ExperienceBar::Show(float share) {
  shown = share;
  level->SetAnchors({0, 0}, {share, 1});
}
