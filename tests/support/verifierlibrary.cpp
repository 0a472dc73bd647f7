#include <cstdint>

// A library whose verifiers can be counted, but do nothing.

namespace
{

int lentCount = 0;

} // namespace

extern "C"
{
    void* CreateVerifier()
    {
        ++lentCount;
        return &lentCount;
    }
    void FreeVerifier(void* /*verifier*/)
    {
        --lentCount;
    }
    std::uint32_t GetVerifierVersion()
    {
        return 0x076C0001;
    }
    int CountLentVerifiers()
    {
        return lentCount;
    }
}
