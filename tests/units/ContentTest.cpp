// The files of bodies and effects say nothing that the game does not understand. For maps see tests/game/.
#include <gmock/gmock.h>

#include "UnitTools.h"
#include "engine/program/Program.h"

namespace {

TEST_F(UnitTest, FilesOfTheFieldHaveNoFaults) {
  LoadAtlases();
  int count = 0;
  for (std::string folder : {"units", "fx"}) {
    for (const std::string& file : ListContent(folder)) {
      if (!file.ends_with(".xml")) continue;
      EXPECT_THAT(TemplateProblems(file.substr(0, file.size() - 4)), testing::IsEmpty());
      count++;
    }
  }
  EXPECT_GT(count, 5);
}

}  // namespace
