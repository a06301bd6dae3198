/*
 * Condenses the results of two elements, one and two thirds of the way through the mesh, into a
 * number written as text. It goes through the positive resultcases in rising order and mixes each
 * value into the running digest, where order counts.
 */
#include "femodel/import/import.h"
#include "femodel/meshelements.h"
#include "femodel/resultsfile.h"
#include "model/tables/fields.h"
#include "resultfile/records/reading.h"

#include <algorithm>
#include <bit>
#include <cstdint>

namespace quav {

std::string results_digest() {
    static NamedField number("RES.IRES");
    std::vector<int> resultcases;
    for (const int record : number.records())
        if (number.integer(record) > 0) resultcases.push_back(number.integer(record));
    // Without sorting, the order of the records in the table would change the digest.
    std::ranges::sort(resultcases);
    constexpr std::size_t most_read = 1000; // each may be a wait for the disk
    // Keeps to 1000 resultcases or fewer for each element: 2500 give a step of 3 and 834 reads.
    const std::size_t step = 1 + resultcases.size() / most_read;

    const Mesh& mesh = current_mesh();
    std::uint64_t digest = 14695981039346656037U;
    ResultRecord results;
    for (const std::size_t third : {1U, 2U}) {
        const std::size_t element = third * mesh.elements().size() / 3;
        // Only an empty mesh gets here, and the digest then keeps its starting value.
        if (element >= mesh.elements().size()) continue;
        const Mesh::Element& found = mesh.elements()[element];
        int status = 0;
        SELSUP(mesh.superelement(found.superelement).reference, status);
        const char* const group = stressed_dimension(found.type) == 1 ? "RVFORCES" : "RVSTRESS";
        for (std::size_t i = 0; i < resultcases.size(); i += step) {
            GRES73(group, {resultcases[i], found.internal}, results, status);
            for (int k = 1; k <= results.size(); ++k)
                digest = (digest ^ std::bit_cast<std::uint64_t>(*results.real(k))) * 1099511628211U;
        }
    }
    return std::to_string(digest);
}

} // namespace quav
