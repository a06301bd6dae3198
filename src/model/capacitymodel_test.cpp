/*
 * Checks that capacity models come back from their records unchanged and that each value stands
 * where the nomenclature says. The first test fills a record's arrays with distinct numbers, reads
 * a model from it, writes that model to a second record and compares both with the names that
 * BCMNOM lists. The second does the same for a model's place, and then reads a list of edges with
 * a count that is too large.
 */
#include "model/capacitymodel.h"

#include "database/names.h"
#include "model/tables/nomenclature.h"
#include "model/testing.h"

#include <gtest/gtest.h>
#include <map>
#include <numeric>

namespace quav {
namespace {

using M = CapacityModel;
using Member = std::function<float(const CapacityModel&)>;

// Stores the type along with the name, because CapacityModel::read takes the type from the record
// to decide which arrays it reads. A failed DEFOCR is reported but does not stop the test.
int new_model(const char* name, const char* type) {
    int record = -1;
    int status = 0;
    DEFOCR("BCM.NAME", name, record, status);
    EXPECT_EQ(status, 0);
    NamedField("BCM.TYP").put(record, TextIn(type));
    return record;
}

/// What a name of the nomenclature means to the program.
Member member_named(const std::string& array, const std::string& name) {
    // Several names lead to one member, such as "ks0" and "kg", since stiffeners and girders share
    // the fields of DesignParameters. Integers turn into float by themselves on return; the scoped
    // enums need a cast.
    static const std::map<std::string, Member> members = {
        {"fy", [](const M& m) { return m.material.fy; }},
        {"fp", [](const M& m) { return m.material.fp; }},
        {"E", [](const M& m) { return m.material.E; }},
        {"ny", [](const M& m) { return m.material.ny; }},
        {"PTYP", [](const M& m) { return m.plate_type; }},
        {"PSTF", [](const M& m) { return m.stiffener_failure; }},
        {"PDEF", [](const M& m) { return m.deformation; }},
        {"wa", [](const M& m) { return m.elastic_deflection; }},
        {"wp", [](const M& m) { return m.plastic_deflection; }},
        {"hws", [](const M& m) { return m.stiffener.hw; }},
        {"tws", [](const M& m) { return m.stiffener.tw; }},
        {"bfs", [](const M& m) { return m.stiffener.bf; }},
        {"tfs", [](const M& m) { return m.stiffener.tf; }},
        {"afs", [](const M& m) { return m.stiffener.a; }},
        {"efs", [](const M& m) { return m.stiffener.ef; }},
        {"hwg", [](const M& m) { return m.girder.hw; }},
        {"twg", [](const M& m) { return m.girder.tw; }},
        {"bfg", [](const M& m) { return m.girder.bf; }},
        {"tfg", [](const M& m) { return m.girder.tf; }},
        {"afg", [](const M& m) { return m.girder.a; }},
        {"efg", [](const M& m) { return m.girder.ef; }},
        {"Ltx", [](const M& m) { return m.lateral_support; }},
        {"Lty", [](const M& m) { return m.lateral_support; }},
        {"ks0", [](const M& m) { return m.buckling_factor; }},
        {"ms0", [](const M& m) { return m.moment_factor; }},
        {"ksp", [](const M& m) { return m.buckling_factor_p; }},
        {"msp", [](const M& m) { return m.moment_factor_p; }},
        {"kg", [](const M& m) { return m.buckling_factor; }},
        {"mg", [](const M& m) { return m.moment_factor; }},
        {"SEND", [](const M& m) { return static_cast<float>(m.end_condition); }},
        {"STYP", [](const M& m) { return m.member_type; }},
        {"GTYP", [](const M& m) { return m.member_type; }},
        {"SSTF", [](const M& m) { return m.stiffener_failure; }},
        {"GSTF", [](const M& m) { return m.stiffener_failure; }},
        {"COMBINATION", [](const M& m) { return static_cast<float>(m.correction.combination); }},
        {"SHAPE", [](const M& m) { return static_cast<float>(m.correction.shape); }},
        {"ly1", [](const M& m) { return m.spacing_before; }},
        {"ly2", [](const M& m) { return m.spacing_after; }},
        {"lx1", [](const M& m) { return m.spacing_before; }},
        {"lx2", [](const M& m) { return m.spacing_after; }},
        {"t1", [](const M& m) { return m.thickness_before; }},
        {"t2", [](const M& m) { return m.thickness_after; }},
        {"t", [](const M& m) { return m.thickness; }},
        {"lya", [](const M& m) { return m.stiffener_spacing; }},
        {"lxa", [](const M& m) { return m.girder_spacing; }},
    };
    // The same name stands for the stiffener in BCM.STF and for the girder in any other array. The
    // lambda copies the array's name, because it is called after this function has returned.
    if (name == "pls") return [=](const M& m) { return (array == "BCM.STF" ? m.stiffener : m.girder).plate_E; };
    if (name == "pfy") return [=](const M& m) { return (array == "BCM.STF" ? m.stiffener : m.girder).plate_fy; };
    // In these two arrays "Lx" and "Ly" mean the width of the whole field, so they must be caught
    // before the general meaning below. Other names in them go on to the map.
    if (array == "BCM.SDA" || array == "BCM.GDA") {
        if (name == "Lx" || name == "Ly") return [](const M& m) { return m.panel_width; };
    } else if (name == "lx" || name == "Lx") {
        return [](const M& m) { return m.length; };
    } else if (name == "ly" || name == "Ly") {
        // The name alone does not settle this one: a girder runs along y, so there it is the
        // length. The type is looked at when the function is called, not when it is chosen.
        return [](const M& m) { return m.type == ModelType::GIR ? m.length : m.width; };
    }
    const auto found = members.find(name);
    // An unknown name gives an empty function, which the caller has to test before calling it.
    return found == members.end() ? Member() : found->second;
}

TEST(CapacityModels, KeepEachValueWhereTheNomenclatureNamesIt) {
    testing::ModelDatabase database;
    for (const char* type : {"PLT", "STF", "GIR", "USP", "OSP"}) {
        const int record = new_model(type, type);
        float start = 0; // every value of the record is another
        for (const char* array :
             {"BCM.MAT", "BCM.PAN", "BCM.PDA", "BCM.STF", "BCM.SDA", "BCM.GIR", "BCM.GDA", "BCM.ACM"}) {
            std::array<float, 9> values;
            // Nine values for each array, starting 10 higher each time: 10 to 18, 20 to 28, and so
            // on up to 80 to 88. No two are equal, so a value read from a wrong place or array
            // shows.
            std::iota(values.begin(), values.end(), start += 10);
            NamedField(array).put(record, values);
        }
        const CapacityModel model = CapacityModel::read(record);
        ASSERT_EQ(name_of(model.type), type);
        const int copy = new_model((std::string(type) + "COPY").c_str(), type);
        CapacityModel written = model;
        // write puts its values into the record that the model names, so without this line they
        // would go back to the source and the copy would stay unfilled.
        written.record = copy;
        written.write();
        // Starts again so that the second walk meets the same tens. Both lists of arrays must keep
        // the same order.
        start = 0;
        for (const char* array :
             {"BCM.MAT", "BCM.PAN", "BCM.PDA", "BCM.STF", "BCM.SDA", "BCM.GIR", "BCM.GDA", "BCM.ACM"}) {
            start += 10;
            std::array<Text<11>, 10> names;
            std::array<Text<72>, 10> texts;
            std::array<Text<1>, 10> kinds;
            int count = 0;
            int status = 0;
            BCMNOM(type, array, 10, count, names, texts, kinds, status);
            // Entry 0 is not matched to a value, so entry i belongs to the value at i - 1. In
            // BCM.PDA, the third array, entry 3 is expected to be 30 + 2 = 32.
            for (int i = 1; i < count; ++i) {
                const std::string name = names[static_cast<std::size_t>(i)].str();
                const float expected = start + static_cast<float>(i - 1);
                const Member member = member_named(array, name);
                // Stops the test here, since calling an empty std::function would throw.
                ASSERT_TRUE(member) << type << " " << name;
                EXPECT_EQ(member(model), expected) << type << " " << name;
                EXPECT_EQ(NamedField(array).reals(copy)[static_cast<std::size_t>(i - 1)], expected) << type << name;
            }
        }
    }
}

TEST(CapacityModels, KeepTheirPlace) {
    testing::ModelDatabase database;
    ModelPlace place;
    // Each of the three lists gets its point at another index, so that points stored in a wrong
    // order are noticed.
    place.location[2] = {1, 2, 3};
    place.corners[3] = {4, 5, 6};
    place.axes[1] = {0, 1, 0};
    place.moment = {1, 2, 3, 4};
    // Stored as 0, 2, 7, 8, 0, 1, 9. The empty edges, one in front and one between, check that a
    // count of 0 keeps the later edges in their places.
    place.edges = {{{}, {7, 8}, {}, {9}}};
    const int record = new_model("S1", "STF");
    place.write(record);
    const ModelPlace read = ModelPlace::read(record);
    EXPECT_EQ(read.location, place.location);
    EXPECT_EQ(read.corners, place.corners);
    EXPECT_EQ(read.axes, place.axes);
    EXPECT_EQ(read.moment, place.moment);
    EXPECT_EQ(read.edges, place.edges);

    NamedField("BCM.VRS").put(record, std::array{1, 5, 900, 6}); // a damaged count
    // The first edge takes its one section, 5. The count 900 is then cut to the one number left,
    // 6, and the remaining edges stay empty.
    EXPECT_EQ(ModelPlace::read(record).edges, (std::array<std::vector<int>, 4>{{{5}, {6}, {}, {}}}));
}

} // namespace
} // namespace quav
