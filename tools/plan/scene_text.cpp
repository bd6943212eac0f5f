/*
 * Writes a finished Site as the XML text of a scene. SceneText makes a Scene for one call, and its
 * method Text goes through the site from canvas, managers and cameras to price boards, building
 * sites, lamps, solids and pieces. The helpers append lines to the shared text_, indented by the
 * shared depth_, so the order of the calls is the order in the scene, and a node that is opened
 * has to be closed at the same level.
 */
#include <fmt/format.h>

#include <algorithm>
#include <array>
#include <cmath>

#include "tools/plan/emit.h"
#include "tools/plan/machines.h"
#include "tools/plan/paint.h"

namespace plan {
namespace {

// The rotation 30.93,45 of both cameras is written out below and follows from this: 100 up over
// 118 * sqrt(2) = 166.9 along the ground is a slope of 30.93 degrees. Change them together.
constexpr Vec kCameraFromGround{-118, 100, -118};  // the game's camera looks at this offset from its place

class Scene {
 public:
  Scene(const Site& site, const Tables& tables) : site_(site), tables_(tables) {}

  std::string Text() {
    Line("<scene>");
    ++depth_;
    Line("<canvas name=\"Canvas\"><ScreenAdaptation/>{}</canvas>", Page("ServiceUpManage"));
    Line("<node name=\"ModelManager\"><ModelManager/></node>");
    Line("<node name=\"NPCManager\"><NPCManager/></node>");
    CameraAndLight();
    Line("<node name=\"AllItem\">");
    ++depth_;
    Line("<node name=\"EquipParent\">");
    ++depth_;
    for (const Area& area : site_.areas)
      if (area.locked) PriceBoard(area);
    Close();
    for (const char* parent : {"SelectParent", "MoveParent", "GridParent", "MeshParent"})
      Line("<node name=\"{}\"/>", parent);
    Base();
    Lamps();
    Close();
    Solids();
    for (const Piece& piece : site_.pieces) Add(piece);
    Line("<model name=\"SelectRegion\" mesh=\"region_glow\" pos=\"0,-500,0\"/>");
    // By hand, since Close ends a node and this is the scene.
    --depth_;
    Line("</scene>");
    // A member isn't moved on return by itself. Afterwards text_ is spent, so a Scene serves one
    // call.
    return std::move(text_);
  }

 private:
  template <class... Args>
  void Line(fmt::format_string<Args...> format, Args&&... args) {
    // depth_ must not fall below zero: as a count of spaces it would turn into a huge unsigned
    // number.
    text_.append(depth_ * 2, ' ');
    fmt::format_to(std::back_inserter(text_), format, std::forward<Args>(args)...);
    text_ += '\n';
  }
  void Close() {
    --depth_;
    Line("</node>");
  }

  // The pages of the level scenes are one template, once it is there.
  std::string Page(const std::string& name) const {
    // Only file names are compared, in whatever folder below templates the file lies. Without the
    // folder or the file the canvas simply gets no page.
    const auto templates = tables_.content / "templates";
    if (std::filesystem::exists(templates))
      for (const auto& entry : std::filesystem::recursive_directory_iterator(templates))
        if (entry.path().filename() == name + ".xml") return fmt::format("<use template=\"{0}\" name=\"{0}\"/>", name);
    return "";
  }

  void Add(const Piece& piece) {
    const bool shown = !piece.mesh.empty();
    const std::string place =
        fmt::format("pos=\"{}\"{}", ToText(piece.at), piece.yaw == 0 ? "" : fmt::format(" rot=\"0,{},0\"", piece.yaw));
    // The component is asked before the mesh: a barrier has a mesh too, and as a plain model it
    // would lose its RoadBarAction and what MachineParts adds. The last case, without a mesh,
    // becomes a trigger box that carries piece.component.
    if (piece.component == "RoadBarAction")
      Line("<model name=\"{}\" mesh=\"{}\" {}>{}<RoadBarAction/></model>", piece.name, piece.mesh, place,
           MachineParts(piece.mesh, ""));
    else if (piece.component == "TextMesh")
      Line("<node name=\"{}\" {}><TextMesh text=\"0\" color=\"#ffd84d\" size=\"0.7\"/></node>", piece.name, place);
    else if (shown)
      Line("<model name=\"{}\" mesh=\"{}\" colors=\"{}\" {}/>", piece.name, piece.mesh, piece.colors, place);
    else
      Line("<node name=\"{}\" layer=\"Welcome\" {}><BoxCollider size=\"{}\" trigger=\"true\"/><{}/></node>", piece.name,
           place, ToText(piece.size), piece.component);
  }

  // The eye slides along the line of sight until it is 100 high again. For a first look at height
  // 20 the factor is 1 - 20 / 100 = 0.8, so the eye is 80 above that place and 94.4 back on x and
  // z. The listener is a child of the camera, so its distance on the camera's own z axis puts it
  // at the place looked at: 194.5 for a place at height 0.
  void CameraAndLight() {
    // At its usual height, on the line of sight to the place it shows first.
    const Vec eye = site_.first_look + kCameraFromGround * (1 - site_.first_look.y / kCameraFromGround.y);
    Line("<node name=\"Main Camera\" tag=\"MainCamera\" pos=\"{}\" rot=\"30.93,45,0\">", ToText(eye));
    ++depth_;
    Line("<Camera orthographic=\"true\" size=\"20\" near=\"0.3\" far=\"1000\" background=\"{}\"/><SkyColor/>",
         site_.sky);
    Line("<CameraController LBCornerPos=\"{}\" RTCornerPos=\"{}\" m_ScaleMax=\"30\" m_ScaleMin=\"7\"/>",
         ToText(site_.view_low), ToText(site_.view_high));
    // On the ground, where the camera looks, and not up there with it.
    Line("<node name=\"audioListener\" pos=\"0,0,{:.1f}\"><AudioListener/></node>", Length(eye - site_.first_look));
    Close();
    // Pages ask it where a scene point stands on the screen; the main camera draws.
    Line("<node name=\"UiCamera\" pos=\"{}\" rot=\"30.93,45,0\"><Camera enabled=\"false\" size=\"20\"/></node>",
         ToText(eye));
    Line("<node name=\"Sun\" rot=\"50,20,0\"><Light kind=\"0\" color=\"{}\" intensity=\"1\"/></node>", site_.sun);
    Line(
        "<node name=\"InSideLight\" rot=\"60,-60,0\"><Light kind=\"0\" color=\"#ffffff\" intensity=\"0.3\" "
        "layers=\"Indoor;Player\"/></node>");
    Line(
        "<node name=\"GameManager\"><GameClock/><Sun m_sunColorArr=\"#ffc9a0;#fff3dc;#ffbc88;#8c9ae0\" "
        "m_insideLightColorArr=\"#ffffff;#ffd890\"/><PlaceSigns/><BuildSites/><GameManager/><SceneOffers/></node>");
  }

  // The map's scenery with the roof object, which holds what covers the areas that are not built yet.
  void Base() {
    // A path such as "a/b" becomes node b inside node a. The scenery hangs on the outermost node
    // and the building sites on the innermost, so the nodes are closed only after the last site.
    const auto path = Split(site_.map->roofs, '/');
    for (size_t i = 0; i < path.size(); ++i) {
      Line("<node name=\"{}\">", path[i]);
      ++depth_;
      if (i == 0) {
        Line("<model name=\"Scenery\" mesh=\"map{}\"/>", site_.map->id);
        if (!site_.water.empty())
          Line("<model name=\"Water\" mesh=\"map{}_water\" materials=\"water\"><WaterColor/></model>", site_.map->id);
      }
    }
    for (const Area& area : site_.areas)
      if (area.locked) BuildSite(area);
    for (size_t i = 0; i < path.size(); ++i) Close();
  }

  void BuildSite(const Area& area) {
    constexpr double roof_height = 2.8;
    const std::string& roof = tables_["SceneArea"].Get(area.id).Text("roof");
    const Vec middle{area.x + area.width / 2, area.floor, area.z + area.depth / 2};
    if (!roof.empty())
      Line("<model name=\"{}\" mesh=\"area_roof\" colors=\"{};{};{}\" pos=\"{}\" scale=\"{}\"/>", roof, site_.roof,
           Brighter(site_.roof), area.wall, ToText(middle), ToText({area.width, 1, area.depth}));
    const Vec top = middle + Vec{0, roof.empty() ? 0 : roof_height, 0};
    // Closed ones look forward to what they will be.
    const std::string rest = !roof.empty()        ? Mix(site_.roof, area.wall, 0.25)
                             : area.color.empty() ? area.wall
                                                  : Mix(area.color, area.wall, 0.6);
    // One node for each state, named area|state; only CanNotBuild starts active. The arrays hold
    // bare pointers, so rest has to outlive the loop, and the states are compared as string_view
    // because == on the pointers would compare addresses.
    for (const auto& [state, cloth, sign] : {std::array{"CanNotBuild", rest.c_str(), "site_closed"},
                                             {"CanBuild", "#6fc267", "site_free"},
                                             {"Building", "#d9b36a", "site_crane"}}) {
      Line("<node name=\"{}|{}\" layer=\"Region\" pos=\"{}\"{}>", area.name, state, ToText(top),
           std::string_view(state) == "CanNotBuild" ? "" : " active=\"false\"");
      ++depth_;
      // From the floor to the sign: a tap on the walls is one on the site, too.
      const double below = top.y - middle.y;
      // With a roof, below is 2.8: a box 3.8 high with its middle at -0.9 reaches from -2.8, the
      // floor, to 1 above this node. Without one it reaches from 0 to 1.
      Line("<BoxCollider center=\"{}\" size=\"{}\" trigger=\"true\"/>", ToText({0, (1 - below) / 2, 0}),
           ToText({area.width, 1 + below, area.depth}));
      const double share = roof.empty() ? 1 : 0.7;  // leaves the rim of the roof to be seen
      Line("<model name=\"Cloth\" mesh=\"site_cloth\" colors=\"{}\" scale=\"{}\"/>", cloth,
           ToText({area.width * share, 1, area.depth * share}));
      Line("<model name=\"Sign\" mesh=\"{}\"/>", sign);
      if (std::min(area.width, area.depth) > 12) Line("<model name=\"Goods\" mesh=\"site_goods\"/>");
      if (std::string_view(state) == "Building") Line("<node name=\"TextPoint\" pos=\"0,4,0\"/>");
      Close();
    }
  }

  // At the corner next to the camera, until the area is built.
  void PriceBoard(const Area& area) {
    // area.x and area.z are the corner with the lowest coordinates, so 0.6 less on both puts the
    // board just outside it.
    const double price = ToNumber(tables_["SceneArea"].Get(area.id).Text("price"));
    Line("<use template=\"jingpai\" name=\"Jingpai_{}\" pos=\"{}\" rot=\"0,45,0\">", area.name,
         ToText({area.x - 0.6, area.floor, area.z - 0.6}));
    Line("  <node name=\"Price\" pos=\"0.4,2.3,-0.14\"><TextMesh text=\"{}\" color=\"#20242b\" size=\"0.9\"/></node>",
         map_rules::ShortPrice(price));
    Line("</use>");
  }

  // What is lit at night: the lamps and the rooms. The game turns them off when a map is entered by day.
  void Lamps() {
    int number = 0;
    for (const Lamp& lamp : site_.lamps)
      Line("<model name=\"DG_{}\" mesh=\"lamp_glow\" pos=\"{}\">{}</model>", ++number, ToText(lamp.at),
           "<node pos=\"0,3,0\"><Light kind=\"1\" color=\"#ffd27a\" intensity=\"0.8\" range=\"6\"/>"
           "<ParticleSystem loops=\"true\" duration=\"900\" burst=\"1\" life=\"900,900\" speed=\"0,0\" "
           "size=\"2.2,2.2\" colors=\"#ffe9a870\"/></node>");
    // The sizes are tested here because RoomLight divides by the shorter side.
    for (const Area& area : site_.areas)
      if (area.room && area.width > 0 && area.depth > 0) RoomLight(area);
  }

  // As many pools of light in a row as the room is long, none wider than the room.
  void RoomLight(const Area& area) {
    const double wide = std::min(area.width, area.depth), along = std::max(area.width, area.depth);
    // The 0.3 adds a light from about a fifth over: 12 by 5 gives 2.4 + 0.3, rounded to 3, at -4,
    // 0 and 4 from the middle, each with range 3.1. A square room gets 1.3, rounded to 1, in its
    // middle.
    const int count = static_cast<int>(std::lround(along / wide + 0.3));
    Line("<node name=\"DG_{}\" pos=\"{}\">", area.name,
         ToText({area.x + area.width / 2, area.floor + 1.9, area.z + area.depth / 2}));
    for (int i = 0; i < count; ++i) {
      const double off = along * ((i + 0.5) / count - 0.5);
      Line("  <node pos=\"{}\"><Light kind=\"1\" color=\"#ffbe6e\" intensity=\"1\" range=\"{:.1f}\"/></node>",
           ToText(area.width > area.depth ? Vec{off, 0, 0} : Vec{0, 0, off}), wide * 0.62);
    }
    Line("</node>");
  }

  void Solids() {
    Line("<node name=\"Solids\">");
    ++depth_;
    for (const Box& box : site_.solids) {
      const bool turned = box.yaw != 0 || box.pitch != 0;
      Line("<node name=\"{}\" pos=\"{}\"{}><BoxCollider size=\"{}\"/></node>", box.what, ToText(box.center),
           turned ? " rot=\"" + ToText({box.pitch, box.yaw, 0}) + "\"" : "", ToText(box.size));
    }
    // Written besides the wall boxes above, on the layer Point and as triggers.
    for (const Box& blind : Blinds(site_))
      Line("<node name=\"blind\" layer=\"Point\" pos=\"{}\"><BoxCollider size=\"{}\" trigger=\"true\"/></node>",
           ToText(blind.center), ToText(blind.size));
    Close();
  }

  const Site& site_;
  const Tables& tables_;
  std::string text_;
  int depth_ = 0;
};

}  // namespace

std::string SceneText(const Site& site, const Tables& tables) { return Scene(site, tables).Text(); }

}  // namespace plan
