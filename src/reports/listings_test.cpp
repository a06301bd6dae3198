/*
 * Compares the printed listings with their exact expected text, including column widths and line
 * breaks. Each test opens a PrintedDatabase, fills the tables through named fields and model
 * routines, and then prints by option as a user would. The helper print stores the user's choice
 * and starts the output, and part cuts the interesting lines out of the pages. Reading the pages
 * or messages also empties them, so a test that compares two parts of one print keeps the string,
 * and old messages are dropped before new ones are compared.
 */
#include "reports/listings.h"

#include "capacity/testing.h"
#include "femodel/tolerances.h"
#include "model/settings/settings.h"
#include "model/tables/loadkey.h"
#include "reports/print.h"
#include "reports/testing.h"

#include <gtest/gtest.h>

using namespace quav;
using namespace quav::testing;

namespace {

/// Prints what the option names, with one choice of the user.
void print(const char* option, const char* key = "CMNAM", const char* choice = "ALL") {
    // The choice has to be stored before UTPRNT runs, because the listing takes its pattern or
    // name from there. Tests that need no special choice leave the defaults, as print("CM") and
    // print("DEFIN") do.
    int status = 0;
    XSPTXT(key, choice, status);
    UTPRNT(option);
}

/// The part of the pages that begins with a line and ends before another one.
std::string part(const std::string& pages, const std::string& first, const std::string& end = "=\n") {
    const std::size_t begin = pages.find(first);
    // A missing first line returns the whole pages with a note, so the failed comparison shows
    // what was printed instead.
    if (begin == std::string::npos) return "no line '" + first + "' in\n" + pages;
    // The search for the end starts one character after the beginning. If the end is not found,
    // npos minus begin is still larger than the rest of the text, and substr returns everything up
    // to the last character.
    return pages.substr(begin, pages.find(end, begin + 1) - begin);
}

// Callers have to write the text length, as in put_texts<20>, because N cannot be deduced from a
// braced list.
template <std::size_t N>
void put_texts(int record, const char* field, const std::vector<Text<N>>& texts) {
    NamedField(field).put(record, TextsIn(texts));
}

// Creates a resultcase with the description "Head sea" and the limit state E-ULS. MANRES does not
// hand back the record, so it is looked up by name before RES.TAG is set. The returned record lets
// a test add a longer text or the parts of a combination.
int add_resultcase(const char* name, bool selected = true) {
    int status = 0;
    MANRES("CREATE", name, "Head sea", 0, "E-ULS", 0, status);
    const int record = NamedField("RES.NAME").find(name);
    NamedField("RES.TAG").put(record, selected ? 1 : 0);
    return record;
}

// Fills only the name, the type and the selection mark that PRTBCM tests for 1. Corners and
// dimensions are added by the tests that need them, through the returned record.
int add_model(const char* name, const char* type, bool selected = true) {
    const int record = new_record("BCM.NAME", name);
    NamedField("BCM.TYP").put(record, TextIn(type));
    NamedField("BCM.TAG").put(record, selected ? 1 : 0);
    return record;
}

// Stores one load of a model in a resultcase. The reduced values are in the order fx1, fx2, fy1,
// fy2, fxy, and each type of model prints its own choice of them. All loads get the same ten
// auxiliary values, and the flags decide which of them count as present. With the flags {1, 0, 0,
// 0, 0, 1, 1} the listing shows 600, 1100 and 1200, while an empty list shows none.
int add_load(const char* model, const char* resultcase, std::initializer_list<float> reduced, std::vector<int> flags) {
    int record = -1;
    int status = 0;
    FOCPAR("CML", model, resultcase, 0, 0, record, status);
    put_reals(record, "CML.RED", reduced);
    put_reals(record, "CML.AUX.VAL", {600, 700, 800, 900, 1000, 1100, 1200, 1300, 1400, 1500});
    // Short lists are filled up with zeros, so a test writes flags only as far as the last one
    // that is set.
    flags.resize(10);
    NamedField("CML.AUX.FLG").put(record, std::span<const int>(flags));
    return record;
}

} // namespace

// Lists two materials and then one section. S355 comes from the shared helper with symbols such as
// "E" and "fy" after the parameter names, whereas STEEL is built here with plain names and prints
// without symbols.
TEST(Listings, MaterialsAndSections) {
    PrintedDatabase database;
    create_material_and_section();
    const int steel = new_record("MAT.NAME", "STEEL");
    NamedField("MAT.TYP").put(steel, TextIn("MISOSEL"));
    put_reals(steel, "MAT.PAR", {2.1E11F, 0.3F, 7850});
    // The third parameter is named "<UNDEFINED>", and the expected text leaves it out together
    // with its value 7850.
    put_texts<20>(steel, "MAT.PAR.NAM", {"Young's modulus", "Poisson's ratio", "<UNDEFINED>"});
    print("MAT", "MATNAM");
    EXPECT_EQ(part(database.pages(), "Name      Type"), "Name      Type             Parameter               Value\n"
                                                        "-----------------------------------------------------------\n"
                                                        "S355      LIMITED-ELASTIC  Young's modulus,  E    2.100E+11\n"
                                                        "                           Poisson's ratio,  ny   3.000E-01\n"
                                                        "                           Yield strength,   fy   3.550E+08\n"
                                                        "                           Pr. limit stress  fp   2.130E+08\n"
                                                        "\n"
                                                        "STEEL     ELASTIC          Young's modulus        2.100E+11\n"
                                                        "                           Poisson's ratio        3.000E-01\n"
                                                        "\n");

    // The pattern "L*" picks L250, and the comparison ends before the line of IX, so only the
    // dimensions and the area are checked. The area follows from the dimensions: a web of (0.25 -
    // 0.015) * 0.012 = 0.00282 plus a flange of 0.09 * 0.015 = 0.00135 gives 0.00417.
    print("SECT", "SCTNAM", "L*");
    EXPECT_EQ(part(database.pages(), "\nL250", "IX  "),
              "\nL250     L (L section)\n"
              "\n"
              "HZ       Height of beam                                      2.500E-01\n"
              "TY       Thickness of web                                    1.200E-02\n"
              "BY       Width of flange                                     9.000E-02\n"
              "TZ       Thickness of flange                                 1.500E-02\n"
              "SFY      Factor modifying shear area, Y-direction            1.000E+00\n"
              "SFZ      Factor modifying shear area, Z-direction            1.000E+00\n"
              "K        Web orientation                                     0.000E+00\n"
              "\n"
              "AREA     Cross section area                                  4.170E-03\n");
}

// Covers a plain resultcase and a combination in one table. The text of LC1 is too long for the
// description column and has to continue on a second line at a word boundary.
TEST(Listings, ResultcasesWithTheirCombinations) {
    PrintedDatabase database;
    NamedField("RES.TEXT")
        .put(add_resultcase("LC1"), TextIn("Head sea with the ballast tanks filled, before slamming"));
    // The combination is not selected, yet it is listed and marked OFF, since this report shows
    // the selection instead of filtering by it.
    const int combined = add_resultcase("COMB", false);
    // The value 2 makes the type print as "Scan", while LC1, where the field is not set here,
    // prints as "Static".
    NamedField("RES.CPLX").put(combined, 2);
    // The number of parts has to agree with the three lists below. They run in parallel: the
    // second part takes "WAVE", 0.5 and 90 and prints as "WAVE * 0.5 (Phase=90.0 degrees)". No
    // resultcase WAVE is created, so the name comes from the combination itself.
    NamedField("RES.CNB").put(combined, 2);
    put_texts<8>(combined, "RES.CNM", {"LC1", "WAVE"});
    put_reals(combined, "RES.CFC", {1, 0.5F});
    put_reals(combined, "RES.CPH", {0, 90});
    print("RESUL", "RESNAM");
    EXPECT_EQ(part(database.pages(), "Res-Name Type"),
              "Res-Name Type    L-stat Sel Description\n"
              "-------------------------------------------------------------------------\n"
              "LC1      Static  E-ULS  ON  Head sea with the ballast tanks filled,\n"
              "                            before slamming\n"
              "COMB     Scan    E-ULS  OFF Head sea\n"
              "                            Combination definition:\n"
              "                               LC1 * 1.0 (Phase=0.0 degrees)\n"
              "                               WAVE * 0.5 (Phase=90.0 degrees)\n");
}

// Checks that scopes print the user's element numbers instead of the internal ones, and that the
// columns adapt to the longest number.
TEST(Listings, ElementsOfScopes) {
    PrintedDatabase database;
    // Two superelements; the user knows element i of the first as 100 + i.
    for (const int superelement : {1, 2}) {
        const int record = new_record("SUP.TEXT", "Hull module");
        NamedField("SUP.IDX").put(record, std::array{superelement, 7});
        NamedField("SUP.HIE").put(record, superelement);
        for (int i = 1; i <= 20; ++i) {
            int element = -1;
            int status = 0;
            DENREC(NamedField("ELE.TAG").table(), element, status);
            NamedField("ELE.INT").put(element, std::array{superelement, i});
            // All elements of the second superelement get the same seven-digit number, which is
            // there to force wider columns.
            NamedField("ELE.EXT").put(element, std::array{superelement, superelement == 1 ? 100 + i : 1234567});
        }
    }
    const auto add_scope = [](int superelement, int count) {
        std::vector<int> elements;
        for (int i = 1; i <= count; ++i) elements.push_back(i);
        NamedField name("GRP.NAME");
        int record = -1;
        int status = 0;
        // The length of the element list is given when the record is made, before the elements
        // themselves are put into it.
        DSRECV(name.table(), 1, std::array{count}, std::array{NamedField("GRP.ELE").number()}, record, status);
        name.put(record, TextIn("DECK"));
        NamedField("GRP.TEXT").put(record, TextIn("Elements of the main deck"));
        NamedField("GRP.SUP").put(record, std::array{superelement, 1});
        NamedField("GRP.ELE").put(record, elements);
    };
    // Ten elements with three-digit numbers print eight to a row in columns of 7, so 109 and 110
    // go to a second row.
    add_scope(1, 10);
    print("SCOPE", "GRPNAM");
    EXPECT_EQ(part(database.pages(), "Name       Type"),
              "Name       Type  Index Element number\n"
              "-------------------------------------------------------------------------------\n"
              "DECK                   Elements of the main deck\n"
              "              1      7     101    102    103    104    105    106    107    108\n"
              "                           109    110\n"
              "\n");
    // This scope has the same name but belongs to the other superelement. Both print under one
    // DECK heading, each with its own type and index. The seven-digit numbers widen the columns to
    // 8 for the whole table, so the first scope now breaks after 107 instead of 108.
    add_scope(2, 2);
    print("SCOPE", "GRPNAM", "DECK");
    EXPECT_EQ(part(database.pages(), "Name       Type"),
              "Name       Type  Index Element  number\n"
              "------------------------------------------------------------------------------\n"
              "DECK                   Elements of the main deck\n"
              "              1      7     101     102     103     104     105     106     107\n"
              "                           108     109     110\n"
              "\n"
              "              2      7 1234567 1234567\n"
              "\n");
    print("SUPER", "SUPER");
    EXPECT_EQ(part(database.pages(), "  Type  Index"),
              "  Type  Index Description\n"
              "----------------------------------------------------------------\n"
              "     1      7 Hull module\n"
              "     2      7 Hull module\n"
              "\n");
}

// Prints a panel of 3 by 4 with two girder spacings that hold different numbers of stiffeners.
TEST(Listings, AssembliesWithTheirSpacings) {
    PrintedDatabase database;
    create_material_and_section();
    Panel panel;
    panel.lengths = {3, 4};
    // The spacings act as shares of the length: 1 and 1 over a length of 3 print as 1.5 each. Two
    // spacings are divided by one girder, hence Ngir = 1.
    panel.girders = {1, 1};
    // One list for each girder spacing, shared out over the width of 4. Four equal shares give 1.0
    // each and Nstf = 3; the shares 1 and 3 give 1.0 and 3.0 and Nstf = 1.
    panel.stiffeners = {{1, 1, 1, 1}, {1, 3}};
    ASSERT_TRUE(panel.create());
    print("CMA", "CMANAM");
    EXPECT_EQ(part(database.pages(), "Capacity Model Assembly: "),
              "Capacity Model Assembly: PANEL\n"
              "------------------------------\n"
              "\n"
              "Corner coordinates :    X1 =  0.000E+00    Y1 =  0.000E+00    Z1 =  0.000E+00\n"
              "                        X2 =  3.000E+00    Y2 =  0.000E+00    Z2 =  0.000E+00\n"
              "                        X3 =  3.000E+00    Y3 =  4.000E+00    Z3 =  0.000E+00\n"
              "                        X4 =  0.000E+00    Y4 =  4.000E+00    Z4 =  0.000E+00\n"
              "\n"
              "CMA dimensions     :    LX =  3.000E+00    LY =  4.000E+00\n"
              "\n"
              "Number of girders  :                     Ngir = 1\n"
              "Girder Spacing 1   :          1.500E+00  Nstf = 3\n"
              "Girder Spacing 2   :          1.500E+00  Nstf = 1\n"
              "\n"
              "\n"
              "Girder Spacing 1   :\n"
              "\n"
              "       Stiffener spacings:\n"
              "          s1.1 =  1.000E+00    s1.2 =  1.000E+00    s1.3 =  1.000E+00\n"
              "          s1.4 =  1.000E+00\n"
              "\n"
              "Girder Spacing 2   :\n"
              "\n"
              "       Stiffener spacings:\n"
              "          s2.1 =  1.000E+00    s2.2 =  3.000E+00\n"
              "\n");

    panel.name = "WIDE";
    panel.girders = {1};
    // With 101 spacings the index in the label needs three digits, and the test only looks for
    // "s1.101 =".
    panel.stiffeners = {std::vector<float>(101, 1)};
    ASSERT_TRUE(panel.create());
    print("CMA", "CMANAM", "WIDE");
    EXPECT_NE(database.pages().find("s1.101 ="), std::string::npos);
}

// Checks a stiffener model with all of its blocks, then the four corners of a plate. The girder
// groups have no place in the expected text of the stiffener, because print_group returns when a
// type has no names for a group.
TEST(Listings, DimensionsOfSelectedModels) {
    PrintedDatabase database;
    add_model("P1", "PLT", false);
    const int stiffener = add_model("DECKS1.1", "STF");
    // Six numbers are the two ends of a member, which print as X1 to Z2.
    put_reals(stiffener, "BCM.XYZ", {0, 0.7F, 0, 3.2F, 0.7F, 0});
    put_reals(stiffener, "BCM.MAT", {355, 213, 2.1E5F, 0.3F});
    put_reals(stiffener, "BCM.PAN", {3.2F, 0.7F, 0.8F, 0.015F, 0.012F, 0});
    put_reals(stiffener, "BCM.STF", {0.25F, 0.012F, 0.09F, 0.016F, 0, 0.04F, 2.1E5F, 355});
    // SDA is a coded group, so it prints in fixed notation and may show words: the seventh value,
    // 1, becomes "Sniped" for SEND, while the 2 and the 0 after it stay numbers.
    put_reals(stiffener, "BCM.SDA", {9.6F, 3.2F, 1, 8, 0.6F, 16, 1, 2, 0});
    // The first two values are codes that print as "Scaled" and "Userspec". Those words bring in
    // the factor lines below the block: 1.5 and -2 as combination scaling factors, and 0.1, 0.2
    // and 0.3 as moment shape factors.
    put_reals(stiffener, "BCM.ACM", {1, 5, 0.1F, 0.2F, 0.3F, 1.5F, -2});
    print("CM");
    // Kept in a string, because three checks read the same print.
    const std::string pages = database.pages();
    EXPECT_EQ(part(pages, "Capacity Model: ", "Stiffener parameters"),
              "Capacity Model: DECKS1.1\n"
              "Type          : STF\n"
              "------------------------\n"
              "\n"
              "Corner coordinates\n"
              "     X1 =  0.000E+00      Y1 =  7.000E-01      Z1 =  0.000E+00\n"
              "     X2 =  3.200E+00      Y2 =  7.000E-01      Z2 =  0.000E+00\n"
              "\n"
              "Material parameters\n"
              "     fy =  3.550E+02      fp =  2.130E+02       E =  2.100E+05\n"
              "     ny =  3.000E-01\n"
              "\n"
              "Plate geometry\n"
              "     lx =  3.200E+00     ly1 =  7.000E-01     ly2 =  8.000E-01\n"
              "     t1 =  1.500E-02      t2 =  1.200E-02\n"
              "\n"
              "Stiffener section\n"
              "    hws =  2.500E-01     tws =  1.200E-02     bfs =  9.000E-02\n"
              "    tfs =  1.600E-02     afs =  0.000E+00     efs =  4.000E-02\n"
              "    pls =  2.100E+05     pfy =  3.550E+02\n"
              "\n");
    EXPECT_EQ(part(pages, "Stiffener parameters"), "Stiffener parameters\n"
                                                   "     Ly =      9.600     Ltx =      3.200     ks0 =      1.000\n"
                                                   "    ms0 =      8.000     ksp =      0.600     msp =     16.000\n"
                                                   "   SEND =  Sniped       STYP =  2            SSTF =  0\n"
                                                   "\n"
                                                   "Correction moment parameters\n"
                                                   "  COMBI =  Scaled      SHAPE =  Userspec\n"
                                                   "\n"
                                                   "Combination scaling factors:\n"
                                                   "   SFem =      1.500   SCorr =     -2.000\n"
                                                   "Userspecified moment shape factors:\n"
                                                   "  FEnd1 =      0.100    FMid =      0.200   FEnd2 =      0.300\n"
                                                   "\n");
    EXPECT_EQ(pages.find("P1"), std::string::npos) << "it is not selected";
    // Twelve numbers give a plate its four corners. Only the third and fourth are compared, as a
    // member would not print them.
    put_reals(add_model("P2", "PLT"), "BCM.XYZ", {0, 0, 0, 3, 0, 0, 3, 1, 0, 0, 1, 2});
    print("CM", "CMNAM", "P2");
    EXPECT_EQ(part(database.pages(), "     X3", "Material"),
              "     X3 =  3.000E+00      Y3 =  1.000E+00      Z3 =  0.000E+00\n"
              "     X4 =  0.000E+00      Y4 =  1.000E+00      Z4 =  2.000E+00\n"
              "\n");
}

// Covers the choice of columns by model type, the static, real and imaginary rows, and the
// selection rules for models and resultcases.
TEST(Listings, LoadsOfModels) {
    PrintedDatabase database;
    add_model("GIR1", "GIR");
    add_model("PLT1", "PLT");
    add_model("HIDDEN", "PLT", false);
    add_resultcase("LC1");
    add_resultcase("LC2");
    add_load("GIR1", "LC1", {1, 2, 3, 4, 5}, {});
    const int complex = add_load("GIR1", "LC2", {10, 20, 30, 40, 50}, {1, 0, 0, 0, 0, 1, 1});
    NamedField("CML.CPX").put(complex, 2);
    put_reals(complex, "CML.REDR", {-1, -2, -3, -4, -5});
    add_load("PLT1", "LC1", {1, 2, 3, 4, 5}, {1});
    const int wave = add_load("PLT1", "LC2", {}, {});
    // The value 1 leaves the static row out, so this load starts with its R row. Its auxiliary
    // flags are all zero, which shows as dashes under "plat".
    NamedField("CML.CPX").put(wave, 1);
    put_reals(wave, "CML.REDR", {11, 12, 13, 14, 15});
    put_reals(wave, "CML.REDI", {-21, -22, -23, -24, -25});
    add_load("HIDDEN", "LC1", {1, 2, 3, 4, 5}, {1});
    const auto loads = [&](const char* models, const char* resultcases) {
        // The resultcase choice is stored first, since the call below sets the model choice and
        // prints at once.
        int status = 0;
        XSPTXT("RESNAM", resultcases, status);
        print("CML", "BCMNAM", models);
    };
    // The pattern matches GIR1 and PLT1 only. GIR1 gets a second heading line for Mbmid and Mbend2
    // because LC2 has those values, but LC1 has none of them and keeps to one row.
    loads("*1", "ALL");
    EXPECT_EQ(part(database.pages(), "Capacity Model:"),
              "Capacity Model: GIR1\n"
              "Type          : GIR\n"
              "\n"
              "Res-Name Typ    fx1        fx2        fy1        fxy        plat\n"
              "               Mbmid      Mbend2\n"
              "-------------------------------------------------------------------\n"
              "LC1      S    1.000E+00  2.000E+00  3.000E+00  5.000E+00    ----\n"
              "\n"
              "LC2      S    1.000E+01  2.000E+01  3.000E+01  5.000E+01  6.000E+02\n"
              "              1.100E+03  1.200E+03\n"
              "         R   -1.000E+00 -2.000E+00 -3.000E+00 -5.000E+00  0.000E+00\n"
              "              0.000E+00  0.000E+00\n"
              "         I    0.000E+00  0.000E+00  0.000E+00  0.000E+00  0.000E+00\n"
              "              0.000E+00  0.000E+00\n"
              "\n"
              "\n"
              "Capacity Model: PLT1\n"
              "Type          : PLT\n"
              "\n"
              "Res-Name Typ    fx1        fy1        fxy        plat\n"
              "                fx2        fy2\n"
              "--------------------------------------------------------\n"
              "LC1      S    1.000E+00  3.000E+00  5.000E+00  6.000E+02\n"
              "              2.000E+00  4.000E+00\n"
              "LC2      R    1.100E+01  1.300E+01  1.500E+01    ----\n"
              "              1.200E+01  1.400E+01\n"
              "         I   -2.100E+01 -2.300E+01 -2.500E+01    ----\n"
              "             -2.200E+01 -2.400E+01\n");
    // Once LC2 is deselected, "ALL" no longer prints it, and the second heading line disappears
    // with the values that needed it.
    NamedField("RES.TAG").put(NamedField("RES.NAME").find("LC2"), 0);
    loads("GIR1", "ALL");
    EXPECT_EQ(part(database.pages(), "Capacity Model:"),
              "Capacity Model: GIR1\n"
              "Type          : GIR\n"
              "\n"
              "Res-Name Typ    fx1        fx2        fy1        fxy        plat\n"
              "-------------------------------------------------------------------\n"
              "LC1      S    1.000E+00  2.000E+00  3.000E+00  5.000E+00    ----\n");
    // A pattern also reaches a model that is not selected. The expected text has its title and
    // column heads, but no row for the load.
    add_model("ASIDE", "STF", false);
    add_load("ASIDE", "LC1", {1, 2, 3, 4, 5}, {});
    loads("A*", "ALL");
    EXPECT_EQ(part(database.pages(), "Capacity Model:"),
              "Capacity Model: ASIDE\n"
              "Type          : STF\n"
              "\n"
              "Res-Name Typ    fx1        fy1        fy2        fxy        plat\n"
              "-------------------------------------------------------------------\n");
    // Drops earlier messages, so that the comparison below holds just the three refusals: an exact
    // name that is not selected, a resultcase that does not exist, and a pattern without any
    // match. None of them may print a page.
    database.messages();
    loads("HIDDEN", "ALL");
    loads("GIR1", "LC9");
    loads("X*", "CURRENT");
    EXPECT_EQ(database.pages(), "");
    EXPECT_EQ(database.messages(), "     * CM HIDDEN           is not selected.\n"
                                   "     * Resultcase LC9      does not exist.\n"
                                   "     * CM load(s) specified does not exist\n");
}

// Changes settings of each section and checks the whole table, then repeats the limit-state part
// with a code of the other layout. Parameter and Order are not set here and show their defaults.
TEST(Listings, Definitions) {
    PrintedDatabase database;
    int status = 0;
    int done = 0;
    CURCOD(Access::store, "API", status);
    // The entry count is passed as the integer argument, the two limits below as the real one.
    MASOPL(Access::store, "MAX-ENTRIES", "VALUE", 25, 0.0F, status);
    MASOPL(Access::store, "MAX-VALUE", "VALUE", 0, 0.5F, status);
    MASOPL(Access::store, "MIN-VALUE", "VALUE", 0, -0.25F, status);
    model_tolerances().parameter = 0.002F;
    // Six angles need two fetches of the report, which give one row of four and one of two.
    PHSSTP(ListAccess::replace, 1, 6, std::array{0.0F, 60.0F, 120.0F, 180.0F, 240.0F, 300.0F}, done, status);
    print("DEFIN");
    EXPECT_EQ(part(database.pages(), "Sorting"),
              "Sorting              Parameter   UCMAX\n"
              "                     Order       DECREASING\n"
              "                     Max entries 25\n"
              "                     Max Value    5.000E-01\n"
              "                     Min Value   -2.500E-01\n"
              "\n"
              "Limit State Factor   API NORMAL    FS-SLS =  1.670E+00   FS-ULS =  2.000E+00\n"
              "                         STORM     FS-SLS =  1.250E+00   FS-ULS =  1.500E+00\n"
              "\n"
              "Tolerance            Coordinate   1.000E-03\n"
              "                     Angle        3.920E-03\n"
              "                     Parameter    2.000E-03\n"
              "\n"
              "Phase Angle Stepping              0.000E+00  6.000E+01  1.200E+02  1.800E+02\n"
              "                                  2.400E+02  3.000E+02\n");
    // The tolerances are changed through a reference to shared values, so they are put back to
    // their defaults here.
    model_tolerances() = {};
    // Each limit state of this code has a single factor, so two states share a row under their own
    // names, where API has a row per state with FS-SLS and FS-ULS. The cut before "\nTolerance"
    // leaves out the blank line between the sections.
    CURCOD(Access::store, "HKV", status);
    print("DEFIN");
    EXPECT_EQ(part(database.pages(), "Limit State", "\nTolerance"),
              "Limit State Factor   HKV            E-ULS =  8.000E-01    F-ULS =  6.000E-01\n"
              "                                      PLS =  1.000E+00      SLS =  1.000E+00\n");
}

// Shortened choices are accepted: "CODE" prints the code check results and "CAP" the parameters of
// capacity models. Descriptions that are too long for the line are cut off, as the one of UCint is
// after "(int".
TEST(Listings, MeaningOfParameters) {
    PrintedDatabase database;
    int status = 0;
    CURCOD(Access::store, "HKV-wo-UCSHR05", status);
    print("NOMEN", "NOMALT", "CODE");
    const std::string pages = database.pages();
    EXPECT_EQ(part(pages, "(STF)", "UCshr"),
              "(STF) HKV Code Check Results, Nomenclature   SUB PAGE:     3\n"
              "\n"
              "Parameter  (STF) HKV Code Check Results, Parameter description\n"
              "----------------------------------------------------------------------------\n"
              "UCmax      Maximum of all Unity Criterion factors\n"
              "UCpy1      Unity Criterion for plate between stiffeners, side 1\n"
              "UCpy2      Unity Criterion for plate between stiffeners, side 2\n"
              "UCint      Utility criterion for axial compression and lateral pressure (int\n"
              "z*         Distance from neutral axis of effective section to the working po\n"
              "IntEq      Interaction equation number of parameter UCint\n");
    print("NOMEN", "NOMALT", "CAP");
    EXPECT_EQ(part(database.pages(), "COMBINAT", "SHAPE"), "COMBINAT   Combination Option Correction Moment\n");
    database.messages();
    // "C" begins both choices, and the report answers with an error message that repeats it.
    print("NOMEN", "NOMALT", "C");
    EXPECT_EQ(database.messages(), "    ** ERROR from PRTNOM, Unknown nomenclature mode:\n"
                                   "       C\n");
}

// Five plates show that names print four to a line, with P5 on the next. G2 is not selected and
// must not appear under the girders.
TEST(Listings, Selections) {
    PrintedDatabase database;
    for (const char* name : {"P1", "P2", "P3", "P4", "P5"}) add_model(name, "PLT");
    add_model("G1", "GIR");
    add_model("G2", "GIR", false);
    print("SLCT", "SLCTYP", "CAPACITY-MODEL");
    EXPECT_EQ(part(database.pages(), "\nGirders:"), "\n"
                                                    "Girders:\n"
                                                    "G1\n"
                                                    "\n"
                                                    "Plates:\n"
                                                    "P1               P2               P3               P4\n"
                                                    "P5\n");
    int status = 0;
    CURCOD(Access::store, "HKV-wo-UCSHR05", status);
    print("SLCT", "SLCTYP", "CODE");
    // The name is too long for its column and continues below after a hyphen, next to the
    // description.
    EXPECT_EQ(part(database.pages(), "HKV-wo", "         a)"), "HKV-wo-  HKV rules and recommended practice\n"
                                                               "UCSHR05\n");
    CURCOD(Access::store, "NPD", status);
    print("SLCT", "SLCTYP", "CODE");
    // The comparison stops in the middle of a sentence, which is enough to check the name, the
    // title and the indentation of the first item.
    EXPECT_EQ(part(database.pages(), "NPD  ", "    of pet"),
              "NPD      Norwegian Petroleum Directorate\n"
              "\n"
              "         a) \"Regulations for structural design of load-\n"
              "             bearing structures intended for exploitation\n"
              "         ");
    database.messages();
    // A selection that the report does not know prints a message with the word the user gave.
    print("SLCT", "SLCTYP", "SUPER");
    EXPECT_EQ(database.messages(), "     * Print option is not implemented:\n"
                                   "       SUPER\n");
}
