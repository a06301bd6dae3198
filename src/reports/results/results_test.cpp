/*
 * Stores hand-made models, resultcases and results in a test database, prints them at the
 * different report levels and compares the pages with what a reader should see. The add functions
 * fill the tables, sort_by sets the sort parameter, and print_results chooses a level and prints
 * it. CheckedPanel does the common filling and gives access to the printed pages and messages,
 * which part and shown cut down to what a test compares. Options, tags and the current code keep
 * their state within a test, so the order of steps matters.
 */
#include "reports/results/results.h"

#include "capacity/assemblies/deletions.h"
#include "codecheck/sorting.h"
#include "model/designcodes.h"
#include "model/resultcases.h"
#include "model/settings/settings.h"
#include "model/tables/dictionary.h"
#include "model/tables/loadkey.h"
#include "reports/print.h"
#include "reports/testing.h"

#include <array>
#include <functional>
#include <gtest/gtest.h>
#include <limits>
#include <sstream>

using namespace quav;
using namespace quav::testing;

namespace {

// Creates a resultcase and selects it: a tag of 1 is what ResultRecords::read takes as selected. A
// complex of 0 makes a static resultcase; the fixture gives 2 for its scan.
int add_case(const char* name, int complex = 0) {
    int status = 0;
    MANRES("CREATE", name, "Test", complex, "ULS", 0, status);
    const int record = NamedField("RES.NAME").find(name);
    NamedField("RES.TAG").put(record, 1);
    return record;
}

int add_model(const char* name, const char* type) {
    const int record = new_record("BCM.NAME", name);
    NamedField("BCM.TYP").put(record, TextIn(type));
    NamedField("BCM.TAG").put(record, 1);
    return record;
}

/// A result as the check stores it; the values that are not given are 0.
void add_result(const char* model, const char* resultcase, const char* status_text, std::vector<float> values,
                float phase = 0, const char* code = "HKV") {
    // The model must exist already, as its type completes the name of the check: HKV and PLT give
    // HKVPLT.
    const int model_record = NamedField("BCM.NAME").find(model);
    const std::string check = code + NamedField("BCM.TYP").text<3>(model_record).str();
    const std::string table = result_table(code).str();
    const auto put = [&](const char* field, int record, const auto& value) {
        NamedField((table + field).c_str()).put(record, value);
    };
    int record = -1;
    int status = 0;
    // The dictionary counts the three texts as well, so the number of reals is its size less 3.
    // Shorter lists are filled up with zeros, longer ones would be cut.
    values.resize(check_parameters(check).size() - 3);
    FOCPAR(table, model, resultcase, static_cast<int>(values.size()), 3, record, status);
    put(".CCT", record, check);
    // The order by model goes by this key, so the model's record number in it is what keeps the
    // results of a model together.
    put(".RCK", record, std::array{model_record, 0});
    put(".PHS", record, phase);
    put(".REA", record, std::span<const float>(values));
    // HKV plates get no local buckling status, which leaves that column of the summary blank.
    const char* local = check == "HKVPLT" ? "" : "OK-LBWB";
    put(".CHR", record, std::array<Text<8>, 3>{status_text, TextIn(code) == "HKV" ? "NA" : "STORM", local});
}

// The text says how the option is set, and the numbers matter with VALUE: MAX-ENTRIES takes the
// integer, as in 25, while MAX-VALUE and MIN-VALUE take the real, as in -0.5.
void set(const char* name, const char* text, int integer = 0, float real = 0) {
    int status = 0;
    MASOPL(Access::store, name, text, integer, real, status);
}

// add_result writes neither .RSK nor .KID, from which ResultRecords::read takes the order by value
// and the sort parameter, so a test that adds results calls this again afterwards.
void sort_by(const char* parameter) {
    int status = 0;
    set("PARAMETER", parameter);
    SRTPAR(status);
}

// The level has to be stored first, because UTPRNT is told only what kind of report to print.
void print_results(const char* level) {
    int status = 0;
    XSPTXT("CCRMOD", level, status);
    UTPRNT("CCR");
}

// A bare record without values or texts is enough for the pair to exist as a load.
void add_load(const char* model, const char* resultcase) {
    int load = -1;
    int status = 0;
    FOCPAR("CML", model, resultcase, 0, 0, load, status);
}

/// Two plates and a stiffener under a static resultcase and a scan.
struct CheckedPanel : PrintedDatabase {
    // The first value in each list is UCmax, and the others follow in dictionary order. The six
    // UCmax values all differ, from 0.25 to 1.5, so sorting by them leaves no ties. DECK.P3 gets
    // neither load nor result and stays out of the pages until a test adds a result to it.
    explicit CheckedPanel(Width width = portrait) : PrintedDatabase(width) {
        add_case("LC1");
        add_case("WAVE", 2);
        add_model("DECK.P1", "PLT");
        add_model("DECK.P2", "PLT");
        add_model("DECK.P3", "PLT");
        add_model("DECK.S1", "STF");
        add_result("DECK.P1", "LC1", "OK-PBX", {0.5F, 0.1F, 0.5F, 0.2F, 0.3F, 0.4F});
        add_result("DECK.P1", "WAVE", "**-PB", {1.25F, 0.2F, 1.25F}, 29.6F);
        add_result("DECK.P2", "LC1", "OK-PBY", {0.75F, 0.1F, 0.75F});
        add_result("DECK.P2", "WAVE", "OK-LAT", {0.25F, 0.1F, 0.25F}, -29.5F);
        add_result("DECK.S1", "LC1", "**-SHF05", {1.5F, 0.1F, 0.2F, 0.3F, 0, 0, 0.75F, 1.5F, 0.4F, 0.5F, -2e8F});
        add_result("DECK.S1", "WAVE", "OK-SIF1", {0.6F, 0.1F, 0.2F, 0.6F, 0, 0, 0.1F, 0.2F, 0.4F, 0.5F, -1e8F}, 90);
        // These are the models with results, so each result has its load and no load lacks a
        // result.
        for (const char* model : {"DECK.P1", "DECK.P2", "DECK.S1"})
            for (const char* resultcase : {"LC1", "WAVE"}) add_load(model, resultcase);
        sort_by("UCMAX");
        // Takes away the messages of the filling, so that a test reads only those it causes
        // itself.
        messages();
    }
};

/// The statuses of the printed results, in their order, and how many were left out for which reason.
std::string shown(const std::string& pages) {
    // Reduces pages to one short string, so that a whole report can be compared at a glance. A
    // table line "OK-PBX   0.50" becomes "PBX ", and a line "Ignored:      2 Instances did not
    // contain the SORT PARAMETER" becomes "2 PARAMETER ".
    std::istringstream lines(pages);
    std::string all;
    for (std::string line; std::getline(lines, line);) {
        constexpr std::string_view box = "! Code Check Status: ";
        // Without the start of the box, a status in a box reads like one at the start of a table
        // line, and the next test handles both.
        if (line.starts_with(box)) line.erase(0, box.size());
        if (line.starts_with("OK-") || line.starts_with("**-")) all += line.substr(3, line.find(' ') - 3) + " ";
        // The count is right-aligned and its last digit stands 14 characters after the start of
        // "Ignored:". Just that digit is taken, so this works for counts up to 9. The search for
        // the last word starts one character before the end, to step over a closing space.
        if (const auto at = line.find("Ignored:"); at != std::string::npos)
            all += line[at + 14] + (" " + line.substr(line.find_last_of(' ', line.size() - 2) + 1)) + " ";
    }
    return all;
}

/// The pages from a text on, up to another one.
std::string part(const std::string& pages, const char* first, const char* end = "\f") {
    // Without the first text the whole of the pages is returned, so a failed comparison shows what
    // was printed. Without the end text the part runs to the end of the pages. The first text is
    // included, the end text is not.
    const std::size_t begin = pages.find(first);
    return begin == std::string::npos ? pages : pages.substr(begin, pages.find(end, begin) - begin);
}

} // namespace

// The limits of 25 entries and -0.5 appear in the sorting box but leave out none of the six
// results. The summary sorts them all by UCmax; the brief report groups them by model and sorts
// within each. Phase angles are rounded to whole degrees, 29.6 to 30 and -29.5 to -30, and stay
// blank for the static LC1.
TEST(ResultTables, SummaryAndBriefAreWhatTheReaderSees) {
    CheckedPanel database;
    set("MAX-ENTRIES", "VALUE", 25);
    set("MIN-VALUE", "VALUE", 0, -0.5F);
    print_results("SUMMARY");
    EXPECT_EQ(database.pages(), R"(=


                  HKV Code Check Results
                  Summary Table                                SUB PAGE:     1



NOMENCLATURE:

Status            Check status
UCmax             Maximum of all Unity Criterion factors
LBstat            Local Buckling status
Res-Name          Resultcase name
L-stat            Resultcase Limit-state
Phas              Phase angle
Capacity-Model    Basic Capacity Model name
Type              Basic Capacity Model type

+-------------------------------------------------------------+
! Sorting Parameter: UCMAX        ! Max Entries:         25   !
! Sorting Order    : DECREASING   ! Max Value  : UNLIMITED    !
!                                 ! Min Value  : -5.000E-01   !
+-------------------------------------------------------------+

Status   UCmax     LBstat  Res-Name L-stat Phas     Capacity-Model   Type
-------------------------------------------------------------------------
**-SHF05   1.50    OK-LBWB LC1      NA              DECK.S1          STF
**-PB      1.25            WAVE     NA       30     DECK.P1          PLT
OK-PBY     0.75            LC1      NA              DECK.P2          PLT
OK-SIF1    0.60    OK-LBWB WAVE     NA       90     DECK.S1          STF
OK-PBX     0.50            LC1      NA              DECK.P1          PLT
OK-LAT     0.25            WAVE     NA      -30     DECK.P2          PLT

NOTE!!  Maximum UCshr05 = 1.500E+00
UCshr05 > 1.0 indicates that the structure is too shear stiff. This means that
the interaction equations (HKV-RP-K407 Sec 7.7) forming UCint are strictly not
valid. The stiffener's effective shear area need to be reduced to account for
the interaction of the shear with the moment and axial force in the stiffener.
This may be achieved by e.g. reducing the stiffener's web height.

)");
    print_results("BRIEF");
    // Starts at the sorting box, which skips the page heading and the nomenclature above it.
    EXPECT_EQ(part(database.pages(), "+---"), R"(+-------------------------------------------------------------+
! Sorting Parameter: UCMAX        ! Max Entries:         25   !
! Sorting Order    : DECREASING   ! Max Value  : UNLIMITED    !
!                                 ! Min Value  : -5.000E-01   !
+-------------------------------------------------------------+



Capacity Model: DECK.P1
Type          : PLT

Status   Res-Name Phas UCmax  UClat  UCpbx  UCpby  UCpbt  UCxys
----------------------------------------------------------------
**-PB    WAVE       30   1.25   0.20   1.25   0.00   0.00   0.00
OK-PBX   LC1             0.50   0.10   0.50   0.20   0.30   0.40


Capacity Model: DECK.P2
Type          : PLT

Status   Res-Name Phas UCmax  UClat  UCpbx  UCpby  UCpbt  UCxys
----------------------------------------------------------------
OK-PBY   LC1             0.75   0.10   0.75   0.00   0.00   0.00
OK-LAT   WAVE      -30   0.25   0.10   0.25   0.00   0.00   0.00


Capacity Model: DECK.S1
Type          : STF

Status   Res-Name Phas UCmax  UCpy1  UCpy2  UCint  UCshr  UCshr05 UCweb  UCfla
-------------------------------------------------------------------------------
**-SHF05 LC1             1.50   0.10   0.20   0.30   0.75   1.50    0.40   0.50
OK-SIF1  WAVE       90   0.60   0.10   0.20   0.60   0.10   0.20    0.40   0.50

NOTE!!  Maximum UCshr05 = 1.500E+00
UCshr05 > 1.0 indicates that the structure is too shear stiff. This means that
the interaction equations (HKV-RP-K407 Sec 7.7) forming UCint are strictly not
valid. The stiffener's effective shear area need to be reduced to account for
the interaction of the shear with the moment and axial force in the stiffener.
This may be achieved by e.g. reducing the stiffener's web height.

)");
}

TEST(ResultTables, IntermediateAndFullShowEveryValue) {
    CheckedPanel database;
    print_results("INTERMEDIATE");
    // Results come by model and, within a model, by falling UCmax, so WAVE of DECK.P1 with 1.25
    // precedes its LC1 with 0.50. The first box that names LC1 is therefore the one of DECK.P1
    // with OK-PBX.
    EXPECT_EQ(part(database.pages(), "! Resultcase Name  : LC1", "  sigx1"),
              R"(! Resultcase Name  : LC1                ! Limit-State: NA      !
! Code Check Status: OK-PBX             !                      !
+--------------------------------------------------------------+

Parameter   Value    Parameter   Value    Parameter   Value
--------------------------------------------------------------
  UCmax =  5.000E-01   UClat =  1.000E-01   UCpbx =  5.000E-01
  UCpby =  2.000E-01   UCpbt =  3.000E-01   UCxys =  4.000E-01
)");
    print_results("FULL");
    const std::string full = database.pages();
    // Cutting at the status OK-SIF1 first makes part find the values of DECK.S1 under WAVE and not
    // those of a result printed earlier.
    EXPECT_EQ(part(full.substr(full.find(": OK-SIF1")), "INTERMEDIATE", " UCint"), R"(INTERMEDIATE CODE CHECK RESULTS:

Parameter   Value    Parameter   Value    Parameter   Value
--------------------------------------------------------------
  UCmax =  6.000E-01   UCpy1 =  1.000E-01   UCpy2 =  2.000E-01
 )");
}

// Fills in dimensions, material and loads for a stiffener, a girder and a plate, and checks that
// each lands beside its own label. Values that were not stored tell apart two cases: a number
// missing from an existing record prints as zero, while a load that does not exist prints as
// dashes.
TEST(ResultTables, MediumShowsTheCapacityModel) {
    CheckedPanel database;
    const int stiffener = NamedField("BCM.NAME").find("DECK.S1");
    put_reals(stiffener, "BCM.MAT", {3.55e8F, 2.13e8F, 2.1e11F, 0.3F});
    put_reals(stiffener, "BCM.PAN", {3.2F, 0.7F, 0.8F, 0.015F, 0.012F, 0});
    put_reals(stiffener, "BCM.STF", {0.25F, 0.012F, 0.09F, 0.016F, 0, 0.04F, 2.1e11F, 3.55e8F});
    // In the order of the printed labels: Ly, Ltx, ks0, ms0, ksp, msp, then SEND, STYP and SSTF.
    // The first of these last three, 1, prints as Sniped.
    put_reals(stiffener, "BCM.SDA", {9.6F, 3.2F, 1, 8, 1, 12, 1, 1, 2});
    put_reals(stiffener, "BCM.ACM", {1, 4});
    int record = -1;
    int status = 0;
    FOCPAR("CML", "DECK.S1", "WAVE", 0, 0, record, status);
    NamedField("CML.CPX").put(record, 1);
    // The five loads are fx1, fx2, fy1, fy2 and fxy; the stiffener table has no line for fx2. At a
    // phase of 90 degrees a load is its real part times the cosine less its imaginary part times
    // the sine, so fx1 is -2e6. The cosine in float is about -4.37e-8 and not 0, which is why fy1
    // prints as -3e5 times that, 1.311E-02.
    put_reals(record, "CML.REDR", {-1e6F, -9e5F, -3e5F, -2e5F, 4e5F});
    put_reals(record, "CML.REDI", {2e6F, 0, 0, 0, 0});
    // Lateral pressure has an imaginary part only, and turned by 90 degrees it changes sign: -2e4
    // prints as 2.000E+04.
    put_reals(record, "CML.AUX.VALI", {-2e4F});
    // Only the first flag is set, so plat prints a number while the moments below it print dashes.
    // The maximum value of 0.7 set next leaves out the results with 1.5, 1.25 and 0.75, which
    // makes DECK.S1 under WAVE the first on the pages.
    NamedField("CML.AUX.FLG").put(record, std::array{1, 0, 0, 0, 0, 0, 0, 0, 0, 0});
    set("MAX-VALUE", "VALUE", 0, 0.7F);
    FNDPAR("CML", "DECK.P2", "WAVE", record);
    NamedField("CML.CPX").put(record, 2);

    const int girder = add_model("DECK.G1", "GIR");
    put_reals(girder, "BCM.MAT", {3.55e8F, 2.13e8F, 2.1e11F, 0.3F});
    put_reals(girder, "BCM.PAN", {9.6F, 3.2F, 3.4F, 0.015F, 0.012F, 0.7F});
    put_reals(girder, "BCM.GIR", {0.9F, 0.014F, 0.25F, 0.025F, 0, 0, 2.1e11F, 3.55e8F});
    put_reals(girder, "BCM.STF", {0.25F, 0.012F, 0.09F, 0.016F, 0, 0.04F, 2.1e11F, 3.55e8F});
    // Lty, kg, mg, GTYP, GSTF, Lx and SEND, in that order. The girder gets no BCM.ACM, so its
    // moment correction reads Unscaled and None, where the stiffener has Scaled and Pin-Pin.
    put_reals(girder, "BCM.GDA", {4.8F, 0.9F, 10, 1, 2, 6.6F, 1});
    // No load is added for the girder, so all its load lines are dashes. The four factors that are
    // not given print as 0.00.
    add_result("DECK.G1", "LC1", "OK-GIF1", {0.55F, 0.45F});
    put_reals(NamedField("BCM.NAME").find("DECK.P1"), "BCM.PDA", {2, 1, 3, 0.004F, 0.005F});
    sort_by("UCMAX");
    print_results("MEDIUM");
    const std::string pages = database.pages();
    EXPECT_EQ(part(pages, "! Capacity", "\n=\n"),
              R"(! Capacity Model   : DECK.S1            ! Type       : STF     !
! Resultcase Name  : WAVE               !                      !
! Code Check Status: OK-SIF1            ! Phase angle:   90    !
+--------------------------------------------------------------+

Stiffener  section   Material  Mat-Value  CM-Load   Load-Value UC-Factor UC-Val
-------------------------------------------------------------------------------
    hws =  2.500E-01      fy =  3.550E+08     fx1 = -2.000E+06   UCmax =   0.60
    tws =  1.200E-02      fp =  2.130E+08     fy1 =  1.311E-02   UCpy1 =   0.10
    bfs =  9.000E-02       E =  2.100E+11     fy2 =  8.742E-03   UCpy2 =   0.20
    tfs =  1.600E-02      ny =  3.000E-01     fxy = -1.748E-02   UCint =   0.60
    afs =  0.000E+00                         plat =  2.000E+04   UCshr =   0.10
    efs =  4.000E-02 Stiffener parameter    Mbend =  ----      UCshr05 =   0.20
    pls =  2.100E+11      Ly =      9.600  Mbend1 =  ----        UCweb =   0.40
    pfy =  3.550E+08     Ltx =      3.200   Mbmid =  ----        UCfla =   0.50
                         ks0 =      1.000  Mbend2 =  ----
    Plate dimension      ms0 =      8.000  CMend1 =  ----
     lx =  3.200E+00     ksp =      1.000   CMmid =  ----
    ly1 =  7.000E-01     msp =     12.000  CMend2 =  ----
    ly2 =  8.000E-01    SEND =  Sniped
     t1 =  1.500E-02    STYP =  1
     t2 =  1.200E-02    SSTF =  2

Mom. Corr parameter
  COMBI =  Scaled
  SHAPE =  Pin-Pin
)");
    EXPECT_EQ(part(pages, "Girder     section", "\n+--"),
              R"(Girder     section   Material  Mat-Value  CM-Load   Load-Value UC-Factor UC-Val
-------------------------------------------------------------------------------
    hwg =  9.000E-01      fy =  3.550E+08     fx1 =  ----        UCmax =   0.55
    twg =  1.400E-02      fp =  2.130E+08     fx2 =  ----        UCint =   0.45
    bfg =  2.500E-01       E =  2.100E+11     fy1 =  ----        UCshr =   0.00
    tfg =  2.500E-02      ny =  3.000E-01     fxy =  ----      UCshr05 =   0.00
    afg =  0.000E+00                         plat =  ----        UCweb =   0.00
    efg =  0.000E+00 Stiffener section      Mbend =  ----        UCfla =   0.00
    pls =  2.100E+11     hws =  2.500E-01  Mbend1 =  ----
    pfy =  3.550E+08     tws =  1.200E-02   Mbmid =  ----
                         bfs =  9.000E-02  Mbend2 =  ----
    Plate dimension      tfs =  1.600E-02  CMend1 =  ----
     Ly =  9.600E+00     afs =  0.000E+00   CMmid =  ----
    lx1 =  3.200E+00     efs =  4.000E-02  CMend2 =  ----
    lx2 =  3.400E+00     pls =  2.100E+11
     t1 =  1.500E-02     pfy =  3.550E+08    Girder parameter
     t2 =  1.200E-02                          Lty =      4.800
    lya =  7.000E-01                           kg =      0.900
                                               mg =     10.000
Mom. Corr parameter                          GTYP =  1
  COMBI =  Unscaled                          GSTF =  2
  SHAPE =  None                                Lx =      6.600
                                             SEND =  Sniped
)");
    // DECK.P1 has a load record without values: its fxy prints as zero, but plat, pdfl and pbst,
    // which need a flag, print dashes.
    EXPECT_EQ(part(pages, "    Plate parameter", "\n=\n"),
              R"(    Plate parameter                           fxy =  0.000E+00   UCpbt =   0.30
   PTYP =  2                                 plat =  ----        UCxys =   0.40
   PSTF =  1                                 pdfl =  ----
   PDEF =  3                                 pbst =  ----
     wa =      0.004
     wp =      0.005
)");
    EXPECT_EQ(part(pages, "OK-LAT", "\n"), "OK-LAT             ! Phase angle:  -30    !");
}

// Prints four reports at thirteen page lengths, so that the page breaks fall at many different
// lines, and looks at the last line before each break. A table heading or a box there would be cut
// off from the values that belong to it.
TEST(ResultTables, NoPageEndsWithAHeading) {
    CheckedPanel database;
    int device = 0;
    int status = 0;
    PTDDEV("PPFILE", 0, device_file, device, status);
    // Ignores its argument; it has one only to fit the same function pointer as print_results.
    const auto print_models = [](const char*) {
        int ignored = 0;
        XSPTXT("CMNAM", "ALL", ignored);
        UTPRNT("CM");
    };
    const std::pair<const char*, void (*)(const char*)> reports[] = {
        {"BRIEF", print_results}, {"INTERMEDIATE", print_results}, {"MEDIUM", print_results}, {"models", print_models}};
    for (int length = 24; length <= 36; ++length) {
        PTDSIZ(device, length, 0, status);
        for (const auto& [name, print] : reports) {
            print(name);
            std::istringstream lines(database.pages());
            std::string last;
            for (std::string line; std::getline(lines, line);) {
                // A line with a lone "=" starts a page, so last then holds the final line with
                // text of the page before. At the very first page it is still empty and passes
                // both checks.
                if (line == "=") {
                    EXPECT_FALSE(last.starts_with("! ") || last.starts_with("---"))
                        << name << ", " << length << ": " << last;
                    for (const char* heading : {" dimension", " parameter", "section", "geometry", "Type  "})
                        EXPECT_EQ(last.find(heading), std::string::npos) << name << ", " << length << ": " << last;
                }
                if (!line.empty()) last = line;
            }
        }
    }
}

// The same report for another code, with a panel type that has its own dimensions, girder and
// factor names. No material is stored, so it prints as zeros, and without a load the load lines
// are dashes.
TEST(ResultTables, MediumShowsThePanelsOfOtherCodes) {
    CheckedPanel database;
    int status = 0;
    // Printing goes by the current code while add_result takes the code as an argument, so both
    // must name API. The limit state then is STORM instead of NA.
    CURCOD(Access::store, "API", status);
    const int panel = add_model("DECK.O1", "OSP");
    put_reals(panel, "BCM.PAN", {12, 9.6F, 3.2F, 0.7F, 0.015F});
    put_reals(panel, "BCM.STF", {0.25F, 0.012F, 0.09F, 0.016F});
    put_reals(panel, "BCM.GIR", {0.9F, 0.014F, 0.25F, 0.025F});
    add_result("DECK.O1", "LC1", "OK-", {0.5F, 0.5F}, 0, "API");
    sort_by("UCMAX");
    print_results("MEDIUM");
    EXPECT_EQ(part(database.pages(), "! Capacity"),
              R"(! Capacity Model   : DECK.O1            ! Type       : OSP     !
! Resultcase Name  : LC1                ! Limit-State: STORM   !
! Code Check Status: OK-                !                      !
+--------------------------------------------------------------+

Panel     dimension  Material  Mat-Value  CM-Load   Load-Value UC-Factor UC-Val
-------------------------------------------------------------------------------
     Lx =  1.200E+01      fy =  0.000E+00     fx1 =  ----        UCmax =   0.50
     Ly =  9.600E+00      fp =  0.000E+00     fy1 =  ----      UCinplS =   0.50
    lxa =  3.200E+00       E =  0.000E+00     fxy =  ----       UCWeWa =   0.00
    lya =  7.000E-01      ny =  0.000E+00    plat =  ----      UCpstrS =   0.00
      t =  1.500E-02                                           UCsstrS =   0.00
                        Girder section                         UCgstrS =   0.00
Stiffener section        hwg =  9.000E-01                      UCulatU =   0.00
    hws =  2.500E-01     twg =  1.400E-02
    tws =  1.200E-02     bfg =  2.500E-01
    bfs =  9.000E-02     tfg =  2.500E-02
    tfs =  1.600E-02

)");
}

// Applies one selection after another and compares, for four levels, which results are printed, in
// which order, and how many are left out for which reason.
TEST(ResultTables, ShowWhatIsWanted) {
    CheckedPanel database;
    const int lc1 = NamedField("RES.NAME").find("LC1");
    const int p1 = NamedField("BCM.NAME").find("DECK.P1");
    // Undoes the options and tags that the cases change, but not the sort parameter. The case that
    // sorts by UClat must therefore stay the last, or those after it would be sorted by UClat too.
    const auto restore = [&] {
        for (const char* name : {"MAX-ENTRIES", "MAX-VALUE", "MIN-VALUE"}) set(name, "UNLIMITED");
        set("WORST-RES", "ALL-RESULTS");
        NamedField("RES.TAG").put(lc1, 1);
        NamedField("BCM.TAG").put(p1, 1);
    };
    struct {
        const char* what;
        std::function<void()> choose;
        // Limits hold for the table as a whole: one entry leaves SHF05 alone. They include their
        // bounds, so 1.25 and 0.5 stay between a maximum of 1.25 and a minimum of 0.5, while 1.5
        // and 0.25 are counted as left out.
        const char* summary;
        // Limits and counts apply to each model by itself, so one entry gives PB, PBY and SHF05. A
        // model that is not selected, or has no value of the sort parameter, is left out without a
        // count.
        const char* brief;
        // Model order decides here which entry comes first: one entry leaves PB, the largest of
        // DECK.P1, although SHF05 has a larger factor.
        const char* intermediate;
        // Ordered by value like the summary, though the reasons for leaving out can stand in a
        // different order.
        const char* medium;
    } const cases[] = {
        {"all", [] {}, "SHF05 PB PBY SIF1 PBX LAT ", "PB PBX PBY LAT SHF05 SIF1 ", "PB PBX PBY LAT SHF05 SIF1 ",
         "SHF05 PB PBY SIF1 PBX LAT "},
        {"one entry", [] { set("MAX-ENTRIES", "VALUE", 1); }, "SHF05 ", "PB PBY SHF05 ", "PB ", "SHF05 "},
        {"limits",
         [] {
             set("MAX-VALUE", "VALUE", 0, 1.25F);
             set("MIN-VALUE", "VALUE", 0, 0.5F);
         },
         "PB PBY SIF1 PBX 1 MAX 1 MIN ", "PB PBX PBY 1 MIN SIF1 1 MAX ", "PB PBX PBY SIF1 1 MAX 1 MIN ",
         "PB PBY SIF1 PBX 1 MAX 1 MIN "},
        {"the worst", [] { set("WORST-RES", "WORST-RES"); }, "SHF05 PB PBY 3 loadcase. ",
         "PB 1 loadcase. PBY 1 loadcase. SHF05 1 loadcase. ", "PB PBY SHF05 3 loadcase. ", "SHF05 PB PBY 3 loadcase. "},
        {"the worst of a selected resultcase",
         [&] {
             set("WORST-RES", "WORST-RES");
             // With LC1 off, the worst is taken from what is still selected: DECK.P2 shows LAT
             // with 0.25, although LC1 has 0.75. PBX counts as "loadcase." and not as a
             // resultcase, because DECK.P1 has shown its worst, PB, by the time PBX is reached.
             NamedField("RES.TAG").put(lc1, 0);
         },
         "PB SIF1 LAT 1 loadcase. 2 RESULTCASES. ", "PB 1 loadcase. LAT 1 RESULTCASES. SIF1 1 RESULTCASES. ",
         "PB LAT SIF1 2 RESULTCASES. 1 loadcase. ", "PB SIF1 LAT 2 RESULTCASES. 1 loadcase. "},
        {"selected models", [&] { NamedField("BCM.TAG").put(p1, 0); }, "SHF05 PBY SIF1 LAT 2 CM's. ",
         "PBY LAT SHF05 SIF1 ", "PBY LAT SHF05 SIF1 2 CM's. ", "SHF05 PBY SIF1 LAT 2 CM's. "},
        {"a parameter of plates", [] { sort_by("UClat"); }, "PB PBX PBY LAT 2 PARAMETER ", "PB PBX PBY LAT ",
         "PB PBX PBY LAT 2 PARAMETER ", "PB PBX PBY LAT 2 PARAMETER "},
    };
    for (const auto& c : cases) {
        SCOPED_TRACE(c.what);
        // Must come before choose, since the case before has left its options and tags behind.
        restore();
        c.choose();
        const auto printed = [&](const char* level) {
            print_results(level);
            return shown(database.pages());
        };
        EXPECT_EQ(printed("SUMMARY"), c.summary);
        EXPECT_EQ(printed("BRIEF"), c.brief);
        EXPECT_EQ(printed("INTERMEDIATE"), c.intermediate);
        EXPECT_EQ(printed("MEDIUM"), c.medium);
    }
}

// The column of the sort parameter must carry its name and format even when the first stored
// result has no value of it. UClat is a usage factor and prints with two decimals; sigx1 is not
// and gets an exponent and a wider column.
TEST(ResultTables, HeadTheColumnWithWhatTheyAreSortedBy) {
    CheckedPanel database;
    int status = 0;
    // Clears the results of the fixture, so that the two added below are the only ones.
    DELCCR("ALL", "ALL", status);
    add_result("DECK.S1", "LC1", "OK-SIF1", {0.5F}); // the first, and has no such value
    // The seventh value is sigx1, which follows the six usage factors of a plate.
    add_result("DECK.P1", "LC1", "OK-LAT", {0.5F, 0.1F, 0, 0, 0, 0, -2e8F});
    sort_by("UClat");
    print_results("SUMMARY");
    const std::string pages = database.pages();
    EXPECT_NE(pages.find("Status   UClat "), std::string::npos) << pages;

    sort_by("sigx1");
    print_results("SUMMARY");
    EXPECT_EQ(part(database.pages(), "Status     sigx1"),
              R"(Status     sigx1       LBstat  Res-Name L-stat Phas     Capacity-Model   Type
-----------------------------------------------------------------------------
OK-LAT   -2.000E+08            LC1      NA              DECK.P1          PLT

      Ignored:      1 Instances did not contain the SORT PARAMETER
)");
    // The brief table puts sigx1 in a column of its own before the factors and explains it in the
    // nomenclature. Sorted by a usage factor, it has no such extra column.
    print_results("BRIEF");
    const std::string brief = database.pages();
    EXPECT_EQ(part(brief, "sigx1 ", "\n"), "sigx1       Normal stress in x direction, edge 1");
    EXPECT_EQ(part(brief, "Status   Res"),
              R"(Status   Res-Name Phas   sigx1   UCmax  UClat  UCpbx  UCpby  UCpbt  UCxys
--------------------------------------------------------------------------
OK-LAT   LC1           -2.00E+08   0.50   0.10   0.00   0.00   0.00   0.00
)");
    // Neither a plate nor a stiffener has this parameter, so the heading reads Unknown and both
    // results are counted as ignored.
    sort_by("Nysd"); // of girders
    print_results("SUMMARY");
    EXPECT_EQ(part(database.pages(), "Status    Unknown"),
              R"(Status    Unknown      LBstat  Res-Name L-stat Phas     Capacity-Model   Type
-----------------------------------------------------------------------------

      Ignored:      2 Instances did not contain the SORT PARAMETER
)");
}

// The results were stored under HKV and are still found under this variant of the code. Brief
// ended with the note on the maximum UCshr05 under plain HKV; here it prints neither note, like
// the intermediate report, the summary prints the first and the full report prints both.
TEST(ResultTables, SayWhatTheCodeLeavesOut) {
    CheckedPanel database;
    const char* const shear_notes[] = {"NOTE!!  Maximum UCshr05 = 1.500E+00", "NOTE!! If HKV-wo-UCSHR05 code check"};
    struct {
        const char* level;
        // In the order of shear_notes, whose index the loop below shares.
        bool notes[2]; ///< when UCshr05 does not enter the largest factor
    } const cases[] = {{"SUMMARY", {true, false}},
                       {"BRIEF", {false, false}},
                       {"INTERMEDIATE", {false, false}},
                       {"FULL", {true, true}}};
    int status = 0;
    CURCOD(Access::store, "HKV-wo-UCSHR05", status);
    for (const auto& c : cases) {
        print_results(c.level);
        const std::string pages = database.pages();
        for (int i = 0; i < 2; ++i)
            EXPECT_EQ((pages.find(shear_notes[i]) != std::string::npos), c.notes[i]) << c.level << i;
    }
}

TEST(ResultTables, FactorsStayReadable) {
    CheckedPanel database;
    add_result("DECK.P3", "LC1", "**-A", {1234.56F, 99999, 1e7F, -1234.5F, std::numeric_limits<float>::quiet_NaN()});
    sort_by("UCMAX");
    database.messages();
    print_results("BRIEF");
    EXPECT_EQ(part(database.pages(), "**-A", "\n"), "**-A     LC1           1234.6 99999. >99999 -1235.   ----   0.00");
}

// Two reasons give two different messages: the current code has no results at all, or it has some
// but the selection leaves none.
TEST(ResultTables, TellWhyNothingIsPrinted) {
    CheckedPanel database;
    int status = 0;
    CURCOD(Access::store, "NPD", status);
    // Drops what the change of code may have said, so that the comparison sees the message of the
    // print alone.
    database.messages();
    print_results("BRIEF");
    EXPECT_EQ(database.messages(), "    ** No NPD results exist, use RUN CODE-CHECK.\n");
    CURCOD(Access::store, "HKV", status);
    database.messages();
    // With both resultcases off, all results are ignored: three models under two resultcases make
    // the 6 in the message.
    for (const char* name : {"LC1", "WAVE"}) NamedField("RES.TAG").put(NamedField("RES.NAME").find(name), 0);
    print_results("MEDIUM");
    EXPECT_EQ(database.messages(), "     * No Code Check results in current selections.\n"
                                   "             Ignored:      6 Instances referenced INACTIVE RESULTCASES.\n");
    // The pages are read only here, so this covers both attempts to print.
    EXPECT_EQ(database.pages(), "");
}
