// What uploads and downloads have in common: the way from the first progress report to the last entry in the audit
// trail. `Service` is the interface that they offer.
#pragma once

#include "DeviceModel/dataset/IDownloadService.h"
#include "DeviceModel/dataset/IUploadService.h"
#include "DeviceModel/dataset/UpDownLoadEnvironment.h"

#include <atomic>
#include <functional>
#include <mutex>
#include <vector>

struct TransferTexts
{
    std::u16string_view progressKey;
    std::u16string_view started; // For the audit trail, like the next three.
    std::u16string_view finished;
    std::u16string_view aborted;
    std::u16string_view failed;
};

template <typename Service>
class CTransferBase : public Service
{
public:
    void AddParameter(std::uint32_t parameter) override { m_list.push_back(parameter); }
    void Cancel(const Text& invokeId) override;
    void ForgetCancel() override { m_isCancelled = false; }
    void SetInvokeId(const Text& invokeId) override;
    Text GetInvokeId() const override;

protected:
    CTransferBase(const CUpDownLoadEnvironment& environment, const TransferTexts& texts)
        : m_environment(environment),
          m_texts(texts)
    {
    }

    bool Perform(bool& aborted);
    void ReportProgress(std::int32_t percent) const; // 100 puts the frame's display away.

    // Does the work for 0, 1 and so on, with a progress report after each, until there is a cancel request.
    using Percent = std::int32_t (*)(double done, double total);
    static std::int32_t TruncatedPercent(double done, double total)
    {
        return static_cast<std::int32_t>(done / total * 100);
    }
    void ForEach(std::size_t count, std::size_t total, Percent percent, const std::function<void(std::size_t)>& work);

    // Logs a failure of the work, and lets it pass.
    void Attempt(const std::function<void()>& work, const std::function<Text()>& describe) const;

    const CUpDownLoadEnvironment m_environment;
    std::vector<std::uint32_t> m_list;

private:
    virtual void OnBeforeTransfer() {}     // The offline store is active, as long as parameters are transferred.
    virtual void TransferParameters() = 0; // Throws to end the transfer.
    virtual void OnStopped() {}            // It was cancelled or has failed.
    virtual void RequestSave(bool aborted) = 0;

    bool Transfer(bool& aborted);
    bool TransferAll(bool& aborted);

    const TransferTexts m_texts;
    std::atomic<bool> m_isCancelled = false;

    mutable std::mutex m_mutex; // Guards the id.
    Text m_invokeId;
};
