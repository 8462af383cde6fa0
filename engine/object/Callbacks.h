/*
 * Lists each callback once, with the type of its argument, and derives an enum from the list.
 * ENGINE_CALLBACKS applies whatever macro it is given to each row, so other code can build
 * matching declarations or tables from the same rows. The position of a row becomes its number,
 * which Component::Notify uses to look up the handler in the component's type. The argument
 * travels there as an untyped pointer, so whoever raises a callback must pass the type its row
 * names, and nothing for void.
 */
#pragma once

#include <cstdint>

// Names are enough here, since the rows use these types only by reference; this keeps the header
// light. Code that looks inside an argument must include its full definition.
class ParticleSystem;
class Pool;
struct Contact;
struct ParticleHit;
struct PointerEvent;
struct SelectEvent;

// What the engine calls on a component, in a table so that a component writes only what it needs. A new callback is a
// line here; whoever raises it uses Object::Notify or Component::Notify.
#define ENGINE_CALLBACKS(X)                                                                               \
    /* life */                                                                                            \
    X(OnCreate, void)                                                                                     \
    X(OnEnable, void)                                                                                     \
    X(Start, void)                                                                                        \
    X(PhysicsStep, void)                                                                                  \
    X(Update, void)                                                                                       \
    X(LateUpdate, void)                                                                                   \
    X(OnDisable, void)                                                                                    \
    X(OnDestroy, void)                                                                                    \
    /* hierarchy and pools */                                                                             \
    X(OnChildrenChanged, void)                                                                            \
    X(OnTaken, Pool&)                                                                                     \
    X(OnGivenBack, Pool&)                                                                                 \
    /* physics */                                                                                         \
    X(OnTriggerBegin, const Contact&)                                                                     \
    X(OnTriggerStay, const Contact&)                                                                      \
    X(OnTriggerEnd, const Contact&)                                                                       \
    X(OnCollisionBegin, const Contact&)                                                                   \
    X(OnCollisionStay, const Contact&)                                                                    \
    X(OnCollisionEnd, const Contact&)                                                                     \
    X(OnParticleHit, const ParticleHit&)                                                                  \
    X(OnParticlesEntered, ParticleSystem&)                                                                \
    X(OnPress, void)                                                                                      \
    /* drawing */                                                                                         \
    X(OnSeen, void)                                                                                       \
    X(OnUnseen, void)                                                                                     \
    /* interface */                                                                                       \
    X(OnRectChanged, void)                                                                                \
    X(OnPointerEnter, PointerEvent&)                                                                      \
    X(OnPointerExit, PointerEvent&)                                                                       \
    X(OnPointerDown, PointerEvent&)                                                                       \
    X(OnPointerUp, PointerEvent&)                                                                         \
    X(OnPointerClick, PointerEvent&)                                                                      \
    X(OnDragBegin, PointerEvent&)                                                                         \
    X(OnDrag, PointerEvent&)                                                                              \
    X(OnDragEnd, PointerEvent&)                                                                           \
    X(OnScroll, PointerEvent&)                                                                            \
    X(OnSelect, SelectEvent&)                                                                             \
    X(OnDeselect, SelectEvent&)                                                                           \
    X(OnSubmit, SelectEvent&)                                                                             \
    X(OnCancel, SelectEvent&)                                                                             \
    X(OnMove, SelectEvent&)

// The values run from 0 in the order of the rows: OnCreate is 0, OnEnable 1, OnTriggerBegin 11.
// Count comes after the last row and so equals their number, 37, which suits it as the size of a
// table indexed by callback. Inserting a row shifts all later values, so they shouldn't be stored
// as numbers. The underlying type must match the forward declaration in Component.h, and its 8
// bits leave room for 255 rows.
enum class Callback : uint8_t {
// Takes just the name of each row; the argument type has no part in the enum. X is undefined again
// afterwards, so that the next user of the table can define its own.
#define X(name, argument) name,
    // The rows expand on one logical line, each ending in a comma, which is why Count can follow
    // directly. Comments between the rows must stay in block form: a line comment would swallow
    // every row after it, because the backslashes join the lines first.
    ENGINE_CALLBACKS(X)
#undef X
        Count
};
