// What a folder of the servers holds, whoever has written it.
#include <fmt/format.h>
#include <gmock/gmock.h>

#include <set>

#include "../engine/TestTools.h"
#include "net/messages/players.pb.h"
#include "server/Accounts.h"
#include "server/accounts.pb.h"

namespace {

// Each test gets a folder of its own, so files left by one cannot reach another.
struct AccountsFolder : testing::Test {
  void Write(const std::string& name, const std::string& bytes) { WriteTestFile(folder / name, bytes); }

  TempFolder folder;
};

// Writes accounts with one server and opens the same folder twice more. Two starts are needed
// because the first may write the data again, and the second shows whether anything was lost by
// that.
TEST_F(AccountsFolder, EachStartFindsWhatWasThere) {
  constexpr int64_t money = 9007199254740993;  // no double holds it
  int64_t lastID = 0;
  {
    Accounts accounts(folder.path);
    Account& keeper = accounts.Create("keeper", 1);
    keeper.Player().mutable_public_()->set_name("등불지기");
    keeper.Player().mutable_public_()->set_online(true);  // as killed servers leave it
    keeper.Player().mutable_private_()->set_game_money(money);
    keeper.Kept<network::TCalendar>().set_day(20000);
    accounts.Shared<network::TCalendar>().set_day(20001);
    accounts.Create("wick", 1);
    lastID = accounts.MakeID();
  }
  // At start 1 wick is still there and is then deleted, so start 2 must not find it. Each start
  // draws one id, hence lastID + 1 and then lastID + 2: no id comes back after a restart.
  for (int start : {1, 2}) {
    SCOPED_TRACE(start);
    Accounts accounts(folder.path);
    Account* keeper = accounts.FindByName("등불지기");
    ASSERT_TRUE(keeper);
    EXPECT_EQ(keeper, accounts.Find("keeper", 1));
    EXPECT_EQ(keeper->Player().private_().game_money(), money);
    EXPECT_FALSE(keeper->Player().public_().online());
    // Asked only at the second start, so that the first has to keep a calendar which it was never
    // asked for.
    if (start == 2) EXPECT_EQ(keeper->Kept<network::TCalendar>().day(), 20000) << "though nobody asked before";
    EXPECT_EQ(accounts.Shared<network::TCalendar>().day(), 20001);
    EXPECT_EQ(accounts.MakeID(), lastID + start);
    EXPECT_EQ(accounts.Find("wick", 1) != nullptr, start == 1);
    if (start == 1) accounts.Delete(*accounts.Find("wick", 1));
  }
}

// A file that cannot be read must not stop the server: its bytes move to accounts.db.damaged and a
// new database takes its place, which the next start can read.
TEST_F(AccountsFolder, ADamagedOneIsKeptAndGoesOnAnew) {
  Write("accounts.db",
        "no database, but longer than the hundred bytes with which each of them begins, "
        "since a shorter one would be taken for a new one");
  {
    Accounts accounts(folder.path);
    accounts.Create("somebody", 1);
  }
  EXPECT_TRUE(Accounts(folder.path).Find("somebody", 1));
  EXPECT_THAT(ReadTestFile(folder / "accounts.db.damaged"), testing::StartsWith("no database"));
}

// As a disk may do it: one page after another, of the table and of its index
TEST_F(AccountsFolder, ADamagedPageCostsNobodyElseTheAccount) {
  constexpr int count = 40;
  constexpr size_t page = 4096, firstAccounts = 2 * page;  // after what says how the file is to be read
  auto login = [](int i) { return fmt::format("player {}", i); };
  {
    Accounts accounts(folder.path);
    // Every ninth name has 9000 letters and so does not fit into one page of 4096, which brings in
    // pages that hold only the rest of a long record.
    for (int i = 0; i < count; i++)
      accounts.Create(login(i), 1).Player().mutable_public_()->set_name(std::string(i % 9 ? 300 : 9000, 'x'));
  }
  const std::string sound = ReadTestFile(folder / "accounts.db");
  for (size_t at = firstAccounts; at < sound.size(); at += page) {
    // Works on a copy of the sound file, so each round has just one damaged page, whatever the
    // server of the round before has written.
    Write("accounts.db", std::string(sound).replace(at, page, page, '\x15'));
    Accounts accounts(folder.path);
    int found = 0;
    for (int i = 0; i < count; i++) found += accounts.Find(login(i), 1) != nullptr;
    EXPECT_GT(found, count * 2 / 3) << at / page;
    std::set<int64_t> ids;
    // A new account must not get the id of one that was rescued, so the ids of all accounts are
    // checked for duplicates afterwards.
    accounts.Create("somebody new", 1);
    for (Account& one : accounts.All()) EXPECT_TRUE(ids.insert(one.Player().id()).second) << at / page;
    EXPECT_TRUE(accounts.SaveNow()) << at / page;
  }
  // The first page tells how to read all the others, so its loss is tried apart from the loop.
  Write("accounts.db", std::string(sound).replace(0, page, page, '\x15'));
  EXPECT_TRUE(Accounts(folder.path).Find(login(0), 1)) << "which says how to read it";
  Write("accounts.db", sound.substr(0, sound.size() / 2));
  EXPECT_TRUE(Accounts(folder.path).Find(login(0), 1)) << "cut off in the middle";
}

// Recreates by hand what a kill leaves behind: the old file set aside as accounts.db.mending,
// first with no new file, then with an empty one already begun. Both times the account must come
// back.
TEST_F(AccountsFolder, AStartThatIsKilledWhileItMendsIsDoneAgain) {
  Accounts(folder.path).Create("somebody", 1);
  for (bool isBegun : {false, true}) {
    // In the second round this works only if the start before has put an accounts.db in place
    // again.
    std::filesystem::rename(folder / "accounts.db", folder / "accounts.db.mending");
    if (isBegun) Write("accounts.db", "");
    EXPECT_TRUE(Accounts(folder.path).Find("somebody", 1)) << isBegun;
  }
  // If the file set aside were still there, this start would bring the account back from it.
  std::filesystem::remove(folder / "accounts.db");
  EXPECT_FALSE(Accounts(folder.path).Find("somebody", 1)) << "who deletes it begins anew";
}

}  // namespace
