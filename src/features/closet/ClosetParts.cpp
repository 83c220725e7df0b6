#include "features/closet/ClosetParts.h"

#include "core/Parse.h"
#include "engine/controls/CustomDropdown.h"
#include "engine/input/ScreenChange.h"
#include "net/messages/items/using.pb.h"
#include "net/messages/players.pb.h"
#include "shell/scenes/Connections.h"
#include "ui/GlobalData.h"
#include "ui/Nodes.h"
#include "world/Room.h"

REGISTER(SkinStage)

std::string ClosetPage::ToGotText(int got, int all) {
  if (all == 0) return "";
  return L("Popup_Closet_Character_Got", Utility::SFormat("{0:##0%} ({1}/{2})", float(got) / float(all), got, all));
}

void SkinStage::Show(const ResourceItem& skin, const std::vector<SkinLine>& lines, std::function<void(int)> reroll) {
  imgGrade->SetPicture(GlobalData::Get().GetGradeBar(skin.grade));
  txtGrade->SetText(L(Utility::SFormat("Grade_{0}", skin.grade)));
  txtName->SetText(skin.name);
  objStars->SetMarks(skin.tier);
  ShowSkinLines(*goStat, lines, std::move(reroll));
  for (auto [row, index] : Utility::GetRecycleChildren(goStat.Get(), int(lines.size()))) {
    const SkinLine& line = lines[size_t(index)];
    row->Find<Label>("Value")->SetText(InColorOf(line, line.value));  // here the whole line has its colour
  }
}

void ShowSkinLine(Node& row, const SkinLine& line) {
  row.Find<Label>("Key")->SetText(InColorOf(line, line.name));
  row.Find<Label>("Value")->SetLiteralText(line.value);
  row.Find<Label>("Change")->SetLiteralText(line.change);
}

void ShowSkinLines(Node& sample, const std::vector<SkinLine>& lines, std::function<void(int)> reroll) {
  for (size_t i = 0; Node * row : Utility::GetRecycleChildren(&sample, int(lines.size()))) {
    const SkinLine& line = lines[i++];
    ShowSkinLine(*row, line);
    auto button = row->Find<AnimatedButton>("Reroll");
    button->node->SetActive(reroll && line.option >= 0);
    button->SetOnClick(&*button, [reroll, option = line.option] { reroll(option); });
  }
}

int OfferGrades(CustomDropdown& dropdown, const std::vector<int>& grades) {
  std::vector<CustomDropdown::Option> options{{L("Popup_Closet_ALL")}};
  for (int grade : grades) options.push_back({L(Utility::SFormat("Grade_{0}", grade))});
  if (!dropdown.IsOpen()) dropdown.SetOptions(std::move(options));
  return Utility::GetSafe(grades, dropdown.Value() - 1, 0);
}

void RequestLook(Component* asker, int dataID, bool isPutOn, AskOptions options) {
  const ItemPtr& look = MyPlayer::Get()->GetItemByDataID(dataID);
  if (!look) return;
  network::UseCashItem request;
  request.set_item_id(look->id());
  request.set_param1(isPutOn);
  request.set_param2(0);
  request.set_target_item_id(0);
  options.outlives = true;
  auto changed = [button = Ref(asker->node->Find("Equip"))](auto&) {
    auto turned = [button](bool) { MeansAnother(button); };  // it does the opposite now
    Connections::Get().LoginEdgeServer({nullptr, turned}, {.showLoading = true});
  };
  Ask(asker, request, changed, std::move(options));
}

const ResourceItem* RowOfLink(const std::vector<std::string>& tokens, ItemType type) {
  const ResourceItem* row = ResourceItem::Get(Utility::TryParse<int>(Utility::GetSafe(tokens, 0)).value_or(0));
  return row && row->type == type ? row : nullptr;
}

const network::TPlayerPublic& GetShownPlayer() {
  return Room::Get() ? Room::Get()->MyTRoomPlayer().public_() : MyPlayer::Get()->Public();
}
