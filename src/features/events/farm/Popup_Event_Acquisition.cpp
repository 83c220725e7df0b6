#include "features/events/farm/Acquisition.h"
#include "features/events/parts/Parts.h"
#include "net/messages/items.pb.h"
#include "net/records/Parameters.h"
#include "shell/items/ItemTexts.h"

class Popup_Event_Acquisition : public UIPopup {
  FIELDS(UIPopup, card, minSizeRatio, masterPieceRatio, sliderMoveDuration)
  ACTIONS(OnClickPopup)

 public:
  void Initialize(const ItemPtr& item, const AddItems& sizes, int rank) {
    const ResourceItem* kind = item ? GetData(*item) : nullptr;
    resEvent = kind ? GetEventItem(*kind) : nullptr;
    if (!resEvent) return Hide();
    const bool isMasterpiece = LastSize(*item) >= kind->sizeThreshold;
    isFirst = MyPlayer::Get()->GetItemCount(kind->id) <= 1;
    card->Show(*kind, isMasterpiece, GetEventPointItem(*resEvent),
               GetDescByKey(*resEvent, isFirst ? "Event_Acquisition_TouchToWiki" : "Event_Acquisition_TouchToClose"));
    card->ShowRank(L("Ranking"), GetRankText(rank));
    const float share = GetShareOfBand(sizes, kind->id, LastSize(*item));
    Run(Reveal(
        LastSize(*item), isMasterpiece,
        isMasterpiece ? std::lerp(masterPieceRatio, 1.0f, share) : std::lerp(minSizeRatio, masterPieceRatio, share)));
  }

  void Refresh() override {
    if (!resEvent) Hide();
  }

 private:
  Routine Reveal(int size, bool isMasterpiece, float barEnd) {
    co_await Seconds(0.4);  // the card comes in
    co_await card->RunUp(size, barEnd, sliderMoveDuration, isMasterpiece);
    co_await card->ShowRewards(isMasterpiece);
    cancelable = true;
  }

  void OnClickPopup() {
    if (!cancelable) return;
    OnCancel();
    if (isFirst) ShowAcquisitionWiki(resEvent->id);
  }

  float minSizeRatio = 0.2f, masterPieceRatio = 0.658f, sliderMoveDuration = 2;
  Ref<CatchCard> card;
  const ResourceItem* resEvent = nullptr;
  bool isFirst = false;
};
REGISTER(Popup_Event_Acquisition)

void ShowAcquisition(const ItemPtr& item, const AddItems& sizes, int rank) {
  GameManager::Get().ShowPopup<Popup_Event_Acquisition>()->Initialize(item, sizes, rank);
}
