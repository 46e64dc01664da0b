#include "core/DeviceTypeInterface.h"

#include "DtmJobs/JobHandlerKX24.h"
#include "core/TypeKX21_22.h"

template <typename Handler>
static std::unique_ptr<CJobHandler> Create(const CJobHandler::Dependencies& dependencies)
{
    return std::make_unique<Handler>(dependencies);
}

// clang-format off
static constexpr CDeviceTypeInterface::ModelProperties c_models[] = {
    // Address: the default, minimum and maximum polling address.
    // Polls: the maximum number of status requests during a reset.
    // Log: the layout of the event log page, or 0 if there is no such page.
    //
    // name                         model            channels  address    polls        log    HART 7  job handler
    {u"Zorvik KX20 Multiplexer",    MuxModel::KX20,     32,    0, 0, 63,      300,         1,     true,   Create<CJobHandler>},
    {u"Zorvik KX10 Multiplexer",    MuxModel::KX10,    256,    1, 1, 31,      260,         0,     false,  Create<CJobHandler>},
    {u"Zorvik RV90 HART Interface", MuxModel::RV90,    256,    1, 1, 31,      260,         0,     false,  Create<CJobHandler>},
    {u"Zorvik KX21/22 Multiplexer", MuxModel::KX21_22, 256,    1, 1, 31,      120,         1,     true,   Create<CJobHandler>},
    {u"Zorvik KX24 Multiplexer",    MuxModel::KX24,     32,    1, 1, 31,      120,         2,     true,   Create<CJobHandlerKX24>},
};
// clang-format on

std::unique_ptr<CDeviceTypeInterface> CreateDeviceTypeInterface(std::u16string_view name)
{
    for (const auto& model : c_models) {
        if (model.name != name) continue;
        if (model.modelCode == MuxModel::KX21_22) return std::make_unique<CTypeKX21_22>(model);
        return std::make_unique<CDeviceTypeInterface>(model);
    }
    return nullptr;
}
