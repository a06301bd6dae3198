#pragma once
#include "capacity/testing.h"
#include "display/devices.h"
#include "display/pictures.h"
#include "femodel/view.h"
#include "graphics/kernel/graphics.h"
#include "graphics/kernel/testing.h"

#include <array>
#include <string>
#include <vector>

namespace quav::testing {

/// A database with the plate field PANEL, 3.2 by 2.8 m with three stiffeners, and a display that writes down what it
/// is told.
class DisplayedPanel {
public:
    DisplayedPanel() {
        VELK();
        SOFCHA(0);
        CLICTL(1);
        Recorder::enter();
        Recorder::answer = {0, Abilities::colour_table};
        Recorder::take();
        display_window() = {};
        view() = {};
        int status = 0;
        QVCMON(14, status);
        picture_devices().display = -Recorder::type;
        create_material_and_section();
        Panel().create();
        DSPFLG(1);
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

    ModelDatabase database;
};

} // namespace quav::testing
