// Figures on screens, and pets that genes put together.
#include "UnitTools.h"
#include "engine/stage/Stage.h"
#include "engine/template/Template.h"
#include "units/body/GearAttachment.h"
#include "units/body/SkeletonSlotUtility.h"
#include "units/body/UIPetRenderer.h"
#include "units/body/UnitFigure.h"

namespace {

class FigureTest : public UnitTest {
 protected:
  void SetUp() override {
    UnitTest::SetUp();
    LoadRows(
        {{"Units",
          "<Unit ID='1' Prefab='Player' Skin='cinder'/><Unit ID='2'/>"
          "<Unit ID='3' Prefab='Rozoz' UiScaleFactor='2' UiPositionOffset='0,10'/><Unit ID='4' Prefab='Swallow'/>"},
         {"Items", "<Item ID='3' Tags='NFT'/><Item ID='4'/><Item ID='9'/>"},
         {"Tomos", "<Tomo Type='Rozoz'/>"}});
  }
  static network::TItem Pet(int dataID, const std::string& genes = "") {
    network::TItem pet;
    pet.set_id(1);
    pet.set_data_id(dataID);
    pet.mutable_option()->mutable_pet_option()->set_genes(genes);
    return pet;
  }
};

TEST_F(FigureTest, ShowsAUnitWithItsSkinAndGearOrNobody) {
  auto* figure = Instantiate<UnitFigure>("UnitFigure", SceneCanvas());
  network::TItem gear = Pet(9);
  ASSERT_TRUE(figure->Show(ResourceUnit::Get(1), &gear));
  EXPECT_EQ(figure->avatar->skin, "cinder");
  EXPECT_EQ(figure->avatar->Playing(), "idle");
  auto* carried = figure->node->GetInChildren<GearAttachment>();
  EXPECT_TRUE(carried->IsActive());
  EXPECT_FALSE(figure->Show(ResourceUnit::Get(2), &gear));
  EXPECT_FALSE(figure->avatar->IsActive() || carried->IsActive());
}

TEST_F(FigureTest, AFigureThatBeginsAnewForgetsItsMotion) {
  auto* avatar = SceneCanvas()->Add("holder")->Add("avatar")->Add<SkeletonPlayer>();
  ASSERT_TRUE(Utility::SetUnitSkeletonUI(*avatar, ResourceUnit::Get(1), "run"));
  ASSERT_EQ(avatar->Playing(), "run");
  EXPECT_TRUE(Utility::Initialize(*avatar, ResourceUnit::Get(1)));
  EXPECT_EQ(avatar->Playing(), "idle");
}

TEST_F(FigureTest, APetStandsAsItsUnitAsksHoweverOftenItChanges) {
  auto* renderer = Instantiate<UIPetRenderer>("PetFigure", SceneCanvas());
  Node* root = renderer->node->Find("Root");
  for (int dataID : {3, 4, 3}) {
    network::TItem pet = Pet(dataID);
    renderer->Initialize(&pet);
    EXPECT_EQ(renderer->skeletonGraphic->body, dataID == 3 ? "rozoz" : "pip");
    EXPECT_EQ(std::pair(root->Scale().x, root->Position().y), dataID == 3 ? std::pair(2.f, 10.f) : std::pair(1.f, 0.f));
  }
  network::TItem placeholder = Pet(3);
  placeholder.set_id(0);
  renderer->Initialize(&placeholder);
  EXPECT_FALSE(renderer->skeletonGraphic->IsActive());
}

TEST_F(FigureTest, APetWithGenesFreezesInListsOnceItHasSettled) {
  auto* renderer = Instantiate<UIPetRenderer>("PetFigure", SceneCanvas());
  renderer->freeze = true;
  network::TItem pet = Pet(3, PetGenes::Make(TomoType::Rozoz, {2}).Record());
  renderer->Initialize(&pet);
  Pass(1.5f);
  EXPECT_EQ(renderer->skeletonGraphic->speed, 1);
  Pass(1);
  EXPECT_EQ(renderer->skeletonGraphic->speed, 0);
  SetScreen({720, 1280});
  Pass(0.1f);
  EXPECT_EQ(renderer->skeletonGraphic->speed, 1);
  Pass(2.5f);
  EXPECT_EQ(renderer->skeletonGraphic->speed, 0);
}

TEST_F(FigureTest, GenesChooseFormsAndColours) {
  auto* slots = FindTemplate("Rozoz")->Get<SkeletonSlotUtility>();
  const Skeleton& body = *FindSkeleton("rozoz");
  auto look = [&](const std::vector<int>& parts, std::string_view slot, TomoType kind = TomoType::Rozoz) {
    for (auto& one : slots->LooksOf(PetGenes::Make(kind, parts), body)) {
      if (one.slot == slot) return std::pair(one.picture ? one.picture->name : "", Color32(one.color).g);
    }
    return std::pair<std::string, uint8_t>("no such slot", 0);
  };
  using Look = std::pair<std::string, uint8_t>;
  EXPECT_EQ(look({2, 0, 0, 0, 0, 0, 0, 4}, "BodySlot1"), Look("rozoz-body-slot1-2", 0xF0));
  EXPECT_EQ(look({2, 0, 0, 0, 0, 0, 0, 4}, "BodySlot2"), Look("rozoz-body-slot2-2", 0x8E));
  EXPECT_EQ(look({2, 0, 0, 0, 0, 0, 0, 250}, "BodySlot1"), Look("rozoz-body-slot1-2", 0xD9));
  EXPECT_EQ(look({2, 0}, "TailSlot1").first, "");
  EXPECT_EQ(look({2, 99}, "TailSlot1").first, "");
  EXPECT_EQ(look({2}, "WingSlot2").first, "");
  EXPECT_EQ(look({2}, "WingSlot2", TomoType(77)).first, "rozoz-wing-slot2-1");
}

TEST_F(FigureTest, OnTheFieldGenesBeginWithTheFirstPart) {
  network::TUnit pet;
  pet.set_id(1);
  pet.set_type(MovableUnit::Type::PET);
  pet.set_data_id(3);
  pet.set_genes(std::string(1, '\2'));
  auto* slots = field->CreateUnit(pet, false)->unitSkin->node->GetInChildren<SkeletonSlotUtility>();
  ASSERT_TRUE(slots);
  const auto looks = slots->LooksOf({}, *FindSkeleton("rozoz"));
  ASSERT_TRUE(!looks.empty() && looks[0].picture);
  EXPECT_EQ(looks[0].picture->name, "rozoz-body-slot1-2");
}

}  // namespace
