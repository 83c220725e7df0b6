// The plain lines in a unit's row, one after the other: "Popup_Dialog:UNIT"
#include <set>

#include "core/Parse.h"
#include "engine/text/Utf8.h"
#include "features/progression/conversations/ConversationScreen.h"
#include "features/progression/conversations/DialogRules.h"
#include "shell/player/ProgressReports.h"
#include "ui/OpenScreen.h"

class Popup_Dialog : public ConversationScreen {
  FIELDS(ConversationScreen)
 public:
  void InitializeUsingToken(const std::vector<std::string>& tokens) override {
    const ResourceUnit* unit = ResourceUnit::Get(Utility::TryParse<int>(Utility::GetSafe(tokens, 0)).value_or(0));
    if (!unit) return Hide();
    Run(Talk(unit));
  }
  void Resized() override { Place(DialogAlign::LEFT, DialogPosition::BOTTOM); }

 private:
  Routine Talk(const ResourceUnit* unit) {
    for (auto& line : unit->showDialogs) co_await Say(&line);

    std::set<int> told;  // groups that lead back to each other would never let the player go
    auto* group = unit->showDialogs.empty() ? FindFirstGroup(*unit) : nullptr;
    for (; group && told.insert(group->id).second; group = FindGroup(*unit, group->continueTo)) {
      for (auto& line : group->showDialogs) co_await Say(&line);
    }
    Hide();
  }

  Routine Say(const ResourceUnit::ShowDialog* line) {
    constexpr float revealSeconds = 0.5f;
    if (!line->name.empty()) SetSpeakerName(line->name);
    if (line->sprite.Get()) SetPortrait(line->sprite.Get());
    txtChat->SetText(line->contents);
    txtChat->TypeOut(float(CountCodePoints(line->contents)) / revealSeconds);
    co_await Seconds{revealSeconds};
    co_await WaitForTouch();

    for (const ScreenLink& link : line->showPopupNames) OpenScreen(link);
    if (line->clearAchID != 0) {
      ReportProgress(line->clearAchID);
    } else if (!line->clearAchTag.empty()) {
      ReportProgress(line->clearAchTag);
    }
  }
};
REGISTER(Popup_Dialog)
