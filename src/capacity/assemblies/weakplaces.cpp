#include "capacity/assemblies/weakplaces.h"

#include "femodel/import/import.h"
#include "femodel/meshelements.h"
#include "femodel/thickness.h"
#include "resultfile/records/elementdata.h"
#include "resultfile/records/layouts.h"

#include <algorithm>
#include <cmath>
#include <vector>

namespace quav {
namespace {

bool is_weaker_steel(const Mesh& mesh, int element, const MaterialReference& steel) {
    const std::optional<MaterialReference> material = material_of(mesh, element);
    return material && is_weaker(*material, steel);
}

/// The sections of a beam: one, or one for each node. It is number 0 of a beam without any.
std::vector<SectionReference> sections_of(const Mesh& mesh, int beam) {
    std::vector<int> numbers(mesh.nodes_of(beam).size());
    int count = 0;
    int status = 0;
    if (element_number(mesh, beam, "GEONO") >= 0)
        VQFGF1("GEONO", 0, static_cast<int>(numbers.size()), count, numbers, status);
    numbers.resize(static_cast<std::size_t>(std::max(count, 1)));
    std::vector<SectionReference> sections;
    for (const int number : numbers)
        sections.push_back({mesh.superelement(mesh.element(beam).superelement).reference, number});
    return sections;
}

/// A value of a section on the file, by its position in GBEAMG, behind which its dimensions follow; 0 when there is
/// none.
float value_in(const std::vector<float>& section, int position) {
    const auto place = static_cast<std::size_t>(position - GBEAMG::properties);
    return place < section.size() ? section[place] : 0;
}

/// Whether two sections are one, but for rounding and the side on which the flange stands.
bool same_dimensions(const std::vector<float>& a, const std::vector<float>& b) {
    constexpr int first = GBEAMG::properties + 17; // behind all that SEC.PAR1 has
    constexpr std::array values = {GBEAMG::area, GBEAMG::IY, first,     first + 1,
                                   first + 2,    first + 3,  first + 4, first + 5};
    return std::ranges::all_of(values, [&](int value) {
        return std::abs(value_in(a, value) - value_in(b, value)) <= 1E-4F * std::abs(value_in(a, value));
    });
}

/// Whether a section is another one and not larger.
bool is_smaller(const SectionReference& one, const SectionReference& other) {
    if (one == other) return false;
    const std::vector<float> a = section_on_file(one[0], one[1]);
    const std::vector<float> b = section_on_file(other[0], other[1]);
    const auto is_larger = [&](int value) { return value_in(a, value) > value_in(b, value); };
    return a.empty() || !(same_dimensions(a, b) || (is_larger(GBEAMG::area) && is_larger(GBEAMG::IY)));
}

std::vector<float> areas_of(const Mesh& mesh, int beam) {
    std::vector<float> areas;
    for (const SectionReference& section : sections_of(mesh, beam))
        areas.push_back(value_in(section_on_file(section[0], section[1]), GBEAMG::area));
    return areas;
}

/// The thickness of a shell in its corners, or one for all. Its superelement is selected.
std::vector<float> thicknesses_of(const Mesh& mesh, int shell) {
    std::vector<float> thicknesses;
    int status = 0;
    ENTHCK(mesh.element(shell).internal, mesh.element(shell).type, thicknesses, status);
    return status == thickness_found ? thicknesses : std::vector{shell_factor(mesh, shell)};
}

struct Interval {
    float low = HUGE_VALF;
    float high = -HUGE_VALF;

    bool empty() const { return low > high; }
    float middle() const { return (low + high) / 2; }
    void widen(float value) {
        low = std::min(low, value);
        high = std::max(high, value);
    }
};

/// A shell of a web or flange, or a beam that is the flange, in the member's own directions.
struct Sheet {
    enum class Part { web, flange, beam };
    /// What is known of each corner. Its size is the shell's thickness there, or the beam's area.
    enum Value { along, sideways, down, size };

    Part part = Part::web;
    bool on_plating = false;
    bool weaker = false; ///< its steel
    Interval reach{};    ///< along the member
    std::vector<std::array<float, 4>> corners{};

    Interval extent(Value value) const {
        Interval extent;
        for (const auto& corner : corners) extent.widen(corner[value]);
        return extent;
    }
    /// The values where the member is cut at a place along it.
    Interval cut(float at, Value value) const {
        Interval found;
        if (at < reach.low || at > reach.high) return found;
        for (std::size_t i = 0; i < corners.size(); ++i) {
            const auto& a = corners[i];
            const auto& b = corners[(i + 1) % corners.size()];
            if ((a[along] < at) == (b[along] < at)) continue;
            found.widen(a[value] + (at - a[along]) / (b[along] - a[along]) * (b[value] - a[value]));
        }
        return found;
    }
};

/// What a member consists of at a place along it.
struct Cut {
    float depth = 0;       ///< of the web, at most that in the middle
    bool goes_on = false;  ///< the web, below that
    bool weaker = false;   ///< steel
    float web = HUGE_VALF; ///< least thickness
    float flange = 0;      ///< area
};

class MemberOfShells {
public:
    MemberOfShells(std::span<const int> webs, const MemberMiddle& middle, const RefinedSection& refined,
                   const std::array<Vector3, 2>& ends, bool flange)
        : middle_(middle), refined_(refined), height_(length(refined.stop - refined.start)),
          with_flange_(flange && refined.flange > 0) {
        for (const Vector3& end : ends) length_.widen(seen(end)[Sheet::along]);
        find_sheets(webs, ends);
    }

    bool is_weaker_anywhere() const {
        const std::vector<float> places = joints();
        std::optional<Cut> middle; // where two shells meet there, the section runs through the first one
        for (std::size_t i = 1; i < places.size() && places[i - 1] < -0.001F * height_; ++i)
            middle = cut(std::min(0.0F, places[i] - margin * (places[i] - places[i - 1])));
        if (!middle) return false;
        if (refined_.beam != -1) middle->flange = refined_.flange;
        for (std::size_t i = 1; i < places.size(); ++i)
            if (is_weaker_between(places[i - 1], places[i], *middle)) return true;
        return false;
    }

private:
    static constexpr float margin = 0.05F; ///< part of the way between two joints by which cuts keep off them
    /// What is so near counts as being in the same plane.
    float near() const { return 0.1F * height_; }

    Vector3 seen(const Vector3& p) const {
        const Vector3 v = p - refined_.start;
        return {dot(v, middle_.place.d), dot(v, middle_.place.across()), -dot(v, middle_.place.n)};
    }

    void find_sheets(std::span<const int> webs, const std::array<Vector3, 2>& ends) {
        const Mesh& mesh = current_mesh();
        float width = 0; // of the flange
        for (std::size_t i = 3; with_flange_ && i < refined_.lines.size(); ++i)
            if (const std::optional<SectionLine> line = read_line(refined_.lines[i]))
                width += length(line->end - line->begin);
        MeshBox box;
        for (const Vector3& place : {ends[0], refined_.start, ends[1]})
            for (const float side : {-width, width})
                for (const float depth : {0.0F, height_})
                    box.widen(place + side * middle_.place.across() - depth * middle_.place.n);
        for (const int e : mesh.elements_near_box(box, near())) {
            const int dimension = stressed_dimension(mesh.element(e).type);
            if (dimension == 0 || !in_scope(mesh.element(e).record)) continue;
            Sheet sheet{.on_plating = std::ranges::find(webs, e) != webs.end()};
            const std::vector<MeshPoint> points = points_of(mesh, e);
            for (const MeshPoint& p : dimension == 2 ? ELECRN(mesh.element(e).type, points) : points) {
                const Vector3 at = seen(p);
                sheet.corners.push_back({at[0], at[1], at[2], 0});
            }
            if (!takes_part(sheet, dimension)) continue;
            sheet.weaker = is_weaker_steel(mesh, e, middle_.material);
            const std::vector<float> sizes = dimension == 2 ? thicknesses_of(mesh, e) : areas_of(mesh, e);
            for (std::size_t i = 0; i < sheet.corners.size(); ++i)
                sheet.corners[i][Sheet::size] = sizes[std::min(i, sizes.size() - 1)];
            sheets_.push_back(std::move(sheet));
        }
    }
    bool takes_part(Sheet& sheet, int dimension) const {
        sheet.reach = sheet.extent(Sheet::along);
        const Interval sideways = sheet.extent(Sheet::sideways);
        const Interval down = sheet.extent(Sheet::down);
        if (sheet.reach.high <= length_.low || sheet.reach.low >= length_.high) return false;
        const bool in_line = std::max(-sideways.low, sideways.high) <= near();
        if (dimension == 2 && down.high - down.low > sideways.high - sideways.low)
            return in_line && (sheet.on_plating || down.low + down.high > 0);
        sheet.part = dimension == 2 ? Sheet::Part::flange : Sheet::Part::beam;
        return with_flange_ && down.low > height_ / 2 && (dimension == 2 || in_line);
    }

    /// The places along the member where shells meet, and its ends.
    std::vector<float> joints() const {
        std::vector<float> places = {length_.low, length_.high};
        const float rounding = 1E-4F * (length_.high - length_.low); // is all that crossing members have of length here
        float shortest = length_.high - length_.low;
        for (const Sheet& sheet : sheets_) {
            const auto [low, high] = sheet.reach;
            if (high - low > rounding) shortest = std::min(shortest, high - low);
            for (const auto& corner : sheet.corners)
                if (length_.low < corner[Sheet::along] && corner[Sheet::along] < length_.high)
                    places.push_back(corner[Sheet::along]);
        }
        std::ranges::sort(places);
        const float sliver = 0.02F * shortest; // nodes may be a little off
        const auto same = [&](float a, float b) { return b - a < sliver; };
        places.erase(std::ranges::unique(places, same).begin(), places.end());
        return places;
    }

    /// Whether there is any at a place, be it below an opening.
    bool has_web(float at) const {
        return std::ranges::any_of(sheets_, [&](const Sheet& sheet) {
            return sheet.part == Sheet::Part::web && !sheet.cut(at, Sheet::down).empty();
        });
    }

    /// None where no web stands on the plating.
    std::optional<Cut> cut(float at) const {
        float plating = HUGE_VALF;
        for (const Sheet& sheet : sheets_)
            if (sheet.on_plating) plating = std::min(plating, sheet.cut(at, Sheet::down).low);
        if (plating == HUGE_VALF) return std::nullopt;
        const float edge = plating + height_;
        const float about = 0.02F * height_;
        Cut found;
        for (const Sheet& sheet : sheets_) {
            const Interval down = sheet.cut(at, Sheet::down);
            if (sheet.part != Sheet::Part::web || down.empty()) continue;
            found.goes_on = found.goes_on || (down.low < edge + about && down.high > edge + about);
            if (down.low > edge - about) continue;
            found.depth = std::max(found.depth, std::min(down.high, edge) - plating);
            found.weaker = found.weaker || sheet.weaker;
            found.web = std::min(found.web, sheet.cut(at, Sheet::size).middle());
        }
        if (with_flange_ && !found.goes_on) add_flange(found, at, plating + found.depth);
        return found;
    }

    /// Adds what stands at the web's edge, as far as it goes without a gap: shells, or else a beam.
    void add_flange(Cut& found, float at, float edge) const {
        std::vector<std::pair<Interval, const Sheet*>> parts;
        for (const Sheet& sheet : sheets_) {
            const Interval down = sheet.cut(at, Sheet::down);
            if (sheet.part != Sheet::Part::web && !down.empty() && std::abs(down.low - edge) <= near())
                parts.emplace_back(sheet.cut(at, Sheet::sideways), &sheet);
        }
        std::ranges::sort(parts, {}, [](const auto& part) { // by how far they lie beside the web
            const auto& [sideways, sheet] = part;
            return std::pair(sheet->part == Sheet::Part::beam, std::max(sideways.low, -sideways.high));
        });
        Interval reached{0, 0};
        for (const auto& [sideways, sheet] : parts) {
            const float size = sheet->cut(at, Sheet::size).middle();
            if (sheet->part == Sheet::Part::beam) {
                if (found.flange > 0) break;
                found.flange = size;
            } else {
                if (sideways.low > reached.high + near() || sideways.high < reached.low - near()) continue;
                reached.widen(sideways.low);
                reached.widen(sideways.high);
                found.flange += (sideways.high - sideways.low) * size;
            }
            found.weaker = found.weaker || sheet->weaker;
        }
    }

    bool is_weaker_between(float from, float to, const Cut& middle) const {
        const std::optional<Cut> first = cut(from + margin * (to - from));
        const std::optional<Cut> last = cut(to - margin * (to - from));
        if (!first || !last) return to - from > 0.01F * (length_.high - length_.low) && !has_web((from + to) / 2);
        if (is_thinner(std::min(first->web, last->web), middle.web) || first->weaker || last->weaker) return true;
        if (is_thinner(std::min(first->depth, last->depth), middle.depth)) {
            constexpr float steep = 3; // there the end of the web leans
            return std::abs(last->depth - first->depth) < steep * (to - from);
        }
        return !first->goes_on && !last->goes_on && is_thinner(std::min(first->flange, last->flange), middle.flange);
    }

    const MemberMiddle& middle_;
    const RefinedSection& refined_;
    float height_;
    bool with_flange_;
    Interval length_;
    std::vector<Sheet> sheets_;
};

} // namespace

std::optional<MaterialReference> material_of(const Mesh& mesh, int element) {
    const int number = element_number(mesh, element, "MATNO");
    if (number < 0) return std::nullopt;
    return MaterialReference{mesh.superelement(mesh.element(element).superelement).reference, number};
}

bool is_weaker(const MaterialReference& one, const MaterialReference& other) {
    if (one == other) return false;
    Text<8> name;
    const std::optional<ModelMaterial> first = material_values(one, name);
    const std::optional<ModelMaterial> second = material_values(other, name);
    return first && second && first->fy < second->fy;
}

bool has_weaker_beam(std::span<const int> beams, const MemberMiddle& middle) {
    const Mesh& mesh = current_mesh();
    return std::ranges::any_of(beams, [&](int beam) {
        return is_weaker_steel(mesh, beam, middle.material) ||
               std::ranges::any_of(sections_of(mesh, beam), [&](const SectionReference& section) {
                   return is_smaller(section, middle.section);
               });
    });
}

bool has_weaker_shell(std::span<const int> webs, const MemberMiddle& middle, const RefinedSection& refined,
                      const std::array<Vector3, 2>& ends, bool flange) {
    return MemberOfShells(webs, middle, refined, ends, flange).is_weaker_anywhere();
}

} // namespace quav
