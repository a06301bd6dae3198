#include "platform/testing.h"
#include "resultfile/files/parameters.h"
#include "resultfile/pages/directory.h"
#include "resultfile/pages/mdfiles.h"
#include "resultfile/pages/toolkit.h"
#include "resultfile/pages/values.h"
#include "services/output/pages.h"
#include "services/system/units.h"

#include <algorithm>
#include <array>
#include <cstring>
#include <gtest/gtest.h>
#include <vector>

namespace quav {
namespace {

/// A file of 4-byte items, made item by item.
class Items {
public:
    void text(const std::string& value) {
        std::array<std::int32_t, 21> items{};
        std::int64_t characters, n;
        TXIT02(value, characters, items, n, 1);
        all.insert(all.end(), items.begin(), items.begin() + n);
    }
    void add(std::initializer_list<std::int32_t> values) { all.insert(all.end(), values); }
    void write(const std::string& name) const {
        testing::write_file(name, std::string(reinterpret_cast<const char*>(all.data()), 4 * all.size()));
    }

    std::vector<std::int32_t> all;
};

class MdFiles : public ::testing::Test {
protected:
    MdFiles() {
        connect_unit(6, "screen", UnitAccess::unknown, UnitForm::text);
        INIPRT();
        SETRIN(true);
        int slots = 99, error;
        VQFTOL(6, -1, slots, std::array{11, 12}, 3, std::array{10, 13, 14}, error);
        EXPECT_EQ(error, 0);
    }
    ~MdFiles() override {
        library.IERR = 0;
        MACL02(0);
        library.IERR = 0;
    }

    std::string open(std::int64_t file, const std::string& file_name, const std::string& how) {
        std::int64_t sector = 1;
        Text<512> name = file_name;
        Text<7> status = how;
        MAOP02(file, sector, 10, name, status);
        return status.str();
    }

    testing::TemporaryFolder folder_;
};

/// A file of 20 pages whose items behind the directory hold their own address.
Items numbered_file(int precision) {
    constexpr int words = 20 * 1024;
    Items items;
    items.text("KELDOR  ");
    if (precision == 1)
        items.add({3, 2 * words, 1});
    else
        items.add({7, 0, 1, 2, words, 0, 0});
    items.text("FILENAME");
    items.add({2, 0});
    items.text("IEXT    ");
    items.add({4, 0, 5001, 0});
    while (items.all.size() < 2 * words) items.add({static_cast<std::int32_t>(items.all.size() + 1)});
    Items further;
    further.text("RESULTS ");
    further.add({4, 7, 9000, 0});
    further.text("IEND    ");
    further.add({5, 0, 0, 0, 0});
    std::copy(further.all.begin(), further.all.end(), items.all.begin() + 5000);
    return items;
}

TEST_F(MdFiles, ReadsItemsWordsAndIntegersAtTheirAddresses) {
    for (const int precision : {1, 2}) {
        numbered_file(precision).write("numbers.VQN");
        ASSERT_EQ(open(1, "numbers.VQN", "READ"), "RESULTS");
        EXPECT_EQ(MDIP02(1), precision);

        // A run over more than one fetch of pages, from the middle of a word.
        std::vector<std::int32_t> run(20000);
        std::int64_t at = 10002;
        MARS02(1, at, 20000, run);
        EXPECT_EQ(at, 30002);
        for (std::size_t i = 0; i < run.size(); ++i) ASSERT_EQ(run[i], 10002 + static_cast<int>(i));

        std::array<double, 2> reals;
        at = 20 * 1024 - 1;
        MARD02(1, at, 2, reals);
        std::int32_t last;
        std::memcpy(&last, reinterpret_cast<const std::byte*>(reals.data()) + 12, 4);
        EXPECT_EQ(last, 40960);

        std::array<std::int64_t, 2> integers;
        at = 6001;
        MARI02(1, at, 2, integers);
        EXPECT_EQ(integers[1], precision == 1 ? 6002 : (std::int64_t{12004} << 32) + 12003);
        EXPECT_EQ(library.IERR, 0);

        at = 40960;
        MARS02(1, at, 2, run);
        EXPECT_EQ(library.IERR, -3);
        EXPECT_EQ(at, 40960);
        library.IERR = 0;
        MACL02(1);
    }
}

TEST_F(MdFiles, WalksTheDirectoryOverItsJumpsAndNeverInACircle) {
    Items items = numbered_file(1);
    const auto entries = [&] {
        items.write("walk.VQN");
        open(1, "walk.VQN", "READ");
        std::string names;
        for (DirectoryWalk walk(1); walk.next();) names += walk.entry().name.str() + " ";
        EXPECT_EQ(library.IERR, 0);
        MACL02(1);
        return names;
    };
    EXPECT_EQ(entries(), "KELDOR FILENAME RESULTS ");
    Items back;
    back.text("IEXT    ");
    back.add({4, 0, 7, 0});
    std::copy(back.all.begin(), back.all.end(), items.all.begin() + 5007);
    EXPECT_EQ(entries(), "KELDOR FILENAME RESULTS ");
}

} // namespace
} // namespace quav
