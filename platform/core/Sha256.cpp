#include "platform/core/File.h"

#include <algorithm>
#include <array>
#include <bit>
#include <cstring>

namespace
{
// The first 32 bits behind the point of the cube roots (and, for the start, of the square roots) of the first primes.
constexpr std::array<std::uint32_t, 64> kRound = {
    0x428a2f98, 0x71374491, 0xb5c0fbcf, 0xe9b5dba5, 0x3956c25b, 0x59f111f1, 0x923f82a4, 0xab1c5ed5,
    0xd807aa98, 0x12835b01, 0x243185be, 0x550c7dc3, 0x72be5d74, 0x80deb1fe, 0x9bdc06a7, 0xc19bf174,
    0xe49b69c1, 0xefbe4786, 0x0fc19dc6, 0x240ca1cc, 0x2de92c6f, 0x4a7484aa, 0x5cb0a9dc, 0x76f988da,
    0x983e5152, 0xa831c66d, 0xb00327c8, 0xbf597fc7, 0xc6e00bf3, 0xd5a79147, 0x06ca6351, 0x14292967,
    0x27b70a85, 0x2e1b2138, 0x4d2c6dfc, 0x53380d13, 0x650a7354, 0x766a0abb, 0x81c2c92e, 0x92722c85,
    0xa2bfe8a1, 0xa81a664b, 0xc24b8b70, 0xc76c51a3, 0xd192e819, 0xd6990624, 0xf40e3585, 0x106aa070,
    0x19a4c116, 0x1e376c08, 0x2748774c, 0x34b0bcb5, 0x391c0cb3, 0x4ed8aa4a, 0x5b9cca4f, 0x682e6ff3,
    0x748f82ee, 0x78a5636f, 0x84c87814, 0x8cc70208, 0x90befffa, 0xa4506ceb, 0xbef9a3f7, 0xc67178f2};

class Hash
{
public:
    void Add(std::string_view bytes)
    {
        m_length += bytes.size();
        while (!bytes.empty()) {
            const std::size_t n = std::min(bytes.size(), m_block.size() - m_filled);
            std::memcpy(m_block.data() + m_filled, bytes.data(), n);
            bytes.remove_prefix(n);
            m_filled += n;
            if (m_filled == m_block.size())
                MixBlock();
        }
    }

    std::string Finish()
    {
        const std::uint64_t bits = m_length * 8;
        Add("\x80");
        while (m_filled != 56)
            Add({"\0", 1});
        for (int shift = 56; shift >= 0; shift -= 8) {
            const char byte = static_cast<char>(bits >> shift);
            Add({&byte, 1});
        }
        std::string text;
        for (const std::uint32_t word : m_state) {
            for (int shift = 28; shift >= 0; shift -= 4)
                text += "0123456789abcdef"[word >> shift & 15];
        }
        return text;
    }

private:
    void MixBlock()
    {
        std::array<std::uint32_t, 64> w;
        for (std::size_t i = 0; i < 16; ++i) {
            const unsigned char* b = m_block.data() + 4 * i;
            w[i] = std::uint32_t{b[0]} << 24 | b[1] << 16 | b[2] << 8 | b[3];
        }
        using std::rotr;
        for (std::size_t i = 16; i < 64; ++i) {
            const std::uint32_t a = w[i - 15], b = w[i - 2];
            w[i] = w[i - 16] + (rotr(a, 7) ^ rotr(a, 18) ^ a >> 3) + w[i - 7] + (rotr(b, 17) ^ rotr(b, 19) ^ b >> 10);
        }
        auto [a, b, c, d, e, f, g, h] = m_state;
        for (std::size_t i = 0; i < 64; ++i) {
            const std::uint32_t t =
                h + (rotr(e, 6) ^ rotr(e, 11) ^ rotr(e, 25)) + ((e & f) ^ (~e & g)) + kRound[i] + w[i];
            const std::uint32_t u = (rotr(a, 2) ^ rotr(a, 13) ^ rotr(a, 22)) + ((a & b) ^ (a & c) ^ (b & c));
            h = g, g = f, f = e, e = d + t, d = c, c = b, b = a, a = t + u;
        }
        const std::uint32_t mixed[] = {a, b, c, d, e, f, g, h};
        for (std::size_t i = 0; i < m_state.size(); ++i)
            m_state[i] += mixed[i];
        m_filled = 0;
    }

    std::array<std::uint32_t, 8> m_state = {0x6a09e667, 0xbb67ae85, 0x3c6ef372, 0xa54ff53a,
                                            0x510e527f, 0x9b05688c, 0x1f83d9ab, 0x5be0cd19};
    std::array<unsigned char, 64> m_block;
    std::size_t m_filled = 0;
    std::uint64_t m_length = 0;
};
} // namespace

std::string Sha256(std::string_view bytes)
{
    Hash hash;
    hash.Add(bytes);
    return hash.Finish();
}

std::string Sha256OfFile(std::string_view path)
{
    File file;
    if (!file.Open(path, File::Mode::Read))
        return "";
    Hash hash;
    std::vector<char> part(1 << 16);
    for (;;) {
        const std::int64_t n = file.Read(part);
        if (n < 0)
            return "";
        if (n == 0)
            return hash.Finish();
        hash.Add({part.data(), static_cast<std::size_t>(n)});
    }
}
