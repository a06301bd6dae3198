/*
 * Types whole CREATE commands into the dialogue and compares the actions it runs, in their order,
 * with a list of shortened texts. The fixture answers the section read and the three phases
 * itself, and so decides what the dialogue takes back from the parameter store. By its member
 * `failing` a single step can be made to report an error, which shows how the dialogue cleans up.
 */
#include "shell/dialogues/testing.h"

using namespace quav;
using quav::testing::Answers;
using quav::testing::Dialogue;
using quav::testing::shows;

namespace {

/// Creates assemblies by typed lines. The section L250 exists; a step can be made to fail.
class AssemblyDialogue {
public:
    AssemblyDialogue() {
        dialogue_.answer("MIRT+READ+SECT", [] {
            Text<8> name;
            int status = 0;
            // Any other section gets a SECERR that is not 0, so the dialogue asks for the name
            // again.
            XSGTXT("NAMSEC", name, status);
            XSPINT("SECERR", name == "L250" ? 0 : -2, status);
        });
        for (const std::string phase : {"1", "2", "3"}) {
            dialogue_.answer("QUAV+CREA+CMA+PH" + phase, [this, phase] {
                Text<16> property;
                int status = 0;
                XSGTXT("CMAPRP", property, status);
                int stored = 0;
                TBRSET();
                if (phase + property.str() == failing) XSPINT("IASTAT", -1, status);
                // These answers describe one girder field with one plate field. The dialogue takes
                // them over when girders and stiffeners are NONE, so that one thickness and one
                // material are then enough.
                XSPINT("P3NGS", 1, status);
                XSPIVC("P3NSS", std::array{1}, 1, stored, status);
            });
        }
    }
    /// The steps without what stands in all of them.
    Answers create(const std::string& typed) {
        // Each text is cut once. A creating step is left with its phase, property and method,
        // while the delete action keeps its full name and so stands out in the expected lists.
        Answers steps;
        for (std::string step : dialogue_.run(MCCREA, "ass panel " + typed)) {
            for (const std::string part : {"QUAV+CREA+CMA+", " CMANAM=PANEL", "CMAPRP=", "METHOD="}) {
                const std::size_t at = step.find(part);
                if (at != std::string::npos) step.erase(at, part.size());
            }
            // Section reads are left out, including those of refused names.
            if (step != "MIRT+READ+SECT") steps.push_back(step);
        }
        return steps;
    }
    // The digit of the phase joined to the property of the step that is to fail: "2" stops PH2,
    // which is given no property, and "3PLATES" only the plates step of PH3. Empty lets all steps
    // succeed.
    std::string failing;
    const std::string& screen() const { return dialogue_.screen(); }

private:
    // The expected texts show the values in the order of this list, not in the order in which the
    // dialogue passes them.
    Dialogue dialogue_{{"CMANAM", "CMAPRP", "METHOD", "CMALOC", "P2CXYZ", "P2LXY", "P3NGS", "P3GSP", "P3GSC", "P3NSS",
                        "P3LSP", "P3SSP", "P3SSC", "P3NPL", "P3PTH", "P3MAT", "P3MOPT", "DELMOD"}};
};

} // namespace

// In the second panel 2 girders make 3 girder fields, and 1 stiffener in each makes 6 plate
// fields. That gives 6 spacings, 6 thicknesses and 2 + 3 + 6 material steps. The unknown L350 is
// asked for again and leaves no step of its own.
TEST(CreateAssemblyDialogue, AsksForEveryMember) {
    AssemblyDialogue assembly;
    // One stiffener makes two plate fields, so EVEN gives each a width of 0.5 and two thicknesses
    // are read. Without girders, the three materials belong to the stiffener and the two plates.
    EXPECT_EQ(
        assembly.create("unl 3.2 2.8 gir none stif man 1 even l250 plates man .015 .012 mat man s355 s355 s235\n"),
        (Answers{"PH1", "PH2 CMALOC=UNLOCATED P2LXY=3.2 2.8", "PH3 GIRDERS NONE", "PH3 GIRDSEC NONE",
                 "PH3 STIFFENERS MANUAL P3NGS=1 P3NSS=2 P3LSP=2 P3SSP=0.5 0.5", "PH3 STFSEC MANUAL P3SSC=L250",
                 "PH3 PLATES MANUAL P3NPL=2 P3PTH=0.15E-01 0.12E-01", "PH3 MATERIALS MANUAL P3MAT=S355 P3MOPT=2",
                 "PH3 MATERIALS MANUAL P3MAT=S355 P3MOPT=3", "PH3 MATERIALS MANUAL P3MAT=S235 P3MOPT=3",
                 "PH3 CREBCM"}));
    // Two girders, the same stiffener in each of their three fields.
    EXPECT_EQ(assembly.create("arb 0 0 0 6 0 0 6 2 0 0 2 0\ngir man 2 1 2,\nl350\nl250,\nstif con 1 .4,,l250\n"
                              "plates man .01,,,,,\nmat man s355,\ns355,,\ns355;\n"),
              (Answers{"PH1",
                       "PH2 CMALOC=ARBITRARY P2CXYZ=0.0 0.0 0.0 6.0 0.0 0.0 6.0 2.0 0.0 0.0 2.0 0.0",
                       "PH3 GIRDERS MANUAL P3NGS=3 P3GSP=1.0 2.0 2.0",
                       "PH3 GIRDSEC MANUAL P3GSC=L250",
                       "PH3 GIRDSEC MANUAL P3GSC=L250",
                       "PH3 STIFFENERS MANUAL P3NGS=3 P3NSS=2 2 2 P3LSP=6 P3SSP=0.4 0.4 0.4 0.4 0.4 0.4",
                       "PH3 STFSEC CONSTANT P3SSC=L250",
                       "PH3 PLATES MANUAL P3NPL=6 P3PTH=0.1E-01 0.1E-01 0.1E-01 0.1E-01 0.1E-01 0.1E-01",
                       "PH3 MATERIALS MANUAL P3MAT=S355 P3MOPT=1",
                       "PH3 MATERIALS MANUAL P3MAT=S355 P3MOPT=1",
                       "PH3 MATERIALS MANUAL P3MAT=S355 P3MOPT=2",
                       "PH3 MATERIALS MANUAL P3MAT=S355 P3MOPT=2",
                       "PH3 MATERIALS MANUAL P3MAT=S355 P3MOPT=2",
                       "PH3 MATERIALS MANUAL P3MAT=S355 P3MOPT=3",
                       "PH3 MATERIALS MANUAL P3MAT=S355 P3MOPT=3",
                       "PH3 MATERIALS MANUAL P3MAT=S355 P3MOPT=3",
                       "PH3 MATERIALS MANUAL P3MAT=S355 P3MOPT=3",
                       "PH3 MATERIALS MANUAL P3MAT=S355 P3MOPT=3",
                       "PH3 MATERIALS MANUAL P3MAT=S355 P3MOPT=3",
                       "PH3 CREBCM"}));
}

TEST(CreateAssemblyDialogue, KeepsTheOrderOfTheMembers) {
    AssemblyDialogue assembly;
    // NODES and AUTOMATIC want a results file, PLATES comes too early, 1001 and -1 are out of
    // range: none of them leaves a step. Then 0 girders with the offered EVEN give one field of
    // width 1.0. The second GIR is refused before the command is ended.
    EXPECT_EQ(assembly.create("nodes\nunl 1 1\nplates\ngir auto\nman 1001\n-1\n0,\ngir\n..\n"),
              (Answers{"PH1", "PH2 CMALOC=UNLOCATED P2LXY=1.0 1.0", "PH3 GIRDERS MANUAL P3NGS=1 P3GSP=1.0",
                       "QUAV+DEL+CMA DELMOD=SINGLE"}));
    for (const char* told : {"Have you remembered to use READ VQN-DIRECT-ACCESS ??",
                             "Please enter STIFFENERS before PLATES", "The number must be from 0 to 1000."})
        EXPECT_TRUE(shows(assembly.screen(), told));
}

TEST(CreateAssemblyDialogue, LeavesNoHalfMadeAssembly) {
    AssemblyDialogue assembly;
    const std::string typed = "unl 3 2 gir none stif none plates man .01 mat man s355\n";
    // Types the same command each time and looks at its last action only, which is either the
    // closing step or the one that cleans up.
    const auto last_step = [&](const std::string& failing) {
        assembly.failing = failing;
        return assembly.create(typed).back();
    };
    EXPECT_EQ(last_step(""), "PH3 CREBCM");
    EXPECT_EQ(last_step("1"), "PH1"); // the name may be that of another assembly
    // STFSEC can fail here although no section is typed, because the method NONE sends that step
    // too.
    for (const char* failing : {"2", "3GIRDERS", "3STFSEC", "3PLATES", "3MATERIALS", "3CREBCM"})
        EXPECT_EQ(last_step(failing), "QUAV+DEL+CMA DELMOD=SINGLE") << failing;
    assembly.failing = "";
    EXPECT_EQ(assembly.create("..\n").back(), "QUAV+DEL+CMA DELMOD=SINGLE"); // broken off at its place
}
