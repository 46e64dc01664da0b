#include "core/TypeKX21_22.h"

#include "common/BinaryData.h"
#include "common/HartProtocol.h"
#include "core/MuxLog.h"
#include "framework/base/BaseException.h"
#include "framework/communication/HARTStatus.h"
#include "framework/communication/IHartAccess.h"

bool CTypeKX21_22::IsChannelAvailable(std::uint8_t loop) const { return (m_modules >> (loop / 16) & 1) != 0; }

void CTypeKX21_22::ReadConfiguration(IHartAccess& multiplexer)
try {
    constexpr auto here = u"CTypeKX21_22::ReadConfiguration";
    constexpr std::uint8_t c_readModules = 7;
    HARTStatus ignored;

    // Do not set the byte order of `answer`. By default, it is the byte order of the machine, which is little-endian.
    // Unlike all other HART data, the module mask is also little-endian.
    CBinaryData answer;
    answer.FromHexString(ExchangeAndLog(here, multiplexer, HartCommand::ReadModules, ignored, u"07"), false);
    if (answer.GetSize() >= 3 && answer[0] == c_readModules) m_modules = answer.ReadWord(1);
} catch (...) {
    ReportException(u"Zorvik KX21/22 Multiplexer");
}
