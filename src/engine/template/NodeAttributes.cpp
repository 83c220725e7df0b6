#include "engine/template/NodeAttributes.h"

#include "engine/object/Node.h"

namespace {

using Setter = bool (*)(Node&, std::string_view);

struct Attribute {
  std::string_view name;
  Setter set;
};

template <class T>
bool Read(std::string_view text, auto&& use) {
  T value;
  if (!ReadText(text, value)) return false;
  use(value);
  return true;
}

// "auto" or a number
bool ReadMeasure(std::string_view text, float& value) {
  if (text != "auto") return ReadText(text, value);
  value = Auto;
  return true;
}

constexpr std::pair<std::string_view, Vec2> points[] = {
    {"top left", {0, 1}},    {"top", {0.5f, 1}},       {"top right", {1, 1}},
    {"left", {0, 0.5f}},     {"center", {0.5f, 0.5f}}, {"right", {1, 0.5f}},
    {"bottom left", {0, 0}}, {"bottom", {0.5f, 0}},    {"bottom right", {1, 0}},
};

bool ReadPoint(std::string_view text, Vec2& point) {
  for (auto& [name, place] : points) {
    if (name == text) return point = place, true;
  }
  return ReadText(text, point);
}

// A point by name or as fractions, "fill", "fill top" (stretched along that edge) or four fractions.
bool SetAnchor(Node& node, std::string_view text) {
  Vec2 point;
  Rect span;
  if (text == "fill") {
    node.Stretch();
  } else if (text.starts_with("fill ") && ReadPoint(text.substr(5), point)) {
    bool isUpright = point.y == 0.5f;
    node.SetAnchors(isUpright ? Vec2{point.x, 0} : Vec2{0, point.y}, isUpright ? Vec2{point.x, 1} : Vec2{1, point.y});
    node.SetPivot(point);
  } else if (ReadPoint(text, point)) {
    node.SetAnchor(point);
    node.SetPivot(point);
  } else if (ReadText(text, span)) {
    node.SetAnchors({span.x, span.y}, {span.width, span.height});
  } else {
    return false;
  }
  return true;
}

template <auto change>
bool Share(Node& node, std::string_view text) {
  Node::Share share = node.LayoutShare();
  if (!change(share, text)) return false;
  node.SetLayoutShare(share);
  return true;
}

constexpr Attribute attributes[] = {
    {"name", [](Node& node, std::string_view text) { return ReadText(text, node.name); }},
    {"active",
     [](Node& node, std::string_view text) { return Read<bool>(text, [&](bool on) { node.SetActive(on); }); }},

    // where it stands
    {"anchor", SetAnchor},
    {"inset",
     [](Node& node, std::string_view text) {  // fills the parent but for these edges: left top right bottom
       return Read<Borders>(text, [&](Borders b) { node.Stretch(b.left, b.top, b.right, b.bottom); });
     }},
    {"pivot",
     [](Node& node, std::string_view text) {
       Vec2 point;
       if (!ReadPoint(text, point)) return false;
       node.SetPivot(point);
       return true;
     }},
    {"position",
     [](Node& node, std::string_view text) { return Read<Vec2>(text, [&](Vec2 to) { node.SetPosition(to); }); }},
    {"x", [](Node& node, std::string_view text) { return Read<float>(text, [&](float x) { node.SetX(x); }); }},
    {"y", [](Node& node, std::string_view text) { return Read<float>(text, [&](float y) { node.SetY(y); }); }},
    {"size", [](Node& node, std::string_view text) { return Read<Vec2>(text, [&](Vec2 to) { node.SetSize(to); }); }},
    {"width",
     [](Node& node, std::string_view text) {
       float width;
       if (!ReadMeasure(text, width)) return false;
       node.SetWidth(width);
       return true;
     }},
    {"height",
     [](Node& node, std::string_view text) {
       float height;
       if (!ReadMeasure(text, height)) return false;
       node.SetHeight(height);
       return true;
     }},
    {"scale", [](Node& node, std::string_view text) { return Read<Vec2>(text, [&](Vec2 to) { node.SetScale(to); }); }},
    {"rotation",
     [](Node& node, std::string_view text) { return Read<float>(text, [&](float to) { node.SetRotation(to); }); }},

    // in a parent that arranges its children
    {"grow", Share<[](Node::Share& share, std::string_view text) { return ReadText(text, share.grow); }>},
    {"growWidth", Share<[](Node::Share& share, std::string_view text) { return ReadText(text, share.grow.x); }>},
    {"growHeight", Share<[](Node::Share& share, std::string_view text) { return ReadText(text, share.grow.y); }>},
    {"minWidth", Share<[](Node::Share& share, std::string_view text) { return ReadText(text, share.min.x); }>},
    {"minHeight", Share<[](Node::Share& share, std::string_view text) { return ReadText(text, share.min.y); }>},
    {"floating", Share<[](Node::Share& share, std::string_view text) { return ReadText(text, share.ignored); }>},

    // how it shows
    {"opacity", [](Node& node, std::string_view text) { return ReadText(text, node.opacity); }},
    {"grey", [](Node& node, std::string_view text) { return ReadText(text, node.grey); }},
    {"interactable", [](Node& node, std::string_view text) { return ReadText(text, node.interactable); }},
    {"touchable", [](Node& node, std::string_view text) { return ReadText(text, node.touchable); }},
    {"layer", [](Node& node, std::string_view text) { return ReadText(text, node.layer); }},
    {"order", [](Node& node, std::string_view text) { return ReadText(text, node.order); }},
    {"group", [](Node& node, std::string_view text) { return ReadText(text, node.isGroup); }},
};

}  // namespace

AttributeResult SetNodeAttribute(Node& node, std::string_view name, std::string_view value) {
  for (const Attribute& attribute : attributes) {
    if (attribute.name == name) return attribute.set(node, value) ? AttributeResult::Done : AttributeResult::Unreadable;
  }
  return AttributeResult::Unknown;
}
