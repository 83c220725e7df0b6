/*
 * Draws the player's portrait, name, level and power, and the bars of health, mana and experience.
 * Refresh reads MyPlayer and leaves all as it is while that has no data; ShowUnit and Hurt are
 * driven from outside. Two separate marks follow the power, one for the figure on show and one for
 * the notice of its growth.
 */
#include "lobby/display/PlayerBlock.h"

#include <fmt/format.h>

#include "core/NumberTexts.h"
#include "data/GameData.h"
#include "data/ResourceItem.h"
#include "data/ResourceMap.h"
#include "engine/base/Guard.h"
#include "lobby/popups/Popup_PowerUp.h"
#include "net/messages/items.pb.h"
#include "net/messages/players.pb.h"
#include "net/messages/units.pb.h"
#include "shell/GameManager.h"
#include "shell/player/MyPlayer.h"
#include "shell/player/PlayState.h"
#include "shell/player/Stats.h"
#include "ui/OpenScreen.h"
#include "ui/texts/GameTexts.h"

REGISTER(PlayerBlock)
REGISTER(ExperienceBar)

constexpr float leastChange = 1;  // of the power; smaller ones are not worth a word

static bool IsInGym() { return playState.map && playState.map->ContainsTag(Tag::GYM); }

void PlayerBlock::HandleEvent(const GameEvent& event) {
  if (RedrawsOn(event.type)) CelebratePower();  // behind other screens, too
}

void PlayerBlock::OnPlayerInfo() { OpenScreen(fmt::format("Popup_PlayerInfo:{}", MyPlayer::Get()->ID())); }

void PlayerBlock::Refresh() {
  const MyPlayer* me = MyPlayer::Get();
  if (!me || !me->TPlayer()) return;
  txtName->SetLiteralText(me->Name());
  txtLevel->SetText(Utility::GetPlayerLevelText(me->Public(), "", {}, {}, {}, true));
  imgLevel->SetPicture(Utility::GetPlayerLevelIcon(me->Public()));
  const ResourceItem* avatar = ResourceItem::Get(me->Public().avatar().data_id());
  if (avatar) imgProfile->SetPicture(avatar->sprite.Get());
  RefreshPower();
}

void PlayerBlock::ShowUnit(const network::TUnit& unit) {
  // A dead unit gets an empty bar, whatever health the message still carries.
  sliderHp->Set(unit.dead() ? 0 : Ratio(float(unit.hp()), float(unit.max_hp())));
  sliderMp->Set(Ratio(float(unit.mp()), float(unit.max_mp())));
}

void PlayerBlock::Hurt() {
  // Starting again would set the opacity back to 0 in the middle of a blink.
  if (hurting.IsRunning()) return;
  constexpr float seconds = 0.35f;
  animHurt->opacity = 0;
  hurting = FadeTo(animHurt.Get(), 1, seconds).BackAndForth(2);
}

// --- Power

void PlayerBlock::RefreshPower() {
  float now = Stats::Power();
  goPower->SetActive(IsInGym() || now > 0);
  if (IsInGym()) return txtPower->SetText(playState.map->name);
  if (now <= 0 || std::abs(now - power) < leastChange) return;
  // The mark starts at 0, so the first figure after the start is not taken for growth.
  bool hasGrown = power > 0 && now > power;
  power = now;
  txtPower->SetText(Utility::ToUnitString(now));
  if (hasGrown) CountUp();
}

// It stays large until some time after the last of several changes.
void PlayerBlock::CountUp() {
  constexpr float large = 1.25f, growth = 0.1f, stay = 0.34f;
  if (!particle->IsEmitting()) particle->Play();
  if (goCover) {
    StopTweens(goCover.Get());
    FadeTo(goCover.Get(), 0, stay).From({1, 1});
  }
  growing.Stop();
  // Grows for 0.1 s, waits 0.34 - 0.1 = 0.24 s and shrinks for 0.1 s. The way back is stored in
  // growing too, so that the Stop above also ends it while it waits.
  growing = ScaleTo(goPower.Get(), large, growth).Then([this] {
    growing = ScaleTo(goPower.Get(), 1, growth).SetDelay(stay - growth);
  });
}

void PlayerBlock::CelebratePower() {
  float now = Stats::Power();
  if (IsInGym() || now <= 0) return;
  // The mark moves with each change, also downwards: after a fall from 500 to 400, a rise to 450
  // is announced as 400 to 450.
  float before = std::exchange(celebratedPower, now);
  if (before <= 0 || now - before < leastChange) return;
  int from = GameData::Get().GetInt("UpgradedPowerFxAvailableAchievementID", 0);
  if (from != 0 && !MyPlayer::Get()->IsAchievementCompletedOrGotReward(from)) {
    // Held at 500 while the achievement is open, the mark later announces 500 to 800 in one go.
    celebratedPower = before;  // once it is reached, all of it counts
  } else if (auto open = GameManager::Get().GetPopup<Popup_PowerUp>()) {
    open->Initialize(before, now);  // it may have fallen since the notice opened
  } else {
    GameManager::Get().ShowPopup<Popup_PowerUp>()->Initialize(before, now);
  }
}

// --- Experience

float ExperienceBar::Share() {
  const MyPlayer* me = MyPlayer::Get();
  if (!me || !me->TPlayer()) return 0;
  auto share = [](int64_t done, int64_t of) { return float(double(done) / double(std::max<int64_t>(of, 1))); };
  // Realms come before worlds and worlds before plain levels. With a realm level of 2 and 30 of
  // 120 points the share is 0.25, and the text "EXP 25.00%".
  if (me->RealmLevel() > 0) return share(me->RealmEXP(), me->MaxRealmEXP());
  if (me->WorldLevel() > 0) return share(me->WorldEXP(), me->MaxWorldEXP());
  return me->MaxEXP() < 1 ? 1 : share(me->Exp(), me->MaxEXP());
}

std::string ExperienceBar::Text() {
  const MyPlayer* me = MyPlayer::Get();
  bool isHighest = me && me->RealmLevel() < 1 && me->WorldLevel() < 1 && me->MaxEXP() < 1;
  return isHighest ? "MAX" : fmt::format("EXP {:.2f}%", Share() * 100);
}

void ExperienceBar::Refresh() {
  float share = std::clamp(Share(), 0.0f, 1.0f);
  txtExp->SetText(Text());
  gliding.Stop();
  // A negative value means nothing has been drawn yet, so the first share appears at once. Later
  // glides start from where a stopped one left the bar, as Show records each step.
  if (shown < 0)
    Show(share);
  else if (share != shown)
    gliding = Animate(this, shown, share, 0.35f, [this](float value) { Show(value); }).SetEase(Ease::OutCubic);
}

void ExperienceBar::Show(float share) {
  shown = share;
  sliderExp->SetAnchors({0, 0}, {share, 1});
}
