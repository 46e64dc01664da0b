// DTM functions: the commands that a DTM adds to the frame application's user interface, for example as menu items.
#pragma once

#include "framework/base/FdtEnumerations.h"
#include "platform/Text.h"

#include <optional>
#include <vector>

class CUIManager;
class IDTMNotification;
class IDTMStatus;

// Specifies when a DTM function is enabled. "Online" means that IsCommunicationState() is true for the DTM's state.
enum class FunctionOnlineMode : std::int32_t
{
    OnlineOnly,
    OfflineOnly,
    AnyState
};

class IFunction
{
public:
    virtual ~IFunction() = default;

    virtual std::int32_t GetId() const = 0;
    virtual bool IsEnabled(FdtOperationPhase phase) const = 0;
    virtual bool IsVisible(FdtOperationPhase phase) const = 0;
    virtual bool IsChecked(FdtOperationPhase phase) const = 0;

    // Returns nullopt to use the default label from the XML document that describes the DTM's functions.
    virtual std::optional<Text> GetLabel() const = 0;
};

// An additional interface for DTM functions that have their own code to run. For all other DTM functions,
// IDTMBaseCallback::Callback_ExecuteFunction() is called instead.
class IFunctionCommand
{
public:
    virtual void Execute(std::u16string_view invokeId, IDTMNotification* notification) = 0;

protected:
    ~IFunctionCommand() = default;
};

// An additional interface for DTM functions, such as menu items, that open a user interface. The frame application uses
// the ProgID to create the user interface.
class IFunctionActiveXInfo
{
public:
    virtual const Text& GetProgId() const = 0;

protected:
    ~IFunctionActiveXInfo() = default;
};

class CFunctionBase : public IFunction
{
public:
    explicit CFunctionBase(std::int32_t id) : m_id(id) {}

    void SetStatusSource(const IDTMStatus& status) { m_status = &status; } // Needed by IsEnabled().
    void SetOnlineMode(FunctionOnlineMode mode) { m_onlineMode = mode; }

    // If `phases` is empty, the DTM function is available in all phases.
    void SetOperationPhases(std::vector<FdtOperationPhase> phases) { m_phases = std::move(phases); }

    // The label is the translation of `labelKey`, or `labelKey` itself if there is none.
    void SetLabel(std::u16string_view labelKey) { m_labelKey = Text(labelKey); }

    std::int32_t GetId() const override { return m_id; }
    bool IsEnabled(FdtOperationPhase phase) const override;
    bool IsVisible(FdtOperationPhase) const override { return true; }
    bool IsChecked(FdtOperationPhase) const override { return false; }
    std::optional<Text> GetLabel() const override;

private:
    const std::int32_t m_id;
    const IDTMStatus* m_status = nullptr;
    FunctionOnlineMode m_onlineMode = FunctionOnlineMode::AnyState;
    std::vector<FdtOperationPhase> m_phases;
    std::optional<Text> m_labelKey;
};

// A DTM function that opens a user interface. The function is disabled while its user interface is open.
class CFunctionActiveX final : public CFunctionBase, public IFunctionActiveXInfo, public IFunctionCommand
{
public:
    CFunctionActiveX(std::int32_t id, std::u16string_view progId, CUIManager& userInterfaces)
        : CFunctionBase(id),
          m_progId(progId),
          m_userInterfaces(userInterfaces)
    {
    }

    bool IsEnabled(FdtOperationPhase phase) const override;
    const Text& GetProgId() const override { return m_progId; }

    void Execute(std::u16string_view invokeId, IDTMNotification* notification) override;

private:
    const Text m_progId;
    CUIManager& m_userInterfaces;
};
