/*
 * Checks that a CRegisteredInterface keeps an interface in the interface table for as long as it
 * holds it, and that registration needs an apartment on the calling thread.
 */
#include "framework/base/RegisteredInterface.h"

#include "fdt/IDtmInformation.h"
#include "framework/base/BaseException.h"
#include "platform/Apartment.h"
#include "platform/ComObject.h"

#include <gtest/gtest.h>

namespace {

class Information final : public ComObject<IDtmInformation>
{
    HRESULT GetInformation(BSTR*) override { return E_NOTIMPL; }
};

} // namespace

TEST(RegisteredInterface, IsRevokedWhenItsHolderIsDestroyed)
{
    const ApartmentScope apartment;
    const ComPtr<Information> object = MakeObject<Information>();
    CRegisteredInterface<IDtmInformation> holder(object.Get());
    // The cookie is kept separately, because the table must be queried after the holder has given
    // up the entry.
    const std::uint32_t cookie = holder.GetCookie();

    // The move hands over the registration without revoking it.
    CRegisteredInterface<IDtmInformation> next = std::move(holder);
    EXPECT_FALSE(holder.Get());
    EXPECT_EQ(next.Get(), ComPtr<IDtmInformation>(object));

    // Assigning an empty holder ends the registration, so the cookie finds nothing.
    next = {};
    EXPECT_FALSE(InterfaceTable::Get<IDtmInformation>(cookie));
}

TEST(RegisteredInterface, CannotBeCreatedOnAThreadWithoutAnApartment)
{
    // There is deliberately no ApartmentScope here, so the registration must fail.
    const ComPtr<Information> object = MakeObject<Information>();
    try {
        CRegisteredInterface<IDtmInformation> holder(object.Get());
        FAIL();
    } catch (const CBaseException& error) {
        EXPECT_EQ(error.GetErrorCode(), BaseErrorCode::InterfaceNotRegistered);
    }
}
