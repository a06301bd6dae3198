/*
 * Checks where heads and fields land in a laid out row and how texts are broken into lines, by
 * comparing small drawings with the expected ones. Short helpers build the fields, and drawn()
 * turns the resulting layout into text, the heads above and one letter per field below. Tests of
 * refusals read the layout's error instead. The wrapping test joins its lines with bars, so that
 * one string shows where each line ends.
 */
#include "reports/printer/layout.h"

#include "reports/printer/wrapping.h"

#include <gtest/gtest.h>

using namespace quav;

namespace {

TableField text(const char* name, int width, int column = 0) {
    return {name, "", FieldType::character, false, column, width};
}
TableField whole(const char* name, int width) {
    return {name, "", FieldType::integer, false, 0, width};
}
TableField real(const char* name, int width, int column = 0) {
    return {name, "", FieldType::real, true, column, width};
}

/// The places of the values, drawn as a reader sees them below the heads.
std::string drawn(const TableLayout& layout) {
    std::string lines;
    for (const std::string& head : layout.heads) lines += head + "\n";
    for (const auto& fields : layout.lines) {
        std::string line;
        for (const PlacedField& field : fields) {
            // Columns count from 1, so a field at column 10 behind one that ended in 8 adds a
            // blank at 9. Fields have to come from left to right, because resize would cut off
            // what is already drawn.
            line.resize(static_cast<std::size_t>(field.column - 1), ' ');
            // The letter follows the field's place in the described line, so a field that is
            // folded to the next device line keeps its letter.
            line.append(static_cast<std::size_t>(field.width), static_cast<char>('a' + field.sequence));
        }
        lines += line + "\n";
    }
    return lines;
}

} // namespace

TEST(Layout, PlacesFieldsByMode) {
    // Columns as wide as their widest field or name; a short line fills the last ones.
    EXPECT_EQ(drawn(lay_out({{text("NAME", 8), whole("N", 4), real("LONG-NAME", 6)}, {real("X", 10)}},
                            TableMode::columns, 79)),
              "NAME        N LONG-NAME\n"
              "                  X\n"
              "------------------------\n"
              "aaaaaaaa bbbb  cccccc\n"
              "              aaaaaaaaaa\n");
    // The integer is 2 wide under a name of 4, so it stands at the right end of the name's
    // columns, 7 and 8. A field without a name still gets its head line, left blank.
    EXPECT_EQ(drawn(lay_out({{text("A", 3), whole("LONG", 2)}, {text("", 4)}}, TableMode::packed, 79)), "A   LONG\n"
                                                                                                        "\n"
                                                                                                        "--------\n"
                                                                                                        "aaa   bb\n"
                                                                                                        "    aaaa\n");
    // VALUE is centred over its 10 columns: (10 - 5) / 2 = 2 blanks from column 6 on put it at 8.
    // The rule begins at the first field's column, not at 1.
    EXPECT_EQ(drawn(lay_out({{text("A", 3, 2), real("VALUE", 10, 6)}}, TableMode::absolute, 79)), " A     VALUE\n"
                                                                                                  " --------------\n"
                                                                                                  " aaa bbbbbbbbbb\n");
}

TEST(Layout, FoldsWhatIsWiderThanTheDevice) {
    const TableRow row{{text("ONE", 8), text("TWO", 8), text("THREE", 8), text("FOUR", 5)}};
    // ONE and TWO take 8 + 1 + 8 = 17 columns; THREE would end in 26, past the 20 of the device,
    // and goes to a second line that is indented by 3.
    EXPECT_EQ(drawn(lay_out(row, TableMode::columns, 20)), "ONE      TWO\n"
                                                           "   THREE    FOUR\n"
                                                           "-----------------\n"
                                                           "aaaaaaaa bbbbbbbb\n"
                                                           "   cccccccc ddddd\n");
    // A single field of 8 cannot be folded into 7 columns, so the layout is refused.
    EXPECT_EQ(lay_out(row, TableMode::columns, 7).error, LayoutError::wider_than_device);
    // The separator takes the place of the blank between two fields, here column 9.
    EXPECT_EQ(lay_out(row, TableMode::columns, 20, ';').heads[0], "ONE     ;TWO");
}

TEST(Layout, RefusesAbsoluteFieldsThatTouch) {
    // A fills columns 1 to 5. B at 6 touches it and is refused, while B at 7 leaves one column
    // free and passes.
    EXPECT_EQ(lay_out({{text("A", 5, 1), text("B", 5, 6)}}, TableMode::absolute, 79).error, LayoutError::overlap);
    EXPECT_EQ(lay_out({{text("A", 5, 1), text("B", 5, 7)}}, TableMode::absolute, 79).error, LayoutError::none);
    EXPECT_EQ(lay_out({{text("A", 5, 1), text("B", 5)}}, TableMode::absolute, 79).error, LayoutError::no_column);
}

TEST(Layout, WrapsTexts) {
    const auto wrapped = [](std::string_view lead, std::string_view body, int width, int column) {
        std::vector<std::string> lines;
        if (!wrap_text(lead, body, width, column, lines)) lines.emplace_back("(refused)");
        std::string all;
        for (const std::string& line : lines) all += line + "|";
        return all;
    };
    // The body begins at column 8 and its later lines return there; "of" would end in column 21 of
    // 20.
    EXPECT_EQ(wrapped("Phas", "Phase angle of the load", 20, 8), "Phas   Phase angle|       of the load|");
    EXPECT_EQ(wrapped("", "Status  well-known", 13, 1), "Status  well-|known|");
    EXPECT_EQ(wrapped("", "One.br.two .SP. three", 20, 1), "One|two||three|");
    // A lead that reaches past the body's column pushes the first line one blank behind itself,
    // and only the next line is back at column 4.
    EXPECT_EQ(wrapped("VERYLONG", "a bc", 12, 4), "VERYLONG a|   bc|");
    EXPECT_EQ(wrapped("", std::string(50, 'x'), 40, 1), "(refused)|");
    EXPECT_EQ(wrapped("X", "", 40, 5), "X|");
    // The qualified name is needed because the lambda above hides the function. This one leaves
    // ".BR." as plain text and cuts words longer than the width, where wrap_text refuses them.
    EXPECT_EQ(quav::wrapped("A.BR.B in LONGWORDS", 5), (std::vector<std::string>{"A.BR.", "B in", "LONGW", "ORDS"}));
}
