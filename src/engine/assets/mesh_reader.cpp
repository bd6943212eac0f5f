/*
 * Reads a model from XML into two flat lists, shapes and limbs, from which ReadMesh makes a Mesh.
 * ReadInside and ReadLimb call each other to follow nested limbs, and the tree survives as
 * indices: each shape names its limb, each limb its parent, with -1 for the model itself. Mistakes
 * are gathered on the way and thrown before a Mesh is made.
 */
#include <map>

#include "engine/assets/asset_readers.h"
#include "engine/assets/xml_text.h"
#include "engine/drawing/mesh.h"

namespace engine {

namespace {

const std::map<std::string_view, Shape::Kind> kShapes = {{"box", Shape::Kind::Box},
                                                         {"cylinder", Shape::Kind::Cylinder},
                                                         {"ball", Shape::Kind::Ball},
                                                         {"cone", Shape::Kind::Cone},
                                                         {"wedge", Shape::Kind::Wedge}};

const std::map<std::string_view, Shape::Pattern> kPatterns = {
    {"slabs", Shape::Pattern::Slabs}, {"cobbles", Shape::Pattern::Cobbles}, {"boards", Shape::Pattern::Boards},
    {"tiles", Shape::Pattern::Tiles}, {"panels", Shape::Pattern::Panels},   {"carpet", Shape::Pattern::Carpet},
    {"sand", Shape::Pattern::Sand},   {"grass", Shape::Pattern::Grass},     {"snow", Shape::Pattern::Snow}};

constexpr size_t kMostLimbs = 255;  // the display numbers them in a byte

// Collects the results of one read. The lists grow during the recursion, so positions are passed
// on as indices, not as pointers.
struct MeshReader {
  XmlText xml;
  std::vector<Shape> shapes;
  std::vector<Limb> limbs;

  void ReadInside(pugi::xml_node parent, int limb) {
    for (const pugi::xml_node node : parent.children()) {
      // Comments and loose text between elements are passed over.
      if (node.type() != pugi::node_element) continue;
      if (std::string_view(node.name()) == "limb") {
        ReadLimb(node, limb);
      } else if (const auto kind = kShapes.find(node.name()); kind != kShapes.end()) {
        ReadShape(node, kind->second, limb);
      } else {
        xml.Complain(node, std::string("a model has no <") + node.name() + ">");
      }
    }
  }

  void ReadLimb(pugi::xml_node node, int parent) {
    xml.AllowOnly(node, {"name", "at"});
    // Checked before adding, so indices run from 0 to 254. A limb beyond that is left out together
    // with all it contains.
    if (limbs.size() == kMostLimbs) return xml.Complain(node, "a model has no more limbs than 255");
    Limb& limb = limbs.emplace_back();
    limb.parent = parent;
    xml.Read(node, "name", limb.name);
    xml.Read(node, "at", limb.at);
    if (limb.name.empty()) xml.Complain(node, "a limb needs a name");
    // `limb` must not be used from here on: nested limbs may make the vector move its elements.
    // The new limb is still the last one at this point, so its index is size - 1.
    ReadInside(node, static_cast<int>(limbs.size()) - 1);
  }

  void ReadShape(pugi::xml_node node, Shape::Kind kind, int limb) {
    xml.AllowOnly(node, {"at", "size", "rot", "color", "glow", "alpha", "pattern"});
    Shape& shape = shapes.emplace_back();
    shape.kind = kind;
    shape.limb = limb;
    xml.Read(node, "at", shape.at);
    xml.Read(node, "size", shape.size);
    xml.Read(node, "rot", shape.rotation);
    xml.Read(node, "glow", shape.glow);
    xml.Read(node, "alpha", shape.alpha);
    if (const pugi::xml_attribute pattern = node.attribute("pattern")) {
      const auto known = kPatterns.find(pattern.value());
      // Leaves before the colour is read, so a mistake there shows only once the pattern is right.
      if (known == kPatterns.end()) return xml.Complain(node, std::string("no pattern \"") + pattern.value() + "\"");
      shape.pattern = known->second;
    }
    // A leading '$' picks a palette slot instead of a fixed colour. A missing attribute gives
    // empty text and takes the other branch.
    if (std::string_view(node.attribute("color").value()).starts_with('$')) {
      ReadSlot(node, shape);
    } else {
      xml.Read(node, "color", shape.color);
    }
  }

  // "$2", or "$2=#aa0000" with the colour for renderers that set none.
  void ReadSlot(pugi::xml_node node, Shape& shape) {
    const std::string_view text = node.attribute("color").value();
    const size_t equals = text.find('=');
    try {
      // In "$2=#aa0000" equals is 2, so substr(1, 1) is "2". In "$2" it is npos, and the huge
      // length simply takes the rest.
      field_text::Parse(shape.slot, text.substr(1, equals - 1));
      // Thrown to reach the catch below, which reports it in the same way as text that can't be
      // parsed.
      if (shape.slot < 0 || shape.slot > 31) throw BadField("palette slots are $0 to $31");
      if (equals != std::string_view::npos) shape.color = Color::Parse(text.substr(equals + 1));
    } catch (const std::invalid_argument& error) {
      xml.Complain(node, std::string("color: ") + error.what());
    }
  }
};

}  // namespace

Asset<AnyAsset> ReadMesh(const PackedAsset& packed) {
  MeshReader reader{XmlText(packed.files.at(0).text, packed.files[0].name), {}, {}};
  reader.xml.AllowOnly(reader.xml.Root(), {});
  // Shapes directly under the root belong to no limb, hence -1.
  reader.ReadInside(reader.xml.Root(), -1);
  reader.xml.ThrowMistakes();
  return std::make_shared<Mesh>(packed.name, std::move(reader.shapes), std::move(reader.limbs));
}

}  // namespace engine
