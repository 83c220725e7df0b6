// Who reports a hit, what the server's answer shows, and a unit's end.
#include <gmock/gmock.h>

#include <regex>

#include "UnitTools.h"
#include "net/messages/account.pb.h"
#include "net/messages/field.pb.h"
#include "net/records/Units.h"
#include "prefs/GameSettings.h"
#include "shell/player/MyPlayer.h"
#include "units/body/UnitSkin.h"
#include "units/effects/DamageSkin.h"

namespace {

// Lets a small cast strike each other and follows a hit from the blow to the number shown. What
// this client reports is read from the packets gathered in the field; what the server answers is
// played by Strike, which hands the victim an attack and returns the number found under the field.
// Who belongs to whom is told by the parent player IDs set in SetUp. The later tests drive a
// number's animation by hand and let a running unit die.
class HitTest : public UnitTest {
 protected:
  enum Who : int64_t { Me = 1, MyPet, Other, OthersPet, Monster };

  void SetUp() override {
    UnitTest::SetUp();
    LoadRows({{"Units", "<Unit ID='1' Prefab='Blot' DeadAnimation='fall'/>"},
              {"Items", R"(<Item ID='130001' Type='DAMAGE_SKIN' Prefab='DamageNumber'/>
                           <Item ID='130015' Type='DAMAGE_SKIN' Prefab='DamageTaken'/>
                           <Item ID='130018' Type='DAMAGE_SKIN' Prefab='DamageBySpell'/>)"},
              {"Skills", "<Skill ID='1' HitRange='3'/> <Skill ID='2' Tags='MAGIC_DAMAGE'/>"}});
    constexpr int64_t myPlayer = 70, otherPlayer = 71;
    network::LoginResult login;
    login.mutable_player()->set_id(myPlayer);
    MyPlayer::Create(login);
    AddUnit(Me, true);
    for (Who who : {MyPet, Other, OthersPet, Monster}) {
      network::TUnit record = AddUnit(who).TUnit();
      if (who == Other) record.set_type(MovableUnit::Type::PLAYER);
      // MyPet carries the ID of the player logged in above, 70, and OthersPet carries 71. Other
      // and Monster have 0, no parent.
      record.set_parent_player_id(who == MyPet ? myPlayer : who == OthersPet ? otherPlayer : 0);
      record.set_hp(100);
      Unit(who).HandleTUnit(record, false);
    }
  }
  void TearDown() override {
    // The settings outlive the test, so the mode goes back to 0 for the next one.
    gameSettings.damageSkinMode.Set(0);
    MyPlayer::Destroy();
    UnitTest::TearDown();
  }
  MovableUnit& Unit(Who who) { return *field->GetUnitByID(who); }

  // The number that the monster then shows, if any
  DamageSkin* Strike(Who attacker, int64_t damage, int skill = 1) {
    // The last number has to be over first, since the search at the end returns one number and
    // could not tell an old one from the new.
    Pass(1);
    network::UnitAttacked attack;
    attack.set_attacker_id(attacker);
    attack.set_data_skill_id(skill);
    attack.set_damage(damage);
    // The server's health is 1 less than before whatever the damage, so the health tells how many
    // strikes were taken over.
    attack.set_hp(Unit(Monster).TUnit().hp() - 1);
    Unit(Monster).HandleAttacked(attack);
    return field->node->GetInChildren<DamageSkin>();
  }
};

TEST_F(HitTest, OneClientReportsEachHit) {
  struct Case {
    Who sender, victim;
    float away;
    bool isReported;
  };
  // Skill 1 has HitRange 3, so 3 is still a hit and 3.1 is not. At 9 the blows of MyPet and
  // Monster are reported all the same: the range binds the player's own unit. Monster's blows are
  // reported when they land on Me or MyPet, while those of Other and OthersPet are not, even when
  // they land on Me.
  for (Case c : {Case{Me, Monster, 3, true}, Case{Me, Monster, 3.1f, false}, Case{MyPet, Monster, 9, true},
                 Case{Monster, Me, 9, true}, Case{Monster, MyPet, 0, true}, Case{Monster, Other, 0, false},
                 Case{Other, Monster, 0, false}, Case{Other, Me, 0, false}, Case{OthersPet, Me, 0, false}}) {
    // Packets of earlier cases may still be in the list, so its growth is what counts.
    int before = field->packedUnitPackets->unit_attacks_size();
    Unit(c.victim).HandleAttackedLocal({Unit(c.sender), {c.away, 0}, 1, 1, 0, 0, {}});
    EXPECT_EQ(field->packedUnitPackets->unit_attacks_size() > before, c.isReported) << c.sender << " hits " << c.victim;
  }
}

TEST_F(HitTest, NumbersAreShownAsThePlayerLikes) {
  constexpr Who attackers[] = {Me, MyPet, Other};
  constexpr float opacities[][3] = {{1, 1, 1}, {1, 0.5f, 0.5f}, {1, 1, 0}, {0, 0, 0}};  // by the setting
  for (int mode = 0; mode < 4; mode++) {
    gameSettings.damageSkinMode.Set(mode);
    for (int i = 0; i < 3; i++) {
      DamageSkin* number = Strike(attackers[i], 5);
      // A number that was not made counts as opacity 0, so a mode may hide it either way.
      EXPECT_EQ(number ? number->node->opacity : 0, opacities[mode][i]) << "mode " << mode << ", attacker " << i;
    }
  }
  // 4 modes with 3 attackers are 12 strikes, 1 health each. Hiding a number must not hide the
  // change of health.
  EXPECT_EQ(Unit(Monster).TUnit().hp(), 100 - 12) << "seen or not";
}

TEST_F(HitTest, NumbersTellWhatHasHit) {
  auto words = [](DamageSkin* number) {
    return std::regex_replace(number->txtNormal->Text(), std::regex("<[^>]*>"), "");
  };
  EXPECT_EQ(words(Strike(Me, 999)), "999");
  // Cut, not rounded: 24860 would round to 25K.
  EXPECT_EQ(words(Strike(Me, 24860)), "24K");
  EXPECT_EQ(words(Strike(Me, 1234567)), "1M");
  // The colour is copied here, because the number itself is over by the next Strike.
  Color plain = Strike(OthersPet, 5)->txtNormal->color;
  EXPECT_NE(Strike(OthersPet, 5, 2)->txtNormal->color, plain) << "a spell";
  network::TUnit bomb = Unit(OthersPet).TUnit();
  bomb.set_type(UnitType::BOMB);
  Unit(OthersPet).HandleTUnit(bomb, false);
  EXPECT_NE(Strike(OthersPet, 5)->txtNormal->color, plain) << "no enemy";
  int64_t hp = Unit(Monster).TUnit().hp();
  EXPECT_EQ(words(Strike(Me, 0)), "Damage_Miss");
  EXPECT_EQ(words(Strike(Me, -5)), "Damage_Miss");
  // Strike did send a lower health with both misses; a hit without damage must not take it over.
  EXPECT_EQ(Unit(Monster).TUnit().hp(), hp);
}

TEST_F(HitTest, NumbersMoveAndFade) {
  DamageSkin& number = *Instantiate<DamageSkin>("DamageNumber", Scene());
  number.Initialize(5, true, 1);
  Tween strike = number.AnimateShowDamage({});
  Vec2 start = number.node->Position();
  EXPECT_EQ(number.node->Scale().x, 3);
  Pass(0.25);
  // A quarter of a second in, the scale has come down from 3 to half of that, while the place is
  // still the one at the start.
  EXPECT_EQ(number.node->Scale().x, 1.5f);
  EXPECT_EQ(number.node->Position(), start) << "a critical one stands for a moment";
  Pass(0.5);
  EXPECT_FALSE(strike.IsRunning());
  EXPECT_NEAR(number.node->opacity, 0, 1e-5f);

  // The same number is used again, so Initialize has to bring back the opacity that the first
  // animation took to 0.
  number.Initialize(5, false, 1);
  number.AnimateStackHeight({}, 0.5f);
  Pass(0.75);
  EXPECT_NEAR(number.node->Position().y, 0.75f * number.Height(), 1e-3f) << "by the height of its digits in a second";
  // Rise and fade run evenly over one second: after 0.75 s three quarters of the way is done and 1
  // - 0.75 = 0.25 of the opacity is left.
  EXPECT_NEAR(number.node->opacity, 0.25f, 1e-3f);
}

TEST_F(HitTest, WhoDiesWhileRunningFalls) {
  MovableUnit& monster = Unit(Monster);
  monster.AddState(UnitState::RUNNING);
  // This loops on track 1, above the run on track 0, and would not end by itself. Death has to
  // clear it as well as replace the run.
  monster.unitSkin->SetAnimation(1, "strike", true);
  network::TUnit record = monster.TUnit();
  record.set_dead(true);
  monster.HandleTUnit(record, false);
  Pass();
  // The second frame gives an update after the death its chance to put the run back, which must
  // not happen.
  Pass();
  EXPECT_EQ(monster.unitSkin->spines[0]->Playing(0), "fall");
  EXPECT_EQ(monster.unitSkin->spines[0]->Playing(1), "");
}

}  // namespace
