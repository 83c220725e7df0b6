// A moment to be proud of, told like a victory. Links: "Popup_ProudMoment:RANK" after a promotion,
// "Popup_ProudMoment:MASTERY:ITEMID" when all weapons of a grade are at their highest level, "Popup_ProudMoment:MAPID"
// for a place that has opened.
#include "core/Parse.h"
#include "data/ResourceItem.h"
#include "data/ResourceMap.h"
#include "engine/elements/Image.h"
#include "engine/elements/Label.h"
#include "features/progression/Celebration.h"
#include "features/progression/missions/MissionRules.h"
#include "net/messages/players.pb.h"
#include "shell/player/MyPlayer.h"
#include "ui/GlobalData.h"

// The link picks one of three views and fills it at once, while the sound and the fading wait for
// Celebrate, which the base class calls when this popup has its turn. Rank and mastery share
// `goRank` with its picture and grade, and a place has `goPlace`.
class Popup_ProudMoment : public Celebration {
  FIELDS(Celebration, goRank, goPlace, imgRank, imgScene, txtGrade, txtHeading, txtName, txtDesc)
 public:
  void InitializeUsingToken(const std::vector<std::string>& tokens) override;

 private:
  void Celebrate() override;
  void ShowRank();
  void ShowMastery(const ResourceItem& mastery);
  void ShowPlace(const ResourceMap& map);

  Ref<Node> goRank, goPlace;
  Ref<Image> imgRank, imgScene;
  Ref<Label> txtGrade, txtHeading, txtName, txtDesc;
};
REGISTER(Popup_ProudMoment)

void Popup_ProudMoment::InitializeUsingToken(const std::vector<std::string>& tokens) {
  const std::string what = Utility::GetSafe(tokens, 0);
  // The first token is tried as a map ID. A word such as "RANK" is no number and becomes 0, which
  // must not be the ID of a map.
  const ResourceMap* map = ResourceMap::Get(Utility::TryParse<int>(what).value_or(0));
  const ResourceItem* mastery =
      what == "MASTERY" ? ResourceItem::Get(Utility::TryParse<int>(Utility::GetSafe(tokens, 1)).value_or(0)) : nullptr;
  // A link that names no known map, weapon row or "RANK" closes the popup before any view is
  // filled.
  if (!map && !mastery && what != "RANK") return Hide();
  goRank->SetActive(!map);
  goPlace->SetActive(map);
  // After the check above, what is neither a map nor a mastery can only be "RANK".
  map ? ShowPlace(*map) : mastery ? ShowMastery(*mastery) : ShowRank();
}

void Popup_ProudMoment::Celebrate() {
  constexpr float seconds = 4, fade = 0.4f;
  PlayFX("world_open");
  // The popup stays for 4 seconds, fades for 0.4 and hides after about 4.4 in all.
  FadeTo(node, 0, fade).SetDelay(seconds).Then([this] { Hide(); });
}

void Popup_ProudMoment::ShowRank() {
  // A player whose mission grade is still 0 is shown as grade 1, so picture, number and name have
  // a grade to go by.
  const int grade = std::max(MyPlayer::Get()->Public().mission_grade(), 1);
  imgRank->SetPicture(GlobalData::Get().GetRarorevGradeSprite(grade));
  txtGrade->SetText(std::to_string(grade));
  txtHeading->SetText("Popup_ProudMoment_Rank");
  txtName->SetText(GetMissionGradeName(grade));
  txtDesc->SetText("Popup_ProudMoment_Rank_Desc");
}

void Popup_ProudMoment::ShowMastery(const ResourceItem& mastery) {
  imgRank->SetPicture(mastery.sprite.Get());
  // Emptied because the label belongs to the view shared with ShowRank, and a mastery has no grade
  // number to show there.
  txtGrade->SetText("");
  txtHeading->SetText("Popup_ProudMoment_Mastery");
  txtName->SetText(mastery.name);
  txtDesc->SetText("Popup_ProudMoment_Mastery_Desc");
}

void Popup_ProudMoment::ShowPlace(const ResourceMap& map) {
  imgScene->SetPicture(map.spriteBar.Get());
  txtHeading->SetText("Popup_ProudMoment_Place");
  txtName->SetText(map.GetName());
  txtDesc->SetText("Popup_ProudMoment_Place_Desc");
}
