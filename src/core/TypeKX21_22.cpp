#include "core/TypeKX21_22.h"

#include "common/BinaryData.h"
#include "common/HartProtocol.h"
#include "core/MuxLog.h"
#include "framework/base/BaseException.h"
#include "framework/communication/HARTStatus.h"
#include "framework/communication/IHartAccess.h"

bool CTypeKX21_22::IsChannelAvailable(std::uint8_t loop) const
{
    return (m_installedModuleMask >> (loop / 16) & 1) != 0;
}

void CTypeKX21_22::ReadConfiguration(IHartAccess& multiplexer)
try {
    constexpr auto here = u"CTypeKX21_22::ReadConfiguration";
    constexpr std::uint8_t c_readModules = 7;
    HARTStatus ignored;

    // Do not set the byte order to BigEndian here. Unlike other HART data, the module mask is little-endian.
    CBinaryData response;
    response.FromHexString(SendCommandAndLog(here, multiplexer, HartCommand::ReadModules, ignored, u"07"), false);
    if (response.GetSize() >= 3 && response[0] == c_readModules) m_installedModuleMask = response.ReadWord(1);
} catch (...) {
    LogException(u"Zorvik KX21/22 Multiplexer");
}
