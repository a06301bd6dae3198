#pragma once
#include "capacity/testing.h"
#include "codecheck/testing.h"
#include "display/devices.h"
#include "display/pictures.h"
#include "femodel/testing.h"
#include "femodel/view.h"
#include "graphics/kernel/graphics.h"
#include "graphics/kernel/testing.h"

#include <array>
#include <string>
#include <vector>

namespace quav::testing {

/// Writes a stiffened box of 6 x 3 x 2 m. Superelement 1 (type 1, index 1): the node at (x, y, z) has the internal
/// number 1 + x/2 + 4y + 8z. Shells of 2 x 1 m are the bottom (elements 1 to 9), the deck (10 to 18), the sides y = 0
/// and y = 3 (19 to 24, 2 x 2 m) and the bulkhead x = 4 (25 to 27); beams run along the deck at y = 1 and 2 (28 to 33).
/// Superelement 2 (type 2, index 1) are three shells of 2 x 2 m that its transformation stands up at y = 1. External
/// numbers are higher by 1000 (nodes) and 100 (elements).
inline void save_box(const std::filesystem::path& path) {
    ResultsFileWriter file;
    file.result_set(1);
    file.group("HIERARCH", 1);
    file.record({1, 10, 1, 0, 0, 0, 2, 2, 3});
    file.record({2, 1, 1, 1, 0, 0, 0});
    file.record({3, 2, 1, 1, 0, 0, 0});

    const auto write = [&](const std::vector<std::array<double, 3>>& nodes,
                           const std::vector<std::vector<int>>& elements) {
        file.group("GNODE", 31);
        for (std::size_t n = 1; n <= nodes.size(); ++n)
            file.record({static_cast<double>(n + 1000), static_cast<double>(n), 6, 123456});
        file.group("GCOORD", 21);
        for (std::size_t n = 1; n <= nodes.size(); ++n)
            file.record({static_cast<double>(n), nodes[n - 1][0], nodes[n - 1][1], nodes[n - 1][2]});
        file.group("RDRESREF", 21);
        file.record({1, 1, 1, 0, 0});
        file.group("GELMNT1", 31);
        for (std::size_t e = 1; e <= elements.size(); ++e) {
            const std::vector<int>& its_nodes = elements[e - 1];
            std::vector<double> record = {static_cast<double>(e + 100), static_cast<double>(e),
                                          its_nodes.size() == 2 ? 15.0 : 24.0, 0};
            record.insert(record.end(), its_nodes.begin(), its_nodes.end());
            file.record(record);
        }
    };
    file.result_set(2);
    const auto node = [](int column, int y, int z) { return 1 + column + 4 * y + 8 * z; };
    std::vector<std::array<double, 3>> nodes;
    for (const int z : {0, 2})
        for (int y = 0; y < 4; ++y)
            for (int column = 0; column < 4; ++column) nodes.push_back({2.0 * column, 1.0 * y, 1.0 * z});
    std::vector<std::vector<int>> elements;
    for (const int z : {0, 2})
        for (int y = 0; y < 3; ++y)
            for (int c = 0; c < 3; ++c)
                elements.push_back({node(c, y, z), node(c + 1, y, z), node(c + 1, y + 1, z), node(c, y + 1, z)});
    for (const int y : {0, 3})
        for (int c = 0; c < 3; ++c)
            elements.push_back({node(c, y, 0), node(c + 1, y, 0), node(c + 1, y, 2), node(c, y, 2)});
    for (int y = 0; y < 3; ++y)
        elements.push_back({node(2, y, 0), node(2, y + 1, 0), node(2, y + 1, 2), node(2, y, 2)});
    for (const int y : {1, 2})
        for (int c = 0; c < 3; ++c) elements.push_back({node(c, y, 2), node(c + 1, y, 2)});
    write(nodes, elements);
    file.group("GSETMEMB", 3);
    file.record({1, 1, 2, 0, 10, 11, 12, 99, 13}); // there is no element 99
    file.record({7, 1, 2, 0, 12});
    file.text_group("TDSETNAM");
    file.text_record(1, "DeckPart");
    file.text_record(7, "one shell of the deck");

    file.result_set(3);
    file.group("RSUPTRAN", 21);
    file.record({1, 1, 0, 0, 0, 0, 0, -1, 0, 0, 1, 0, 0, 0, 0, 1, 1});
    nodes.clear();
    elements.clear();
    for (int row = 0; row < 2; ++row)
        for (int column = 0; column < 4; ++column) nodes.push_back({2.0 * column, 2.0 * row, 0});
    for (int c = 1; c <= 3; ++c) elements.push_back({c, c + 1, c + 5, c + 4});
    write(nodes, elements);
    file.save(path);
}

/// A display that writes down what it is told.
inline void open_recorder() {
    VELK();
    SOFCHA(0);
    CLICTL(1);
    Recorder::enter();
    Recorder::answer = {0, Abilities::colour_table};
    display_window() = {};
    view() = {};
    int status = 0;
    QVCMON(14, status);
    picture_devices().display = -Recorder::type;
    DSPFLG(1);
}

/// A database into which the box has been read, and a display that writes down what it is told.
class DisplayedBox : public ReadModel {
public:
    DisplayedBox() {
        open_recorder();
        save_box("BOX.VQN");
        read("BOX");
        messages();
    }
};

/// A database with the plate field PANEL, 3.2 by 2.8 m with three stiffeners, and a display that writes down what it
/// is told.
class DisplayedPanel {
public:
    DisplayedPanel() {
        open_recorder();
        create_material_and_section();
        Panel().create();
        database.messages();
    }
    void select(std::initializer_list<const char*> models) {
        NamedField name("BCM.NAME");
        NamedField tag("BCM.TAG");
        DESETI(tag.table(), tag.number(), 0);
        for (const char* model : models) tag.put(name.find(model), 1);
    }

    /// What the last picture shows behind its frame, without the attributes of its texts.
    static std::vector<std::string> drawn() {
        std::vector<std::string> lines;
        for (const std::string& line : Recorder::take()) {
            if (line == "picture 1") lines.clear();
            if (line.starts_with("move") || line.starts_with("draw") || line.starts_with("colour") ||
                line.starts_with("area") || line.starts_with("line code") || line.starts_with("text"))
                lines.push_back(TextIn(line).str());
        }
        return lines;
    }
    /// The texts of a picture, frame included.
    static std::vector<std::string> texts() {
        std::vector<std::string> texts;
        for (const std::string& line : Recorder::take())
            if (line.starts_with("text ")) texts.push_back(TextIn(line.substr(5)).str());
        return texts;
    }

    CheckDatabase database;
};

/// Gives a capacity model a static load under LC1.
inline void load_model(const char* model, const std::vector<Text<8>>& names, const std::vector<float>& values) {
    int status = 0;
    MANRES("CREATE", "LC1", "HAND LOAD", 0, "NONE", 0, status);
    type_load("CREATE", model, "LC1", names, values);
}
inline void load_stiffener() {
    load_model("PANELS1.1", {"fx1", "fy1", "fy2", "fxy", "plat", "Mbend"},
               {-3e6F, -3e5F, -3e5F, 4.5e5F, 2e4F, -1.2345e5F});
}
/// Shows a model's load under LC1: component 1 normal stresses, 2 shear.
inline void display_load(int component, const char* model = "PANELS1.1") {
    int status = 0;
    Arguments().text("BCMNAM", model).text("RESNAM", "LC1").integer("CMLCMP", component);
    XSPREA("CMLANG", 0, status);
    DSPMAI(Picture::load);
}

} // namespace quav::testing
