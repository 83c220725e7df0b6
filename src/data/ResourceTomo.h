#pragma once
#include "data/ResourceBase.h"

ENUM(TomoType, UNKNOWN, Rozoz)
ENUM(TomoPartType, Body, Tail, Face, FaceDeco, EarDeco, Wing, Charm, BodyColor, TailColor, FaceColor, FaceDecoColor,
     EarDecoColor, WingColor, Unknown = -1)
ENUM(TomoTraitType, HOSTILITY, EMPATHY, PATIENCE, SWIFTNESS, SIZE, UNKNOWN = -1)

// A kind of companion. The genes of a pet say which of each part it has, counted from 1.
struct ResourceTomo : ResourceBase {
  using Type = TomoType;
  using PartType = TomoPartType;
  using TraitType = TomoTraitType;

  struct Part {
    struct Trait {
      FIELD_FROM("Key", TraitType, type, TraitType::UNKNOWN);
      ConditionValue<int> value;

      bool IsKnown() const { return type != TraitType::UNKNOWN; }
      bool IsFor(const Trait& other) const { return type == other.type; }
    };

    FIELD(PartType, slot, PartType::Unknown);
    FIELD(ConditionValue<SkillID>, skillDataID);
    std::vector<Trait> traits = ReadTraits();  // each <AddTrait Key="SIZE">, see LeveledValues.h

    bool Empty() const { return traits.empty(); }

   private:
    static std::vector<Trait> ReadTraits();
  };

  // The part that holds the colour of another; Unknown for one without.
  static PartType PartToColor(PartType part);
  static const ResourceTomo* Get(Type type);

  FIELD(Type, type);
  FIELD(Entries<&Part::slot>, parts);

  ResourceTomo() : ResourceBase(ResourceType::TOMO) {
    static int made = 0;
    id = ++made;
  }
};
