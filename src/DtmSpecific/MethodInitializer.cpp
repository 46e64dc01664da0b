/*
 * Registers one IMethod object per table row with the method store. Each row carries a pointer to
 * an instance of the Create template, so a single loop can build objects of different classes. A
 * further device method needs a class with a matching constructor and a row with its own id.
 */
#include "DtmSpecific/MethodInitializer.h"

#include "DeviceModel/methods/MethodEnvironment.h"
#include "DeviceModel/methods/MethodStore.h"
#include "DtmSpecific/MuxMethods.h"
#include "framework/base/BaseException.h"

namespace {

struct Method
{
    std::uint32_t id;
    const char16_t* name; // User interfaces use this name to start the device method.
    const char16_t* labelKey;
    const char16_t* helpKey;
    std::unique_ptr<IMethod> (*create)(CHARTMethodEnvironment& environment, const Method& row);
};

// The result is the base class pointer for each T, so all instances have the signature that
// Method::create expects.
template <typename T>
std::unique_ptr<IMethod> Create(CHARTMethodEnvironment& environment, const Method& row)
{
    return std::make_unique<T>(environment, row.id, row.name, row.labelKey, row.helpKey, false);
}

constexpr Method c_methods[] = {
    {20000, u"reset_method", u"reset_method_Label", u"reset_method_Help", Create<CMethod_reset_method>},
    {20001, u"write_mux_mode", u"write_mux_mode_Label", u"write_mux_mode_Help", Create<CMethod_write_mux_mode>},
    {20002, u"self_test_method", u"selftest", u"self_test_method_Help", Create<CMethod_self_test_method>},
    {20003, u"rebuild_loop", u"rebuild_loop_Label", u"rebuild_loop_Help", Create<CMethod_rebuild_loop>},
};

} // namespace

void CMethodInitializer::Initialize()
try {
    for (const Method& row : c_methods)
        m_environment.GetMethodStore().AddMethod(row.id, row.create(m_environment, row));
} catch (...) {
    LogException({});
}
