/*
 * Turns XML descriptions into trees of nodes, keeps each tree and hands out clones of it. Load
 * looks into the caches, finds the file and lets a Reader build the tree; the Reader calls Load
 * again for frames and parts, so one request can read several files. Nodes and plain values are
 * set in document order, while references, events, lists and field tags are queued until the
 * elements exist; exposed settings and binding by name come last. Apart from broken XML, a problem
 * does not stop the reading: it is noted in the File and logged once.
 */
#include "engine/template/Template.h"

#include <fmt/format.h>

#include <algorithm>
#include <filesystem>
#include <functional>
#include <map>
#include <pugixml.hpp>
#include <set>

#include "engine/base/Log.h"
#include "engine/draw/Renderer.h"
#include "engine/files/Content.h"
#include "engine/stage/Drawable.h"
#include "engine/template/Binding.h"
#include "engine/template/NodeAttributes.h"

namespace {

// Where a name without a folder is looked for.
constexpr std::string_view folders[] = {"screens", "cells", "kit", "units", "fx", "maps", "maps/parts"};

// A file can offer settings of its inner nodes as attributes of its own: exposes="title=Heading/Title.text".
struct Exposed {
  Node* owner;  // the file's root
  std::string name;
  // Where the setting ends up. Expose follows a chain of exposed names to its end, so a single
  // look-up is enough when the attribute is set.
  Node* node;
  std::string attribute;
};

// One file as far as it has been read. A ready File can still have a null root, namely when its
// XML is broken or when it is a frame asked for without a class, so callers check both the File
// and its root.
struct File {
  Node* root = nullptr;
  Node* slot = nullptr;
  Scope scope;
  std::vector<Exposed> exposed;  // by it and by the parts in it
  std::vector<std::string> problems;
  bool isReady = false;
};

// Never freed, so no destructor runs at exit. A map also keeps its entries in place: the File& in
// Load and in the Reader stays valid while nested calls add more files.
auto& files = *new std::map<std::string, File, std::less<>>;
// Those whose root is <Derived>, read anew for each class that uses them.
auto& frames = *new std::map<std::pair<std::string, std::string>, File>;
auto& absent = *new std::set<std::string, std::less<>>;  // most are classes, asked for again and again

struct Source {
  std::string path;
  ContentReader read;  // empty when there is no such file
};

// A name with a slash is taken as a full path and looked for nowhere else. Other names go through
// the folders in order and the first hit wins, so a file in "screens" hides one of the same name
// in "kit".
Source SourceOf(std::string_view name) {
  if (name.find('/') != name.npos) {
    std::string path = fmt::format("{}.xml", name);
    return {path, FindContent(path)};
  }
  for (std::string_view folder : folders) {
    std::string path = fmt::format("{}/{}.xml", folder, name);
    if (ContentReader read = FindContent(path)) return {path, read};
  }
  return {};
}

const File* Load(std::string_view name, std::string_view derived = {});

bool IsCapital(char c) { return c >= 'A' && c <= 'Z'; }

class Reader {
 public:
  Reader(File& file, std::string path, std::string_view derived)
      : file(file), path(std::move(path)), derived(derived) {}

  // The steps depend on their order: the queued ones need all elements, and BindByName runs after
  // the references that the file sets itself. The queued steps hold handles into `document`, so
  // they have to run before it goes out of scope. Broken XML ends the reading early and leaves the
  // root null.
  void Read(const std::string& content) {
    // Kept beside the parsed document because Report counts line breaks in it.
    text = content;
    pugi::xml_document document;
    pugi::xml_parse_result result = document.load_buffer(text.data(), text.size());
    if (!result) return Report(size_t(result.offset), result.description());
    pugi::xml_node root = document.document_element();
    ReadRoot(root);
    // Set before the queue runs: a queued step that calls Later, such as a list of references,
    // then does its work at once instead of adding to a queue that is no longer read.
    isComplete = true;
    for (auto& connect : std::exchange(later, {})) connect();
    ReadExposed(root);
    std::vector<std::string> unbound;
    for (Component* component : own) BindByName(*component, file.scope, unbound);
    for (std::string& problem : unbound) Report(root, problem);
  }

 private:
  // What needs elements that may stand further down in the file waits until all are there.
  void Later(std::function<void()> connect) {
    if (isComplete) {
      connect();
    } else {
      later.push_back(std::move(connect));
    }
  }

  // --- nodes

  void ReadRoot(pugi::xml_node xml) {
    const std::string_view type = derived.empty() ? xml.name() : derived;
    if (pugi::xml_attribute use = xml.attribute("use")) {
      // The class is handed down even if this file is itself a frame, so a chain of frames is
      // built for the class at its end.
      const File* frame = Load(use.value(), type);
      if (frame && frame->root) {
        TakeCopy(*frame);
      } else {
        Report(xml, fmt::format("there is no file \"{}\"", use.value()));
      }
    }
    if (!file.root) {
      file.root = file.slot = Node::New("");
      file.scope.push_back(file.root);
    }
    // Set after the copy has been taken, so the root bears the name of this file and not that of
    // its frame.
    file.root->name = std::filesystem::path(path).stem().string();
    // The file that names a class binds its elements, those of its frames too.
    if (Component* component = type == "Node" ? nullptr : GetOrAddComponent(*file.root, type, xml)) {
      // GetOrAddComponent may have just put it in the list, so it is taken out first and cannot
      // stand there twice. A frame leaves it out, as the file that uses the frame does the
      // binding.
      std::erase(own, component);
      if (derived.empty()) own.push_back(component);
    }
    ReadAttributes(*file.root, xml);
    // The slot is picked once, before the children are read. A child marked as the slot therefore
    // takes the children of files that use this one, not its own later siblings.
    ReadChildren(*file.root, *file.slot, xml);
  }

  // What the frame's author could name, the file that uses it can name too.
  void TakeCopy(const File& frame) {
    // LastCopyOf leads from a node of the frame to its counterpart in this copy, so slot, scope
    // and exposed settings are carried over before the frame can be copied again.
    file.root = frame.root->Copy();
    file.slot = LastCopyOf(frame.slot);
    for (Node* node : frame.scope) file.scope.push_back(LastCopyOf(node));
    TakeExposed(frame);
  }

  void TakeExposed(const File& part) {
    for (const Exposed& one : part.exposed)
      file.exposed.push_back({LastCopyOf(one.owner), one.name, LastCopyOf(one.node), one.attribute});
  }

  void ReadChildren(Node& node, Node& slot, pugi::xml_node xml) {
    for (pugi::xml_node child : xml.children()) {
      if (child.type() != pugi::node_element) continue;
      if (std::string_view(child.name()) == "at") {
        // Changes start from the node itself and not from its slot, since their paths name
        // elements that the part or frame brought along. They are made at once and find just what
        // has been read so far.
        ReadChange(node, child);
      } else if (IsCapital(child.name()[0])) {
        ReadNode(slot, child);
      } else {
        Later([this, &node, child] { ReadFieldTag(node, child); });
      }
    }
  }

  void ReadChange(Node& root, pugi::xml_node xml) {
    Node* changed = NodeAt(root, xml.attribute("path").value());
    if (!changed) return Report(xml, fmt::format("there is no element at \"{}\"", xml.attribute("path").value()));
    ReadAttributes(*changed, xml);
    ReadChildren(*changed, *changed, xml);
  }

  void ReadNode(Node& parent, pugi::xml_node xml) {
    std::string_view tag = xml.name();
    // A file comes before a class of the same name. If the file has no root, or is being read
    // right now and so contains itself, the tag is tried as a class.
    if (const File* part = Load(tag); part && part->root) {
      Node* node = part->root->Copy();
      Node* slot = LastCopyOf(part->slot);
      TakeExposed(*part);
      node->SetParent(&parent);
      // Only the root of a part gets into the scope. Its inner nodes need a path that leads
      // through it, unlike those of a frame, whose scope TakeCopy takes over.
      file.scope.push_back(node);
      ReadAttributes(*node, xml);
      ReadChildren(*node, *slot, xml);
    } else {
      Node* node = parent.Add(tag);
      file.scope.push_back(node);
      if (tag != "Node") AddComponent(*node, tag, xml);
      ReadAttributes(*node, xml);
      ReadChildren(*node, *node, xml);
    }
  }

  Component* GetOrAddComponent(Node& node, std::string_view type, pugi::xml_node xml) {
    auto components = node.Components();
    auto found = std::ranges::find(components, type, [](Component* one) { return std::string_view(one->TypeName()); });
    return found == components.end() ? AddComponent(node, type, xml) : *found;
  }

  Component* AddComponent(Node& node, std::string_view type, pugi::xml_node xml) {
    const ComponentType* known = ComponentType::Find(type);
    // Noted in `own`, so that Read binds its fields by name at the end. The components inside a
    // part are not in this list; they were bound when the part's own file was read.
    if (known) return own.emplace_back(node.Add(*known));
    Report(xml, fmt::format("there is neither a file nor a class called \"{}\"", type));
    return nullptr;
  }

  // A path from the root, or from an element that stands anywhere in the file.
  Node* Target(std::string_view path) const {
    // The whole path is tried from the root first. Otherwise its first step is looked up among the
    // names in the scope: "Row/Button" finds the first element called Row and goes on from there
    // with "Button".
    if (Node* node = NodeAt(*file.root, path)) return node;
    size_t slash = std::min(path.find('/'), path.size());
    auto first = std::ranges::find(file.scope, path.substr(0, slash), &Node::name);
    if (first == file.scope.end()) return nullptr;
    return slash == path.size() ? *first : NodeAt(**first, path.substr(slash + 1));
  }

  // --- attributes

  void ReadAttributes(Node& node, pugi::xml_node xml) {
    for (pugi::xml_attribute attribute : xml.attributes()) {
      std::string_view name = attribute.name(), value = attribute.value();
      if (name == "use" || name == "path" || name == "exposes") continue;
      if (name == "slot") {
        file.slot = &node;
      } else if (const Exposed* inner = FindExposed(node, name)) {
        SetAttribute(*inner->node, inner->attribute, value, xml);
      } else {
        SetAttribute(node, name, value, xml);
      }
    }
  }

  Exposed* FindExposed(const Node& owner, std::string_view name) const {
    auto isIt = [&](const Exposed& one) { return one.owner == &owner && one.name == name; };
    auto found = std::ranges::find_if(file.exposed, isIt);
    return found == file.exposed.end() ? nullptr : &*found;
  }

  void SetAttribute(Node& node, std::string_view name, std::string_view value, pugi::xml_node xml) {
    if (IsCapital(name[0])) return SetOnComponent(node, name, value, xml);
    // Where the node's class has a measure of its own, as particles and ribbons do, that one is meant.
    bool isMeasure = name == "size" || name == "width";
    if (isMeasure && !node.Components().empty() && SetField(*node.Components()[0], name, value, xml)) return;
    // A value that can't be read ends the search here. Just an unknown name is passed on to the
    // components, of which the first with such a field takes it.
    switch (SetNodeAttribute(node, name, value)) {
      case AttributeResult::Done:
        return;
      case AttributeResult::Unreadable:
        return Report(xml, fmt::format("{}=\"{}\" can't be read", name, value));
      case AttributeResult::Unknown:
        break;
    }
    for (Component* component : node.Components()) {
      if (SetField(*component, name, value, xml)) return;
    }
    ReportAttribute(xml, name);
  }

  // Countdown.period="3", or Countdown="" for a component that needs no settings
  void SetOnComponent(Node& node, std::string_view name, std::string_view value, pugi::xml_node xml) {
    // "Countdown.period" has its dot at 9, which gives the class "Countdown" and the field
    // "period". Without a dot the whole name is the class, and adding the component is all that
    // happens.
    size_t dot = name.find('.');
    Component* component = GetOrAddComponent(node, name.substr(0, dot), xml);
    if (!component || dot == name.npos) return;
    if (!SetField(*component, name.substr(dot + 1), value, xml)) ReportAttribute(xml, name);
  }

  // True means that the field exists, even if its value was bad: SetValue reports that itself, and
  // the callers report just the missing field.
  bool SetField(Component& component, std::string_view name, std::string_view value, pugi::xml_node xml) {
    const ComponentType::Field* field = component.Type().FindField(name);
    if (field) SetValue(*component.node, field->In(component), *field->type, value, xml);
    return field;
  }

  void SetValue(Node& node, void* field, const FieldType& type, std::string_view value, pugi::xml_node xml) {
    switch (type.kind) {
      case FieldType::Kind::Value:
        if (!type.Read(field, value)) Report(xml, fmt::format("\"{}\" can't be read", value));
        // Types are compared by address. The name has been read by now, so a missing picture is an
        // additional report; an empty value is allowed and means no look-up.
        if (&type == &FieldTypeOf<const Picture*>() && !value.empty() && !HasPicture(value))
          Report(xml, fmt::format("there is no picture \"{}\"", value));
        break;
      case FieldType::Kind::Reference:
        Later([this, field, &type, path = std::string(value), xml] {
          Node* target = Target(path);
          if (!target || !type.Bind(field, *target))
            Report(xml, fmt::format("there is no fitting element at \"{}\"", path));
        });
        break;
      case FieldType::Kind::Event:
        // The action is bound from the node on which the attribute stands, not from the
        // component's class or the root.
        Later([this, &node, field, &type, action = std::string(value), xml] {
          if (!type.Read(field, action) || !type.Bind(field, node))
            Report(xml, fmt::format("nobody here has the action \"{}\"", action));
        });
        break;
      case FieldType::Kind::List:  // entries separated by blanks
        // Waits even for plain entries, so that each one is set and bound before the next is
        // added. No queued step then keeps a pointer into a list that is still growing.
        Later([this, &node, field, &type, entries = std::string(value), xml] {
          std::string_view rest = entries;
          while (!rest.empty()) {
            size_t end = std::min(rest.find(' '), rest.size());
            SetValue(node, type.AddEntry(field), *type.Entry(), rest.substr(0, end), xml);
            rest.remove_prefix(std::min(end + 1, rest.size()));
          }
        });
        break;
      case FieldType::Kind::Record:
        Report(xml, "a record needs a tag of its own");
        break;
    }
  }

  // --- tags of fields: <rewards amount="3"/>

  void ReadFieldTag(Node& node, pugi::xml_node xml) {
    for (Component* component : node.Components()) {
      const ComponentType::Field* field = component->Type().FindField(xml.name());
      if (field) return ReadEntry(node, field->In(*component), *field->type, xml);
    }
    Report(xml, fmt::format("there is no field \"{}\"", xml.name()));
  }

  void ReadEntry(Node& node, void* field, const FieldType& type, pugi::xml_node xml) {
    // For <rewards amount="3"/> this adds an entry to the list and calls itself with it. If the
    // entry is a record, its field "amount" is then looked up and set to 3. Each such tag adds one
    // more entry.
    if (type.kind == FieldType::Kind::List) return ReadEntry(node, type.AddEntry(field), *type.Entry(), xml);
    if (type.kind != FieldType::Kind::Record) return SetValue(node, field, type, xml.attribute("value").value(), xml);
    // Fields of a record can only be visited, not asked for by name, so this goes through them and
    // remembers the place and type of the one that fits.
    struct Finder final : FieldVisitor {
      std::string_view name;
      void* place = nullptr;
      const FieldType* type = nullptr;
      void Field(const char* one, void* field, const FieldType& its) override {
        if (one == name) place = field, type = &its;
      }
    };
    auto visit = [&](std::string_view name, auto&& use) {
      Finder finder;
      finder.name = name;
      type.VisitRecord(field, finder);
      if (!finder.place) return ReportAttribute(xml, name);
      use(finder.place, *finder.type);
    };
    for (pugi::xml_attribute one : xml.attributes()) {
      visit(one.name(), [&](void* place, const FieldType& its) { SetValue(node, place, its, one.value(), xml); });
    }
    for (pugi::xml_node one : xml.children()) {
      if (one.type() != pugi::node_element) continue;
      visit(one.name(), [&](void* place, const FieldType& its) { ReadEntry(node, place, its, one); });
    }
  }

  // --- settings of inner nodes that the file offers: exposes="title=Heading/Title.text icon=Icon.picture"

  void ReadExposed(pugi::xml_node xml) {
    std::string_view rest = xml.attribute("exposes").value();
    while (!rest.empty()) {
      size_t end = std::min(rest.find(' '), rest.size());
      std::string_view one = rest.substr(0, end);
      rest.remove_prefix(std::min(end + 1, rest.size()));
      // In "title=Heading/Title.text" the equals sign is at 5 and the last dot at 19, so the path
      // is the 13 characters "Heading/Title" and the attribute is "text". Entries without either
      // sign, or with the dot first, are reported; extra blanks are skipped.
      size_t equals = one.find('='), dot = one.rfind('.');
      Node* node =
          equals < dot && dot != one.npos ? NodeAt(*file.root, one.substr(equals + 1, dot - equals - 1)) : nullptr;
      if (node) {
        Expose(std::string(one.substr(0, equals)), node, std::string(one.substr(dot + 1)));
      } else if (!one.empty()) {
        Report(xml, fmt::format("\"{}\" exposes nothing", one));
      }
    }
  }

  void Expose(std::string name, Node* node, std::string attribute) {
    // If Heading exposes title=Title.text and this file says caption=Heading.title, the entry
    // becomes Title and "text", not Heading and "title".
    if (const Exposed* inner = FindExposed(*node, attribute)) node = inner->node, attribute = inner->attribute;
    Exposed* frames = FindExposed(*file.root, name);
    // A name that the frame exposes too is replaced, so FindExposed does not come upon the frame's
    // entry first.
    Exposed& exposed = frames ? *frames : file.exposed.emplace_back();
    exposed = {file.root, std::move(name), node, std::move(attribute)};
  }

  // --- problems

  void ReportAttribute(pugi::xml_node xml, std::string_view name) {
    Report(xml, fmt::format("<{}> has no attribute \"{}\"", xml.name(), name));
  }
  void Report(pugi::xml_node xml, std::string_view what) { Report(size_t(xml.offset_debug()), what); }
  void Report(size_t offset, std::string_view what) {
    // The offset is cut to the length of the text, which also covers the -1 that pugixml gives
    // when it knows no position; as size_t that is a huge number.
    auto end = text.begin() + long(std::min(offset, text.size()));
    file.problems.push_back(fmt::format("{}:{}: {}", path, std::count(text.begin(), end, '\n') + 1, what));
  }

  File& file;
  std::string path, text;
  std::string_view derived;     // the class that the root tag <Derived> stands for
  std::vector<Component*> own;  // the components that this file names
  std::vector<std::function<void()>> later;
  bool isComplete = false;
};

// nullptr when there is no such file, or when it is being read right now, which means that it contains itself.
const File* Load(std::string_view name, std::string_view derived) {
  if (absent.contains(name)) return nullptr;
  auto ready = [](const File& file) { return file.isReady ? &file : nullptr; };
  if (auto known = files.find(name); known != files.end()) return ready(known->second);
  const std::pair frame{std::string(name), std::string(derived)};
  if (auto known = frames.find(frame); known != frames.end()) return ready(known->second);

  // A file that can't be read is remembered as absent too, and is not tried again before
  // ForgetTemplates.
  const Source source = SourceOf(name);
  const std::optional<std::string> content = source.read ? source.read() : std::nullopt;
  if (!content) return absent.emplace(name), nullptr;
  // Searched in the plain text because the cache to use has to be known before parsing.
  const bool isFrame = content->find("<Derived ") != std::string::npos;
  // The entry is made before the reading starts. While isReady is false, a nested Load of the same
  // file finds it and gets nullptr, which ends the recursion.
  File& file = isFrame ? frames[frame] : files[frame.first];
  // A frame without a class is not read: it stays without a root, and ReadNode goes on to look for
  // a class. For other files the class of the user is dropped, as one tree serves them all.
  if (!isFrame || !derived.empty()) Reader(file, source.path, isFrame ? derived : "").Read(*content);
  file.isReady = true;
  for (const std::string& problem : file.problems) LogWarning("{}", problem);
  return &file;
}

// Stands for what could not be read.
class Placeholder : public Drawable {
 public:
  void Draw(Painter& painter) override {
    Rect area = node->LaidRect();
    Vertex* vertices = painter.Quads(missingTexture, 1);
    constexpr Vec2 corners[] = {{0, 0}, {0, 1}, {1, 1}, {1, 0}};
    for (int i = 0; i < 4; i++) vertices[i] = {area.At(corners[i]), corners[i], {}};
  }
};

}  // namespace

Node* Instantiate(std::string_view name, Node* parent, bool active) {
  if (const Node* description = FindTemplate(name)) return description->Clone(parent, active);
  LogError("there is no layout \"{}\", or it is broken", name);
  Node* placeholder = Node::New(name);
  placeholder->SetActive(active);
  placeholder->SetSize({200, 200});
  placeholder->Add<Placeholder>();
  placeholder->SetParent(parent);
  return placeholder;
}

// Also nullptr for broken XML and for a frame, which has no tree of its own without a class. The
// tree belongs to the cache and is gone after ForgetTemplates.
Node* FindTemplate(std::string_view name) {
  const File* file = Load(name);
  return file ? file->root : nullptr;
}

// True for a broken file too, since its content is not looked at.
bool HasTemplate(std::string_view name) { return bool(SourceOf(name).read); }

// Reads the file if that has not happened yet. Problems inside its parts are listed under the
// parts' own names.
std::vector<std::string> TemplateProblems(std::string_view name) {
  const File* file = Load(name);
  return file ? file->problems : std::vector{fmt::format("there is no file \"{}\"", name)};
}

// The maps hold bare pointers, so the trees are destroyed before the entries go. It must not run
// during a Load, whose Reader still writes to its entry.
void ForgetTemplates() {
  auto forget = [](auto& some) {
    for (auto& [name, file] : some) {
      if (file.root) file.root->Destroy();
    }
    some.clear();
  };
  forget(files);
  forget(frames);
  // A name without a file so far may have one at the next look-up.
  absent.clear();
}

const OnOtherPacks forget{ForgetTemplates};
