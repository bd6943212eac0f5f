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
  all_.SyncMovers();
  all_.TakeRestless(restless_);
  for (int number : restless_) Look(number);
  for (const News& news : std::exchange(news_, {})) Tell(news);
}

Contacts::Kind Contacts::KindOf(int one, int other) const {
  const auto &a = all_[one], &b = all_[other];
  if (a.object == b.object) return Kind::None;
  const bool trigger = a.trigger || b.trigger;
  if (!trigger && (a.mover || b.mover || !(a.body || b.body))) return Kind::None;
  if (!Physics::LayersMeet(a.object->Layer(), b.object->Layer())) return Kind::None;
  return trigger ? Kind::Trigger : Kind::Solid;
}

void Contacts::Look(int number) {
  if (number >= static_cast<int>(partners_.size())) partners_.resize(static_cast<size_t>(number) + 1);
  found_.clear();
  if (all_[number].collider) {
    const Volume& volume = all_[number].volume;
    Bounds around = volume.Around();
    around.min -= kTouch;
    around.max += kTouch;
    const auto visit = [&](int other) {
      const Kind kind = KindOf(number, other);
      if (kind != Kind::None && Between(volume, all_[other].volume).distance <= kTouch) found_.push_back({other, kind});
    };
    all_.Triggers().Visit(around, visit);
    if (!all_[number].mover) all_.Solids().Visit(around, visit);  // movers meet triggers alone
    if (all_[number].trigger) all_.Movers().Visit(around, visit);
  }
  std::sort(found_.begin(), found_.end(),
            [&](const Partner& a, const Partner& b) { return all_[a.number].since < all_[b.number].since; });
  before_ = partners_[number];
  for (const Partner& partner : before_)
    if (std::find(found_.begin(), found_.end(), partner) == found_.end()) End(number, partner);
  for (const Partner& partner : found_)
    if (std::find(before_.begin(), before_.end(), partner) == before_.end()) Begin(number, partner);
  if (!all_[number].collider) all_.Release(number);
}

void Contacts::Begin(int number, Partner partner) {
  if (partner.number >= static_cast<int>(partners_.size())) partners_.resize(static_cast<size_t>(partner.number) + 1);
  partners_[number].push_back(partner);
  partners_[partner.number].push_back({number, partner.kind});
  news_.push_back({all_[number].handle, all_[partner.number].handle, partner.kind, true});
}

void Contacts::End(int number, Partner partner) {
  std::erase(partners_[number], partner);
  std::erase(partners_[partner.number], Partner{number, partner.kind});
  news_.push_back({all_[number].handle, all_[partner.number].handle, partner.kind, false});
}

void Contacts::Tell(const News& news) {
  constexpr Hook kHooks[2][2] = {{&Component::OnTriggerExit, &Component::OnTriggerEnter},
                                 {&Component::OnContactExit, &Component::OnContactEnter}};
  const Hook hook = kHooks[news.kind == Kind::Solid][news.begins];
  Tell(news.one, news.other, hook);
  Tell(news.other, news.one, hook);
}

void Contacts::Tell(Ref<Collider> listener, Ref<Collider> other, Hook hook) {
  if (!listener || !other) return;
  for (const Ref<Component> component : listener->object()->Components()) {
    if (!component || !other || !component->ActiveInScene()) continue;
    Guard([&] { return component->Where("on a contact"); }, [&] { ((*component).*hook)(other); });
  }
}

}  // namespace engine
