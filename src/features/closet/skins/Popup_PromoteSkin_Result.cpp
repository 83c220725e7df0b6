#include "core/NumberTexts.h"
#include "engine/figures/Clips.h"
#include "engine/figures/Particles.h"
#include "features/closet/ClosetParts.h"
#include "features/closet/skins/PromotionResult.h"
#include "items/cells/Cell_Skin.h"
#include "net/messages/items.pb.h"
#include "shell/items/ItemTexts.h"

class Popup_PromoteSkin_Result : public UIPopup {
  FIELDS(UIPopup, animator, goFlash, goLight, figureCurrent, figureNext, fxInnerPulse, fxOuterPulse, fxExplode,
         panelName, txtName, objStars, panelStats, goStat, btOk)
 public:
  void Initialize(const network::TItem& before, const network::TItem& after);
  void Started() override;

 private:
  static void PopUp(Node& part, float seconds = 0.3f);
  Routine Play();
  Routine Transform();
  Routine ShowStat(SkinStat stat);

  Ref<Clips> animator;
  Ref<Node> goFlash, goLight, panelName, panelStats, goStat;
  Ref<UnitFigure> figureCurrent, figureNext;
  Ref<Particles> fxInnerPulse, fxOuterPulse, fxExplode;
  Ref<Label> txtName;
  Ref<StarRow> objStars;
  Ref<AnimatedButton> btOk;

  const ResourceItem* resNext = nullptr;
  std::vector<SkinStat> stats, nextStats;
};
REGISTER(Popup_PromoteSkin_Result)

void ShowPromotion(const ItemPtr& before, const ItemPtr& after) {
  GameManager::Get().ShowPopup<Popup_PromoteSkin_Result>()->Initialize(*before, *after);
}

void Popup_PromoteSkin_Result::Initialize(const network::TItem& before, const network::TItem& after) {
  resNext = GetData(after);
  stats = Utility::GetSkinStats(before);
  nextStats = Utility::GetSkinStats(after);
  figureCurrent->Show(GetData(before));
  txtName->SetText(GetNameByGrade(*resNext));
  objStars->Show(resNext->tier);
}

void Popup_PromoteSkin_Result::Started() {
  if (!resNext) return Hide();
  UIPopup::Started();
  Run(Play());
}

void Popup_PromoteSkin_Result::PopUp(Node& part, float seconds) {
  part.SetActive(true);
  part.SetScale(0);
  ScaleTo(&part, 1, seconds).SetEase(Ease::OutBack);
}

Routine Popup_PromoteSkin_Result::Play() {
  co_await Transform();
  PopUp(*panelName);
  co_await Seconds(0.3);
  PopUp(*panelStats);
  co_await Seconds(0.15);
  for (const SkinStat& stat : nextStats) co_await ShowStat(stat);
  co_await Seconds(0.3);
  PopUp(*btOk->node);
}

Routine Popup_PromoteSkin_Result::Transform() {
  co_await Seconds(0.3);
  Animate(this, 0, 1, 0.5f, [this](float white) { figureCurrent->avatar->dark = {white, white, white}; });
  fxInnerPulse->Play();
  PlayFX("promote_pet");
  co_await Seconds(0.5);
  figureCurrent->avatar->speed = 0;
  co_await Seconds(0.5);
  animator->Play("Promote");
  fxOuterPulse->Play();
  co_await Seconds(1);
  co_await FadeTo(goFlash.Get(), 1, 0.3f);

  FadeTo(goFlash.Get(), 0, 0.5f);
  fxInnerPulse->Stop();
  fxOuterPulse->Stop();
  fxExplode->Play();
  figureCurrent->node->SetActive(false);
  goLight->SetActive(true);
  PopUp(*figureNext->node, 0.5f);
  figureNext->Show(resNext);
  co_await Seconds(0.5);
  if (figureNext->avatar->Play(0, "Attack1")) figureNext->avatar->Queue(0, "Idle", true);
  co_await Seconds(0.3);
}

// What a stat has gained counts up, as a share of its new value.
Routine Popup_PromoteSkin_Result::ShowStat(SkinStat stat) {
  constexpr size_t mostBelowEachOther = 7;  // of more, the newest stands on top
  Node* row = goStat->Clone();
  if (nextStats.size() > mostBelowEachOther) row->SetSiblingIndex(0);
  ShowSkinLine(*row, {stat.isSubOption ? 0 : SkinLine::own, L(std::string(NameOf(stat.stat))),
                      Utility::ToStatString(stat.stat, stat.value)});
  PopUp(*row, 0.2f);
  PlayFX("tab");
  if (!stat.isSubOption) {
    co_await Seconds(0.2);
    Ref<Label> change = row->Find<Label>("Change");
    auto old = std::ranges::find_if(stats, [&](auto& one) { return !one.isSubOption && one.stat == stat.stat; });
    if (old == stats.end()) {
      change->SetText("Popup_PromoteSkin_New");
      ScaleTo(change->node, 1, 0.2f).From({3, 3});
    } else {
      Animate(this, 0, Utility::RoundDown(stat.value - old->value, 2) / stat.value * 100, 0.2f,
              [change](float percent) { change->SetText(Utility::SFormat("▲{0:F1}%", percent)); });
    }
  }
  co_await Seconds(0.5);
}
