/*
 * Computes the poses of figures from formulas over time. A motion joins a stance, which sets the
 * body as a whole, and a gesture, which runs after it and overwrites the joints it needs. MotionOf
 * picks the motion from kMotions by number or name. Find keeps a Figure for each animator,
 * restarts its clock when the motion changes, blends for a moment and answers further calls in the
 * same frame from the stored pose. EndFrame compares with the current frame number, so it must run
 * before that number moves on.
 */
#include "display/poses.h"

#include <algorithm>
#include <cmath>

#include "engine/clock.h"

namespace display {

using engine::Vec3;

namespace {

constexpr float kBlend = 0.3f;  // seconds in which a figure changes from one motion to the next
constexpr float kSpeedUp = 12;  // share of the way a second, meanwhile
constexpr float kHips = 0.6f;   // metres above the ground

// Swings between -1 and 1, so many times a second.
float Swing(float seconds, float times, float from = 0) {
  // `from` is a share of a full swing: 0.25 begins at the top, at 1.
  return std::sin((seconds * times + from) * glm::two_pi<float>());
}
// Goes from 0 to 1 and back, starting at 0 so that a gesture begins without a jump: at 2 times a
// second it reaches 1 after 0.25 seconds.
float Rise(float seconds, float times) { return 0.5f - 0.5f * std::cos(seconds * times * glm::two_pi<float>()); }

// Angles about x lift a hanging limb forward when they are negative; about z they move it sideways.
void Arms(Pose& pose, Vec3 left, Vec3 right) {
  // Replaces all three angles of both arms, so nothing of what the stance gave them remains.
  pose[Joint::ArmL] = left;
  pose[Joint::ArmR] = right;
}
// The sign of `out` is mirrored between the arms: positive spreads them, negative brings the hands
// together.
void BothArms(Pose& pose, float forward, float out = 0) { Arms(pose, {-forward, 0, -out}, {-forward, 0, out}); }

// How a figure holds itself.
void Stand(Pose& pose, float t) {
  // The rates of arms and head differ, so the two together repeat only after 100 seconds.
  BothArms(pose, 2 * Swing(t, 0.3f), 5);
  pose[Joint::Head].y = 8 * Swing(t, 0.13f);
}
void Walk(Pose& pose, float t) {
  // One step drives all limbs. When it is positive, the left leg and the right arm are in front,
  // the other two behind.
  const float step = Swing(t, 1.9f);
  pose[Joint::LegL].x = -34 * step;
  pose[Joint::LegR].x = 34 * step;
  // 24 plus or minus 24 keeps the knee between 0 and 48 degrees, so it doesn't bend the wrong way.
  pose[Joint::ShinL].x = 24 + 24 * Swing(t, 1.9f, 0.3f);
  pose[Joint::ShinR].x = 24 - 24 * Swing(t, 1.9f, 0.3f);
  Arms(pose, {30 * step, 0, -6}, {-30 * step, 0, 6});
  // The absolute value lifts the body twice in a full swing, once for each leg.
  pose.at.y = 0.03f * std::abs(Swing(t, 1.9f));
}
void Sit(Pose& pose, float t) {
  // Thighs go forward and shins back by nearly the same angle, so the lower legs hang about
  // straight down.
  for (Joint leg : {Joint::LegL, Joint::LegR}) pose[leg].x = -86;
  for (Joint shin : {Joint::ShinL, Joint::ShinR}) pose[shin].x = 84;
  BothArms(pose, 38, 2);
  pose[Joint::Head].y = 10 * Swing(t, 0.17f);
}
void Kneel(Pose& pose, float t) {
  // Starts from Sit for the thighs, arms and head, then folds the shins back under the thighs and
  // lowers the figure.
  Sit(pose, t);
  for (Joint shin : {Joint::ShinL, Joint::ShinR}) pose[shin].x = 170;
  pose.at.y = -0.4f;
}
void Lie(Pose& pose, float t) {
  // A negative x tips the upright figure backward, so it lies on its back.
  pose.lie.x = -90;
  pose.at = {0, 0.45f, 0.6f};
  BothArms(pose, 4, 12);
  pose[Joint::LegL].x = -2 * Rise(t, 0.2f);
}
void Float(Pose& pose, float t) {
  // A positive x tips it forward, almost flat and face down; the head is bent back to look ahead.
  pose.lie.x = 78;
  pose.at = {0, -0.05f + 0.04f * Swing(t, 0.7f), -0.4f};
  pose[Joint::LegL].x = 18 * Swing(t, 1.8f);
  pose[Joint::LegR].x = -18 * Swing(t, 1.8f);
  pose[Joint::Head].x = -50;
}
void Soak(Pose& pose, float t) {
  // Sit comes first, because its arms are replaced below.
  Sit(pose, t);
  pose.at.y = -0.45f;
  BothArms(pose, 10, 62);
}

// What it does meanwhile.
void Still(Pose&, float) {}
void Reach(Pose& pose, float t) { BothArms(pose, 60 + 14 * Swing(t, 0.6f)); }
// Changes one angle of one arm; the other arm and the sideways angle stay as the stance left them.
void Pat(Pose& pose, float t) { pose[Joint::ArmR].x = -64 - 26 * Swing(t, 1.6f); }
void Pull(Pose& pose, float t) {
  // Comes down from -150, over the head, to -60 and goes back; the body leans along in the same
  // rhythm.
  pose[Joint::ArmR] = {-150 + 90 * Rise(t, 0.7f), 0, 10};
  pose[Joint::Body].x = 8 * Rise(t, 0.7f);
}
void HoldCards(Pose& pose, float t) {
  BothArms(pose, 74 + 4 * Swing(t, 0.4f), -12);
  pose[Joint::Head].x = 14;
}
void Embrace(Pose& pose, float t) { Arms(pose, {-20, 0, -78 - 4 * Swing(t, 0.4f)}, {-38, 0, 2}); }
void Eat(Pose& pose, float t) {
  Arms(pose, {-56 - 46 * Rise(t, 0.5f), 0, 14}, {-58, 0, -10 + 8 * Swing(t, 1.5f)});
  pose[Joint::Head].x = 12 - 10 * Rise(t, 0.5f);
}
void Drink(Pose& pose, float t) {
  // The cap makes the arm rest at the mouth: from where Rise passes 0.625 until it falls below
  // that again, the sip stays at 1.
  const float sip = std::min(1.f, 1.6f * Rise(t, 0.22f));
  pose[Joint::ArmR] = {-46 - 74 * sip, 0, -16 * sip};
  pose[Joint::Head].x = -14 * sip;
}
void Droop(Pose& pose, float t) {
  BothArms(pose, 12 + 3 * Swing(t, 0.5f), 2);
  pose[Joint::Head].x = 38;
  pose[Joint::Body].x = 14;
}
void Clap(Pose& pose, float t) {
  // `out` runs from -18, hands together, to 8, slightly apart.
  const float apart = 26 * Rise(t, 2.4f);
  BothArms(pose, 86, apart - 18);
}
void Sweep(Pose& pose, float t) { BothArms(pose, 70, -16 + 34 * Rise(t, 0.8f)); }
void Cheer(Pose& pose, float t) {
  BothArms(pose, 165 + 12 * Swing(t, 2), 18);
  pose[Joint::Head].x = -12;
}
void Jump(Pose& pose, float t) {
  // Adds 2.2 hops a second to Cheer, since the absolute value doubles the 1.1.
  Cheer(pose, t);
  pose.at.y = 0.16f * std::abs(Swing(t, 1.1f));
}
void Deal(Pose& pose, float t) {
  // The right arm lifts from -50 to -84 while it sweeps from -26 to 32 sideways, so one value
  // makes the whole throw.
  const float throwing = Rise(t, 1.3f);
  Arms(pose, {-62, 0, 14}, {-50 - 34 * throwing, 0, -26 + 58 * throwing});
  pose[Joint::Body].y = 18 * Swing(t, 0.33f);
}
void Spin(Pose& pose, float t) { Arms(pose, {-30, 0, -8}, {-70, 0, -30 + 60 * Rise(t, 0.9f)}); }
void Carry(Pose& pose, float) { pose[Joint::ArmR] = {-96, 0, 8}; }
void Bow(Pose& pose, float t) {
  // As in Drink, the cap holds the figure at its lowest for a while.
  const float low = std::min(1.f, 1.5f * Rise(t, 0.3f));
  pose[Joint::Body].x = 30 * low;
  Arms(pose, {-8, 0, -4}, {-52 * low, 0, -24 * low});
}
void Wipe(Pose& pose, float t) {
  // The second swing is a quarter ahead of the first, so the hand goes round instead of to and
  // fro.
  Arms(pose, {-74, 0, 16}, {-72 + 8 * Swing(t, 1.2f), 0, -14 + 10 * Swing(t, 1.2f, 0.25f)});
}
void Fry(Pose& pose, float t) { Arms(pose, {-64 + 12 * Swing(t, 1.4f), 0, 0}, {-62, 0, 16 * Swing(t, 1.4f, 0.25f)}); }
void Dance(Pose& pose, float t) {
  // Arms, body and legs share one beat and so keep time.
  const float beat = Swing(t, 1);
  Arms(pose, {-90 - 60 * beat, 0, -30}, {-90 + 60 * beat, 0, 30});
  pose[Joint::Body] = {0, 22 * beat, 8 * beat};
  // Lifts one leg at a time: a beat of 0.5 puts the left at -11 and the right at 0, a beat of -0.5
  // the other way round.
  pose[Joint::LegL].x = -22 * std::max(beat, 0.f);
  pose[Joint::LegR].x = 22 * std::min(beat, 0.f);
  pose.at.y = 0.05f * std::abs(beat);
  pose.lie.y = 20 * Swing(t, 0.25f);
}
// The slightly different rates let the hands drift in and out of step.
void Type(Pose& pose, float t) { Arms(pose, {-70 + 7 * Swing(t, 3), 0, 6}, {-70 - 7 * Swing(t, 3.4f), 0, -6}); }
void Photograph(Pose& pose, float) { BothArms(pose, 112, -20); }
void HoldHead(Pose& pose, float t) {
  BothArms(pose, 158, -20);
  pose[Joint::Head] = {20, 14 * Swing(t, 0.8f), 0};
}
void Chop(Pose& pose, float t) { Arms(pose, {-58, 0, 10}, {-62 - 20 * Rise(t, 2.2f), 0, -6}); }
void ShakeHead(Pose& pose, float t) {
  pose[Joint::Head].y = 32 * Swing(t, 1.1f);
  BothArms(pose, 24, 26);
}
void HoldHand(Pose& pose, float) { pose[Joint::ArmL] = {-8, 0, -34}; }
void Crawl(Pose& pose, float t) {
  // The arms are half a stroke apart: as the left goes from -180 to -60, the right goes from -60
  // to -180.
  Arms(pose, {-180 + 120 * Rise(t, 0.7f), 0, -14}, {-60 - 120 * Rise(t, 0.7f), 0, 14});
}
void Kick(Pose& pose, float t) {
  // Swings the shins against each other between 20 and 80 degrees, in place of the fixed angle of
  // the stance.
  pose[Joint::ShinL].x = 50 + 30 * Swing(t, 0.9f);
  pose[Joint::ShinR].x = 50 - 30 * Swing(t, 0.9f);
  BothArms(pose, -20, 20);
}
void Wave(Pose& pose, float t) { pose[Joint::ArmR] = {-160, 0, 24 + 22 * Swing(t, 1.6f)}; }
void LookAtWatch(Pose& pose, float) {
  pose[Joint::ArmL] = {-84, 0, 30};
  pose[Joint::Head] = {24, -12, 0};
}
void LookAround(Pose& pose, float t) {
  // Borrows the raised arms and turns the body with them.
  Photograph(pose, t);
  pose[Joint::Body].y = 46 * Swing(t, 0.25f);
}
void Stamp(Pose& pose, float t) {
  pose[Joint::LegR].x = -46 * Rise(t, 1.6f);
  pose[Joint::ShinR].x = 50 * Rise(t, 1.6f);
  BothArms(pose, -12, 22);
}
void Point(Pose& pose, float t) { pose[Joint::ArmR] = {-88 + 10 * Swing(t, 1.5f), 20 * Swing(t, 0.3f), 0}; }
void HoldSkirt(Pose& pose, float t) {
  BothArms(pose, 28 + 4 * Swing(t, 1.5f), -10);
  pose[Joint::Body].x = 12;
}
void BlowKiss(Pose& pose, float t) {
  const float away = Rise(t, 0.8f);
  pose[Joint::ArmR] = {-130 + 40 * away, 0, -24 + 44 * away};
}
void ShowOff(Pose& pose, float t) { Arms(pose, {30, 0, -38}, {-165, 0, 14 + 4 * Swing(t, 0.4f)}); }
void Flip(Pose& pose, float t) {
  // In every two seconds the figure waits for half a second, turns over in the next one and waits
  // again.
  const float through = std::clamp(std::fmod(t, 2.f) - 0.5f, 0.f, 1.f);
  pose.lie.x = -360 * through;
  // The terms with kHips undo what a turn about the feet does to a point at hip height, so the
  // figure turns about its hips. Half way through, y is 1.5 + 0.6 * 2 = 2.7 and z is back at 0.
  pose.at = {0, 1.5f * std::sin(through * glm::pi<float>()) + kHips * (1 - std::cos(through * glm::two_pi<float>())),
             kHips * std::sin(through * glm::two_pi<float>())};
  BothArms(pose, 160 * std::sin(through * glm::pi<float>()), 10);
}
void Aim(Pose& pose, float) { BothArms(pose, 88, -18); }
void Leap(Pose& pose, float t) {
  Arms(pose, {-150, 0, -30 - 14 * Swing(t, 3)}, {-150, 0, 30 + 14 * Swing(t, 3)});
  pose[Joint::LegL].x = -40;
  pose[Joint::LegR].x = 30;
  pose[Joint::ShinR].x = 40;
}
void Strike(Pose& pose, float t) {
  // Arm and body share the same Rise, so the body leans into the blow as the arm comes down.
  pose[Joint::ArmR] = {-165 + 110 * Rise(t, 2), 0, 6};
  pose[Joint::Body].x = 16 * Rise(t, 2);
}
void Cuffed(Pose& pose, float t) {
  BothArms(pose, 50, -26);
  pose[Joint::Head] = {24, 5 * Swing(t, 0.3f), 0};
}

}  // namespace

// Chosen by the number of the parameter "play", or by its name, which a controller's state may have.
struct Motion {
  // -1 marks a motion that is found by name alone, since numbers are compared when positive.
  int play;
  std::string_view name;
  void (*stance)(Pose&, float seconds);
  void (*gesture)(Pose&, float seconds);
};

namespace {

// The order matters: the first match wins, and MotionOf falls back on the second row. A new row
// must not move "stand" from there.
constexpr Motion kMotions[] = {
    {1, "walk", Walk, Still},
    {2, "stand", Stand, Still},
    {3, "sit", Sit, Still},
    {4, "get_up", Stand, Still},
    {5, "take_chips", Stand, Reach},
    {6, "pat_machine", Sit, Pat},
    {7, "play_cards", Sit, HoldCards},
    {8, "embrace", Sit, Embrace},
    {9, "pull_lever", Sit, Pull},
    {10, "eat", Sit, Eat},
    {11, "drink", Sit, Drink},
    {12, "droop", Sit, Droop},
    {13, "clap", Sit, Clap},
    {14, "take_winnings", Sit, Sweep},
    {15, "win", Stand, Cheer},
    {16, "deal", Stand, Deal},
    {17, "collect_cards", Stand, Sweep},
    {18, "spin", Stand, Spin},
    {19, "collect_chips", Stand, Sweep},
    {20, "carry", Walk, Carry},
    {21, "tap", Sit, Pat},
    {31, "welcome", Stand, Bow},
    {32, "wipe", Stand, Wipe},
    {33, "fry", Stand, Fry},
    {34, "dance", Stand, Dance},
    {35, "type", Stand, Type},
    {36, "photograph", Stand, Photograph},
    {37, "despair", Sit, HoldHead},
    {38, "chop", Stand, Chop},
    {39, "cheer", Stand, Jump},
    {40, "shake_head", Stand, ShakeHead},
    {41, "lie", Lie, Still},
    {42, "paddle", Sit, Kick},
    {43, "hold_hand", Walk, HoldHand},
    {44, "swim", Float, Crawl},
    {45, "play_piano", Sit, Type},
    {46, "wave", Stand, Wave},
    {47, "grill", Stand, Fry},
    {48, "soak", Soak, Still},
    {49, "kneel_and_drink", Kneel, Drink},
    {50, "kneel", Kneel, Still},
    {-1, "look_at_watch", Stand, LookAtWatch},
    {-1, "look_around", Stand, LookAround},
    {-1, "stamp", Stand, Stamp},
    {-1, "point", Stand, Point},
    {-1, "hold_skirt", Stand, HoldSkirt},
    {-1, "blow_kiss", Stand, BlowKiss},
    {-1, "pose", Stand, ShowOff},
    {-1, "flip", Stand, Flip},
    {-1, "aim", Stand, Aim},
    {-1, "cuffed", Stand, Cuffed},
    {-1, "leap", Stand, Leap},
    {-1, "strike", Stand, Strike},
    {-1, "sip", Stand, Drink},
    {-1, "serve", Stand, Carry},
};

const Motion& MotionOf(int play, std::string_view name) {
  // A positive number decides alone and the name is ignored; with 0 or less the name decides.
  for (const Motion& motion : kMotions)
    if (play > 0 ? motion.play == play : motion.name == name) return motion;
  // An unknown number or name gives "stand".
  return kMotions[1];
}

// The state that the controller has for this number tells the motion by its name; without one the number does.
const Motion& MotionOf(const engine::Animator& figure, int play) {
  if (const auto& controller = figure.Controller())
    for (const auto& state : controller->States())
      for (const auto& cause : state.causes)
        if (cause.parameter == "play" && cause.value == play) return MotionOf(0, state.name);
  const std::string& name = figure.StateName();
  // Without a positive number the state's name may itself be one: "12" gives 12, while "walk"
  // gives 0 and is then looked up as a name.
  return MotionOf(play > 0 ? play : std::atoi(name.c_str()), name);
}

// A share of 1 takes over `to` entirely. Angles are mixed as plain numbers, not by the shorter way
// round.
void Approach(Pose& from, const Pose& to, float share) {
  for (int i = 0; i < static_cast<int>(Joint::Count); ++i) from.turn[i] = glm::mix(from.turn[i], to.turn[i], share);
  from.lie = glm::mix(from.lie, to.lie, share);
  from.at = glm::mix(from.at, to.at, share);
}

}  // namespace

const Pose& Poses::Find(const engine::Animator& figure) {
  Figure& shown = figures_[&figure];
  const int64_t frame = engine::Time::Frame();
  // A second blend in the same frame would bring the figure too far along.
  if (shown.frame == frame) return shown.pose;
  // Tells whether the figure was asked for in the frame before, and notes this frame in the same
  // step. After a gap the stored pose is out of date and isn't blended from.
  const bool followed = std::exchange(shown.frame, frame) == frame - 1;
  const int play = figure.Integer("play");
  // A new number or another clip, compared by address, restarts the clock, so that the motion
  // begins at 0 seconds.
  if (!shown.motion || shown.play != play || shown.clip != &figure.Clip()) {
    shown.play = play;
    shown.clip = &figure.Clip();
    shown.motion = &MotionOf(figure, play);
    shown.since = engine::Time::Now();
  }
  const auto seconds = static_cast<float>(engine::Time::Now() - shown.since);
  // Starts from zeros each time, so joints that neither function sets return to rest.
  Pose pose;
  shown.motion->stance(pose, seconds);
  shown.motion->gesture(pose, seconds);
  const bool changing = followed && seconds < kBlend;
  // The share depends on the length of the frame, so the blend takes equally long at any frame
  // rate: with 1/60 second it is 1 - exp(-0.2), about 0.18 of what is left. Once kBlend is over,
  // the share of 1 closes the remaining gap.
  Approach(shown.pose, pose, changing ? 1 - std::exp(-kSpeedUp * engine::Time::Delta()) : 1);
  return shown.pose;
}

void Poses::EndFrame() {
  std::erase_if(figures_, [](const auto& one) { return one.second.frame != engine::Time::Frame(); });
}

}  // namespace display
