/*
 * Looks up the item row named by the popup's token and builds name, description and icon from that
 * row's element tag.
 */
#include "core/Parse.h"
#include "data/ResourceItem.h"
#include "engine/elements/Image.h"
#include "engine/elements/Label.h"
#include "ui/GlobalData.h"
#include "ui/UIPopup.h"
#include "ui/texts/GameTexts.h"

// Explains the element of a weapon: "Popup_ElementInfo:DATAID".
class Popup_ElementInfo : public UIPopup {
  FIELDS(UIPopup, txtName, txtDesc, imgIcon)
 public:
  void InitializeUsingToken(const std::vector<std::string>& tokens) override {
    // A missing or unreadable id is looked up as 0, and an id without a row closes the popup
    // before anything is filled in.
    const ResourceItem* weapon = ResourceItem::Get(tokens.empty() ? 0 : Utility::TryParse<int>(tokens[0]).value_or(0));
    if (!weapon) return Hide();
    const Tag element = Utility::GetElementTag(*weapon);
    txtName->SetText(L(NameOf(element)));
    txtDesc->SetText(L(std::string(NameOf(element)) + "_DESC"));
    imgIcon->SetPicture(GlobalData::Get().GetElementSprite(element));
  }

 private:
  Ref<Label> txtName, txtDesc;
  Ref<Image> imgIcon;
};
REGISTER(Popup_ElementInfo)
