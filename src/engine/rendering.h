#pragma once

#include <memory>
#include <string>
#include <vector>

#include "engine/layers.h"
#include "engine/listed.h"
#include "engine/material.h"
#include "engine/mesh.h"
#include "engine/sprite.h"

// What there is to see, without drawing it: the display reads this state.
namespace engine {

// Pixels of the window; 1080 x 1920 when there is none.
struct Screen {
  static int Width();
  static int Height();
  static void SetSize(int width, int height);
};

class MeshRenderer final : public Listed<MeshRenderer> {
 public:
  void Fields(engine::Fields& f) override;

  const Asset<Mesh>& GetMesh() const { return mesh_; }
  void SetMesh(Asset<Mesh> mesh) { mesh_ = std::move(mesh); }
  const std::vector<Color>& Colors() const { return colors_; }  // palette slots $0, $1 ...
  void SetColors(std::vector<Color> colors) { colors_ = std::move(colors); }

  // Never empty: a renderer without materials of its own has the standard one.
  std::vector<Asset<Material>> Materials() const;
  const std::vector<Asset<Material>>& GivenMaterials() const { return materials_; }  // empty: the standard one
  void SetMaterials(std::vector<Asset<Material>> materials);
  // Copies that only this renderer uses, made at the first call.
  const std::vector<Asset<Material>>& OwnMaterials();

  Bounds LocalBounds() const;
  Bounds WorldBounds() const;  // around the turned box; a point at the object when there is no mesh

 private:
  Asset<Mesh> mesh_;
  std::vector<Color> colors_;
  std::vector<Asset<Material>> materials_;
  bool own_materials_ = false;
};

// A picture standing in the scene, facing along its z axis.
class SpriteRenderer final : public Listed<SpriteRenderer> {
 public:
  void Fields(engine::Fields& f) override;
  Asset<Sprite> GetSprite() const { return sprite_; }
  void SetSprite(Asset<Sprite> sprite) { sprite_ = std::move(sprite); }
  Color GetColor() const { return color_; }
  void SetColor(Color color) { color_ = color; }

 private:
  Asset<Sprite> sprite_;
  Color color_;
};

class TextMesh final : public Listed<TextMesh> {
 public:
  void Fields(engine::Fields& f) override;
  const std::string& Text() const { return text_; }
  void SetText(std::string text) { text_ = std::move(text); }
  Color GetColor() const { return color_; }
  void SetColor(Color color) { color_ = color; }
  float Size() const { return size_; }  // height of a line in metres

 private:
  std::string text_;
  Color color_;
  float size_ = 1;
};

enum class LightKind { Sun, Lamp };  // parallel light along z; light around a point

class Light final : public Listed<Light> {
 public:
  void Fields(engine::Fields& f) override;
  LightKind Kind() const { return kind_; }
  Color GetColor() const { return color_; }
  void SetColor(Color color) { color_ = color; }
  float Intensity() const { return intensity_; }
  void SetIntensity(float intensity) { intensity_ = intensity; }
  float Range() const { return range_; }        // metres that a lamp reaches
  LayerMask Layers() const { return layers_; }  // what it lights
  void SetLayers(LayerMask layers) { layers_ = layers; }

 private:
  LightKind kind_ = LightKind::Sun;
  Color color_;
  float intensity_ = 1, range_ = 10;
  LayerMask layers_ = kAllLayers;
};

struct Ray {
  Vec3 origin, direction;
};

// Looks along its z axis. Screen points are pixels with y up, z the distance in front of the camera.
class Camera final : public Listed<Camera> {
 public:
  void Fields(engine::Fields& f) override;
  void OnCreate() override;

  static Ref<Camera> Main();                  // the live one tagged "MainCamera"
  static std::vector<Ref<Camera>> InOrder();  // live ones, as they are drawn

  bool Orthographic() const { return orthographic_; }
  void SetOrthographic(bool orthographic) { orthographic_ = orthographic; }
  float Size() const { return size_; }  // half the height it sees, in metres, when orthographic
  void SetSize(float size) { size_ = size; }
  float FieldOfView() const { return field_of_view_; }  // degrees from bottom to top otherwise
  void SetFieldOfView(float degrees) { field_of_view_ = degrees; }
  float Near() const { return near_; }
  float Far() const { return far_; }
  void SetFar(float far) { far_ = far; }
  float Depth() const { return depth_; }  // lower ones are drawn first
  void SetDepth(float depth) { depth_ = depth; }
  LayerMask Layers() const { return layers_; }
  void SetLayers(LayerMask layers) { layers_ = layers; }
  Color Background() const { return background_; }
  void SetBackground(Color background) { background_ = background; }
  Asset<RenderTexture> Target() const { return target_; }  // empty: the window
  void SetTarget(Asset<RenderTexture> target) { target_ = std::move(target); }
  // Draws everything with this shader instead of its materials' own; empty: none.
  const std::string& ReplacementShader() const { return replacement_; }
  void SetReplacementShader(std::string shader) { replacement_ = std::move(shader); }

  int PixelWidth() const;
  int PixelHeight() const;
  float Aspect() const { return aspect_ > 0 ? aspect_ : static_cast<float>(PixelWidth()) / PixelHeight(); }
  void SetAspect(float aspect) { aspect_ = aspect; }  // 0: that of the target
  Mat4 View() const;                                  // world to camera, z forward
  Mat4 Projection() const;                            // to -1 ... 1

  Vec3 WorldToScreen(Vec3 point) const;
  Vec3 ScreenToWorld(Vec3 point) const;
  Ray ScreenRay(Vec2 point) const;

 private:
  bool orthographic_ = true;
  float size_ = 10, field_of_view_ = 60, near_ = 0.3f, far_ = 1000, depth_ = 0, aspect_ = 0;
  LayerMask layers_ = kAllLayers;
  Color background_{0, 0, 0, 1};
  Vec2 target_size_{0};  // in pixels: content asks for a render target of its own
  Asset<RenderTexture> target_;
  std::string replacement_;
};

// A short-lived effect of many small pictures. It keeps time only; the display works out where the pictures are.
// Two numbers "a,b" are the range from which each particle draws its own.
class ParticleSystem final : public Listed<ParticleSystem> {
 public:
  void Fields(engine::Fields& f) override;
  void OnEnable() override;

  void Play();                                   // from the start, unless it plays already
  void Stop();                                   // no new particles; those in the air live on
  void Rewind();                                 // as if it had never played
  bool Playing() const;                          // ends by itself once the last particle is gone, unless it loops
  double Age() const;                            // seconds since Play
  double StoppedAt() const { return stopped_; }  // age at which new particles ended

  struct Look {
    float duration = 1;  // seconds in which particles are born
    bool loops = false;
    float rate = 0;      // particles a second
    int burst = 10;      // at once at the start of each round
    Vec2 life{0.5f, 1};  // seconds
    Vec2 speed{1, 2};    // metres a second, pixels in the interface; along y within `spread`
    Vec2 size{0.1f, 0.2f};
    float shrink = 0;               // share of the size lost over a life
    float spread = 30;              // degrees around y; 180 is every direction
    float radius = 0;               // of the ball in which they are born
    float gravity = 0;              // added to the speed each second, downwards
    float spin = 0;                 // degrees a second
    std::vector<Color> colors{{}};  // over a life, first to last
    Asset<Sprite> sprite;           // empty: a soft dot
  };
  const Look& GetLook() const { return look_; }

  // How its particles are drawn; empty: the usual way. The vector "_Area" (left, bottom, right, top in the world) hides
  // what lies outside.
  const Asset<Material>& GetMaterial() const { return material_; }
  void SetMaterial(Asset<Material> material) { material_ = std::move(material); }

 private:
  double Clock() const;

  Look look_;
  Asset<Material> material_;
  bool unscaled_ = false, plays_at_once_ = true;
  double started_ = -1, stopped_ = -1;
};

// Values that every shader reads; 0, or empty, while unset.
struct Graphics {
  static void SetGlobalFloat(const std::string& name, float number);
  static void SetGlobalVector(const std::string& name, Vec4 vector);
  static void SetGlobalMatrix(const std::string& name, const Mat4& matrix);
  static void SetGlobalTexture(const std::string& name, Asset<Texture> texture);
  static float GlobalFloat(std::string_view name);
  static Vec4 GlobalVector(std::string_view name);
  static Mat4 GlobalMatrix(std::string_view name);
  static Asset<Texture> GlobalTexture(std::string_view name);
};

}  // namespace engine
