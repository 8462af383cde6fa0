/*
 * Duplicates an object with its components and children, in two passes over shared twin marks.
 * Tree makes the new objects and components and notes each source with its copy; Fields then fills
 * the components by their type's CopyPlan and turns references within the tree to the copies. The
 * passes can't be merged, since a field may refer to something further down that has no copy yet.
 * Make runs both, attaches the finished copy to its parent and only then lets callbacks run.
 */
#include <cstring>
#include <memory>
#include <unordered_map>

#include "engine/object/LifeCycle.h"
#include "engine/object/Value.h"
#include "engine/scene/Scene.h"

namespace {

// How the fields of one type are copied: neighbours that are plain bytes go in one piece.
struct CopyPlan {
    struct Piece {
        uint32_t offset, size;
    };
    std::vector<Piece> pieces;
    std::vector<const Field*> values;
    std::vector<const Field*> references;

    // Only neighbours without a gap merge: 4 bytes at offset 16 and 4 at 20 become one piece of 8
    // at 16, while a next field at 28 starts a new one. A field that refers to something is listed
    // a second time, since it is copied first and redirected after.
    explicit CopyPlan(const Type& type) {
        for (const Field& field : type.fields) {
            if (field.value->refers) references.push_back(&field);
            if (!field.value->plain) {
                values.push_back(&field);
                continue;
            }
            Piece piece{field.offset, field.value->size};
            if (!pieces.empty() && pieces.back().offset + pieces.back().size == piece.offset) pieces.back().size += piece.size;
            else pieces.push_back(piece);
        }
    }

    static const CopyPlan& Of(const Type& type) {
        // The table gets its size at the first call, so every type must be registered before
        // anything is copied.
        static std::vector<std::unique_ptr<const CopyPlan>> plans(Type::All().size());
        std::unique_ptr<const CopyPlan>& plan = plans[static_cast<size_t>(type.number)];
        if (!plan) plan = std::make_unique<CopyPlan>(type);
        return *plan;
    }
};

}

struct Copying {
    std::vector<std::pair<Entity*, Entity*>> twins;   // source, copy

    Object* Tree(Object& source, Object* parent) {
        auto* copy = new Object;
        Remember(source, *copy);
        copy->name = source.name;
        copy->tag = source.tag;
        copy->layer = source.layer;
        copy->activeSelf = source.activeSelf;
        copy->position = source.position;
        copy->rotation = source.rotation;
        copy->scale = source.scale;
        copy->parent = parent;
        copy->components.reserve(source.components.size());
        for (Component* component : source.components) {
            // Without a twin, a dying component is passed over by Fields too.
            if (component->engineSide.dying) continue;
            Component* twin = copy->MakeComponent(*component->engineSide.type);
            twin->engineSide.enabled = component->engineSide.enabled;
            Remember(*component, *twin);
        }
        copy->children.reserve(source.children.size());
        for (Object* child : source.children) {
            if (!child->dying) copy->children.push_back(Tree(*child, copy));
        }
        return copy;
    }

    void Fields() {
        for (auto [source, copy] : twins) {
            auto* component = dynamic_cast<Component*>(source);
            // Objects need nothing here, as Tree has set their values.
            if (!component) continue;
            const CopyPlan& plan = CopyPlan::Of(component->GetType());
            auto* from = reinterpret_cast<std::byte*>(component);
            auto* to = reinterpret_cast<std::byte*>(static_cast<Component*>(copy));
            for (auto [offset, size] : plan.pieces) std::memcpy(to + offset, from + offset, size);
            for (const Field* field : plan.values) field->value->Copy(to + field->offset, from + field->offset);
            for (const Field* field : plan.references) field->value->Redirect(to + field->offset);
        }
        // Cleared only at the end, since a later component may refer to an earlier one.
        for (auto [source, copy] : twins) Living::Twin(*source) = nullptr;
    }

    static Ref<Object> Make(Object& source, Object* parent, bool active, const Vector3* position, const Quaternion* rotation) {
        Copying copying;
        Object* copy = copying.Tree(source, nullptr);
        copying.Fields();
        copy->name += "(Clone)";
        if (!active) copy->activeSelf = false;
        copy->Attach(parent, parent ? parent->scene : Scenes::Active());
        if (parent && parent->isTemplate) copy->MarkTemplate();
        if (rotation) copy->SetRotation(*rotation);
        if (position) copy->SetPosition(*position);
        // Held before callbacks run: if one of them destroys the copy, the caller gets an empty
        // Ref.
        Ref<Object> result = copy;
        LifeCycle::Activate({copy});
        if (parent && parent->active) parent->Notify(Callback::OnChildrenChanged);
        return result;
    }

private:
    void Remember(Entity& source, Entity& copy) {
        Living::Twin(source) = &copy;
        twins.emplace_back(&source, &copy);
    }
};

Ref<Object> Copy(Ref<Object> source, Ref<Object> parent) {
    return Copying::Make(*source, parent.get(), true, nullptr, nullptr);
}

Ref<Object> Copy(Ref<Object> source, Vector3 position, const Quaternion& rotation, Ref<Object> parent) {
    return Copying::Make(*source, parent.get(), true, &position, &rotation);
}

// The copy is switched off before Activate, so none of its callbacks run until somebody switches
// it on.
Ref<Object> CopyInactive(Ref<Object> source, Ref<Object> parent) {
    return Copying::Make(*source, parent.get(), false, nullptr, nullptr);
}
