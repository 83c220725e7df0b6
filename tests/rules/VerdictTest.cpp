/*
 * Checks how a verdict turns into text and into a yes or no. Its own key goes first with its
 * arguments filled in, the number of its status serves as key otherwise, and an empty verdict
 * means yes.
 */
#include "rules/Verdict.h"

#include <gtest/gtest.h>

#include <map>

#include "core/Localization.h"

namespace {

struct Verdicts : testing::Test {
  Verdicts() {
    // The map is static because the lookup returns pointers into it that outlast the call.
    SetTexts([](std::string_view key, bool) -> const std::string* {
      static const std::map<std::string, std::string, std::less<>> texts{{"Level", "From level {0}"},
                                                                         {"-56", "Not yet"}};
      auto text = texts.find(key);
      return text == texts.end() ? nullptr : &text->second;
    });
  }
  // The lookup is set for the whole process, so it is taken back for the tests that follow.
  ~Verdicts() override { SetTexts(nullptr); }
};

TEST_F(Verdicts, TellWhyNotInTheirOwnWordsOrThoseOfTheStatus) {
  EXPECT_EQ(TextOf({StatusCode::NOT_ENOUGH_LEVEL, "Level", {1234}}), "From level 1,234");
  EXPECT_EQ(TextOf({StatusCode::NOT_ENOUGH_LEVEL}), "Not yet");
  EXPECT_EQ(TextOf({}), "");
  EXPECT_TRUE(Verdict());
  EXPECT_FALSE(Verdict{StatusCode::NOT_ENOUGH_LEVEL});
}

}  // namespace
