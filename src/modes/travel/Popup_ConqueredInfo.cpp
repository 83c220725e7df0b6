// What conquering a field is, and brings: "Popup_ConqueredInfo:MAP"
#include "data/Localizer.h"
#include "items/RewardRules.h"
#include "items/ValueTexts.h"
#include "items/cells/RewardRow.h"
#include "modes/LinkedMap.h"
#include "rules/Maps.h"
#include "shell/player/MyPlayer.h"
#include "shell/player/PlayState.h"
#include "ui/lists/GameObjectGenerator.h"

class Popup_ConqueredInfo : public UIPopup {
  FIELDS(UIPopup, imgScene, txtMap, lines, txtTopConquered, goConquering, txtConquering, goPrize, rewards)
 public:
  void InitializeUsingToken(const std::vector<std::string>& tokens) override { resMap = GetLinkedMap(tokens); }

  void Refresh() override {
    if (!resMap) return Hide();
    const MyPlayer& me = *MyPlayer::Get();
    const ResourceMap *top = GetCompletedTopConquer(me), *here = playState.map;
    imgScene->SetPicture(resMap->spriteBar.Get());
    txtMap->SetText(resMap->name);
    lines->Initialize(Localizer::Get().GetList("Popup_ConqueredInfo_Desc"),
                      [](const std::string& line, Label& label) { label.SetText(line); });
    txtTopConquered->SetText(top ? std::string(top->name) : L("Popup_ConqueredInfo_TopConquered_Empty"));
    goConquering->SetActive(here && here->conquerAchievementID > 0 &&
                            me.IsAchievementDoing(here->conquerAchievementID));
    if (here) txtConquering->SetText(here->name);
    ShowRewards(ResourceAchievement::Get(resMap->conquerAchievementID));
  }

 private:
  void ShowRewards(const ResourceAchievement* conquest) {
    goPrize->SetActive(conquest);
    if (!conquest) return;
    std::vector<Reward> all;
    for (auto [id, amount] : Utility::GetAddItems(std::vector<AddItem>(conquest->addItems), false)) {
      all.emplace_back(id, amount.max).countText = RangeText(amount.min, amount.max);
    }
    rewards->Show(all);
    rewards->ExplainInWords();
  }

  Ref<Image> imgScene;
  Ref<Label> txtMap, txtTopConquered, txtConquering;
  Ref<GameObjectGenerator> lines;
  Ref<Node> goConquering, goPrize;
  Ref<RewardRow> rewards;
  const ResourceMap* resMap = nullptr;
};
REGISTER(Popup_ConqueredInfo)
