/*
 * Runs particle effects and trails. Play starts a run; each update moves and ages the particles,
 * drops the old ones, sends out those that are due and, once nothing is alive, carries out the
 * stop action. Playing, stopping and the question whether an effect is alive include the effects
 * below it. A trail instead records the world positions of its object and joins them with fading
 * lines.
 */
#include "platform/draw/world/particles.h"

#include <algorithm>
#include <cmath>

#include "platform/loop/frame.h"
#include "platform/object/described.h"
#include "platform/scenes/scene_object.h"

namespace platform {

DESCRIBE(Particles) {
  BASE(Renderer);
  FIELDS(sprite, count, duration, lifetime, speed, gravity, size, radius, color, colors, paper, loops,
         playsAtOnce, stopAction);
  OPERATIONS(Play, Stop, Restart);
}
DESCRIBE(TrailRenderer) {
  BASE(Renderer);
  FIELDS(startColor, endColor, width, time);
}

std::vector<Ref<Particles>> Particles::Below() const {
  std::vector<Ref<Particles>> all = Object().FindAllBelow<Particles>();
  // The effect itself must not be among them, or Play and Stop would call themselves without end.
  std::erase_if(all, [this](const Ref<Particles>& each) { return each.Get() == this; });
  return all;
}

void Particles::Play() {
  // An effect that already plays goes on undisturbed. This also makes it harmless that deeper
  // effects are reached more than once, by way of each effect above them.
  if (!playing_) time_ = 0, emitted_ = 0;
  playing_ = true;
  for (const Ref<Particles>& each : Below()) each->Play();
}

void Particles::Stop() {
  playing_ = false;
  for (const Ref<Particles>& each : Below()) each->Stop();
}

void Particles::Restart() {
  playing_ = false;
  particles_.clear();
  // Must come before Play, which sets time and count back only for effects that aren't playing.
  for (const Ref<Particles>& each : Below()) each->particles_.clear(), each->playing_ = false;
  Play();
}

bool Particles::IsAlive() const {
  if (playing_ || !particles_.empty()) return true;
  const auto below = Below();
  return std::any_of(below.begin(), below.end(),
                     [](const Ref<Particles>& each) { return each->playing_ || !each->particles_.empty(); });
}

void Particles::SetSortingOfAll(std::string_view layer, int order) {
  SetSortingLayer(layer), SetSortingOrder(order);
  for (const Ref<Particles>& each : Below()) each->SetSortingLayer(layer), each->SetSortingOrder(order);
}

// One after the other they take directions that lie far apart, so that any number spreads evenly.
void Particles::Emit(int number) {
  constexpr float kGoldenAngle = 2.39996f;
  for (int i = 0; i < number; ++i) {
    // The serial number runs on between calls, so a later burst continues the pattern. The share
    // is the fractional part: .7549, then .5098, then .2647. It sets the distance from the centre,
    // the speed from .6 to 1 and the lifetime from .7 to 1 of the full value.
    const float angle = kGoldenAngle * float(++serial_), share = Repeat(.7549f * float(serial_), 1);
    const Vector2 way(std::cos(angle), std::sin(angle));
    particles_.push_back({way * (radius * share), way * (speed * (.6f + .4f * share)), 0,
                          lifetime * (.7f + .3f * share), serial_});
  }
}

void Particles::OnEnable() {
  Renderer::OnEnable();
  if (playsAtOnce) Play();
}

void Particles::OnUpdate() {
  const float step = FrameStep();
  for (Particle& each : particles_) {
    each.age += step;
    each.velocity.y -= gravity * step;
    each.position += each.velocity * step;
  }
  // Old ones go before new ones come, so a new particle is first moved and aged in the next
  // update.
  std::erase_if(particles_, [](const Particle& each) { return each.age >= each.lifetime; });
  if (playing_) {
    time_ += step;
    // A running total, so that rounding loses none: with 16 over .5 seconds, 3 are due after .1
    // and 6 after .2, which sends out 3 more. Without a duration all are due at once.
    const int due = duration > 0 ? int(float(count) * Clamp01(time_ / duration)) : count;
    Emit(due - emitted_);
    emitted_ = std::max(due, emitted_);
    // The time beyond the end carries over, so that loops don't drift: .55 of .5 seconds goes on
    // at .05.
    if (time_ >= duration && loops) time_ = duration > 0 ? std::fmod(time_, duration) : 0, emitted_ = 0;
    if (time_ >= duration && !loops) time_ = duration, playing_ = false;
  }
  // End sets the count back to 0, so the stop action happens once for a run, and not before
  // anything was sent out.
  if (emitted_ > 0 && !IsAlive()) End();
}

void Particles::End() {
  emitted_ = 0;
  if (stopAction == StopAction::Disable) Object().SetActive(false);
  if (stopAction == StopAction::Destroy) Object().Destroy();
}

Rect Particles::LocalBounds() const {
  // The farthest that Emit and gravity can bring a particle, as no share exceeds 1. The default
  // values give .3 + 3 * .8 + 0 + .4 = 3.1, a square of 6.2 units.
  const float reach = radius + speed * lifetime + std::abs(gravity) * lifetime * lifetime / 2 + size;
  return Rect::Around({}, {2 * reach, 2 * reach});
}

void Particles::Draw(DrawList& list) const {
  for (const Particle& each : particles_) {
    const float part = each.age / each.lifetime;
    // Chosen by the particle's own number, so it keeps its colour while others vanish from the
    // list.
    const Color& own = colors.empty() ? color : colors[std::size_t(each.number) % colors.size()];
    // Fades slowly at first: halfway through its life a particle still has .75 of its opacity, and
    // .8 of its size.
    const Color shown = own.WithAlpha(own.a * (1 - part * part));
    const float side = size * (1 - .4f * part);
    if (paper) {
      DrawPaper(list, each, shown);
    } else if (sprite) {
      list.Picture(*sprite, Rect::Around(each.position, {side, side}), {shown});
    } else {
      list.Glow(each.position, side, shown);
    }
  }
}

// A sheet shows its whole width only when it happens to face us.
void Particles::DrawPaper(DrawList& list, const Particle& each, const Color& shown) const {
  // The number shifts the phase, so that sheets sent out together don't turn in step.
  const float turn = each.age * 5 + float(each.number);
  const Vector2 way(std::cos(turn), std::sin(turn)), across(-way.y, way.x);
  // Half the width swings between .15 and .35 of the size, so a sheet never thins to nothing.
  const Vector2 length = way * (size / 2),
                width = across * (size * (.15f + .2f * std::abs(std::sin(2.3f * turn))));
  const Vector2 sheet[] = {each.position - length - width, each.position + length - width,
                           each.position + length + width, each.position - length + width};
  list.Polygon(sheet, shown);
}

void Particles::DrawInWorld(DrawList& list) const {
  // From here on the list takes positions in the object's space, as Draw gives them.
  list.view.matrix = list.view.matrix * Object().World();
  Draw(list);
}

void TrailRenderer::OnLateUpdate() {
  for (Place& place : places_) place.age += FrameStep();
  std::erase_if(places_, [this](const Place& place) { return place.age > time; });
  const Vector2 now = Object().Position().XY();
  // A resting object adds no places, so its trail runs out until a single one is left, which draws
  // no line.
  if (places_.empty() || places_.back().at != now) places_.push_back({now, 0});
}

Rect TrailRenderer::LocalBounds() const {
  Vector2 low, high;
  // The places are in the world, but the bounds are asked for in the object's space.
  const Matrix back = Object().World().Inverse();
  for (const Place& place : places_) {
    const Vector2 at = back.Point(place.at).XY();
    low = Min(low, at), high = Max(high, at);
  }
  return Rect::Between(low, high).Grown(width / 2);
}

void TrailRenderer::DrawInWorld(DrawList& list) const {
  for (std::size_t i = 1; i < places_.size(); ++i) {
    const Vector2 piece[] = {places_[i - 1].at, places_[i].at};
    // The newer end sets the colour of the whole piece: at age .25 of .5 seconds it is halfway
    // between the two.
    list.Line(piece, width, Lerp(startColor, endColor, places_[i].age / time));
  }
}

}  // namespace platform
