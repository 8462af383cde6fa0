#pragma once

#include <vector>

#include "engine/text/TextLayout.h"
#include "engine/ui/RectTransform.h"

// What an element asks for along one axis, in canvas units. -1: it has no opinion.
struct Wanted {
    float minimum = -1, preferred = -1, flexible = -1;   // flexible: its weight when there is room left
};

// Whatever has an opinion on its element's size: pictures, texts, groups, and LayoutElement, which goes before them.
class LayoutSource {
public:
    virtual Wanted Wants(Axis axis) = 0;
    virtual int Priority() const { return 0; }

protected:
    ~LayoutSource() = default;
};

// Sizes that are set by hand.
class LayoutElement : public Component, public LayoutSource {
public:
    using Needs = Types<RectTransform>;
    bool IgnoresLayout() const { return ignoresLayout; }
    void SetIgnoresLayout(bool on);
    Vector2 Minimum() const { return minimum; }
    Vector2 Preferred() const { return preferred; }
    void SetMinimum(Vector2 sizes) { Set(minimum, sizes); }   // -1: unset
    void SetPreferred(Vector2 sizes) { Set(preferred, sizes); }
    void SetFlexible(Vector2 weights) { Set(flexible, weights); }
    void SetMinimum(Axis axis, float size) { Set(minimum, axis, size); }
    void SetPreferred(Axis axis, float size) { Set(preferred, axis, size); }
    void SetFlexible(Axis axis, float weight) { Set(flexible, axis, weight); }
    void Fix(Vector2 size) { SetMinimum(size), SetPreferred(size); }   // exactly this, as long as nothing stretches it

    Wanted Wants(Axis axis) override;
    int Priority() const override { return 1; }
    void OnEnable();
    void OnDisable();

private:
    void Set(Vector2& value, Vector2 sizes);
    void Set(Vector2& value, Axis axis, float size);
    Vector2 minimum{-1, -1}, preferred{-1, -1}, flexible{-1, -1};
    bool ignoresLayout = false;
};

struct Padding {
    int left = 0, right = 0, top = 0, bottom = 0;
    Padding() = default;
    explicit Padding(int all) : left(all), right(all), top(all), bottom(all) {}
    Padding(int left, int right, int top, int bottom) : left(left), right(right), top(top), bottom(bottom) {}
    bool operator==(const Padding&) const = default;
};

// Places its object's active children; those that ignore layout stay where they are.
class LayoutGroup : public Component, public LayoutSource {
public:
    using Needs = Types<RectTransform>;
    const Padding& GetPadding() const { return padding; }
    void SetPadding(const Padding& value);
    void SetChildAlignment(Alignment value);

    virtual void Measure(Axis axis) = 0;   // fills `wanted`; children are measured
    virtual void Place(Axis axis) = 0;     // its own size is settled
    Wanted Wants(Axis axis) override { return wanted[static_cast<int>(axis)]; }
    void OnEnable();
    void OnDisable();

protected:
    void Changed();
    std::vector<RectTransform*> Children() const;
    float PaddingAlong(Axis axis) const;     // on both sides
    float PaddingBefore(Axis axis) const;    // on the left or at the top
    float AlignmentAlong(Axis axis) const;   // 0: left or top, 1: right or bottom

    Padding padding;
    Alignment childAlignment = Alignment::TopLeft;
    Wanted wanted[2];
};

// Children side by side, or one below the other.
class LineLayout : public LayoutGroup {
public:
    float Spacing() const { return spacing; }
    void SetSpacing(float value);
    // Controls: the children get the size they want. Expands: they share what room is left.
    void SetExpands(bool width, bool height);
    bool Controls(Axis axis) const { return axis == Axis::X ? controlsWidth : controlsHeight; }
    bool Expands(Axis axis) const { return axis == Axis::X ? expandsWidth : expandsHeight; }

    void Measure(Axis axis) override;
    void Place(Axis axis) override;

protected:
    virtual Axis Direction() const = 0;
    Wanted ChildWants(RectTransform& child, Axis axis) const;

    float spacing = 0;
    bool controlsWidth = true, controlsHeight = true, expandsWidth = false, expandsHeight = false;
};

class RowLayout : public LineLayout {
protected:
    Axis Direction() const override { return Axis::X; }
};

class ColumnLayout : public LineLayout {
protected:
    Axis Direction() const override { return Axis::Y; }
};

// Cells of one size, row by row.
class GridLayout : public LayoutGroup {
public:
    Vector2 CellSize() const { return cellSize; }
    Vector2 Spacing() const { return spacing; }
    void SetSpacing(Vector2 value);
    int Columns() const { return columns; }   // 0: as many as fit

    void Measure(Axis axis) override;
    void Place(Axis axis) override;

protected:
    int ColumnsNow(int count) const;
    Vector2 cellSize{100, 100}, spacing;
    int columns = 0;
    bool centresLastRow = false;
};

// Makes its own element as large as its contents want it.
class SizeFitter : public Component {
public:
    using Needs = Types<RectTransform>;
    enum class Fit : uint8_t { Free, Minimum, Preferred };
    Fit Along(Axis axis) const { return axis == Axis::X ? width : height; }
    void Set(Fit newWidth, Fit newHeight);
    void OnEnable();
    void OnDisable();

private:
    Fit width = Fit::Free, height = Fit::Free;
};

// Sizes and places, settled once a frame before anything is drawn, or at once where somebody needs them.
class Layout {
public:
    // Of the element and all below it, on inactive ones too. Results can be read afterwards.
    static void Rebuild(const Ref<RectTransform>& top);
    static void UpdateAll();   // every canvas and everything that waits

    static float Minimum(const RectTransform& rect, Axis axis) { return Ask(rect, axis).minimum; }
    static float Preferred(const RectTransform& rect, Axis axis) {
        return Ask(rect, axis).preferred;
    }   // at least the minimum
    static Wanted Ask(const RectTransform& rect, Axis axis);   // 0 where nobody has an opinion

    static void Mark(RectTransform& rect);   // its contents changed, or what it asks for
    static void MarkParent(RectTransform& rect);
    static void SizeChanged(RectTransform& rect);

private:
    static void Measure(RectTransform& rect, Axis axis);
    static void Place(RectTransform& rect, Axis axis);
    static inline int running = 0;
    static inline std::vector<Ref<RectTransform>> waiting;
    static inline std::vector<Ref<RectTransform>> resized;   // who has components that want to know
};
