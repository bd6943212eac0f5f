#pragma once

#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "engine/assets/asset.h"
#include "engine/math.h"

namespace engine {

// What changes over the seconds of a clip: places of parts, pictures, calls.
struct AnimationClip {
  struct Event {
    float seconds;
    std::string method;
    bool operator==(const Event&) const = default;
  };
  struct Key {
    float seconds;
    Vec3 value;  // between two keys it changes evenly; before the first and after the last it holds
  };
  enum class Property { Position, Rotation, Scale };  // local; rotation in Euler degrees
  struct Track {
    std::string part;  // path below the animated object; "" itself
    Property property{};
    std::vector<Key> keys;
    Vec3 At(float seconds) const;
  };
  struct Picture {
    float seconds = 0;
    std::string sprite;  // by name, for the object's SpriteRenderer until the next one
  };

  std::string name;
  float length = 1;
  bool loops = true;
  std::vector<Event> events;
  std::vector<Track> tracks;
  std::vector<Picture> pictures;

  // Calls OnClipEvent(method) on the components of whatever object plays the clip, in each round. Asking again for the
  // same call at the same time changes nothing.
  void AddEvent(float seconds, std::string method);
};

// The states of an animator, and what makes each of them begin.
class AnimationController final : public AnyAsset {
 public:
  struct Cause {
    std::string parameter;
    int value = 1;
  };
  struct State {
    std::string name;
    std::shared_ptr<AnimationClip> clip;
    std::string next;           // begins once the clip has ended; "" none
    std::vector<Cause> causes;  // a parameter that changes to such a value begins the state
  };

  AnimationController(std::string name, std::vector<State> states)
      : AnyAsset(std::move(name)), states_(std::move(states)) {}
  // The first one is where an animator starts, and where it returns when the switch that began a state goes off.
  const std::vector<State>& States() const { return states_; }

 private:
  std::vector<State> states_;
};

// <animation>
//   <state name="stand" when="play=2" length="2"/>
//   <state name="sit_down" when="play=3" length="0.6" next="sit"/>       with `next` or loops="false" it plays once
//   <state name="sit" clip="Sitting" length="3">                         clip: its name, by default that of the state
//     <event at="0.1" call="OnSit"/>
//   </state>
//   <state name="cheer" when="cheer">                                    a switch; several parted by blanks
//     <scale part="Head" keys="0: 1; 0.5: 1.2; 1: 1"/>                   also <move> and <turn>, with x,y,z
//     <picture at="0.5" sprite="effects/star"/>
//   </state>
// </animation>
// Mistakes throw ContentError.
Asset<AnimationController> ReadAnimation(const std::string& xml, const std::string& file);

}  // namespace engine
