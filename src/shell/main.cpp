#include <cstdio>

int main() {
    std::puts("QUAVERTON 1.9-00  Plate Structure Design & Code Checking");
    return 0;
}
