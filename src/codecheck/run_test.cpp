/*
 * Tests the code checks, first as whole runs and then piece by piece. The run tests fill a
 * CheckDatabase with tagged resultcases, tagged models and loads, call RUNCCK and read back
 * records and messages; messages() hands out what was told since it was last read, so some calls
 * only discard. Other tests go directly to the sorting, the phase angles, the LoadReader, CCPREP
 * and the dictionary. Compression is negative, and a wave has the value real * cos a - imaginary *
 * sin a at phase angle a, on which the expected numbers rest.
 */
#include "codecheck/run.h"

#include "codecheck/drivers.h"
#include "codecheck/options.h"
#include "codecheck/sorting.h"
#include "codecheck/testing.h"
#include "database/records.h"
#include "model/designcodes.h"
#include "model/modelload.h"
#include "model/resultcases.h"
#include "model/settings/settings.h"
#include "model/tables/dictionary.h"
#include "model/tables/loadkey.h"

#include <array>
#include <gtest/gtest.h>
#include <map>
#include <set>

using namespace quav;
using quav::testing::CheckDatabase;

namespace {

int new_record(const char* name_field, const char* name) {
    NamedField field(name_field);
    int record = -1;
    int status = 0;
    DENREC(field.table(), record, status);
    EXPECT_EQ(status, 0);
    field.put(record, TextIn(name));
    return record;
}

void put(int record, const char* field, std::initializer_list<float> values) {
    NamedField(field).put(record, std::span<const float>(values.begin(), values.size()));
}

// Tag 1 makes a run take the resultcase; without it the loads under it would be passed over. With
// complex above 0 it is one of a wave, checked over the phase angles.
int select_resultcase(const char* name, int complex = 0) {
    int status = 0;
    MANRES("CREATE", name, "TEST", complex, "ULS", 0, status);
    EXPECT_EQ(status, 0);
    const int record = NamedField("RES.NAME").find(name);
    NamedField("RES.TAG").put(record, 1);
    return record;
}

/// A selected plate of 3.2 x 0.7 m, 15 mm, steel of 355 MPa.
int make_plate(const char* name) {
    const int record = new_record("BCM.NAME", name);
    NamedField("BCM.TYP").put(record, TextIn("PLT"));
    NamedField("BCM.TAG").put(record, 1);
    put(record, "BCM.PAN", {3.2F, 0.7F, 0.015F, 0, 0, 0});
    put(record, "BCM.MAT", {3.55e8F, 2.13e8F, 2.1e11F, 0.3F});
    return record;
}

/// A selected stiffener of 3.2 m, L 250 x 90, on plates of 15 mm.
int make_stiffener(const char* name) {
    // Keeps the plate's name, tag and material and replaces type and panel. The web of 0.235 and
    // the flange of 0.015 make up the 250 mm; 0.039 is (0.09 - 0.012) / 2, by which the flange's
    // middle lies off the web's.
    const int record = make_plate(name);
    NamedField("BCM.TYP").put(record, TextIn("STF"));
    put(record, "BCM.PAN", {3.2F, 0.7F, 0.7F, 0.015F, 0.015F, 0});
    put(record, "BCM.STF", {0.235F, 0.012F, 0.09F, 0.015F, 0, 0.039F, 2.1e11F, 3.55e8F});
    put(record, "BCM.SDA", {2.8F, 3.2F, 1, 12, 0.6F, 12, 0, 0, 0});
    return record;
}

// The reduced values are forces per metre: two longitudinal, two transverse and the shear, so
// -1.05e6 on 15 mm is a stress of -70 MPa. The first flag marks the pressure as given even when it
// is 0. Tests of waves put the real and imaginary parts and CML.CPX themselves.
int load(const char* model, const char* resultcase, std::initializer_list<float> reduced, float pressure = 0) {
    int record = -1;
    int status = 0;
    FOCPAR("CML", model, resultcase, 0, 0, record, status);
    EXPECT_EQ(status, 0);
    put(record, "CML.RED", reduced);
    put(record, "CML.AUX.VAL", {pressure});
    NamedField("CML.AUX.FLG").put(record, std::array{1, 0, 0, 0, 0, 0, 0, 0, 0, 0});
    return record;
}

int result(const char* model, const char* resultcase) {
    int record = -1;
    FNDPAR("CCH", model, resultcase, record);
    return record;
}

} // namespace

TEST(CodeCheckRun, ChecksEverySelectedPairOnce) {
    CheckDatabase database;
    RUNCCK();
    EXPECT_NE(database.messages().find("WARNING: No Capacity Model Loads exist."), std::string::npos);

    select_resultcase("LC1");
    select_resultcase("LC2");
    const int plate = make_plate("P1");
    make_plate("P2");
    NamedField("BCM.TAG").put(make_plate("P3"), 0);
    load("P1", "LC1", {-1.05e6F, -1.05e6F, -3e5F, -3e5F, 4.5e5F}, 2e4F);
    load("P1", "LC2", {-4e6F, -4e6F, 0, 0, 0});
    load("P2", "LC1", {0, 0, 0, 0, 0}, 2e4F); // only pressure
    load("P2", "LC2", {0, 0, 0, 0, 0});
    load("P3", "LC1", {-1e6F, -1e6F, 0, 0, 0});
    NamedField("BCM.TYP").put(make_plate("U"), TextIn("USP"));
    load("U", "LC1", {-1e6F, 0, 0, 0, 0});
    RUNCCK();
    const std::string told = database.messages();
    EXPECT_NE(told.find("Running HKV            code check"), std::string::npos) << told;

    const int record = result("P1", "LC1");
    ASSERT_NE(record, -1);
    const auto values = NamedField("CCH.REA").reals(record);
    ASSERT_EQ(values.size(), 19U);
    EXPECT_NEAR(values[0], 0.292F, 0.0005F);
    const auto texts = NamedField("CCH.CHR").texts<8>(record);
    ASSERT_EQ(texts.size(), 3U);
    EXPECT_EQ(texts[0].trimmed(), "OK-PB");
    EXPECT_EQ(texts[1].trimmed(), "NA");
    EXPECT_EQ(NamedField("CCH.CCT").text<8>(record).trimmed(), "HKVPLT");
    EXPECT_EQ(NamedField("CCH.RCK").integers(record)[0], plate);
    EXPECT_TRUE(NamedField("CCH.INT").integers(record).empty());
    EXPECT_NE(result("P1", "LC2"), -1);
    // P2 under LC1 brings this warning: its pressure acts, but HKV gives a plate no result for
    // pressure alone. P2 under LC2 has no load that acts and adds nothing.
    EXPECT_NE(told.find("as a part of the stiffener capacity model check"), std::string::npos) << told;
    EXPECT_EQ(result("P2", "LC1"), -1);
    EXPECT_EQ(result("P2", "LC2"), -1);
    EXPECT_EQ(result("P3", "LC1"), -1);

    RUNCCK();
    EXPECT_NE(database.messages().find("WARNING: HKV Code Check results already existed"), std::string::npos);
}

TEST(CodeCheckRun, NamesTheLoadsThatTheCodeRefuses) {
    CheckDatabase database;
    select_resultcase("LC1");
    for (const char* name : {"P1", "P2", "P3", "P4", "P5", "P6", "P7"}) {
        make_plate(name);
        load(name, "LC1", {}, 2e4F); // pressure alone
    }
    make_plate("UNLOADED");
    load("UNLOADED", "LC1", {});
    NamedField("BCM.TYP").put(make_plate("PANEL"), TextIn("USP")); // the code has no check of it
    load("PANEL", "LC1", {-1e6F});
    int status = 0;
    CURCOD(Access::store, "NPD", status);
    RUNCCK();
    const std::string told = database.messages();
    // Seven plates are refused and five named. UNLOADED is passed over because all its values are
    // 0. Matching the end of the text also shows that the refusals come last.
    EXPECT_TRUE(told.ends_with("     * WARNING: The NPD Code Check refused these loads:\n"
                               "          P1 under LC1\n"
                               "          P2 under LC1\n"
                               "          P3 under LC1\n"
                               "          P4 under LC1\n"
                               "          P5 under LC1\n"
                               "          and 2 more\n"))
        << told;

    // Nor does it check limit states that it does not know. Who selects no model hears nothing of them.
    NamedField("RES.LIM").put(NamedField("RES.NAME").find("LC1"), TextIn("STORM"));
    NamedField selected("BCM.TAG");
    // With mark 1 the models are read but no resultcase is left, which gives the warning; with
    // mark 0 there is no model, and Run::tell() keeps quiet. Neither round forms a pair, so
    // nothing can be refused.
    for (const int mark : {1, 0}) {
        for (const int record : selected.records()) selected.put(record, mark);
        RUNCCK();
        const std::string now = database.messages();
        EXPECT_EQ(now.find("define Limit States which are not compatible") != std::string::npos, mark == 1) << now;
        EXPECT_EQ(now.find("refused"), std::string::npos) << now;
    }
}

TEST(CodeCheckRun, KeepsTheGoverningPhase) {
    CheckDatabase database;
    select_resultcase("WAVE", 1);
    make_plate("P1");
    const int loads = load("P1", "WAVE", {0, 0, 0, 0, 0});
    NamedField("CML.CPX").put(loads, 1);
    // A tension of 1e6 at 0 degrees becomes 1e6 * (-0.707 - 0.707), about -1.41e6, at 135, so the
    // first angle must not decide.
    put(loads, "CML.REDR", {1e6F, 1e6F, 0, 0, 0});
    put(loads, "CML.REDI", {1e6F, 1e6F, 0, 0, 0}); // cos a - sin a: the largest compression is near 135 degrees
    make_stiffener("S1");
    const int sheared = load("S1", "WAVE", {});
    NamedField("CML.CPX").put(sheared, 1);
    // The pressure is -3e5 * sin a: 0 at 0 and 180 degrees, largest at 90 and 270. The warning
    // expected below must therefore be kept from an angle in between.
    put(sheared, "CML.AUX.VALI", {3e5F}); // half the shear resistance, but not at the first and the last angle
    RUNCCK();
    EXPECT_NE(database.messages().find("Section modulus and effective area were"), std::string::npos);
    const int record = result("P1", "WAVE");
    ASSERT_NE(record, -1) << database.messages();
    EXPECT_NEAR(NamedField("CCH.PHS").real(record), 135, 5.01);

    // A wave whose values no number can hold at most angles is no better at the others.
    make_plate("P2");
    const int endless = load("P2", "WAVE", {});
    NamedField("CML.CPX").put(endless, 1);
    put(endless, "CML.REDR", {-1e32F, -1e32F});
    RUNCCK();
    EXPECT_EQ(result("P2", "WAVE"), -1);
}

TEST(CodeCheckRun, AWaveMayLeaveAPlateWithoutStressForAMoment) {
    CheckDatabase database;
    select_resultcase("WAVE", 1);
    make_plate("P1");
    const int loads = load("P1", "WAVE", {0, 0, 0, 0, 0});
    NamedField("CML.CPX").put(loads, 1);
    // The stress follows 6e6 * sin a: the plate is pulled at 90 degrees, and at 270 it carries
    // -6e6, or -400 MPa. An angle without a result must not discard the pair, whose 2.79 comes
    // from the others.
    put(loads, "CML.REDI", {-6e6F, -6e6F, 0, 0, 0}); // nothing at 0 degrees
    RUNCCK();
    ASSERT_NE(result("P1", "WAVE"), -1) << database.messages();
    EXPECT_NEAR(NamedField("CCH.REA").reals(result("P1", "WAVE"))[0], 2.79F, 0.005F);

    // Transverse stress alone is none for a method that leaves it out.
    int status = 0;
    MASCHR(Access::store, "CODE-CHECK-OPT-METHOD", "METHOD-2", status);
    select_resultcase("WAVE1", 1);
    const int turned = load("P1", "WAVE1", {0, 0, 0, 0, 0});
    NamedField("CML.CPX").put(turned, 1);
    // At 0 degrees only transverse stress is left, which METHOD-2 ignores. At 270 the cosine is 0
    // and the load equals that under WAVE, hence the same 2.79. ACROSS has the transverse part
    // alone and gets no result.
    put(turned, "CML.REDR", {0, 0, -1e6F, -1e6F, 0});
    put(turned, "CML.REDI", {-6e6F, -6e6F, 0, 0, 0});
    select_resultcase("ACROSS");
    load("P1", "ACROSS", {0, 0, -1e6F, -1e6F, 0});
    RUNCCK();
    EXPECT_EQ(result("P1", "ACROSS"), -1);
    const std::string messages = database.messages();
    ASSERT_NE(result("P1", "WAVE1"), -1) << messages;
    EXPECT_NEAR(NamedField("CCH.REA").reals(result("P1", "WAVE1"))[0], 2.79F, 0.005F);

    // Angles that a damaged setting does not give are not taken for 0.
    NamedField setting("MAS.RARR");
    DSFLDA(setting.table(), NamedField("MAS.NAME").find("PHSTEP"), setting.number())[0] = 0;
    select_resultcase("WAVE2", 1);
    load("P1", "WAVE2", {-1e6F, -1e6F, 0, 0, 0});
    database.messages();
    RUNCCK();
    EXPECT_EQ(result("P1", "WAVE2"), -1);
}

TEST(CodeCheckRun, HidesNoFailureThatTheMaximumLeavesOutAtAnotherPhase) {
    CheckDatabase database;
    const int wave = select_resultcase("WAVE", 1);
    const auto load_wave = [](const char* model, int kind) {
        const int loads = load(model, "WAVE", {});
        NamedField("CML.CPX").put(loads, kind);
        return loads;
    };
    // The governing angle follows the shear, while UClat must hold the worst pressure of all
    // angles with its sign. P2 has -5e4 + 1.45e6 * sin a, which is 1.4e6 at 90 degrees but -1.5e6
    // at 270. P3 has 1e6 + 5e5 * cos a, so 1.5e6 at 0, where its shear vanishes; the shear governs
    // at 90. Of two angles with equally large shear, such as 0 and 180, the first is expected.
    const struct {
        const char* plate;
        int kind; ///< 1 a wave, 2 with static loads
        std::array<float, 5> real, imaginary;
        std::array<float, 3> pressure; ///< static, real, imaginary
        float worst, governs;          ///< the largest pressure, and the angle where the stress is largest
    } plates[] = {
        {"P1", 1, {0, 0, 0, 0, 2e5F}, {}, {0, 0, 2e6F}, 2e6F, 0}, // as large on the other side
        {"P2", 2, {0, 0, 0, 0, 2e5F}, {}, {-5e4F, 0, -1.45e6F}, -1.5e6F, 0},
        {"P3", 2, {}, {0, 0, 0, 0, 2e5F}, {1e6F, 5e5F, 0}, 1.5e6F, 90}, // where there is no stress at all
    };
    for (const auto& p : plates) {
        make_plate(p.plate);
        const int loads = load_wave(p.plate, p.kind);
        NamedField("CML.REDR").put(loads, p.real);
        NamedField("CML.REDI").put(loads, p.imaginary);
        put(loads, "CML.AUX.VAL", {p.pressure[0]});
        put(loads, "CML.AUX.VALR", {p.pressure[1]});
        put(loads, "CML.AUX.VALI", {p.pressure[2]});
    }
    RUNCCK();
    for (const auto& p : plates) {
        const int record = result(p.plate, "WAVE");
        ASSERT_NE(record, -1) << database.messages();
        EXPECT_EQ(NamedField("CCH.PHS").real(record), p.governs) << p.plate;
        const auto values = NamedField("CCH.REA").reals(record);
        // The ratio keeps its sign: -1.5e6 / 594123 is -2.52. Of the shear only the size is
        // compared, 2e5 / 0.015 = 1.33e7.
        EXPECT_NEAR(values[1], p.worst / 594123, 1e-4F) << p.plate << " UClat";
        EXPECT_NEAR(std::abs(values[10]), 2e5F / 0.015F, 10) << p.plate << " tauxy";
    }

    // The moment or pressure is imaginary only, thus 0 at 0 degrees and largest at 90 and 270. The
    // web is 0.45 high, so the thicknesses used below give it a slenderness of 45, about 64 and
    // 22.5.
    const auto load_member = [&](const char* name, float tw, std::array<float, 2> axial, LoadComponent lateral,
                                 float imaginary) {
        const int member = make_stiffener(name);
        put(member, "BCM.STF", {0.45F, tw, 0.2F, 0.02F, 0, 0, 2.1e11F, 3.55e8F});
        put(member, "BCM.SDA", {1.4F, 1.5F, 1, 8, 0.6F, 12, 0, 0, 0});
        const int loads = load_wave(name, 1);
        put(loads, "CML.REDR", {axial[0]});
        put(loads, "CML.REDI", {axial[1]});
        put(loads, "CML.AUX.VALI", {lateral == plat ? imaginary : 0, lateral == Mbend ? imaginary : 0});
        // Replaces the flag that load() set for the pressure, so that in a bending case only the
        // moment counts as given.
        NamedField("CML.AUX.FLG").put(loads, std::array{lateral == plat ? 1 : 0, lateral == Mbend ? 1 : 0});
    };
    // The bending near 90 degrees governs, the compression at 0 makes the web buckle.
    load_member("BENT", 0.01F, {-1.6e6F, 0}, Mbend, 3e5F);
    // Its web buckles at all angles; at 90 degrees, where it is compressed, under a pressure on the other side.
    load_member("SLENDER", 0.007F, {0, 1e6F}, plat, 2e4F);
    // Without bending its web is what is used most.
    load_member("STOCKY", 0.02F, {}, Mbend, 7e5F);
    // Selects a code and a limit state that it knows, runs it and joins the start of the first
    // text to the whole third one. "OK- **-LB" thus stands for a member that passes at the
    // governing phase while its web buckles at some phase. The angle above 45 shows that the phase
    // at 0, where BENT is compressed most, does not govern.
    const auto texts_of = [&](const char* code, const char* limit_state, const char* table, const char* model) {
        NamedField("RES.LIM").put(wave, TextIn(limit_state));
        int status = 0;
        CURCOD(Access::store, Text<14>(code), status);
        RUNCCK();
        int checked = -1;
        FNDPAR(table, model, "WAVE", checked);
        EXPECT_NE(checked, -1) << database.messages();
        EXPECT_GT(NamedField(std::string(table) + ".PHS").real(checked), 45);
        const auto texts = NamedField(std::string(table) + ".CHR").texts<8>(checked);
        return texts[0].str().substr(0, 3) + " " + texts[2].str();
    };
    EXPECT_EQ(texts_of("HKV", "NONE", "CCH", "STOCKY"), "OK- OK-");
    EXPECT_EQ(texts_of("API", "NORMAL", "CCA", "BENT"), "OK- **-LB");
    EXPECT_EQ(texts_of("NPD", "ULS", "CCN", "SLENDER"), "OK- **-LB1S");
    // The NPD run just before has checked all three members, so this one finds BENT's result
    // stored and leaves it as it is.
    EXPECT_EQ(texts_of("NPD", "ULS", "CCN", "BENT"), "OK- **-LB2P");
}

TEST(CodeCheckRun, EndsWhenTheDatabaseIsFullWithTheResultsThatItHolds) {
    CheckDatabase database(400000);
    // These 2000 pairs are fewer than the 4096 of a batch, so they are all checked together, and
    // room runs out while they are stored.
    const int plates = 40, resultcases = 50;
    for (int i = 0; i < resultcases; ++i) select_resultcase(("LC" + std::to_string(i)).c_str());
    for (int i = 0; i < plates; ++i) make_plate(("P" + std::to_string(i)).c_str());
    for (int i = 0; i < plates; ++i)
        for (int j = 0; j < resultcases; ++j)
            load(("P" + std::to_string(i)).c_str(), ("LC" + std::to_string(j)).c_str(), {-1e6F, -1e6F, 0, 0, 0});
    database.messages();
    RUNCCK();
    const std::string told = database.messages();
    const int results = records_in("CCH");
    EXPECT_GT(results, 1000);
    EXPECT_LT(results, plates * resultcases);
    // Results are stored model by model, and within a model by resultcase, so their number names
    // the first pair without room: 1234 results would give P24 under LC34.
    const std::string first_lost =
        "P" + std::to_string(results / resultcases) + " under LC" + std::to_string(results % resultcases);
    EXPECT_NE(told.find("The database is full. The run ended at\n          " + first_lost + "\n"), std::string::npos)
        << told;
    database.reopen();
    // Ranks start at 1, so rank "results" is the last one. Finding a record there shows that the
    // results stored before the end were sorted and outlast the reopening.
    NamedField key("CCH.RSK");
    int record = -1;
    DSADIX(key.table(), key.number(), JNONE, results, record);
    EXPECT_GT(NamedField("CCH.REA").reals(record)[0], 0);
}

TEST(CodeCheckRun, LosesNoMomentTypedByHand) {
    CheckDatabase database;
    make_stiffener("S1");
    // The dimensioning moment, that at the first end, both, and none
    const std::array<std::array<float, 2>, 4> moments{{{2e5F, 0}, {0, 2e5F}, {2e5F, 2e5F}, {0, 0}}};
    std::vector<float> UCint;
    for (std::size_t i = 0; i < moments.size(); ++i) {
        const std::string resultcase = "LC" + std::to_string(i);
        select_resultcase(resultcase.c_str());
        const int loads = load("S1", resultcase.c_str(), {-1e6F, -1e6F, 0, 0, 0});
        const auto [dimensioning, end1] = moments[i];
        put(loads, "CML.AUX.VAL", {0, dimensioning, 0, 0, end1});
        NamedField("CML.AUX.FLG").put(loads, std::array{0, dimensioning != 0 ? 1 : 0, 0, 0, end1 != 0 ? 1 : 0});
    }
    RUNCCK();
    for (std::size_t i = 0; i < moments.size(); ++i) {
        const int record = result("S1", ("LC" + std::to_string(i)).c_str());
        ASSERT_NE(record, -1) << database.messages();
        UCint.push_back(NamedField("CCH.REA").reals(record)[3]);
    }
    // A dimensioning moment equal to that at the first end only repeats it and is not added, so
    // the third case equals the second. Either moment alone must raise the value by more than 0.5
    // over the case with none.
    EXPECT_GT(UCint[0], UCint[3] + 0.5F);
    EXPECT_EQ(UCint[1], UCint[2]);
    EXPECT_GT(UCint[1], UCint[3] + 0.5F);
}

TEST(CodeCheckRun, LeavesOutASumThatLacksWhatItKeptApart) {
    CheckDatabase database;
    make_stiffener("S1");
    // The first integer is 5 plus the claimed number of loads kept apart. Only a claim of 1 agrees
    // with what is stored; 0, 2 and the huge number must leave no result. The remainder by 7 gives
    // short, distinct names: 2000000000 % 7 is 5, hence LC5.
    for (const int count : {0, 1, 2, 2000000000}) { // there is one
        const std::string resultcase = "LC" + std::to_string(count % 7);
        select_resultcase(resultcase.c_str());
        const int sum = load("S1", resultcase.c_str(), {-1e6F, -1e6F});
        NamedField("CML.UNR.INT").put(sum, std::array{5 + count, 0, 0, 0, 0});
        put(sum, "CML.UNR.SIG", {0, 2e5F, 0, 0, 0});
        RUNCCK();
        EXPECT_EQ(result("S1", resultcase.c_str()) != -1, count == 1) << count;
    }
}

TEST(CodeCheckSorting, MeetsResultsInTheRequestedOrder) {
    CheckDatabase database;
    int status = 0;
    SRTPAR(status);
    EXPECT_EQ(status, -2);

    // Two values that lie closer than a millionth of the range still keep their order; two that differ by rounding
    // alone stand as they were made.
    const std::array values{0.5F, 1.5F, 1.0F, 1.0001F, 1e6F, 2.0F, 2.000001F};
    std::vector<int> records;
    for (std::size_t i = 0; i < values.size(); ++i) {
        int record = -1;
        FOCPAR("CCH", "P" + std::to_string(i), "LC", 19, 3, record, status);
        ASSERT_EQ(status, 0);
        NamedField("CCH.CCT").put(record, TextIn("HKVPLT"));
        put(record, "CCH.REA", {values[i]});
        records.push_back(record);
    }
    const auto order = [&] {
        NamedField key("CCH.RSK");
        std::vector<float> met;
        for (int i = 1; i <= static_cast<int>(values.size()); ++i) {
            int record = -1;
            DSADIX(key.table(), key.number(), JNONE, i, record);
            met.push_back(NamedField("CCH.REA").reals(record)[0]);
        }
        return met;
    };
    SRTPAR(status);
    EXPECT_EQ(status, 0);
    // A millionth of the range is about 1 here, yet 1.0001 must come before 1.0. The values 2.0
    // and 2.000001 differ by half a millionth of their size and count as equal, so they stay in
    // order of creation, both here and in the rising sort below.
    EXPECT_EQ(order(), (std::vector{1e6F, 2.0F, 2.000001F, 1.5F, 1.0001F, 1.0F, 0.5F}));
    TBRSET();
    for (const auto& [key, text] : {std::pair("DEFOPT", "SORTING"), {"SRTOP", "ORDER"}, {"CVASRT", "INCREASING"}})
        XSPTXT(key, TextIn(text), status);
    UTDFNE(); // sorts them anew
    EXPECT_EQ(order(), (std::vector{0.5F, 1.0F, 1.0001F, 1.5F, 2.0F, 2.000001F, 1e6F}));
}

TEST(CodeCheckOptions, StepsThroughPhaseAngles) {
    CheckDatabase database;
    // Enters the stepping as the command does and returns the angles that a run would then use.
    // After a refused entry these are still the former ones.
    const auto define = [&](float first, float last, float step) {
        int status = 0;
        int stored = 0;
        TBRSET();
        XSPTXT("DEFOPT", "PHASE-ANGLE-STEPPING", status);
        XSPTXT("DEFGET", "DEFINE", status);
        XSPTXT("STPMOD", "CONSTANT", status);
        XSPRVC("STPDEF", std::array{first, last, step}, 3, stored, status);
        UTDFNE();
        return CheckOptions::current("HKV").angles;
    };
    EXPECT_EQ(define(0, 359, 1).back(), 359);
    EXPECT_EQ(define(0, 90, 30), (std::vector{0.0F, 30.0F, 60.0F, 90.0F}));
    // 100 is no multiple of 30; the last angle is added all the same, so the final step is only
    // 10.
    EXPECT_EQ(define(0, 100, 30), (std::vector{0.0F, 30.0F, 60.0F, 90.0F, 100.0F}));
    EXPECT_EQ(define(0, 20, 30), (std::vector{0.0F, 20.0F}));
    database.messages();
    // The two angles are the 0 and 20 accepted before, as a step of 0 is refused. So is the step
    // below, where 360 / 0.01 asks for 36000 of them.
    EXPECT_EQ(define(0, 90, 0).size(), 2U);
    EXPECT_NE(database.messages().find("step must be greater than 0"), std::string::npos);
    EXPECT_EQ(define(0, 360, 0.01F).size(), 2U);
    EXPECT_NE(database.messages().find("More than 2000"), std::string::npos);
}

/// The least and the most moment at the first end, in the middle and at the last end.
using Ranges = std::array<float, 6>;
Ranges ranges(const Moments& m) {
    return {m.end1.least, m.end1.most, m.mid.least, m.mid.most, m.end2.least, m.end2.most};
}

TEST(CodeCheckLoads, HoldTheMomentsThatTheOptionLeaves) {
    CapacityModel stiffener;
    stiffener.type = ModelType::STF;
    using Given = std::array<float, 4>; ///< dimensioning, first end, middle, last end
    // Nobody knows the place of the dimensioning moment, so it counts at all three: with 5, -2, 3
    // and -4 the first end ranges from -2 to 5. The other options drop moments before the ranges
    // are formed, and each range includes 0. In these cases replace_pressure is true just where a
    // dimensioning moment is left, so ONLY-NEGATIVE with 5 has false.
    const struct {
        const char* option;
        Given given;
        bool replace_pressure;
        Ranges counting;
    } cases[] = {
        {"ALL-MOMENTS", {5, -2, 3, -4}, true, {-2, 5, 0, 5, -4, 5}},
        {"ONLY-MIDSPAN", {5, -2, 3, -4}, false, {0, 0, 0, 3, 0, 0}},
        {"ONLY-BOTH-ENDS", {5, -2, 3, -4}, false, {-2, 0, 0, 0, -4, 0}},
        {"ONLY-END1", {5, -2, 3, -4}, false, {-2, 0, 0, 0, 0, 0}},
        {"ONLY-END2", {5, -2, 3, -4}, false, {0, 0, 0, 0, -4, 0}},
        {"ONLY-DIM-MOMENT", {5, -2, 3, -4}, true, {0, 5, 0, 5, 0, 5}},
        {"ONLY-DIM-MOMENT", {-4, -2, 3, -4}, true, {-4, 0, -4, 0, -4, 0}},
        {"ONLY-DIM-MOMENT", {0, -2, 3, -4}, false, {}},
        {"ONLY-POSITIVE", {5, -2, 3, -4}, true, {0, 5, 0, 5, 0, 5}},
        {"ONLY-NEGATIVE", {5, -2, 3, -4}, false, {-2, 0, 0, 0, -4, 0}},
        {"ALL-MOMENTS", {5, 0, 0, 0}, true, {0, 5, 0, 5, 0, 5}},
        {"ONLY-MIDSPAN", {5, 0, 0, 0}, false, {}},
    };
    for (const auto& c : cases) {
        ModelLoad loads;
        constexpr std::array places = {Mbend, Mbend1, Mbmid, Mbend2};
        for (std::size_t i = 0; i < places.size(); ++i)
            loads.given[places[i]] = c.given[i] != 0, loads.parts[0].values[places[i]] = c.given[i];
        const Moments m = LoadReader(stiffener, moment_option(c.option)).at(loads, 0).moments;
        EXPECT_EQ(ranges(m), c.counting) << c.option;
        EXPECT_EQ(m.replace_pressure, c.replace_pressure) << c.option;
    }
}

TEST(CodeCheckLoads, FindTheWorstOfWhatBendsAMemberNobodyKnowsWhere) {
    CapacityModel stiffener;
    stiffener.type = ModelType::STF;
    // The mean spacing is 3, so a pressure p gives p * 3 * 2 * 2 = 12p. Divided by 12 at the ends
    // and by 16 in the middle, p = 4 makes -4, 3 and -4.
    stiffener.length = 2, stiffener.spacing_before = 2, stiffener.spacing_after = 4;
    stiffener.moment_factor_p = 16;
    using Bending = std::array<float, 4>; ///< a moment or a pressure, with moments at the three places
    const auto load = [](float pressure, Bending moments) {
        ModelLoad made;
        constexpr std::array components = {Mbend, Mbend1, Mbmid, Mbend2};
        for (std::size_t i = 0; i < components.size(); ++i) made.parts[0].values[components[i]] = moments[i];
        made.parts[0].values[plat] = pressure;
        for (std::size_t c = load_stress_count; c < load_component_count; ++c)
            made.given[c] = made.parts[0].values[c] != 0;
        return made;
    };
    // Makes a sum whose parts are kept apart; the totals already include them. For a pressure of
    // 30 with -20 in a total of -25, the reader takes out the -20 and puts in the pressure's own
    // -30, which gives -35.
    const auto sum = [&](float pressure, Bending moments, const std::vector<Bending>& pressures,
                         const std::vector<Bending>& unplaced) {
        ModelLoad made = load(pressure, moments);
        made.kept_apart.emplace();
        for (const auto& [p, M1, Mm, M2] : pressures) made.kept_apart->push_back({{{{p, 0, {M1, Mm, M2}}}}});
        for (const auto& [M, M1, Mm, M2] : unplaced) made.kept_apart->push_back({{{{0, M, {M1, Mm, M2}}}}});
        // Moments such as 13 and -13 total 0, but a dimensioning moment is given nevertheless.
        made.given[Mbend] = made.given[Mbend] || !unplaced.empty();
        return made;
    };
    // An end moment of -3 beside a pressure whose own is -4 gives -4, as it may already include
    // the pressure's; with the pressure kept apart without a moment, both add up to -7. Moments of
    // unknown place add up but do not relieve each other. The 19 is 2 - (-8) + 9: what came with
    // the moment is taken out first, though only up to that moment's size, so 1 with -8 gives 2 +
    // 1 + 1 = 4.
    const struct {
        const char* what;
        ModelLoad load;
        Ranges worst;
    } cases[] = {
        {"a moment that repeats one of the others", load(0, {5, 5, 3, 0}), {0, 5, 0, 3, 0, 0}},
        {"it does not relieve others", sum(0, {12, -18, 0, -18}, {}, {{12}}), {-18, 12, 0, 12, -18, 12}},
        {"it comes on top of them", sum(0, {-15, -18, 0, -18}, {}, {{-15}}), {-33, 0, -15, 0, -33, 0}},
        {"two do not relieve each other", sum(0, {0}, {}, {{13}, {-13}}), {-13, 13, -13, 13, -13, 13}},
        {"two add up", sum(0, {5, -1, 0, 0}, {}, {{2, -1}, {3}}), {-1, 5, 0, 5, 0, 5}},
        {"in place of what was given with it", sum(0, {9, 2, 0, 0}, {}, {{9, -8}}), {0, 19, 0, 9, 0, 9}},
        {"as far as it is as large", sum(0, {1, 2, 0, 0}, {}, {{1, -8}}), {0, 4, 0, 1, 0, 1}},
        {"a pressure alone", load(4, {}), {}},
        {"a pressure with a moment", load(4, {0, -3, 0, 0}), {-4, 0, 0, 3, -4, 0}},
        {"a pressure and a moment", sum(4, {0, -3, 0, 0}, {{4}}, {}), {-7, 0, 0, 3, -4, 0}},
        {"a pressure with moments from stresses", sum(4, {3, 3, 3, 3}, {{4}}, {}), {-1, 3, 0, 6, -1, 3}},
        {"and with others", sum(4, {3, 3, 3, 3}, {{4}, {0, 2}}, {}), {-3, 3, 0, 6, -1, 3}},
        {"the example of loads.h", sum(30, {0, -25, 0, 0}, {{30, -20}, {0, -5}}, {}), {-35, 0, 0, 22.5F, -30, 0}},
        {"and with 5", sum(30, {0, -15, 0, 0}, {{30, -20}, {0, 5}}, {}), {-30, 0, 0, 22.5F, -30, 0}},
        {"and with an analysis", sum(30, {0, -15, 0, 0}, {{30, -20}}, {}), {-25, 0, 0, 22.5F, -30, 0}},
        {"pressures are one", sum(4, {0, -6, 0, 0}, {{8}, {1, -6}, {-5}}, {}), {-9, 0, 0, 3, -4, 0}},
        {"a pressure with a dimensioning moment", load(4, {1, 0, 0, 0}), {0, 1, 0, 1, 0, 1}},
        {"the same in a sum", sum(4, {1, 0, 0, 0}, {}, {{1}}), {0, 1, 0, 1, 0, 1}},
        {"a sum of loads from stresses", sum(4, {5, 5, 3, 0}, {}, {}), {0, 5, 0, 3, 0, 0}},
    };
    for (const auto& c : cases) {
        const Moments m = LoadReader(stiffener, MomentOption::all).at(c.load, 0).moments;
        EXPECT_EQ(ranges(m), c.worst) << c.what;
        EXPECT_EQ(m.replace_pressure, c.load.given[Mbend]) << c.what;
    }

    // The -4 is the pressure's own moment at the ends, not relieved by the 3 of unknown place; the
    // 6 is its 3 in the middle plus that 3.
    const ModelLoad computed = sum(4, {3, 3, 3, 3}, {{4}}, {});
    EXPECT_EQ(ranges(LoadReader(stiffener, MomentOption::dimensioning).at(computed, 0).moments),
              (Ranges{-4, 6, -4, 6, -4, 6}));

    // The largest static moment is at an end, that of the wave in the middle, until it is changed by hand.
    ModelLoad wave = load(0, {5, 5, 0, 0});
    wave.kind = 2;
    wave.given[Mbmid] = true;
    wave.parts[2].values[Mbend1] = 1;
    wave.parts[2].values[Mbend] = wave.parts[2].values[Mbmid] = 4;
    const auto at = [&](float angle) {
        return ranges(LoadReader(stiffener, MomentOption::all).at(wave, angle).moments);
    };
    // At 270 degrees the wave adds its imaginary part, so the dimensioning moment is 5 + 4 = 9. It
    // joins the static maximum at the end to the wave's in the middle, which act at different
    // places; the ranges below therefore hold 5 + 1 = 6 and 4.
    EXPECT_NEAR(LoadReader(stiffener, MomentOption::all).at(wave, 270).moments.most(), 9, 1e-5F) << "both largest";
    const auto expect = [](const Ranges& found, const Ranges& expected) {
        for (std::size_t i = 0; i < found.size(); ++i) EXPECT_NEAR(found[i], expected[i], 1e-5F) << i;
    };
    expect(at(270), {0, 6, 0, 4, 0, 0});
    // 4.5 no longer repeats the wave's 4 and counts as a moment of its own: 5 + 4.5 = 9.5 at the
    // first end and 4.5 elsewhere. At 90 degrees the wave turns round, which leaves 5 - 1 = 4 and
    // -4.5.
    wave.parts[2].values[Mbend] = 4.5F;
    expect(at(270), {0, 9.5F, 0, 4.5F, 0, 4.5F});
    expect(at(90), {-4.5F, 4, -4.5F, 0, -4.5F, 0});

    // What the codes divide by in the middle
    const auto in_middle = [&] {
        return LoadReader(stiffener, MomentOption::all).at(load(1, {0, -3, 0, 0}), 0).moments.mid.most;
    };
    // A pressure of 1 gives 12 before the division. The continuous stiffener divides by its 30,
    // but by no more than 24: 0.5. Sniped, it takes the other factor, up to 8: 12 / 6 = 2, and
    // with 9 still 12 / 8 = 1.5. The girder divides by the full 9.
    stiffener.moment_factor_p = 30, stiffener.moment_factor = 6;
    EXPECT_EQ(in_middle(), 0.5F);
    stiffener.end_condition = EndCondition::sniped;
    EXPECT_EQ(in_middle(), 2);
    stiffener.moment_factor = 9;
    EXPECT_EQ(in_middle(), 1.5F);
    stiffener.type = ModelType::GIR, stiffener.end_condition = EndCondition::continuous;
    EXPECT_FLOAT_EQ(in_middle(), 12 / 9.0F);
}

TEST(CodeCheckLoads, HaveNoStressWhereACombinationLeavesRoundingAlone) {
    // A plate that is pulled at one edge, and free at the other: HKV finds far more where nothing is compressed.
    CapacityModel plate;
    plate.type = ModelType::PLT;
    plate.length = 3, plate.width = 0.7F, plate.thickness = 0.012F;
    ModelLoad load;
    // -2.7e-2 is less than 3e-8 of the largest value, below the 1.2e-7 or so that a float
    // resolves, so it counts as a remainder of rounding and the stress must be exactly 0. Alone,
    // as further down, it has nothing larger beside it and stays.
    load.parts[0].values = {1.013E6F, -2.7E-2F, 7.8E4F, -3.8E5F, 1.9E5F};
    const Loads loads = LoadReader(plate, MomentOption::all).at(load, 0);
    EXPECT_NEAR(loads.sigx1, 1.013E6F / 0.012F, 10);
    EXPECT_EQ(loads.sigx2, 0);
    load.parts[0].values = {0, -2.7E-2F}; // alone it is a load
    EXPECT_NE(LoadReader(plate, MomentOption::all).at(load, 0).sigx2, 0);
}

TEST(CodeCheckLoads, TellWhetherAnAnalysisBendsTheMember) {
    CapacityModel stiffener;
    stiffener.type = ModelType::STF;
    stiffener.length = 2, stiffener.spacing_before = stiffener.spacing_after = 0.5F; // p s l² is 2
    // The pressure of 1 goes into the static part or, for a wave, into the real one. With part 2
    // the moment is imaginary, thus 0 at angle 0, where the pressure is largest.
    const auto load = [](float moment, std::size_t part = 0) {
        ModelLoad made;
        made.kind = part == 0 ? 0 : 1;
        made.parts[part == 0 ? 0 : 1].values[plat] = 1;
        made.parts[part].values[Mbend2] = made.parts[part].values[Mbend] = moment;
        for (const LoadComponent c : {plat, Mbend, Mbend1, Mbmid, Mbend2}) made.given[c] = true;
        return made;
    };
    ModelLoad typed = load(0);
    typed.changes = 1;
    ModelLoad with_pressure = load(0); // of a load that has no moments
    with_pressure.kept_apart = {{{{{1, 0, {}}}}}};
    // Against the 2 of p s l², a moment of 1e-3 is a 2000th and counts as rounding, which gives 1;
    // 1e-2, a 200th, leaves a tiny value above 0. A load changed by hand gives exactly 0 although
    // its moments are 0.
    const struct {
        const char* what;
        ModelLoad load;
        float least, most; ///< rounding
    } cases[] = {{"rounding alone", load(-1e-3F), 1, 1},
                 {"a small moment", load(-1e-2F), 1e-6F, 1e-4F},
                 {"a wave whose moment is 0 when the pressure is largest", load(1e-2F, 2), 1e-6F, 1e-4F},
                 {"typed", typed, 0, 0},
                 {"a sum", with_pressure, 1e-6F, 1e-4F}};
    for (const auto& c : cases) {
        const float rounding = LoadReader(stiffener, MomentOption::all).at(c.load, 0).moments.rounding;
        EXPECT_LE(c.least, rounding) << c.what;
        EXPECT_LE(rounding, c.most) << c.what;
    }
}

TEST(CodeCheckDrivers, SpreadStiffenersAndGirdersOverThePanel) {
    CapacityModel girder;
    girder.type = ModelType::GIR;
    girder.length = 10, girder.spacing_before = 3, girder.spacing_after = 4;
    girder.thickness_before = 0.01F, girder.thickness_after = 0.02F, girder.stiffener_spacing = 2.5F;
    // The area is 2 * 0.2 * 0.01 + 0.1 * 0.01 = 0.005, and that of the girder below 0.02 + 0.006 =
    // 0.026. A length of 10 holds 10 / 2.5 - 1 = 3 stiffeners, with none at its ends. The plate
    // counts with the mean thickness of 0.015.
    girder.stiffener = {{0.2F, 0.01F, 0.1F, 0.01F, 0.3F, 0}}; // two webs
    girder.girder = {{1, 0.02F, 0.3F, 0.02F, 0, 0}};
    float rx = 0, ry = 0, rt = 0;
    int status = 0;
    CCPREP(girder, rx, ry, rt, status);
    EXPECT_EQ(status, 0);
    EXPECT_NEAR(rx, 10 / (0.015 * 10 + 0.005 * 3), 1e-4);
    EXPECT_NEAR(ry, 3.5 / (0.015 * 3.5 + 0.026), 1e-4);
    EXPECT_NEAR(rt, 1 / 0.015, 1e-4);

    CapacityModel panel = girder;
    panel.type = ModelType::OSP;
    // The width of 5 holds 5 / 2.5 - 1 = 1 stiffener, here of area 0.003, and the length of 10
    // holds one girder.
    panel.width = 5, panel.thickness = 0.01F, panel.girder_spacing = 5;
    CCPREP(panel, rx, ry, rt, status);
    EXPECT_NEAR(rx, 5 / (0.01 * 5 + 0.003), 1e-4) << "a panel's stiffeners have one web";
    EXPECT_NEAR(ry, 10 / (0.01 * 10 + 0.026), 1e-4);
    CCPREP(CapacityModel(), rx, ry, rt, status);
    EXPECT_EQ(status, -1);
}

TEST(ParameterDictionary, DescribesEveryCheckOfANewDatabase) {
    CheckDatabase database;
    const std::map<std::string, std::size_t> reals = {{"HKVPLT", 19}, {"HKVSTF", 60}, {"HKVGIR", 56}, {"NPDPLT", 23},
                                                      {"NPDSTF", 50}, {"NPDGIR", 41}, {"APIPLT", 35}, {"APISTF", 63},
                                                      {"APIGIR", 55}, {"APIUSP", 7},  {"APIOSP", 40}};
    std::set<std::string> checked, listed;
    // The sets must agree both ways: a type that a code lists without a row among the checks fails
    // the test, and so does a row that no code lists.
    for (const DesignCode& code : design_codes())
        for (const ModelType type : code.types) checked.insert(code.name + name_of(type).str());
    for (const CodeCheck& check : code_checks()) listed.insert(check.name);
    EXPECT_EQ(checked, listed);
    EXPECT_EQ(listed.size(), reals.size());
    for (const auto& [check, count] : reals) {
        SCOPED_TRACE(check);
        const std::vector<CheckParameter> parameters = check_parameters(check);
        // The values come first, then three texts, the second of which is the limit state. HKVSTF
        // has 60 values, so its limit state stands at 61; with the 50 of NPDSTF it is at 51.
        ASSERT_EQ(parameters.size(), count + 3);
        EXPECT_EQ(parameters[0].name.str(), "UCmax");
    }
    // A member check of HKV has no limit state; the place stays empty.
    EXPECT_TRUE(check_parameters("HKVSTF")[61].name.blank());
    EXPECT_EQ(check_parameters("NPDSTF")[51].text.str(), "Limit state");
    // This is the last of the 19 values; its text is cut after 72 characters, in the middle of a
    // word.
    EXPECT_EQ(check_parameters("HKVPLT")[18].text.str(),
              "Shear buckling resistance of biaxially loaded unstiffened plate with she");
}
