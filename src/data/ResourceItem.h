#pragma once
#include "data/HUDContentsButtonGroup.h"
#include "data/ItemGrowth.h"
#include "data/ItemPrices.h"
#include "data/ItemType.h"
#include "data/ItemUses.h"
#include "data/ResourceBase.h"
#include "data/ResourceUnit.h"
#include "data/UnitEffects.h"

ENUM(ContentsPopupType, ROOT, RANKING, SHOP, GAME_PASS, ACHIEVEMENT, COLLECTION, CUSTOM1)
ENUM(GearType, UNKNOWN, BOW, SWORD, SPEAR)
ENUM(ItemCardType, PHYSICAL, DEBUFF, MAGIC, UNKNOWN)

// Everything that players can own, buy, use or unlock, pseudo items such as currencies and counters included.
struct ResourceItem : ResourceBase, ItemPrices, ItemGrowth, ItemUses {
  using Type = ItemType;
  using Rank = ItemRank;
  using CardType = ItemCardType;
  struct Screen {
    FIELD(ContentsPopupType, type);
    CONTENT(ScreenLink, name);
  };
  struct CategoryNumber {
    FIELD(ClientCategoryType, type);
    CONTENT(int, number);
  };

  static const ResourceItem* Get(int id);  // null for an id without a record

  // --- What it is
  FIELD(Type, type);
  FIELD(int, grade);
  FIELD(int, quality);  // of armour
  FIELD(int, tier);     // of a skin
  FIELD(int, order);
  FIELD(int, group);
  FIELD(int, subGroup);
  LOCALIZED(groupName);
  LOCALIZED(subGroupName);
  FIELD(int, chainID);
  FIELD(std::string, code);  // of a coupon, in capitals
  FIELD(std::string, colorCode);
  FIELD(bool, visible, true);  // in lists
  FIELD(bool, wiki);
  FIELD(bool, testable);
  const bool isSpecial = ContainsTag(Tag::SPECIAL);
  FIELD(int, maxCount, -1);  // that one player can have; -1 for any number
  FIELD(int, size);
  FIELD(int, inventoryIndex, 1);  // the tab of the bag, 0 to 4
  FIELD(bool, showGotItems, true);
  // What they mean depends on the type.
  FIELD(ConditionValue<float>, param1);
  FIELD(ConditionValue<float>, param2);
  FIELD(ConditionValue<float>, param3);
  FIELD(ConditionValue<float>, param4);
  FIELD(UnitID, unitID, id);     // the body that is shown for it
  FIELD(UnitID, unitIDDefault);  // the same in collections

  // --- Words
  LOCALIZED(shortName, name);
  LOCALIZED(shortDesc, desc);
  LOCALIZED(replaceDesc);  // of a skill that takes another's place
  LOCALIZED(title);
  LOCALIZED(subTitle);
  std::string rankEXPDesc = type == Type::TIER ? ReadLocalized("rankEXPDesc", "")  // others have it in one language
                                               : ReadField<std::string>("rankEXPDesc", "std::string", "");
  FIELD(List<DescGroup>, descGroups);

  // --- Pictures and templates
  FIELD(SpritePath, sprite, WithID("item_"));
  FIELD(float, spriteScale, 1);
  FIELD(SpritePath, sprite2);
  FIELD(SpritePath, spriteDetail);
  FIELD(SpritePath, spriteGrade);
  FIELD(SpritePath, spritePortrait, GivenSprite());
  FIELD(SpritePath, spriteThumb, GivenSprite());
  FIELD(SpritePath, spriteSale);
  FIELD(SpritePath, spriteAni1);
  FIELD(SpritePath, spriteAni2);
  FIELD(SpritePath, spriteIcon);
  FIELD_FROM("SpriteGroup", Entries<&SpriteGroup::key>, spriteGroupByKey);
  FIELD(TemplatePath, prefab, WithID("item_"));
  FIELD(TemplatePath, uiPrefab);
  FIELD(TemplatePath, effectPrefab);
  FIELD(TemplatePath, dropItemPrefab);
  FIELD(UnitSkinPosition, targetPosition);  // that a skin dresses
  FIELD(Vec2, gearSpineOffset, 0.34f, 0.24f);
  FIELD(float, gearSpineRotation);
  FIELD(float, gearSpineScale, 1);
  FIELD(GearType, gearType);
  FIELD(int, gearEffectLevel);  // from which the gear glows

  // --- Screens
  FIELD(std::string, BGM);
  FIELD_FROM("PopupName", Entries<&Screen::type>, popupNamesByType);
  FIELD_FROM("LayoutGroup", Entries<&LayoutGroupParams::key>, layoutGroupByKey);
  FIELD_FROM("HUDContentsButtonGroup", Entries<&HUDContentsButtonGroup::key>, HUDContentsButtonGroups);
  FIELD(List<ClientCategory>, clientCategoryGroups);
  FIELD_FROM("ClientCategory", Entries<&CategoryNumber::type>, category);

  // --- What it holds and is made of
  FIELD(AddItems, addItems);
  FIELD(List<AddItemGroup>, addItemGroups);
  FIELD(List<AddItemGroup>, spawnAddItemGroups);
  FIELD(List<AddItemGroup>, decomposeAddItemGroups);
  FIELD(List<AddItemGroup>, mailDecomposeAddItemGroups);
  FIELD(List<MaterialItem>, materialItems);

  const ResourceUnit* Unit() const { return ResourceUnit::Get(unitID); }  // null when there is none
  // Of several the last one; null when there is none
  const DescGroup* DescGroupByLevel(int level) const;
  const DescGroup* DescGroupByKey(std::string_view key) const;  // whatever its case
  const AddItemGroup* AddItemGroupsByID(int id) const;
  const MaterialItem* MainMaterialItem() const;  // the last primary one, else the first
  std::vector<ItemID> AwakenMaterialIDs(int step) const;
  const std::string& PopupName(ContentsPopupType type = ContentsPopupType::ROOT) const;  // "" for none

  ResourceItem();
};
