/*
 * Finishes records as they are read from a table; it checks the ID and sorts out the tags.
 */
#include "data/ResourceBase.h"

#include "core/Config.h"
#include "data/TableElement.h"
#include "data/XmlReaders.h"

bool ReadTableText(std::string_view text, Tag& value) {
  // Explicit <Tag> picks the template; a plain call would recurse here without end.
  if (!ReadTableText<Tag>(text, value)) value = Tag::UNKNOWN;
  return true;
}

ResourceBase::ResourceBase(ResourceType type) : resourceType(type) {
  if (auto* row = TableElement::Current()) GetAttributeInt(row->node, "ID");  // throws where it is no number
  // unique drops only neighbouring repeats, so sorting comes first.
  std::ranges::sort(tags);
  tags.erase(std::ranges::unique(tags).begin(), tags.end());
}

bool ResourceBase::IsInvalidDebugResource() const { return ContainsTag(Tag::DEV) && !Utility::IsDebugMode(); }
