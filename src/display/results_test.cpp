/*
 * Stores check results for the models of a panel and compares the texts of the resulting picture.
 * The fixture creates three selected resultcases, store() writes one value for a model and a
 * resultcase, and show() draws and returns the texts after those of the frame. The first four of
 * them are the heading; after that each model gives its name and then its label, so the label of
 * the second model is at index 7.
 */
#include "display/results.h"

#include "display/testing.h"
#include "model/tables/dictionary.h"
#include "model/tables/loadkey.h"

#include <cmath>
#include <gtest/gtest.h>

using namespace quav;
using quav::testing::DisplayedPanel;
using Lines = std::vector<std::string>;

namespace {

class ResultPicture : public ::testing::Test {
protected:
    ResultPicture() {
        // Entered out of order on purpose of the lookups: sorted by name, L*1 comes before LC2 and
        // LC3.
        for (const char* name : {"LC2", "L*1", "LC3"}) {
            int record = -1;
            int status = 0;
            DEFOCR("RES.NAME", name, record, status);
            NamedField("RES.TAG").put(record, 1);
            NamedField("RES.IRES").put(record, -1); // the user's own
        }
    }
    /// Stores one value that a check has found, and a load to which it belongs; all others are -1.
    static void store(const char* model, const char* resultcase, float value, const char* check = "HKVPLT",
                      TextIn parameter = "UCmax") {
        int record = -1;
        int status = 0;
        FOCPAR("CML", model, resultcase, 0, 0, record, status);
        FOCPAR("CCH", model, resultcase, 100, 3, record, status);
        NamedField("CCH.CCT").put(record, check);
        // A new list replaces the whole record, so a second store() for the same pair resets the
        // other parameters to -1.
        std::vector<float> values(100, -1);
        for (const CheckParameter& p : check_parameters(check))
            if (p.name == parameter) values[static_cast<std::size_t>(p.index - 1)] = value;
        NamedField("CCH.REA").put(record, values);
    }
    Lines show(TextIn resultcase, TextIn parameter = "UCMAX") {
        Given().text("RESNAM", resultcase).text("PARNAM", parameter);
        DSPMAI(Picture::check_results);
        Lines lines = DisplayedPanel::texts();
        // A refused picture has no texts at all, and the test on the size leaves that empty list
        // as it is.
        if (lines.size() > 4) lines.erase(lines.begin(), lines.begin() + 4); // those of the frame
        return lines;
    }
    using Given = quav::testing::Arguments;
    DisplayedPanel panel;
};

} // namespace

TEST_F(ResultPicture, ShowsTheWorstResultcaseOfEachModel) {
    EXPECT_EQ(show("ALL"), Lines());
    EXPECT_EQ(panel.database.messages(), "    ** No HKV results exist, use RUN CODE-CHECK.\n");
    store("PANELP1.1", "L*1", 0.5F);
    store("PANELP1.1", "LC2", 0.734F);
    store("PANELP1.1", "LC3", 0.734F);
    store("PANELP1.2", "L*1", 1.25F);
    store("PANELP1.2", "LC2", 0.3F);
    store("PANELP1.3", "LC2", 0);
    // This model has the largest value but is not selected, while PANELS1.1 is selected and has no
    // result; neither may appear.
    store("PANELP1.4", "LC2", 9);
    panel.select({"PANELP1.1", "PANELP1.2", "PANELP1.3", "PANELS1.1"});
    const Lines expected = {"Code Check Results",
                            "Code Check: HKV",
                            "Resultcase: WORST-RC",
                            "Parameter : UCMAX",
                            "PANELP1.1",
                            "0.73 (LC2)",
                            "PANELP1.2",
                            "1.3 (L*1)",
                            "PANELP1.3",
                            ""};
    EXPECT_EQ(show("ALL"), expected);
    NamedField("MAS.REAL").put(NamedField("MAS.NAME").find("REL-FONT-SIZE"), 3.0F);
    EXPECT_EQ(show("WORST-RC"), expected); // nothing is cut
    NamedField("RES.TAG").put(NamedField("RES.NAME").find("L*1"), 0);
    // With L*1 and its 1.25 no longer selected, the 0.3 of LC2 is the largest left.
    EXPECT_EQ(show("ALL")[7], "0.3 (LC2)");
    store("PANELP1.2", "LC3", std::nanf(""));
    EXPECT_TRUE(show("ALL")[7].ends_with(" (LC3)")) << "no number is the worst";
    // No check has this parameter, so only the four lines of the heading remain.
    EXPECT_EQ(show("ALL", "NOTHING").size(), 4U);
    store("PANELS1.1", "LC2", 0.042F, "HKVSTF", "ie");
    EXPECT_EQ(show("ALL", "ie").back(), "4.2E-02 (LC2)");
}

TEST_F(ResultPicture, TakesAPressureFromEitherSideByItsSize) {
    store("PANELP1.1", "LC2", -2.01F, "HKVPLT", "UClat");
    store("PANELP1.1", "LC3", 0.17F, "HKVPLT", "UClat");
    // Asked for as UCLAT but stored as UClat: case must matter neither for finding the value nor
    // for comparing by size.
    store("PANELP1.2", "LC2", -1.004F, "HKVPLT", "UClat");
    panel.select({"PANELP1.1", "PANELP1.2"});
    const Lines lines = show("ALL", "UCLAT");
    EXPECT_EQ(Lines(lines.begin() + 4, lines.end()), (Lines{"PANELP1.1", "-2.0 (LC2)", "PANELP1.2", "-1.004 (LC2)"}));
    // Under LC2 the same parameter still holds the -1 from store(), so no value is above 0 and the
    // label is empty.
    store("PANELP1.1", "LC3", -5, "HKVPLT", "sigx1");
    EXPECT_EQ(show("ALL", "SIGX1").at(5), "") << "the sign of others is part of the value";
}

TEST_F(ResultPicture, ShowsOneResultcase) {
    store("PANELP1.1", "L*1", 0.996F);
    store("PANELP1.2", "L*1", 1.004F);
    // Has a result only under LC2, so the picture for L*1 must leave this model out.
    store("PANELP1.3", "LC2", 2);
    panel.select({"PANELP1.1", "PANELP1.2", "PANELP1.3"});
    const Lines lines = show("L*1");
    EXPECT_EQ(Lines(lines.begin() + 2, lines.end()),
              (Lines{"Resultcase: L*1", "Parameter : UCMAX", "PANELP1.1", "1.0", "PANELP1.2", "1.004"}));
    store("PANELP1.1", "LC3", 2, "HKVPLT", "tauxy");
    store("PANELS1.1", "LC3", 3, "HKVSTF", "tauxy"); // stands elsewhere among its results
    panel.select({"PANELP1.1", "PANELS1.1"});
    // The two models come from different checks, so the place of the parameter has to be found
    // anew between them.
    const Lines stresses = show("LC3", "TAUXY");
    EXPECT_EQ(Lines(stresses.begin() + 4, stresses.end()), (Lines{"PANELP1.1", "2.0", "PANELS1.1", "3.0"}));
    // Drops the messages so far, so that the next comparison starts with the refusal.
    panel.database.messages();
    // Without the -R this is an ordinary name, and no resultcase is called that.
    EXPECT_EQ(show("WORST"), Lines());
    EXPECT_TRUE(panel.database.messages().starts_with("     * No such Resultcase\n"));
}
