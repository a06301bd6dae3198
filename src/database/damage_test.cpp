/*
 * Builds a database with long lists, deleted records and a set, then changes single words of its
 * file or cuts it short and tries to use the result. Every trial runs in a child process, which
 * may refuse the file and exit but must not crash, hang or draw a sanitizer report. The file's
 * contents are kept in memory from before the first trial, because a child that gets through
 * changes and saves the file. The undamaged file is tried first, so that a later failure can be
 * put down to the damage.
 */
#include "database/records.h"
#include "database/testing.h"

#include <array>
#include <cstring>
#include <random>
#include <string>
#include <sys/wait.h>
#include <unistd.h>
#include <vector>

namespace quav {
namespace {

using testing::content;
using testing::field;
using testing::NamedDatabase;
using testing::table;
using testing::write_file;

/// Reads all there is, then changes the database and saves it.
void use_everything() {
    int ISTAT = 0;
    DEGIDT(ISTAT);
    if (ISTAT != 0) return;
    DMDEFT("RESTART");
    D1BDEF("RESTART");
    const int BCM = table("BCM");
    // A damaged name or descriptor can leave the database without this table.
    if (BCM < 1) return;
    std::vector<int> values(20000);
    std::array<Text<8>, 100> texts;
    int records = 0;
    DSNREC(BCM, records);
    for (int i = 1; i <= records; ++i) {
        int IAREC = -1;
        DSADIX(BCM, field("BCM.NAME"), JNONE, i, IAREC);
        int N = 0;
        DEDYIA(JGET, BCM, IAREC, field("BCM.INTS"), 0, N, values);
        DEDYAC(JGET, BCM, IAREC, field("BCM.TEXTS"), 1, 100, texts);
    }
    std::vector<int> all;
    const auto note = [&](int phase, int, int& IAREC, int&) {
        if (phase == 2) all.push_back(IAREC);
    };
    DEITER(BCM, JNONE, JNONE, next_record, note, ISTAT);
    // The addresses were collected first, so that no record is deleted while the iteration is
    // still going over them.
    for (std::size_t i = 0; i < all.size(); i += 2) DEDREC(BCM, all[i]);
    // The names run from N0 to N343 in steps of 7. The last seven, from N301 on, were not among
    // the 300 that the test made, so both finding and creating are tried.
    for (int i = 0; i < 50; ++i) {
        int IAREC = -1;
        DEFOCR("BCM.NAME", "N" + std::to_string(i * 7), IAREC, ISTAT);
        if (ISTAT == 0) DEDYIA(JREPL, BCM, IAREC, field("BCM.INTS"), 0, 6000, values);
    }
    int ISET = 0, IFOUND = 0;
    DMFIND("SET", 1, ISET, IFOUND);
    if (IFOUND != 0)
        for (int i = 0; i < 100; ++i) DMADDO(ISET, 1, 0, 1, i * 3);
    DSSAVE(ISTAT);
}

/// Runs `use_everything` in a process of its own. What it printed when it did not end in order, else nothing.
std::string try_database(const NamedDatabase& database) {
    const pid_t child = fork();
    if (child == 0) {
        // An endless loop is ended by a signal after 30 seconds, and the parent then sees that the
        // child did not exit by itself.
        alarm(30);
        if (std::freopen("errors.txt", "w", stderr) == nullptr) _exit(3);
        if (database.open() == 0) use_everything();
        // _exit does not empty the buffers of stderr's stream, and what is still in them would be
        // lost to the parent. It also skips the clean-up of objects that belong to the parent.
        std::fflush(stderr);
        _exit(0);
    }
    int status = 0;
    waitpid(child, &status, 0);
    const std::string errors = content("errors.txt");
    // The exit code does not matter, since refusing a file ends the process too. A sanitizer may
    // also end it with an ordinary exit, so its report has to be looked for in the text.
    const bool in_order = WIFEXITED(status) && errors.find("Sanitizer") == std::string::npos &&
                          errors.find("runtime error") == std::string::npos;
    return in_order ? "" : "status " + std::to_string(status) + " " + errors;
}

TEST(DamagedDatabase, IsRefusedOrSurvived) {
    const NamedDatabase database(3);
    int IAREC = 0, ISTAT = 0;
    const std::vector<int> values(7000, 1);
    const std::array<Text<8>, 3> texts{"a", "b", "c"};
    for (int i = 0; i < 300; ++i) {
        DEFOCR("BCM.NAME", "N" + std::to_string(i), IAREC, ISTAT);
        // One list is longer than a page of 4096 words, so it cannot lie within one. N5 is not
        // among the names deleted below, which are multiples of 3.
        DEDYIA(JPUT, table("BCM"), IAREC, field("BCM.INTS"), 1, i == 5 ? 7000 : 20, values);
        DEDYAC(JPUT, table("BCM"), IAREC, field("BCM.TEXTS"), 1, 3, texts);
    }
    for (int i = 0; i < 50; ++i) DEDREC(table("BCM"), DEFNDR("BCM.NAME", 0, 0, "N" + std::to_string(i * 3), ISTAT));
    int ISET = 0;
    DMNEW(ISET);
    DMADDT(ISET, 1, 0, 1);
    DSXC(JPUT, table("DM"), ISET, field("SET.NAM"), "SET", 3);
    for (int i = 0; i < 100; ++i) DMADDO(ISET, 1, 0, 1, i);
    database.close();

    const std::string whole = content("T.MOD");
    const auto word_at = [&](std::size_t i) {
        std::int32_t word = 0;
        std::memcpy(&word, whole.data() + 4 * i, 4);
        return word;
    };
    ASSERT_EQ(try_database(database), "");

    // The fixed seed makes every run damage the same words in the same way.
    std::mt19937 random(1);
    // The page number in word 28 counts from 1; page 3 would begin at word 8192.
    const std::size_t catalogue = static_cast<std::size_t>(word_at(28) - 1) * 4096;
    const std::size_t words = whole.size() / 4;
    for (int i = 0; i < 60; ++i) {
        std::string damaged = whole;
        // The rounds take turns between the start of the file, two stretches of the catalogue and
        // any word at all, 15 rounds each. Purely random places would seldom hit the small parts.
        const std::size_t place = i % 4 == 0   ? random() % 51
                                  : i % 4 == 1 ? catalogue + random() % 12702
                                  : i % 4 == 2 ? catalogue + 12702 + random() % 30
                                               : random() % words;
        // Besides extremes there are values close to the right one: ^ 3 flips the two lowest bits,
        // and ^ 0x1000 moves a number by 4096, the words of a page.
        const std::array<std::int32_t, 8> choices{0,
                                                  -1,
                                                  1,
                                                  INT32_MAX,
                                                  INT32_MIN,
                                                  word_at(place) ^ 3,
                                                  word_at(place) ^ 0x1000,
                                                  static_cast<std::int32_t>(random())};
        const std::int32_t value = choices[random() % choices.size()];
        std::memcpy(damaged.data() + 4 * place, &value, 4);
        write_file("T.MOD", damaged);
        ASSERT_EQ(try_database(database), "")
            << "word " << place << " changed from " << word_at(place) << " to " << value;
    }
    // 16384 bytes are exactly one page, and 16385 end in the middle of a word.
    for (const std::size_t length : {0u, 100u, 16384u, 16385u, static_cast<unsigned>(whole.size() / 2)}) {
        write_file("T.MOD", whole.substr(0, length));
        ASSERT_EQ(try_database(database), "") << "cut to " << length;
    }
}

} // namespace
} // namespace quav
