/*
 * Gives tests a field with units on it and game tables of their own. LoadRows writes the rows to a
 * temporary content folder, runs the real loader on them frame by frame and then switches back to
 * the usual content. UnitTest does this once in SetUp, before it makes the field; a fixture that
 * needs other rows calls LoadRows again after that and before AddUnit.
 */
#pragma once
#include "../engine/InputTools.h"
#include "../engine/TestTools.h"
#include "data/ResourceManager.h"
#include "engine/figures/Pool.h"
#include "engine/files/Content.h"
#include "engine/files/Threads.h"
#include "engine/storage/UserFolder.h"
#include "engine/template/Template.h"
#include "net/messages/units.pb.h"
#include "world/GameContainer.h"

// Game tables that hold just these rows. All other content is the game's.
inline void LoadRows(std::map<std::string, std::string> rows) {
  class Loading : public Component {
   public:
    bool isOver = false;
    Routine Load() {
      co_await ResourceManager::Load();
      isOver = true;
    }
  };
  TempFolder folder;
  if (rows["Items"].empty()) rows["Items"] = "<Item ID='1'/><Item ID='2'/><Item ID='3'/>";
  // Each table gets a file, an empty one if no rows were given, so that nothing is left of the
  // rows loaded before.
  for (std::string name : {"Units", "Items", "Maps", "Buffs", "Skills", "Achievements", "Audios", "Dialogs", "Tomos"}) {
    WriteTestFile(folder / ("tables/" + name + ".xml"), "<All>" + rows[name] + "</All>");
  }
  SetContentFolder(folder.path);
  auto* loading = Always()->Add<Loading>();
  loading->Run(loading->Load());
  bool isLoaded = Eventually([&] {
    // The loader is a routine and moves on only while frames run and posted work is carried out.
    RunPosted();
    RunFrame();
    return loading->isOver;
  });
  if (!isLoaded) throw std::runtime_error("the tables do not load");
  loading->Destroy();
  SetContentFolder("build/content");
}

// A field on which units can be made.
class UnitTest : public InputTest {
 protected:
  void SetUp() override {
    ChooseUserFolder("test", userFolder.path);
    InputTest::SetUp();
    LoadRows({{"Units", "<Unit ID='1' Prefab='Blot'/>"}});
    field = Scene()->Add("field")->Add<GameContainer>();
    Pass();
  }
  void TearDown() override {
    InputTest::TearDown();
    // Pooled nodes would otherwise carry over into the next test.
    EmptyPools();
    ForgetTemplates();
    Pass();
  }
  MovableUnit& AddUnit(int64_t id, bool isMine = false, Vec2 place = {}) {
    network::TUnit record;
    record.set_id(id);
    record.set_data_id(1);
    record.set_type(isMine ? MovableUnit::Type::PLAYER : MovableUnit::Type::PET);
    record.set_move_speed(5);
    record.set_pos_x(place.x);
    record.set_pos_y(place.y);
    return *field->CreateUnit(record, isMine);
  }
  // The server sends its whole record again, with these changes.
  static void Change(MovableUnit& unit, const std::function<void(network::TUnit&)>& change) {
    network::TUnit record = unit.TUnit();
    change(record);
    unit.HandleTUnit(record, false);
  }

  GameContainer* field;
  TempFolder userFolder;
};
