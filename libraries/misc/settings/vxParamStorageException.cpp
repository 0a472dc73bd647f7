#include <misc/settings/vxParamStorageException.h>

#include <misc/core/CodeTable.h>

namespace misc
{
namespace
{

constexpr CodeText Prefixes[] = {
    {vxParamStorageException::Open, u"Couldn't open parameter storage: ("},
    {vxParamStorageException::Read, u"Couldn't read parameter value: ("},
    {vxParamStorageException::Write, u"Couldn't write parameter value: ("},
    {vxParamStorageException::Delete, u"Couldn't delete parameter/section from the parameter storage: ("},
};
constexpr CodeTable Table(Prefixes);

} // namespace

vxParamStorageException::vxParamStorageException(Kind kind, const vxstring& detail)
    : vxRaisable(0, Table.GetText(kind, u"Unhandled parameter storage exception: (") + detail + u")"),
      m_kind(kind),
      m_detail(detail)
{
}

} // namespace misc
