/*
 * Finds out which colliders began or ceased to touch a trigger, and tells the components on both
 * sides. Each step looks only at colliders that changed, compares their present partners with the
 * remembered ones, and collects the differences as news to be told at the end.
 */
#include "engine/physics/contacts.h"

#include <algorithm>
#include <utility>

#include "engine/log.h"
#include "engine/physics/physics.h"

namespace engine {

namespace {
constexpr float kTouch = 0.02f;  // metres between two things that touch
}

// Everybody is told after all contacts are known: handlers may move and destroy what they like.
void Contacts::Step() {
  // Must come first, since refreshing the late movers puts them on the restless list.
  all_.SyncMovers();
  all_.TakeRestless(restless_);
  for (int number : restless_) Look(number);
  for (const News& news : std::exchange(news_, {})) Tell(news);
}

bool Contacts::Notice(int one, int other) const {
  const auto &a = all_[one], &b = all_[other];
  return a.object != b.object && (a.trigger || b.trigger) && Physics::LayersMeet(a.object->Layer(), b.object->Layer());
}

void Contacts::Look(int number) {
  if (number >= static_cast<int>(partners_.size())) partners_.resize(static_cast<size_t>(number) + 1);
  found_.clear();
  // One that is switched off finds nobody, so all its pairs end below.
  if (all_[number].collider) {
    const Volume& volume = all_[number].volume;
    Bounds around = volume.Around();
    around.min -= kTouch;
    around.max += kTouch;
    const auto visit = [&](int other) {
      if (Notice(number, other) && Between(volume, all_[other].volume).distance <= kTouch) found_.push_back(other);
    };
    all_.Triggers().Visit(around, visit);
    // One side of a pair must be a trigger, so solids and movers matter only to a trigger.
    if (all_[number].trigger) {
      all_.Solids().Visit(around, visit);
      all_.Movers().Visit(around, visit);
    }
  }
  // Sorted by appearance, so that the order of the news does not hang on the order in the grid.
  std::sort(found_.begin(), found_.end(), [&](int a, int b) { return all_[a].since < all_[b].since; });
  // A copy, because Begin and End change the original. With 3 and 5 before and 5 and 8 found, 3
  // ends and 8 begins.
  before_ = partners_[number];
  for (int partner : before_)
    if (std::find(found_.begin(), found_.end(), partner) == found_.end()) End(number, partner);
  for (int partner : found_)
    if (std::find(before_.begin(), before_.end(), partner) == before_.end()) Begin(number, partner);
  // Only now may the number be given away, as no pair holds it any more.
  if (!all_[number].collider) all_.Release(number);
}

void Contacts::Begin(int number, int partner) {
  if (partner >= static_cast<int>(partners_.size())) partners_.resize(static_cast<size_t>(partner) + 1);
  partners_[number].push_back(partner);
  // Noted on both sides, so when the partner is looked at in the same step, the pair is not news
  // again.
  partners_[partner].push_back(number);
  news_.push_back({all_[number].handle, all_[partner].handle, true});
}

void Contacts::End(int number, int partner) {
  std::erase(partners_[number], partner);
  std::erase(partners_[partner], number);
  news_.push_back({all_[number].handle, all_[partner].handle, false});
}

void Contacts::Tell(const News& news) {
  const Hook hook = news.begins ? &Component::OnTriggerEnter : &Component::OnTriggerExit;
  Tell(news.one, news.other, hook);
  Tell(news.other, news.one, hook);
}

void Contacts::Tell(Ref<Collider> listener, Ref<Collider> other, Hook hook) {
  if (!listener || !other) return;
  for (const Ref<Component> component : listener->object()->Components()) {
    // Asked again for each component, because a handler before it may have destroyed either side.
    if (!component || !other || !component->ActiveInScene()) continue;
    Guard([&] { return component->Where("on a contact"); }, [&] { ((*component).*hook)(other); });
  }
}

}  // namespace engine
