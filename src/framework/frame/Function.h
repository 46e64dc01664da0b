// One function of the DTM, and whether the frame may offer it now.
#pragma once

#include "framework/base/FdtEnumerations.h"
#include "platform/Text.h"

#include <optional>
#include <vector>

class CUIManager;
class IDTMNotification;
class IDTMStatus;

enum class FunctionOnlineMode : std::int32_t
{
    OnlineOnly, // While there is a way to the device.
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
    virtual std::optional<Text> GetLabel() const = 0; // In the user's language. None: the document has its own.
};

// A function that runs by itself.
class IFunctionCommand
{
public:
    virtual void Execute(std::u16string_view invokeId, IDTMNotification* notification) = 0;

protected:
    ~IFunctionCommand() = default;
};

// A function with a user interface, which the frame creates.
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

    void SetStatusSource(const IDTMStatus& status) { m_status = &status; } // Before any question.
    void SetOnlineMode(FunctionOnlineMode mode) { m_onlineMode = mode; }
    void SetOperationPhases(std::vector<FdtOperationPhase> phases) { m_phases = std::move(phases); } // None: all.
    void SetLabel(std::u16string_view key) { m_label = Text(key); } // Of a text, or the text itself.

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
    std::optional<Text> m_label;
};

// Disabled while its user interface is open.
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
    void Execute(std::u16string_view invokeId, IDTMNotification* notification) override; // Asks the frame to open it.

private:
    const Text m_progId;
    CUIManager& m_userInterfaces;
};
