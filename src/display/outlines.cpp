/*
 * Works out from the element type tables which nodes to join when an element is drawn, and keeps
 * the result for each type.
 */
#include "display/outlines.h"

#include "resultfile/records/elementtypes.h"

#include <map>
#include <utility>

namespace quav {

namespace {

Outline make_outline(int type) {
    int dimension = 0;
    int nodes = 0;
    int status = 0;
    ELTDIM(type, dimension, status);
    if (status == 0) ELTNND(type, nodes, status);
    if (status != 0) return {};
    if (dimension == 1) {
        if (nodes == 2) return {true, {{0, 1}}};
        // Passes through the third node on the way from the first to the second; further nodes are
        // not used.
        if (nodes > 2) return {true, {{0, 2, 1}}};
        return {};
    }
    int faces = 0;
    ELTSHP(type, faces);
    Outline out;
    for (int face = 1; face <= faces; ++face) {
        int count = 0;
        std::vector<int> path;
        ELBNSD(type, face, count, path, status);
        if (status != 0 || count < 1) continue;
        path.resize(static_cast<std::size_t>(count));
        // The tables count nodes from 1, the paths from 0. Repeating the first node closes the
        // path: 1 2 3 4 becomes 0 1 2 3 0.
        for (int& node : path) --node;
        path.push_back(path.front());
        out.paths.push_back(std::move(path));
    }
    return out;
}

} // namespace

const Outline& outline_of(int type) {
    static std::map<int, Outline> outlines;
    // An unknown type is kept as an empty outline, so the tables are asked once. References into a
    // map stay valid as it grows.
    const auto [at, is_new] = outlines.try_emplace(type);
    if (is_new) at->second = make_outline(type);
    return at->second;
}

} // namespace quav
