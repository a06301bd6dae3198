/*
 * Keeps the window, the viewport and the model transformation, and converts points between user,
 * window and normalized coordinates. User points pass through the model matrix and the division by
 * w into window coordinates, and from there through window and viewport into normalized ones;
 * NDCWIN and WINUSR lead back. All state is in the kernel, where compose is the single way by
 * which shifts, scalings, rotations and given matrices enter the model. Other kernel code uses the
 * outcodes from here for clipping.
 */
#include "graphics/kernel/transformations.h"

#include "graphics/kernel/frame.h"
#include "graphics/kernel/graphics.h"

#include <algorithm>
#include <cmath>

namespace quav {

namespace {

constexpr float smallest_extent = 1e-6F;

/// False, with a report, when an axis has no extent; the axes before it keep their new values.
template <typename Store>
bool set_axes(std::span<const float> limits, Store store) {
    for (std::size_t axis = 0; axis < limits.size() / 2; ++axis) {
        const float low = limits[2 * axis];
        const float high = limits[2 * axis + 1];
        const float extent = high - low;
        // Written as a negation so that a NaN is refused too, along with reversed limits. The
        // report names the first limit of the axis, which is 3 for y.
        if (!(extent >= smallest_extent)) {
            G1ERR(error_undefined_arithmetic, static_cast<int>(2 * axis + 1));
            return false;
        }
        // Limits 2 and 6 are stored as extent 4 and centre 4.
        store(axis, Limits{low, high}, Axis{extent, low + 0.5F * extent});
    }
    return true;
}

void set_window(Routine routine, std::span<const float> limits) {
    G1ENTR(routine, Needs::nothing);
    Kernel& k = kernel();
    k.window_dimension = static_cast<int>(limits.size() / 2);
    // Both forms are stored together because the conversions combine the low limit of one with the
    // extent of the other.
    const auto store = [&](std::size_t axis, Limits ends, Axis scaled) {
        k.limits[axis] = ends;
        k.window[axis] = scaled;
    };
    if (!set_axes(limits, store)) return;
    // Until the user sets a size, text follows the window, with 80 characters to a line and 40
    // lines: a window of 100 by 100 gives an advance of 1.25 and a pitch of 2.5.
    if (!k.text.size_set) {
        k.text.advance = 0.0125F * std::abs(limits[1] - limits[0]);
        k.text.pitch = 0.025F * std::abs(limits[3] - limits[2]);
    }
    // Only an open picture needs to hear of the change at once.
    if (k.picture > 0) device().set_window(k.window);
}

void set_viewport(Routine routine, std::span<const float> limits) {
    G1ENTR(routine, Needs::no_picture);
    const auto store = [](std::size_t axis, Limits, Axis scaled) { kernel().viewport[axis] = scaled; };
    // The dimension changes only when every axis was accepted.
    if (set_axes(limits, store)) kernel().viewport_dimension = static_cast<int>(limits.size() / 2);
}

void compose(const Matrix& matrix) {
    Transformation& model = kernel().model;
    // The first matrix is taken as it is. After that the mode decides on which side the new one is
    // multiplied, which matters because matrix products depend on their order.
    if (!model.active)
        model.matrix = matrix;
    else if (model.mode == 0)
        model.matrix = G1MMUL(model.matrix, matrix);
    else
        model.matrix = G1MMUL(matrix, model.matrix);
    model.active = true;
}

void translate(float dx, float dy, float dz) {
    // The shift sits in elements 12 to 14; the rotations below follow the same layout.
    compose({1, 0, 0, 0, 0, 1, 0, 0, 0, 0, 1, 0, dx, dy, dz, 1});
}

} // namespace

Homogeneous transform(const Homogeneous& point) {
    const Transformation& model = kernel().model;
    return model.active ? G1PXFM(point, model.matrix) : point;
}

Point divide(const Homogeneous& p) {
    // Spares three divisions in the usual case without perspective.
    if (p.w == 1) return {p.x, p.y, p.z};
    return {p.x / p.w, p.y / p.w, p.z / p.w};
}

int G1OUTC(Point p) {
    const auto outside = [](float value, const Limits& axis) {
        return value > axis.high ? 2 : value < axis.low ? 1 : 0;
    };
    const Kernel& k = kernel();
    // Each axis has two bits, below and above: 1 and 2 for x, 4 and 8 for y, 16 and 32 for z. A
    // point left of the window and above it gives 1 + 8 = 9. A point on the border is inside, and
    // a flat window ignores z.
    int code = outside(p.x, k.limits[0]) + 4 * outside(p.y, k.limits[1]);
    if (k.window_dimension != 2) code += 16 * outside(p.z, k.limits[2]);
    return code;
}

int G1TPNT(Point p) {
    const Kernel& k = kernel();
    // Only the distance from the current point is transformed, with w = 0 so that the shift does
    // not enter twice; it is then added to the image already known. This relies on k.transformed
    // belonging to k.user.
    const Homogeneous d = transform({p.x - k.user.x, p.y - k.user.y, p.z - k.user.z, 0});
    const Homogeneous& c = k.transformed;
    const Homogeneous image = {c.x + d.x, c.y + d.y, c.z + d.z, c.w + d.w};
    // With a w this small or negative the division would give a meaningless place, so the point
    // counts as beyond every side, with all six bits set.
    if (image.w != 1 && k.window_dimension != 2 && image.w < 1e-6F) return 63;
    return G1OUTC(divide(image));
}

void WINDW(std::span<const float, 4> limits) {
    set_window("WINDW", limits);
}

void WINDW3(std::span<const float, 6> limits) {
    set_window("WINDW3", limits);
}

void VPORT(std::span<const float, 4> limits) {
    set_viewport("VPORT", limits);
}

void VPORT3(std::span<const float, 6> limits) {
    set_viewport("VPORT3", limits);
}

void DATWIN(std::span<float, 6> limits) {
    G1ENTR("DATWIN", Needs::nothing);
    for (std::size_t axis = 0; axis < 3; ++axis) {
        limits[2 * axis] = kernel().limits[axis].low;
        limits[2 * axis + 1] = kernel().limits[axis].high;
    }
}

void DATVP(std::span<float, 6> limits) {
    G1ENTR("DATVP", Needs::nothing);
    for (std::size_t axis = 0; axis < 3; ++axis) {
        const Axis& scaled = kernel().viewport[axis];
        // The viewport is kept only as centre and extent, so its limits are worked out again:
        // centre 4 and extent 4 give 2 and 6.
        limits[2 * axis] = scaled.centre - 0.5F * scaled.extent;
        limits[2 * axis + 1] = limits[2 * axis] + scaled.extent;
    }
}

void MODTRN(int mode) {
    G1ENTR("MODTRN", Needs::nothing);
    // Affects only matrices composed from now on; the present one stays.
    kernel().model.mode = G1RNGE(2, mode, 0, 1);
}

void IDEN() {
    G1ENTR("IDEN", Needs::nothing);
    // Clearing the flag alone would not do: SAVTRN and WINUSR use the matrix without looking at
    // it.
    kernel().model.matrix = identity;
    kernel().model.active = false;
}

void XLAT(float dx, float dy) {
    G1ENTR("XLAT", Needs::nothing);
    translate(dx, dy, 0);
}

void XLAT3(float dx, float dy, float dz) {
    G1ENTR("XLAT3", Needs::nothing);
    translate(dx, dy, dz);
}

void SCAL(float factor, int axis) {
    G1ENTR("SCAL", Needs::nothing);
    G1RNGE(2, axis, 0, 3);
    Matrix scaled = identity;
    // Elements 0, 5 and 10 are the diagonal for x, y and z; axis 0 scales all three.
    for (int i = 0; i < 3; ++i)
        if (axis == 0 || axis == i + 1) scaled[static_cast<std::size_t>(5 * i)] = factor;
    compose(scaled);
}

void ROTAD(float angle, int axis) {
    G1ENTR("ROTAD", Needs::nothing);
    G1RNGE(2, axis, 1, 3);
    // The angle comes in degrees. For axis 3, 90 degrees makes s 1 and c nearly 0, which takes the
    // point (1, 0) to about (0, 1).
    const float radians = angle * 0.017453292F;
    const float s = std::sin(radians);
    const float c = std::cos(radians);
    if (axis == 1) compose({1, 0, 0, 0, 0, c, s, 0, 0, -s, c, 0, 0, 0, 0, 1});
    if (axis == 2) compose({c, 0, -s, 0, 0, 1, 0, 0, s, 0, c, 0, 0, 0, 0, 1});
    if (axis == 3) compose({c, s, 0, 0, -s, c, 0, 0, 0, 0, 1, 0, 0, 0, 0, 1});
}

void COMP(std::span<const float, 16> matrix) {
    G1ENTR("COMP", Needs::nothing);
    Matrix composed;
    std::copy(matrix.begin(), matrix.end(), composed.begin());
    compose(composed);
}

void SAVTRN(std::span<float, 16> matrix) {
    G1ENTR("SAVTRN", Needs::nothing);
    std::copy(kernel().model.matrix.begin(), kernel().model.matrix.end(), matrix.begin());
}

void BGNTRN() {
    G1ENTR("BGNTRN", Needs::nothing);
    constexpr std::size_t deepest = 10;
    Kernel& k = kernel();
    if (k.kept.size() == deepest)
        G1ERR(error_stack, deepest);
    else
        k.kept.push_back(k.model);
}

void ENDTRN() {
    G1ENTR("ENDTRN", Needs::nothing);
    Kernel& k = kernel();
    if (k.kept.empty()) {
        // Without a matching BGNTRN the model stays as it is.
        G1ERR(error_stack, 0);
        return;
    }
    k.model = k.kept.back();
    k.kept.pop_back();
}

void NDCWIN(float xn, float yn, float zn, float& xw, float& yw, float& zw) {
    G1ENTR("NDCWIN", Needs::nothing);
    const auto convert = [](float n, std::size_t axis) {
        const Axis& view = kernel().viewport[axis];
        // First the distance from the viewport's low edge, then scaled to the window. With a
        // viewport from 0 to 1 and a window from 0 to 100, 0.25 becomes 25.
        return (n - view.centre + 0.5F * view.extent) * kernel().window[axis].extent / view.extent +
               kernel().limits[axis].low;
    };
    xw = convert(xn, 0);
    yw = convert(yn, 1);
    zw = convert(zn, 2);
}

void WINNDC(float xw, float yw, float zw, float& xn, float& yn, float& zn) {
    G1ENTR("WINNDC", Needs::nothing);
    const auto convert = [](float w, std::size_t axis) {
        const Axis& view = kernel().viewport[axis];
        // The reverse of NDCWIN: in the same setting 25 becomes (0.25 - 0.5) * 1 + 0.5 = 0.25.
        return ((w - kernel().limits[axis].low) / kernel().window[axis].extent - 0.5F) * view.extent + view.centre;
    };
    xn = convert(xw, 0);
    yn = convert(yw, 1);
    zn = convert(zw, 2);
}

void USRWIN(float xu, float yu, float zu, float& xw, float& yw, float& zw) {
    G1ENTR("USRWIN", Needs::nothing);
    const Point p = divide(transform({xu, yu, zu, 1}));
    xw = p.x;
    yw = p.y;
    zw = p.z;
}

void WINUSR(int mode, float xw, float yw, float zw, float& xu, float& yu, float& zu) {
    G1ENTR("WINUSR", Needs::nothing);
    // Mode 1 inverts the present model matrix and keeps the result; mode 0 uses the kept inverse
    // again. That saves work for a series of points, but it fits only as long as the model has not
    // changed since the last call with mode 1.
    if (G1RNGE(1, mode, 0, 1) == 1) {
        kernel().inverse = kernel().model.matrix;
        if (!G1MINV(kernel().inverse)) G1ERR(error_singular_matrix, 0);
    }
    const Point p = divide(G1PXFM({xw, yw, zw, 1}, kernel().inverse));
    xu = p.x;
    yu = p.y;
    zu = p.z;
}

} // namespace quav
