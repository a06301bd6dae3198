#include "capacity/loads/loads.h"

#include "capacity/testing.h"
#include "command/session_testing.h"
#include "model/tables/loadkey.h"

#include <gtest/gtest.h>

namespace quav {
namespace {

using testing::Arguments;
using testing::shows;
using Reals = std::vector<float>;

/// A new static load of these components, or another value for them.
void write(const char* mode, const char* models, const char* resultcase, const std::vector<Text<8>>& names,
           const Reals& values) {
    int stored = 0;
    int status = 0;
    Arguments()
        .text("WMODE", mode)
        .text("BCMNAM", models)
        .text("RESNAM", resultcase)
        .integer("CMLCPX", 0)
        .reals("CMLSVA", values)
        .reals("CMLRVA", Reals(values.size()))
        .reals("CMLIVA", Reals(values.size()));
    XSPTVC("CMLCMP", names, static_cast<int>(names.size()), stored, status);
    CRECML("WRITE");
}

int load_of(TextIn model) {
    int record = -1;
    FNDPAR("CML", model, "LC1", record);
    return record;
}

void create_cases() {
    int status = 0;
    MANRES("CREATE", "LC1", "HAND LOAD 1", 0, "NONE", 0, status);
    MANRES("CREATE", "WAVE", "Complex", 1, "NONE", 0, status);
}

TEST(ModelLoads, TypedLoadsReachEveryModelOfAPattern) {
    testing::ModelDatabase database;
    testing::create_material_and_section();
    create_cases();
    ASSERT_TRUE(testing::Panel().create());
    database.messages();
    const std::vector<Text<8>> names = {"fx1", "fy1", "fy2", "fxy", "plat"};
    write("CREATE", "PANELS*", "LC1", names, {-3E6F, -3E5F, -3E5F, 4.5E5F, 2E4F});
    EXPECT_EQ(database.messages(), "       CM load values stored for 3 Basic Capacity Models\n");

    database.reopen();
    const int load = load_of("PANELS1.1");
    ASSERT_NE(load, -1);
    EXPECT_EQ(NamedField("CML.REF").text<24>(load).str(), "LC1;PANELS1.1");
    EXPECT_EQ(NamedField("CML.RED").reals(load), (Reals{-3E6F, -3E6F, -3E5F, -3E5F, 4.5E5F}));
    EXPECT_EQ(NamedField("CML.AUX.VAL").reals(load)[0], 2E4F);
    EXPECT_EQ(NamedField("CML.AUX.FLG").integers(load)[0], 1);
    EXPECT_EQ(NamedField("CML.AUX.FLG").integers(load)[1], 0);
    EXPECT_EQ(NamedField("CML.UNR.SIG").reals(load), (Reals{-3E5F, -3E5F, -3E6F, -3E6F, -3E5F, -3E5F, -3E6F, -3E6F}));
    EXPECT_EQ(NamedField("CML.UNR.TAU").reals(load), Reals(8, 4.5E5F));

    int result = -1;
    int status = 0;
    FOCPAR("CCH", "PANELS1.1", "LC1", 2, 2, result, status);
    write("CHANGE", "PANELS1.1", "LC1", {"fx1"}, {-1E6F});
    EXPECT_EQ(records_in("CCH"), 0);
    EXPECT_EQ(NamedField("CML.RED").reals(load), (Reals{-1E6F, -1E6F, -3E5F, -3E5F, 4.5E5F}));
    EXPECT_EQ(NamedField("CML.UPD").integers(load), (std::vector<int>{2, 1}));
}

TEST(ModelLoads, AModelOfAnotherTypeGetsTheStressOnBothItsSides) {
    testing::ModelDatabase database;
    testing::create_material_and_section();
    create_cases();
    testing::Panel panel;
    panel.girders = {1, 1};
    panel.stiffeners = {{1, 1}, {1, 1}};
    ASSERT_TRUE(panel.create());
    // What a girder is asked for: two values along x, one along y.
    write("CREATE", "PANEL*", "LC1", {"fx1", "fx2", "fy1", "fxy"}, {-3, -2, -5, 1});
    const auto reduced = [](TextIn model) { return NamedField("CML.RED").reals(load_of(model)); };
    EXPECT_EQ(reduced("PANELG1"), (Reals{-3, -2, -5, -5, 1}));
    EXPECT_EQ(reduced("PANELS1.1"), (Reals{-3, -3, -5, -5, 1}));
    EXPECT_EQ(reduced("PANELP1.1"), (Reals{-3, -2, -5, -5, 1}));
}

TEST(ModelLoads, WhatIsNotStoredIsTold) {
    testing::ModelDatabase database;
    testing::create_material_and_section();
    create_cases();
    ASSERT_TRUE(testing::Panel().create());
    const auto told = [&](const char* mode, const char* models, const char* resultcase) {
        database.messages();
        write(mode, models, resultcase, {"fx1"}, {-3});
        return database.messages();
    };
    const std::string not_stored = "       CM load values could not be stored\n       Error flag :";
    EXPECT_EQ(told("CREATE", "NONE", "LC1"), not_stored + "     0\n");
    EXPECT_EQ(told("CHANGE", "PANELS1.1", "LC1"), not_stored + "    -3\n");
    EXPECT_EQ(told("CREATE", "PANELS1.1", "LC9"), not_stored + "    -4\n");
    EXPECT_EQ(told("CREATE", "PANELS1.1", "WAVE"), not_stored + "    -5\n");
    EXPECT_EQ(told("CREATE", "PANELS1.1", "LC1"), "       CM load values stored for PANELS1.1\n");
    EXPECT_EQ(told("CREATE", "PANELS*", "LC1"), "       CM load values stored for 2 Basic Capacity Models\n"
                                                "       CM load values could not be stored for PANELS1.1\n"
                                                "       Error flag :    -1\n");
}

TEST(ModelLoads, TheDialogueGetsTheComponentsOfTheFirstModel) {
    testing::ModelDatabase database;
    testing::create_material_and_section();
    create_cases();
    ASSERT_TRUE(testing::Panel().create());
    write("CREATE", "PANELP1.1", "LC1", {"fx1", "fx2", "pdfl"}, {-3, -2, 7});
    const auto read = [&](const char* mode, const char* model, const char* resultcase) {
        Arguments().text("RMODE", mode).text("BCMNAM", model).text("RESNAM", resultcase);
        database.messages();
        CRECML("READ");
        std::vector<Text<8>> names(20);
        Reals values(20);
        int kind = 0, n = 0, status = 0;
        XSGINT("CMLCPX", kind, status);
        if (status != 0) return database.messages();
        XSGTVC("CMLCMP", names, 20, n, status);
        XSGRVC("CMLSVA", values, 20, n, status);
        std::string text = std::to_string(kind);
        for (std::size_t i = 0; i < static_cast<std::size_t>(n); ++i)
            text += " " + names[i].str() + "=" + std::to_string(static_cast<int>(values[i]));
        return text;
    };
    EXPECT_EQ(read("CHANGE", "PANELP1.1", "LC1"), "0 fx1=-3 fx2=-2 fy1=0 fy2=0 fxy=0 plat=0 pdfl=7 pbst=0");
    EXPECT_EQ(read("CREATE", "PANELS*", "WAVE"), "1 fx1=0 fy1=0 fy2=0 fxy=0 plat=0 Mbend=0 Mbend1=0 Mbmid=0 Mbend2=0");
    EXPECT_TRUE(shows(read("CREATE", "NONE", "LC1"), "BCM does not exist"));
    EXPECT_TRUE(shows(read("CREATE", "PANELS1.1", "LC9"), "Resultcase does not exist"));
    EXPECT_TRUE(shows(read("CHANGE", "PANELS1.1", "LC1"), "CM load does not exist"));
}

TEST(ModelLoads, ComponentsAreEditedOneAfterTheOther) {
    const std::vector<Text<8>> names = {"fx1", "Mbend", "Mbend1"};
    Reals fixed = {10, 20, 30};
    Reals real = {1, 2, 3};
    Reals imaginary = {4, 5, 6};
    {
        testing::Session session("fx1 -3.0E6\n\n5 mbend1 7\nend\n");
        EDTCML("CREATE", 0, 3, names, fixed, real, imaginary);
        EXPECT_EQ(fixed, (Reals{-3E6F, 5, 7}));
        EXPECT_TRUE(shows(session.screen(), "Enter value of Mbend (STATIC part)"));
        EXPECT_TRUE(shows(session.screen(), "Select load component or END? /END/"));
    }
    testing::Session session("fx1 add 2 multiply 3 mbend 8 pick 9 end\n");
    EDTCML("CHANGE", 1, 3, names, fixed, real, imaginary);
    EXPECT_EQ(real, (Reals{3, 8, 3}));
    EXPECT_EQ(imaginary, (Reals{12, 9, 6}));
    EXPECT_EQ(fixed[0], -3E6F);
}

} // namespace
} // namespace quav
