#include "features/progression/conversations/DialogRules.h"

#include "../../shell/ShellTest.h"

namespace {

// The player has completed achievement 1, has never seen 2, and owns only an extra ticket 7.
struct DialogRulesTest : ShellTest {
  static void SetUpTestSuite() {
    LoadTables({{"Achievements", R"(<Achievement ID="1" Type="SYSTEM"/><Achievement ID="2" Type="SYSTEM"/>)"},
                {"Items", R"(<Item ID="7" Type="TICKET"/><Item ID="8"/>)"},
                {"Units", R"(<Unit ID="1"><ShowDialogGroup ID="1" Initiator="true" SkipAchID="1" SkipTo="2"/>
                               <ShowDialogGroup ID="2" SkipAchID="2"/><ShowDialogGroup ID="3" SkipAchID="1" SkipTo="3"/></Unit>)"},
                {"Dialogs", R"(
        <Dialog ID="1"/><Dialog ID="2"/><Dialog ID="3"/>
        <Dialog ID="10" Type="STATEMENT">
          <IfAchievement Order="2" ID="1" State="100" ChildID="2"/><IfAchievement Order="1" ID="1" State="100" ChildID="1"/></Dialog>
        <Dialog ID="11" Type="STATEMENT">
          <IfAchievement Order="9" ID="2" ChildID="3"/><IfAchievement Order="1" ID="1" State="0" ChildID="1"/></Dialog>
        <Dialog ID="12" Type="STATEMENT">
          <IfGotItem ID="8" State="1" ChildID="1"/><IfGotItem ID="7" State="1" ChildID="2"/><IfGotItem ID="0" ChildID="3"/></Dialog>
        <Dialog ID="13" Type="STATEMENT">
          <Statement ID="1" Tags="AND" ChildID="1"><Condition Type="ACHIEVEMENT" Key="1" Compare="EQUAL" Value="100"/>
            <Condition Type="ACHIEVEMENT" Key="2" Compare="LESS" Value="100"/></Statement>
          <Statement ID="2" ChildID="2"><Condition Type="ACHIEVEMENT" Key="2" Compare="NOT_EQUAL" Value="0"/>
            <Condition Type="ACHIEVEMENT" Key="1" Compare="LESS" Value="0"/></Statement></Dialog>
        <Dialog ID="14" Type="STATEMENT">
          <Statement ID="1" InnerStatementID="1" ChildID="1"/><Statement ID="2" InnerStatementID="2" ChildID="1"/>
          <InnerStatement ID="1" UntilAt="2020-01-01" ChildID="2"/><InnerStatement ID="2" ChildID="3"/></Dialog>
        <Dialog ID="15" Type="STATEMENT"><Statement ID="1"/><Statement ID="2" ChildID="1"/></Dialog>
        <Dialog ID="16" Type="STATEMENT"><Statement ID="1" ChildID="16"/></Dialog>
        <Dialog ID="17" Type="RANDOM"/>
        <Dialog ID="20" Type="STATEMENT">
          <Statement ID="1" ChildID="1"><Condition Type="DUPLICATE_DIALOG" Compare="GREATER" Value="1"/></Statement>
          <Statement ID="2" ChildID="2"/></Dialog>
        <Dialog ID="21" Type="RANDOM" SubIDs="1,2"/><Dialog ID="22" Type="RANDOM" SubIDs="3"/>)"}});
  }

  DialogRulesTest() {
    network::LoginResult login;
    network::TAchievement& done = *login.add_achievements();
    done.set_id(1);
    done.set_state(100);
    (*login.mutable_player()->mutable_private_bag()->add_items() = Item(1, 7, 0)).set_param3(1);
    Login(login);
  }

  int LineAfter(int id) {
    const ResourceDialog* line = FindLine(id, memory);
    return line ? line->id : 0;
  }

  DialogMemory memory;
};

TEST_F(DialogRulesTest, BranchesLeadToALineOrToTheEnd) {
  for (auto [node, line] : {std::pair{10, 1}, {11, 3}, {12, 2}, {13, 2}, {14, 3}, {15, 0}, {16, 0}, {17, 0}, {99, 0}}) {
    EXPECT_EQ(LineAfter(node), line) << node;
  }
}

TEST_F(DialogRulesTest, EarlierRunsAndPicksAreRemembered) {
  EXPECT_EQ(LineAfter(20), 1);
  EXPECT_EQ(LineAfter(20), 2);
  for (int last = 0, i = 0; i < 10; i++) {
    int line = LineAfter(21);
    EXPECT_NE(line, std::exchange(last, line));
    EXPECT_EQ(LineAfter(22), 3) << "the only one comes again";
  }
}

TEST_F(DialogRulesTest, GroupsOfAUnitAreSkippedByAchievements) {
  const ResourceUnit& unit = *ResourceUnit::Get(1);
  EXPECT_EQ(FindFirstGroup(unit)->id, 2);
  EXPECT_EQ(FindGroup(unit, 3), nullptr);
}

}  // namespace
