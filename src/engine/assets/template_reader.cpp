/*
 * Turns the text of a template into a tree of objects in two passes. The first walks the XML,
 * makes objects and components, fills the holes in attributes and brings in the text of each
 * <use>, while field values are only noted. The second parses these values into the components
 * once the whole tree stands. Mistakes in well-formed text are gathered on the way and thrown
 * together at the end, after which what has been built is destroyed. PartsOf collects, by a parse
 * of its own, the texts to hand in as parts.
 */
#include "engine/assets/template_reader.h"

#include <algorithm>
#include <bit>
#include <map>
#include <memory>
#include <set>

#include "engine/assets/asset_source.h"
#include "engine/assets/files.h"
#include "engine/assets/xml_text.h"
#include "engine/world.h"

namespace engine {

namespace {

constexpr int kDeepest = 500;             // elements within each other
constexpr size_t kLargest = 100'000'000;  // characters of all attributes; an object counts as a thousand

// What each kind of object carries, in the order in which its attributes look for a field.
const std::map<std::string_view, std::vector<std::string_view>> kKinds = {
    {"node", {}},
    {"scene", {}},
    {"panel", {"Rect"}},
    {"image", {"Rect", "Image"}},
    {"text", {"Rect", "Text"}},
    {"button", {"Rect", "Image", "Button"}},
    {"toggle", {"Rect", "Image", "Toggle"}},
    {"input", {"Rect", "Image", "InputField"}},
    {"dropdown", {"Rect", "Image", "Dropdown"}},
    {"slider", {"Rect", "Slider"}},
    {"scroll", {"Rect", "ScrollView"}},
    {"canvas", {"Rect", "Canvas"}},
    {"model", {"MeshRenderer"}},
};

// Calls `found` with what stands between "${" and "}", and `plain` with the texts around.
template <class Plain, class Found>
void EachHole(std::string_view text, Plain plain, Found found) {
  // "a${x}b" gives plain "a", found "x", plain "b". Plain pieces may be empty, and a "${" that is
  // never closed stays plain text.
  for (size_t from = 0;;) {
    const size_t hole = text.find("${", from);
    const size_t end = hole == std::string_view::npos ? hole : text.find('}', hole);
    if (end == std::string_view::npos) return plain(text.substr(from));
    plain(text.substr(from, hole - from));
    found(text.substr(hole + 2, end - hole - 2));
    from = end + 1;
  }
}

// "font-size" is the field fontSize.
std::string FieldName(std::string_view attribute) {
  std::string name;
  for (size_t i = 0; i < attribute.size(); ++i) {
    const bool word = attribute[i] == '-' && i + 1 < attribute.size();
    name += word ? static_cast<char>(std::toupper(attribute[++i])) : attribute[i];
  }
  return name;
}

// The text of a template or part, with the names that it wants to be filled in.
struct Source {
  XmlText xml;
  std::set<std::string, std::less<>> holes;

  explicit Source(const ContentFile& file) : xml(file.text, file.name) {
    // The raw text is searched, so a hole counts wherever it stands. "${size=12}" puts "size" on
    // the list, by which BuildPart tells the attributes of a <use> that are meant for holes.
    EachHole(
        file.text, [](std::string_view) {},
        [&](std::string_view hole) { holes.emplace(hole.substr(0, hole.find('='))); });
  }
};

struct Attribute {
  std::string name, value;
  const Source* source;  // where the value was written: for a hole of a part, at its user
  pugi::xml_node node;

  void Complain(Mistakes& mistakes, std::string_view reason) const {
    mistakes.Add(source->xml.File(), source->xml.Line(node), reason);
  }
};

// Where an element stands: its text, and what fills the holes in it.
struct Place {
  // Places live on the stack of the calls that build a part and point at each other there, so none
  // may be kept after its call. What outlasts them, such as an Attribute in settings_, points at a
  // Source instead.
  const Source& source;
  const std::vector<Attribute>* given = nullptr;
  const Place* user = nullptr;  // where the <use> stands that brought this text in
  pugi::xml_node use{};
  int depth = 0;
  Ref<Object>* slot = nullptr;  // in a part: what gets the objects that its user adds

  bool Within(const Source& part) const { return &source == &part || (user && user->Within(part)); }

  void Complain(Mistakes& mistakes, pugi::xml_node node, std::string_view reason) const {
    mistakes.Add(source.xml.File(), source.xml.Line(node), reason);
  }
};

class TreeReader {
 public:
  TreeReader(const ContentFile& file, const std::vector<ContentFile>& parts) : parts_(parts), main_(file) {}

  Ref<Object> Read() {
    try {
      // Fields come after the tree, and Throw after the fields, so that one run reports the
      // mistakes of both passes.
      Build({main_}, main_.xml.Root(), nullptr, {});
      SetFields();
      mistakes_.Throw();
    } catch (...) {
      Destroy(root_);
      throw;
    }
    return root_;
  }

 private:
  // A field to be set once the whole tree stands, so that it may refer to any part of it.
  struct Setting {
    Ref<Component> component;
    const FieldInfo* field;
    Attribute attribute;
  };

  // Parts that use each other some tens of times soon need more than any memory. False when it is too much.
  bool Grow(const Place& place, pugi::xml_node node, size_t by) {
    // Complains only on the step that crosses the limit: from 99,999,500 another 1000 leads to
    // 100,000,500 and one mistake. size_ never shrinks, so later calls are refused silently.
    if (size_ <= kLargest && size_ + by > kLargest) place.Complain(mistakes_, node, "the template becomes too large");
    size_ += by;
    return size_ <= kLargest;
  }

  Attribute Fill(const Place& place, pugi::xml_node node, const char* attribute, std::string_view text) {
    Attribute filled{attribute, "", &place.source, node};
    const auto add = [&](std::string_view more) {
      if (Grow(place, node, more.size())) filled.value += more;
    };
    EachHole(text, add, [&](std::string_view hole) {
      const size_t equals = hole.find('=');
      const std::string_view name = hole.substr(0, equals);
      if (place.given) {
        for (const Attribute& one : *place.given) {
          if (one.name != name) continue;
          // The value was written at the user of the part, so a later complaint about it has to
          // point there. With several holes in one attribute the last given one decides.
          filled.source = one.source;
          filled.node = one.node;
          return add(one.value);
        }
      }
      // Only the first '=' divides: "${a=b=c}" falls back to "b=c", and "${a=}" to an empty text.
      if (equals != std::string_view::npos) return add(hole.substr(equals + 1));
      // In a part, it is the <use> that gave too little, so its line is named.
      const Place& user = place.user ? *place.user : place;
      user.Complain(mistakes_, place.user ? place.use : node, "nothing is given for ${" + std::string(name) + "}");
    });
    return filled;
  }

  std::vector<Attribute> AttributesOf(const Place& place, pugi::xml_node node) {
    std::vector<Attribute> attributes;
    for (const pugi::xml_attribute one : node.attributes())
      attributes.push_back(Fill(place, node, one.name(), one.value()));
    return attributes;
  }

  // `extra` are attributes from outside that win over the element's own.
  Ref<Object> Build(const Place& place, pugi::xml_node node, Ref<Object> parent, const std::vector<Attribute>& extra) {
    if (!Grow(place, node, 1000)) return nullptr;
    std::vector<Attribute> attributes = AttributesOf(place, node);
    for (const Attribute& one : extra) {
      // The outer value replaces the own one; on a <use>, Fill would otherwise find the own one
      // first.
      std::erase_if(attributes, [&](const Attribute& own) { return own.name == one.name; });
      attributes.push_back(one);
    }
    // `extra` is merged in before this, so when the root of a part is itself a <use>, what its
    // user gave goes on to the inner part.
    if (std::string_view(node.name()) == "use") return BuildPart(place, node, parent, attributes);

    const auto kind = kKinds.find(node.name());
    if (kind == kKinds.end())
      return Fail(place, node, std::string("there is no kind of object called <") + node.name() + ">");
    Ref<Object> object = NewTemplateObject(parent ? node.name() : Stem(main_.xml.File()), parent);
    // Set before any component or child is made, so that Read can destroy the tree if one of them
    // throws.
    if (!parent) root_ = object;
    for (std::string_view name : kind->second) {
      if (const ClassInfo* info = FindClass(name)) object->Add(*info);
    }
    // Counted before child elements are read: <Image> within <image> then sets the component that
    // is there, while a class that the kind lacks is added each time it is named.
    const size_t own = object->Components().size();
    for (const Attribute& attribute : attributes) SetAttribute(node, *object, attribute);
    BuildInside(place, node, *object, own);
    return object;
  }

  Ref<Object> BuildPart(const Place& place, pugi::xml_node node, Ref<Object> parent, std::vector<Attribute> given) {
    const auto name = std::find_if(given.begin(), given.end(), [](const auto& one) { return one.name == "template"; });
    if (name == given.end()) return Fail(place, node, "<use> needs a template");
    const Source* part = FindPart(name->value);
    if (!part) return Fail(place, node, "there is no template '" + name->value + "'");
    if (place.Within(*part)) return Fail(place, node, "'" + name->value + "' uses itself");
    // Left in, it would go on to the root of the part, and replace the template of a root that is
    // itself a <use>.
    given.erase(name);
    std::vector<Attribute> for_root = given;
    // An attribute goes either into a hole or onto the root. With icon="star" name="Ok" and a part
    // that contains ${icon}, the hole takes "star" and the root takes the name.
    std::erase_if(for_root, [&](const Attribute& one) { return part->holes.contains(one.name); });
    Ref<Object> slot;
    const Place inside{*part, &given, &place, node, place.depth, &slot};
    Ref<Object> object = Build(inside, part->xml.Root(), parent, for_root);
    // Read at the user's place, so holes are filled from there. All components on the part's root
    // count as its own, so an element that names one changes it instead of adding a second; its
    // values are noted after those of the part and thus parsed later.
    if (object) BuildInside(place, node, *object, object->Components().size(), slot);
    return object;
  }

  Ref<Object> Fail(const Place& place, pugi::xml_node node, std::string_view reason) {
    place.Complain(mistakes_, node, reason);
    return nullptr;
  }

  // Child elements: components of `object`, and objects within it or its slot. Its first `own` components came with
  // its kind; an element that names one of these sets its fields.
  void BuildInside(const Place& place, pugi::xml_node parent, Object& object, size_t own, Ref<Object> slot = {}) {
    Place inside = place;
    ++inside.depth;
    // The root has depth 0 and a part goes on counting from its <use>, so this bounds the
    // recursion across all texts.
    if (inside.depth > kDeepest) return place.Complain(mistakes_, parent, "elements stand too deep in each other");
    for (const pugi::xml_node node : parent.children()) {
      // By default pugixml drops texts of mere white space, so indentation doesn't get here.
      if (node.type() == pugi::node_pcdata || node.type() == pugi::node_cdata) {
        place.Complain(mistakes_, parent, std::string("texts go into attributes: '") + node.value() + "'");
      } else if (node.type() != pugi::node_element) {
        continue;
      } else if (std::isupper(static_cast<unsigned char>(node.name()[0]))) {
        AddComponent(place, node, object, own);
      } else if (std::string_view(node.name()) == "slot") {
        // The object around <slot/> takes the user's children; the element makes no object itself.
        // A second slot in the part would win over the first.
        if (!place.slot)
          place.Complain(mistakes_, node, "only a part has a slot");
        else
          *place.slot = &object;
      } else {
        Build(inside, node, slot ? slot : Ref<Object>(&object), {});
      }
    }
  }

  void AddComponent(const Place& place, pugi::xml_node node, Object& object, size_t own) {
    const ClassInfo* info = FindClass(node.name());
    if (!info) return place.Complain(mistakes_, node, std::string("there is no component ") + node.name());
    const auto components = object.Components();
    const auto found = std::find_if(components.begin(), components.begin() + own,
                                    [&](Ref<Component> one) { return one->ClassName() == info->name; });
    const Ref<Component> component = found == components.begin() + own ? object.Add(*info) : *found;
    for (const Attribute& attribute : AttributesOf(place, node)) {
      if (attribute.name == "enabled") {
        Try(attribute, [&] { component->SetEnabled(ToBool(attribute.value)); });
      } else if (const FieldInfo* field = info->Field(*component, attribute.name)) {
        settings_.push_back({component, field, attribute});
      } else {
        place.Complain(mistakes_, node, std::string(node.name()) + " has no field '" + attribute.name + "'");
      }
    }
    if (node.first_child()) place.Complain(mistakes_, node, "a component holds no elements");
  }

  void SetAttribute(pugi::xml_node node, Object& object, const Attribute& attribute) {
    using Setter = void (*)(Object&, const std::string&);
    static const std::map<std::string_view, Setter> kSetters = {
        {"name", [](Object& to, const std::string& text) { to.SetName(text); }},
        {"active", [](Object& to, const std::string& text) { to.SetActive(ToBool(text)); }},
        {"layer", [](Object& to, const std::string& text) { to.SetLayer(ToLayer(text)); }},
        {"tag", [](Object& to, const std::string& text) { to.SetTag(text); }},
        {"pos",
         [](Object& to, const std::string& text) {
           if (to.Get("Rect")) throw BadField("objects of the interface are placed by 'at' and 'z'");
           to.SetLocalPosition(ToVec3(text));
         }},
        {"rot", [](Object& to, const std::string& text) { to.SetLocalEuler(ToVec3(text)); }},
        {"scale", [](Object& to, const std::string& text) { to.SetLocalScale(ToVec3(text)); }},
    };
    const auto setter = kSetters.find(attribute.name);
    if (setter != kSetters.end()) return Try(attribute, [&] { setter->second(object, attribute.value); });

    const std::string name = FieldName(attribute.name);
    // The first component with such a field gets it: a <button> asks Rect, then Image, then
    // Button. Components from child elements don't exist yet and can't be reached this way.
    for (Ref<Component> component : object.Components()) {
      if (const FieldInfo* field = FindClass(component->ClassName())->Field(*component, name)) {
        settings_.push_back({component, field, attribute});
        return;
      }
    }
    attribute.Complain(mistakes_, std::string("<") + node.name() + "> has no attribute '" + attribute.name + "'");
  }

  void SetFields() {
    for (const Setting& one : settings_) {
      Try(one.attribute, [&] {
        one.field->kind->parse(one.field->In(*one.component), one.attribute.value, *one.component->object());
      });
    }
  }

  template <class Call>
  void Try(const Attribute& attribute, Call call) {
    // A bad value costs only its own attribute, and reading goes on to find more mistakes.
    try {
      call();
    } catch (const std::exception& error) {
      attribute.Complain(mistakes_, attribute.name + ": " + error.what());
    }
  }

  const Source* FindPart(std::string_view name) {
    const std::string key = LowerCase(name);
    if (const auto known = opened_.find(key); known != opened_.end()) return known->second.get();
    const auto file = std::find_if(parts_.begin(), parts_.end(),
                                   [&](const ContentFile& part) { return LowerCase(Stem(part.name)) == key; });
    if (file == parts_.end()) return nullptr;
    // Opening parses the text, and a malformed one throws from here, which ends the reading at
    // once. The Source then stays at one address until the reader is gone, which attributes and
    // Within rely on.
    return opened_.emplace(key, std::make_unique<Source>(*file)).first->second.get();
  }

  static bool ToBool(const std::string& text) {
    bool value = false;
    field_text::Parse(value, text);
    return value;
  }
  static Vec3 ToVec3(const std::string& text) {
    Vec3 value;
    field_text::Parse(value, text);
    return value;
  }
  static int ToLayer(const std::string& text) {
    LayerMask one = 0;
    field_text::Parse(one, text);
    // The text is read as a mask and its lowest bit gives the number: mask 8 is layer 3.
    return std::countr_zero(one);
  }

  const std::vector<ContentFile>& parts_;
  const Source main_;
  Ref<Object> root_;
  std::map<std::string, std::unique_ptr<Source>> opened_;
  std::vector<Setting> settings_;
  size_t size_ = 0;  // see kLargest
  Mistakes mistakes_;
};

}  // namespace

Asset<Template> ReadTemplate(const std::string& xml, const std::string& file, const std::vector<ContentFile>& parts) {
  // ContentFile takes the name first and the text second; both are strings, so a swap would
  // compile.
  return std::make_shared<Template>(TreeReader({file, xml}, parts).Read());
}

std::vector<ContentFile> PartsOf(const ContentFile& content,
                                 const std::function<const ContentFile*(std::string_view name)>& find) {
  std::vector<ContentFile> parts;
  // Parts are told apart by address, so `find` must hand out the same pointer for the same part;
  // this also ends the search when parts use each other.
  std::set<const ContentFile*> seen;
  const std::function<void(const ContentFile&)> add = [&](const ContentFile& file) {
    pugi::xml_document document;
    if (!document.load_buffer(file.text.data(), file.text.size())) return;  // ReadTemplate says what is wrong
    for (const pugi::xpath_node use : document.select_nodes("//use[@template]")) {
      const ContentFile* part = find(use.node().attribute("template").value());
      if (!part || !seen.insert(part).second) continue;
      parts.push_back(*part);
      add(*part);
    }
  };
  add(content);
  return parts;
}

}  // namespace engine
