/*
 * Turns the XML text of an animation into an AnimationController, and holds the parts of a clip
 * that need code: sampling a track and adding an event. ReadAnimation goes through the children of
 * the root, ReadState makes a state with its own clip from each <state>, and ReadPart fills that
 * clip with tracks, events and pictures. Mistakes are handed to the XmlText and reading goes on,
 * so one run can find several. ThrowMistakes has to come before the controller is made, or
 * half-read states would get into it.
 */
#include "engine/motion/animation.h"

#include <algorithm>

#include "engine/assets/files.h"
#include "engine/assets/xml_text.h"

namespace engine {

namespace {

using State = AnimationController::State;

// Element names and the property that their keys drive. ReadPart looks here first, so a further
// kind of track needs a row here and a case in Animator::Show.
const std::pair<std::string_view, AnimationClip::Property> kTracks[] = {
    {"move", AnimationClip::Property::Position},
    {"turn", AnimationClip::Property::Rotation},
    {"scale", AnimationClip::Property::Scale},
};

// "0: 1,1,1; 0.5: 1.2"
std::vector<AnimationClip::Key> ParseKeys(std::string_view text) {
  std::vector<AnimationClip::Key> keys;
  for (const std::string_view part : field_text::Split(text)) {
    const size_t colon = part.find(':');
    if (colon == std::string_view::npos) throw BadField("'" + std::string(part) + "' is no key like 0.5: 1,2,3");
    AnimationClip::Key& key = keys.emplace_back();
    field_text::Parse(key.seconds, part.substr(0, colon));
    field_text::Parse(key.value, part.substr(part.find_first_not_of(' ', colon + 1)));
    // Equal times are refused as well, because Track::At divides by the time between two
    // neighbouring keys.
    if (keys.size() > 1 && key.seconds <= keys[keys.size() - 2].seconds) throw BadField("the keys are not in order");
  }
  // Track::At reads the first key without asking whether there is one.
  if (keys.empty()) throw BadField("no keys");
  return keys;
}

// Reads causes parted by blanks. One without "=" keeps the default value 1, so "play=2 cheer" asks
// for play at 2 or cheer at 1.
std::vector<AnimationController::Cause> ParseCauses(std::string_view text) {
  std::vector<AnimationController::Cause> causes;
  for (const std::string_view one : field_text::Split(text, " ")) {
    // Several blanks in a row leave empty pieces.
    if (one.empty()) continue;
    const size_t equals = one.find('=');
    AnimationController::Cause& cause = causes.emplace_back();
    cause.parameter = one.substr(0, equals);
    if (equals != std::string_view::npos) field_text::Parse(cause.value, one.substr(equals + 1));
  }
  return causes;
}

void ReadPart(XmlText& xml, pugi::xml_node node, AnimationClip& clip) {
  const std::string_view kind = node.name();
  const auto track = std::find_if(std::begin(kTracks), std::end(kTracks), [&](auto& one) { return one.first == kind; });
  if (track != std::end(kTracks)) {
    xml.AllowOnly(node, {"part", "keys"});
    clip.tracks.push_back({node.attribute("part").value(), track->second, ParseKeys(node.attribute("keys").value())});
  } else if (kind == "event") {
    xml.AllowOnly(node, {"at", "call"});
    float at = 0;
    xml.Read(node, "at", at);
    // Goes through AddEvent, so an event written twice in the file is called once.
    clip.AddEvent(at, node.attribute("call").value());
  } else if (kind == "picture") {
    xml.AllowOnly(node, {"at", "sprite"});
    AnimationClip::Picture& picture = clip.pictures.emplace_back();
    xml.Read(node, "at", picture.seconds);
    picture.sprite = node.attribute("sprite").value();
  } else {
    xml.Complain(node, "a state has no <" + std::string(kind) + ">");
  }
}

State ReadState(XmlText& xml, pugi::xml_node node) {
  xml.AllowOnly(node, {"name", "clip", "when", "length", "loops", "next"});
  State state;
  state.name = node.attribute("name").value();
  state.next = node.attribute("next").value();
  state.clip = std::make_shared<AnimationClip>();
  // The state's name stands in when there is no clip attribute.
  state.clip->name = node.attribute("clip").as_string(state.name.c_str());
  // A clip that leads on to another state must end, so `next` decides the default. It is set
  // before the loops attribute is read, which may override it.
  state.clip->loops = state.next.empty();
  xml.Read(node, "loops", state.clip->loops);
  xml.Read(node, "length", state.clip->length);
  if (state.name.empty()) xml.Complain(node, "a state needs a name");
  // Written as a negation so that NaN is refused too. The animator divides by this length.
  if (!(state.clip->length > 0)) xml.Complain(node, "length: a clip lasts longer than 0 seconds");
  try {
    state.causes = ParseCauses(node.attribute("when").value());
  } catch (const std::invalid_argument& error) {
    xml.Complain(node, std::string("when: ") + error.what());
  }
  for (const pugi::xml_node part : node.children()) {
    // Caught for each part, so that a bad one is reported at its own node and the parts after it
    // are still read.
    try {
      ReadPart(xml, part, *state.clip);
    } catch (const std::invalid_argument& error) {
      xml.Complain(part, error.what());
    }
  }
  return state;
}

}  // namespace

// Finds the first key later than the given time and blends from the one before it. With the keys
// 0: 1 and 0.5: 1.2, the time 0.25 gives 1.1. The keys must be in rising order and there must be
// at least one.
Vec3 AnimationClip::Track::At(float seconds) const {
  const auto after = std::find_if(keys.begin(), keys.end(), [&](const Key& key) { return key.seconds > seconds; });
  if (after == keys.begin()) return keys.front().value;
  const Key& before = *(after - 1);
  // Past the last key there is nothing to blend with, so its value holds.
  if (after == keys.end()) return before.value;
  return glm::mix(before.value, after->value, (seconds - before.seconds) / (after->seconds - before.seconds));
}

void AnimationClip::AddEvent(float seconds, std::string method) {
  const Event event{seconds, std::move(method)};
  // Both the time and the method have to be equal; the same method at another time is a further
  // event.
  if (std::find(events.begin(), events.end(), event) == events.end()) events.push_back(event);
}

Asset<AnimationController> ReadAnimation(const std::string& text, const std::string& file) {
  XmlText xml(text, file);
  std::vector<State> states;
  for (const pugi::xml_node node : xml.Root().children()) {
    if (std::string_view(node.name()) == "state") {
      states.push_back(ReadState(xml, node));
    } else {
      xml.Complain(node, "an animation has states only");
    }
  }
  if (states.empty()) xml.Complain(xml.Root(), "an animation needs a state");
  // Checked once the states are all read, since `next` may name a state further down in the file.
  for (const State& state : states) {
    const auto same = [&](const State& other) { return other.name == state.next; };
    if (!state.next.empty() && std::none_of(states.begin(), states.end(), same))
      xml.Complain(xml.Root(), "state '" + state.name + "' goes on with '" + state.next + "', which is missing");
  }
  xml.ThrowMistakes();
  return std::make_shared<AnimationController>(Stem(file), std::move(states));
}

}  // namespace engine
