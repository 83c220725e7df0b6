#include "data/ResourceItem.h"
#include "data/ResourceSkill.h"
#include "data/WeaponOptions.h"
#include "features/equipment/EquipmentRules.h"
#include "net/messages/items/growth.pb.h"
#include "net/messages/items/using.pb.h"
#include "rules/Items.h"
#include "tests/features/equipment/Smith.h"

using namespace smith;

namespace {

constexpr const char* screen = "Popup_EquipmentSubOptionChange";

int FirstOption(int dataID) { return Piece(dataID).option().weapon_options(0).id(); }

void Reroll() {
  TapOn("Actions/Ticket");
  TapOn("Popup_Alert/Yes");
}

int AskToReroll(int64_t target, int option, int cnt = 1, int wished = 0) {
  network::UseCashItem request;
  request.set_item_data_id(ticket);
  request.set_target_item_id(target);
  request.set_param2(option);
  request.set_param3(wished);
  request.set_cnt(cnt);
  return Ask(request).status();
}

void KeepTheOldOption() {
  network::UseCashItem request;
  request.set_item_data_id(ticket);
  ASSERT_EQ(Ask(request).status(), 0);
}

}  // namespace

TEST(GearOptions, WhatThePieceHasIsOfferedLastAndWhatIsShutNever) {
  Game game;
  const network::TItem& item = *MyPlayer::Get()->GetItem(Piece(robe).id());
  const OptionSlot slot = GetOptionSlots(item)[0];
  const std::vector<OptionChoice> before = GetOptionChoices(item, slot);
  EXPECT_TRUE(!before.front().isOwned && before.back().isOwned);
  bool& isEnabled = const_cast<WeaponOptionGroup*>(FindOptionGroup(RowOf(robe), before.front().id))->enabled;
  isEnabled = false;
  EXPECT_EQ(GetOptionChoices(item, slot).size(), before.size() - 1);
  isEnabled = true;
}

TEST(GearOptions, TheLastTicketStillEndsItsReview) {
  Game game;
  Give(ticket, 1 - Owned(ticket));
  const int old = FirstOption(robe);
  Open(screen, Piece(robe).id());
  Reroll();
  PressBack();
  TapOn("Confirm/Keep");
  EXPECT_EQ(std::tuple(FirstOption(robe), Owned(ticket), Piece(robe).option().reroll_cnt()), std::tuple(old, 0, 1));
  EXPECT_TRUE(IsSwitchedOff("Actions/Ticket"));
  CanBeClosed(screen);
}

TEST(GearOptions, AReviewThatCannotBeEndedIsLeftAndComesBackWithTheBag) {
  Game game;
  Open(screen, Piece(robe).id());
  Reroll();
  const int drawn = RecordOf(MyAccount(), ticket).param3();
  RefuseNext(network::UseCashItem());
  TapOn("Confirm/Apply");
  TapOn("Popup_Alert/OK");
  CanBeClosed(screen);

  OpenLink("Popup_Inventory");
  LoseNextReply(network::UseCashItem());
  TapOn("Confirm/Apply");
  Pass(replyTimeOut);
  EXPECT_EQ(FirstOption(robe), drawn);
  CanBeClosed(screen);
}

// Other news comes before the ticket's record, and both after the reply.
TEST(GearOptions, AResultThatIsToldLateIsShown) {
  Session game({.as = "veteran+smith", .line = {.isPlain = true}});
  Open(screen, Piece(robe).id());
  TapOn("Actions/Ticket");
  Sees("Popup_Alert/Yes");
  auto& option = *Piece(robe).mutable_option();
  option.set_durability(option.durability() - 1);
  Pass(0.2);
  TapOn("Popup_Alert/Yes");
  TapOn("Confirm/Keep");
}

TEST(GearOptions, OneOfTwoStatsStandsInOneLineOfTheQuestion) {
  Game game;
  Piece(robe).mutable_option()->mutable_weapon_options(1)->set_id(6);
  Open(screen, Piece(robe).id());
  TapOn("Popup_EquipmentSubOptionChange/Option#2");
  TapOn("Actions/Ticket");
  Sees("Popup_Alert/~Re-roll Attack +1%, Health +1%?");
}

TEST(GearOptions, CloseWhenTheResultIsWithdrawn) {
  Game game;
  Open(screen, Piece(robe).id());
  Reroll();
  Sees("Confirm/Keep");
  KeepTheOldOption();
  SeesNoMore(screen);
}

TEST(GearOptions, AResultThatWaitsIsDecidedBeforeAnotherItemIsRerolled) {
  Game game;
  const int64_t other = Piece(gauntlets).id();
  ASSERT_EQ(AskToReroll(Piece(robe).id(), ~0), 0);
  const int drawn = RecordOf(MyAccount(), ticket).param3();
  EXPECT_LT(AskToReroll(other, ~0), 0);
  Open(screen, other);
  TapOn("Confirm/Apply");
  EXPECT_EQ(FirstOption(robe), drawn);
}

// Nothing else leads away from it: there is no choice among graded ones.
TEST(GearOptions, AWithdrawnOneOfGradedGearIsRerolled) {
  Game game;
  const int old = FirstOption(wing);
  bool& isWithdrawn = const_cast<WeaponOptionGroup*>(FindOptionGroup(RowOf(wing), old))->deprecated;
  isWithdrawn = true;
  Open(screen, Piece(wing).id());
  Reroll();
  TapOn("Confirm/Apply");
  EXPECT_NE(FirstOption(wing), old);
  isWithdrawn = false;
}

TEST(GearOptions, SpecialOnesAreRerolledOnTheirTab) {
  Game game;
  Piece(gauntlets).mutable_option()->set_weapon_replace_skill_data_id(1600002);
  const int element = Piece(gauntlets).option().weapon_element_option().id();
  EXPECT_FALSE(FindOptionGroup(RowOf(gauntlets), element)) << "that is no sub-option";
  EXPECT_FALSE(FindOptionGroup(RowOf(gauntlets), FirstOption(gauntlets), OptionSlot::ELEMENT));
  Pass(0.2);
  OpenLink(std::string(screen) + ":" + std::to_string(Piece(gauntlets).id()) + ":1");
  TapOn("Popup_EquipmentSubOptionChange/Option#1");
  Reroll();
  TapOn("Confirm/Apply");
  EXPECT_NE(Piece(gauntlets).option().weapon_element_option().id(), element);
  TapOn("Popup_EquipmentSubOptionChange/Option#2");
  Reroll();
  TapOn("Confirm/Apply");
  EXPECT_GT(Piece(gauntlets).option().weapon_replace_skill_data_id(), 1600002);
}

TEST(GearOptions, ASpecialOneStrikesHalfAsHardAgainAtEachLevelOfTheWeapon) {
  Game game;
  for (int skillID : RowOf(gauntlets).weaponReplaceSkillDataIDs) {
    const ResourceSkill &great = *ResourceSkill::Get(skillID), &plain = *ResourceSkill::Get(great.originalSkillID);
    for (int level : {1, 5, 6, 10})
      EXPECT_FLOAT_EQ(great.param1.Get(level), 1.5f * plain.param1.Get(level)) << great.name << " at " << level;
  }
}

TEST(GearOptions, APetsAreRerolledOnTheSameScreen) {
  Session game;
  Give(ticket, 10);
  OpenLink("Popup_Pet:1");
  TapOn("tabSupportSubOption/~Options");
  TapOn("SubOptionChange");
  const std::string before = TextOf("Popup_EquipmentSubOptionChange/Option#1/Before");
  TapOn("Actions/Ticket");
  TapOn("Popup_Alert/Yes");
  TapOn("Confirm/Apply");
  Sees("Actions/Ticket");
  EXPECT_NE(TextOf("Popup_EquipmentSubOptionChange/Option#1/Before"), before);
}

TEST(GearOptions, TheServerLetsChooseOnlyWhatIsEarned) {
  constexpr int deprecated = 7;
  Game game;
  const int64_t id = Piece(robe).id();
  auto& option = *Piece(robe).mutable_option();
  option.mutable_weapon_options()->DeleteSubrange(2, option.weapon_options_size() - 2);
  option.mutable_weapon_options(0)->set_id(1);
  option.mutable_weapon_options(1)->set_id(deprecated);
  Pass(0.2);
  EXPECT_LT(AskToReroll(id, ~0, 0, 3), 0) << "too few re-rolls";
  EXPECT_LT(AskToReroll(id, ~5), 0) << "no such option";
  EXPECT_LT(AskToReroll(id, ~1, 0, 1), 0) << "one that it has";
  EXPECT_EQ(AskToReroll(id, ~1, 0, 3), 0) << "in the place of a deprecated one";
  KeepTheOldOption();
  EXPECT_EQ(AskToReroll(id, 1), 0) << "named by its group";
  EXPECT_EQ(RerollTargetID(RecordOf(MyAccount(), ticket)), id);
  KeepTheOldOption();

  Piece(robe).mutable_option()->set_reroll_cnt(5);
  Pass(0.2);
  EXPECT_LT(AskToReroll(id, ~0, 0, deprecated), 0);
  EXPECT_EQ(AskToReroll(id, ~0, 0, 3), 0);
  EXPECT_EQ(GetRerollsLeft(Piece(robe)), 10);
}

TEST(GearOptions, ThePieceOfTheHighestLevelIsOfferedFirstToHandDown) {
  Game game;
  for (int level : {3, 12, 5}) {
    network::TItem gift = GiftOf(light);
    gift.set_level(level);
    Give(MyAccount(), gift);
  }
  Pass(0.3);
  EXPECT_EQ(GetInheritSources(Piece(light))[0]->level(), 12);
}

TEST(GearOptions, AnInheritanceIsAskedAgainAfterARefusalAndNotAfterALostReply) {
  Game game;
  const int64_t source = Piece(wing).id(), wills = Owned(will);
  const int option = FirstOption(wing);
  auto inherit = [] {
    TapOn("Popup_EquipmentInherit/Inherit");
    TapOn("Popup_EquipmentInherit_Alert/Yes");
  };
  Open("Popup_EquipmentInherit", Piece(light).id());
  TapOn("Popup_EquipmentInherit/Table/Cell_Equipment~Lv.9");
  RefuseNext(network::InheritOptionItem());
  inherit();
  SeesNoMore("Popup_EquipmentInherit_Alert");
  LoseNextReply(network::InheritOptionItem());
  inherit();
  Pass(replyTimeOut);
  EXPECT_TRUE(IsSwitchedOff("Popup_EquipmentInherit/Inherit"));  // a second time it would undo the first
  EXPECT_EQ(Piece(light).level(), 9);
  EXPECT_EQ(std::tuple(FirstOption(light), OwnedItem(MyAccount(), source).level(), Owned(will)),
            std::tuple(option, 1, wills - 1));

  network::InheritOptionItem downwards;  // from three stars to two
  downwards.set_source_item_id(Give(MyAccount(), light).at(0).id());
  downwards.set_target_item_id(source);
  Pass(0.2);
  EXPECT_LT(Ask(downwards).status(), 0);
}
