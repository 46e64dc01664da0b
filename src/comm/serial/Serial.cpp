/*
 * Drives a Linux serial port through termios2, ioctl() and poll(), behind an interface with
 * Win32-style error codes, events and timeouts. Open() must succeed first: it locks and prepares
 * the descriptor that the other methods use, and without it they report ERROR_INVALID_HANDLE or,
 * in IsConnected(), false. Changes to the line settings go through ChangeSettings(), which checks
 * the result. Read() and Write() share the loop in TransferBytes(), which combines the caller's
 * timeout with the limits stored by SetTimeouts(). Results are also recorded with SetLastError(),
 * so a later call on the same object replaces an earlier error.
 */
#include "comm/serial/Serial.h"

#include "platform/Numbers.h"
#include "platform/Result.h"

#include <algorithm>
#include <cerrno>
#include <cstdlib>
#include <cstring>
#include <exception>
#include <iterator>
#include <thread>
#include <utility>

#include <asm/termbits.h>
#include <fcntl.h>
#include <linux/serial.h>
#include <poll.h>
#include <sys/file.h>
#include <sys/ioctl.h>
#include <unistd.h>

namespace {

using namespace std::chrono;

constexpr std::uint32_t c_invalidArgument = static_cast<std::uint32_t>(E_INVALIDARG);

// c_parityLetters and c_parities have the same order: none, odd, even, mark, space.
constexpr std::u16string_view c_parityLetters = u"noems";
// Parity is encoded in all three flags together, so Configure() clears them as a group and
// GetParity() compares them as a group.
constexpr tcflag_t c_parityMask = PARENB | PARODD | CMSPAR;
// CMSPAR makes the parity bit constant: 1 with PARODD (mark), 0 without it (space).
constexpr tcflag_t c_parities[] = {0, PARENB | PARODD, PARENB, PARENB | CMSPAR | PARODD, PARENB | CMSPAR};
// The index is the number of data bits minus 5, so 8 data bits are at index 3.
constexpr tcflag_t c_dataBits[] = {CS5, CS6, CS7, CS8};

// Events that poll() does not report. WaitForEvent() detects them with the kernel's event counters.
constexpr std::pair<std::uint32_t, int serial_icounter_struct::*> c_countedEvents[] = {
    {CSerial::EV_CTS, &serial_icounter_struct::cts},        {CSerial::EV_DSR, &serial_icounter_struct::dsr},
    {CSerial::EV_RLSD, &serial_icounter_struct::dcd},       {CSerial::EV_RING, &serial_icounter_struct::rng},
    {CSerial::EV_BREAK, &serial_icounter_struct::brk},      {CSerial::EV_ERR, &serial_icounter_struct::frame},
    {CSerial::EV_ERR, &serial_icounter_struct::overrun},    {CSerial::EV_ERR, &serial_icounter_struct::parity},
    {CSerial::EV_ERR, &serial_icounter_struct::buf_overrun}};
constexpr int c_pollInterval = 10; // How often to check the event counters or the output queue, in ms.

// How often Read() checks whether another thread has called SetSilenceTimeout(), in ms.
constexpr int c_maximumSleep = 100;

// Use this value only in comparisons and in std::min(). Adding a duration to it would overflow.
constexpr steady_clock::time_point c_never = steady_clock::time_point::max();

steady_clock::time_point GetTimeAfter(std::uint64_t length) { return steady_clock::now() + milliseconds(length); }

// A timeout of 0 gives a deadline of now. Callers still make one attempt, because they check the
// time only after trying.
steady_clock::time_point GetDeadline(std::uint32_t timeout)
{
    return timeout == CSerial::c_noTimeout ? c_never : GetTimeAfter(timeout);
}

// Waits until the port is ready, but no longer than c_maximumSleep, so call this function in a loop. Returns false once
// `end` has passed.
bool WaitUntilReady(int handle, short direction, steady_clock::time_point end)
{
    // Round up: with 0.3 ms left, rounding down would give 0 and report the end too early.
    const auto left = ceil<milliseconds>(end - steady_clock::now()).count();
    if (left <= 0) return false;
    pollfd port{handle, direction, 0};
    // The result of poll() is ignored. The caller repeats its operation after each wait, and that
    // shows whether the port is ready, still busy or broken.
    poll(&port, 1, static_cast<int>(std::min<std::int64_t>(left, c_maximumSleep)));
    return true;
}

} // namespace

std::uint32_t CSerial::Open(const std::filesystem::path& device, std::uint32_t inputQueue, std::uint32_t outputQueue,
                            bool overlapped)
{
    if (m_handle) return SetLastError(ERROR_ALREADY_INITIALIZED);
    // Queue sizes cannot be chosen here, so only 0 is accepted.
    if (inputQueue != 0 || outputQueue != 0) return SetLastError(ERROR_INVALID_FUNCTION);

    // O_NONBLOCK keeps open() from waiting for a carrier, and makes read() and write() fail with
    // EAGAIN instead of blocking; TransferBytes() relies on that to enforce its time limits.
    // O_CLOEXEC keeps child processes from inheriting the descriptor, and the lock with it.
    m_handle = Descriptor(open(device.c_str(), O_RDWR | O_NOCTTY | O_NONBLOCK | O_CLOEXEC));
    if (!m_handle) return SetLastError(static_cast<std::uint32_t>(errno));
    // This flag only decides whether CheckWaitArguments() accepts a timeout. Overlapped objects
    // are rejected in either case.
    m_acceptsTimeouts = overlapped;

    // Lock the port, so that terminal programs do not use it at the same time.
    std::uint32_t error = flock(m_handle.Get(), LOCK_EX | LOCK_NB) == 0 ? 0 : static_cast<std::uint32_t>(errno);
    // Change the settings only after getting the lock, so that a port locked by another program is
    // left as it is.
    if (error == 0) {
        error = ChangeSettings([](termios2& settings) {
            settings.c_iflag = IGNBRK; // Ignore breaks, but keep corrupted bytes: the HART checksum detects them.
            settings.c_oflag = 0;
            settings.c_lflag = 0;
            settings.c_cflag |= CREAD | CLOCAL;
            // With VMIN = 0, read() would return 0 when no data is waiting, and TransferBytes()
            // would take that for an unplugged device. With VMIN = 1 it fails with EAGAIN instead.
            settings.c_cc[VMIN] = 1;
            settings.c_cc[VTIME] = 0;
        });
    }
    if (error != 0) {
        Close();
        // Close() sets the last error to 0, so record the real error after it.
        return SetLastError(error);
    }
    // Start with default limits, even if this object was open before. Until SetTimeouts() is
    // called, reads return at once with the bytes that have already arrived.
    m_writeTimeouts = {};
    SetEventMask(EV_RXCHAR | EV_BREAK | EV_ERR);
    return ConfigureReadTimeouts(0);
}

std::uint32_t CSerial::Close()
{
    m_handle = Descriptor();
    return SetLastError(0);
}

// `parity` is an index into c_parities. `stopBits` is a code: 0 means one stop bit, 2 means two.
// GetParity() and GetStopBits() return the same codes.
std::uint32_t CSerial::Configure(std::uint32_t baudRate, std::uint8_t dataBits, std::uint8_t parity,
                                 std::uint8_t stopBits)
{
    if (!m_handle) return SetLastError(ERROR_INVALID_HANDLE);
    // The range checks also protect the array lookups below.
    const bool valid = baudRate != 0 && dataBits >= 5 && dataBits <= 8 && parity < std::size(c_parities) &&
                       (stopBits == 0 || stopBits == 2);
    if (!valid) return SetLastError(c_invalidArgument);

    return ChangeSettings([&](termios2& settings) {
        // Clearing the input rate bits (CBAUD << IBSHIFT) makes the input rate follow the output
        // rate.
        settings.c_cflag &= ~(CBAUD | CBAUD << IBSHIFT | CSIZE | CSTOPB | c_parityMask);
        // BOTHER takes the rate as a plain number from c_ospeed, so it need not be one of the
        // predefined B constants.
        settings.c_cflag |= BOTHER | c_dataBits[dataBits - 5] | c_parities[parity] | (stopBits == 2 ? CSTOPB : 0);
        settings.c_ispeed = settings.c_ospeed = baudRate;
    });
}

// For example, "1200", "O", "8", "1" becomes Configure(1200, 8, 1, 0), because "o" is at index 1
// of c_parityLetters.
std::uint32_t CSerial::ConfigureFromString(std::u16string_view baudRate, std::u16string_view parity,
                                           std::u16string_view dataBits, std::u16string_view stopBits)
try {
    if (!m_handle) return SetLastError(ERROR_INVALID_HANDLE);
    // Check the length first: find() would also accept an empty string or "no", both at index 0,
    // as no parity.
    const std::size_t parityNumber = parity.size() == 1 ? c_parityLetters.find(ToLower(parity)) : parity.npos;
    if (parityNumber == parity.npos || (stopBits != u"1" && stopBits != u"2")) return SetLastError(c_invalidArgument);
    return Configure(ParseNumber<std::uint32_t>(baudRate), ParseNumber<std::uint8_t>(dataBits),
                     static_cast<std::uint8_t>(parityNumber), stopBits == u"2" ? 2 : 0);
} catch (const std::exception&) { // `baudRate` or `dataBits` is not a number.
    return SetLastError(c_invalidArgument);
}

// Mode 0 uses no flow control, 1 uses RTS/CTS, and 2 uses XON/XOFF.
std::uint32_t CSerial::ConfigureHandshaking(int mode)
{
    if (!m_handle) return SetLastError(ERROR_INVALID_HANDLE);
    if (mode < 0 || mode > 2) return SetLastError(c_invalidArgument);

    const std::uint32_t error = ChangeSettings([&](termios2& settings) {
        // Clear the flags of both methods first, so that a new mode replaces the previous one.
        settings.c_cflag &= ~CRTSCTS;
        settings.c_iflag &= ~(IXON | IXOFF);
        if (mode == 1) settings.c_cflag |= CRTSCTS;
        if (mode == 2) settings.c_iflag |= IXON | IXOFF;
    });
    if (error != 0) return error;

    int lines = TIOCM_DTR | TIOCM_RTS;
    // Mode 2 switches DTR and RTS off; the other modes switch them on.
    const std::uint32_t linesError = IoControl(mode == 2 ? TIOCMBIC : TIOCMBIS, &lines);
    // ENOTTY is not an error here: some ports, such as pseudo-terminals, have no modem control lines.
    return linesError == ENOTTY ? SetLastError(0) : linesError;
}

// Mode 0 makes reads return at once with whatever has arrived. Mode 1 sets no limits, so a read
// waits until the buffer is full or the caller's own timeout ends.
std::uint32_t CSerial::ConfigureReadTimeouts(int mode)
{
    if (!m_handle) return SetLastError(ERROR_INVALID_HANDLE);
    if (mode != 0 && mode != 1) return SetLastError(c_invalidArgument);
    m_readTimeouts = {mode == 0 ? c_noTimeout : 0, 0, 0};
    return SetLastError(0);
}

// All values are in ms. A transfer may take multiplier * length + constant in total, where a total
// of 0 means no limit. With a read multiplier and constant of 1000 each, reading 5 bytes may take
// 6000 ms. `readInterval` limits the gap after a received byte, and 0 turns that limit off.
std::uint32_t CSerial::SetTimeouts(std::uint32_t readInterval, std::uint32_t readMultiplier, std::uint32_t readConstant,
                                   std::uint32_t writeMultiplier, std::uint32_t writeConstant)
{
    if (!m_handle) return SetLastError(ERROR_INVALID_HANDLE);
    m_readTimeouts = {readInterval, readMultiplier, readConstant};
    m_writeTimeouts = {0, writeMultiplier, writeConstant};
    return SetLastError(0);
}

std::uint32_t CSerial::SetEventMask(std::uint32_t mask)
{
    constexpr std::uint32_t known = EV_RXCHAR | EV_CTS | EV_DSR | EV_RLSD | EV_BREAK | EV_ERR | EV_RING;
    if (!m_handle) return SetLastError(ERROR_INVALID_HANDLE);
    if (mask & ~known) return SetLastError(ERROR_INVALID_FUNCTION);
    m_eventMask = mask;
    return SetLastError(0);
}

std::uint32_t CSerial::SetEventCharacter(char, bool)
{
    return SetLastError(m_handle ? ERROR_INVALID_FUNCTION : ERROR_INVALID_HANDLE);
}

// Returns once at least one event in the mask has occurred, and leaves the events in m_lastEvents,
// which stays 0 after an error or a timeout. Data that is already waiting counts as an event, but
// the counted events must happen during the call.
std::uint32_t CSerial::WaitForEvent(Overlapped* overlapped, std::uint32_t timeout)
{
    m_lastEvents = 0;
    if (const std::uint32_t error = CheckWaitArguments(overlapped, timeout)) return SetLastError(error);

    serial_icounter_struct before{};
    serial_icounter_struct now{};
    // Some ports, such as pseudo-terminals, have no event counters. For them, only EV_RXCHAR can
    // be detected.
    const bool counts = ioctl(m_handle.Get(), TIOCGICOUNT, &before) == 0;
    const TimePoint end = GetDeadline(timeout);
    for (;;) {
        pollfd port{m_handle.Get(), static_cast<short>(m_eventMask & EV_RXCHAR ? POLLIN : 0), 0};
        poll(&port, 1, 0);
        // poll() reports these two conditions even though they are not requested.
        if (port.revents & (POLLHUP | POLLERR)) return SetLastError(EIO);
        if (port.revents & POLLIN) m_lastEvents |= EV_RXCHAR;
        if (counts && ioctl(m_handle.Get(), TIOCGICOUNT, &now) == 0) {
            for (const auto& [event, counter] : c_countedEvents) {
                if (now.*counter != before.*counter) m_lastEvents |= event & m_eventMask;
            }
        }
        if (m_lastEvents != 0) return SetLastError(0);
        // Wake up after c_pollInterval at the latest, because a change in a counter does not end
        // poll().
        if (!WaitUntilReady(m_handle.Get(), port.events, std::min(end, GetTimeAfter(c_pollInterval))))
            return SetLastError(ERROR_TIMEOUT);
    }
}

std::int32_t CSerial::GetBaudRate()
{
    return GetSetting([](const termios2& settings) { return static_cast<std::int32_t>(settings.c_ospeed); });
}

std::int32_t CSerial::GetDataBits()
{
    return GetSetting([](const termios2& settings) {
        const auto size = std::ranges::find(c_dataBits, settings.c_cflag & CSIZE);
        return static_cast<std::int32_t>(size - std::begin(c_dataBits)) + 5;
    });
}

std::int32_t CSerial::GetParity()
{
    return GetSetting([](const termios2& settings) {
        // Without PARENB there is no parity, even if PARODD or CMSPAR is still set. Such a
        // combination is not in c_parities.
        if (!(settings.c_cflag & PARENB)) return 0;
        const auto parity = std::ranges::find(c_parities, settings.c_cflag & c_parityMask);
        return static_cast<std::int32_t>(parity - std::begin(c_parities));
    });
}

std::int32_t CSerial::GetStopBits()
{
    return GetSetting([](const termios2& settings) { return settings.c_cflag & CSTOPB ? 2 : 0; });
}

std::int32_t CSerial::GetHandshaking()
{
    return GetSetting([](const termios2& settings) {
        if (settings.c_cflag & CRTSCTS) return 1;
        // XON/XOFF counts as enabled only if it is on in both directions.
        return (settings.c_iflag & IXON) && (settings.c_iflag & IXOFF) ? 2 : 0;
    });
}

std::uint32_t CSerial::GetEventMask()
{
    SetLastError(m_handle ? 0 : ERROR_INVALID_HANDLE);
    return m_handle ? m_eventMask : 0;
}

char CSerial::GetEventCharacter()
{
    SetLastError(m_handle ? ERROR_INVALID_FUNCTION : ERROR_INVALID_HANDLE);
    return 0;
}

// Returns after the bytes have left the port, not just after the kernel has accepted them. If a
// limit from SetTimeouts() ends the transfer early, the result is 0 and `count` is less than
// `length`, so callers must check both.
std::uint32_t CSerial::Write(const void* data, std::uint32_t length, std::uint32_t* count, Overlapped* overlapped,
                             std::uint32_t timeout)
{
    std::uint32_t local = 0;
    std::uint32_t& written = count ? *count : local;
    written = 0;
    if (const std::uint32_t error = CheckWaitArguments(overlapped, timeout)) return SetLastError(error);

    const TimePoint deadline = GetDeadline(timeout);
    const std::uint32_t error = TransferBytes(POLLOUT, length, written, deadline, [&](std::uint32_t done) {
        return write(m_handle.Get(), static_cast<const std::uint8_t*>(data) + done, length - done);
    });
    return error == 0 && written == length ? WaitUntilSent(deadline) : error;
}

// Waits until all bytes have been sent. Returns ERROR_TIMEOUT if sending takes too long.
std::uint32_t CSerial::WaitUntilSent(TimePoint deadline)
{
    constexpr std::int64_t bitsPerByte = 12; // At most: 1 start bit, 8 data bits, 1 parity bit and 2 stop bits.
    int left = 0;
    if (const std::uint32_t error = IoControl(TIOCOUTQ, &left)) return error;
    // The time in ms to send the queued bytes. For 40 bytes at 1200 baud it is 1000 * 12 * 40 /
    // 1200 = 400, so the limit below is 1000 + 2 * 400 = 1800 ms. std::max() avoids a division by
    // 0 and covers the -1 that GetBaudRate() returns on failure.
    const std::int64_t lineTime = 1000 * bitsPerByte * left / std::max(GetBaudRate(), 1);
    const TimePoint end = std::min(deadline, GetTimeAfter(static_cast<std::uint64_t>(1000 + 2 * lineTime)));
    while (left > 0) {
        if (steady_clock::now() >= end) {
            // The device or the adapter may never accept the remaining bytes, so discard them.
            IoControl(TCFLSH, reinterpret_cast<void*>(TCOFLUSH));
            // Set the error after the flush, because IoControl() overwrites the last error.
            return SetLastError(ERROR_TIMEOUT);
        }
        std::this_thread::sleep_for(milliseconds(c_pollInterval));
        if (const std::uint32_t error = IoControl(TIOCOUTQ, &left)) return error;
    }
    // A nonzero argument makes TCSBRK wait without sending a break. It takes no timeout, so the
    // loop above lets the queue drain first.
    return IoControl(TCSBRK, reinterpret_cast<void*>(1)); // Waits until the hardware buffer is empty.
}

std::uint32_t CSerial::WriteText(const char* text, std::uint32_t* count, Overlapped* overlapped, std::uint32_t timeout)
{
    return Write(text, static_cast<std::uint32_t>(std::strlen(text)), count, overlapped, timeout);
}

// As with Write(), a result of 0 can come with fewer bytes than requested, so callers must check
// `count`.
std::uint32_t CSerial::Read(void* buffer, std::uint32_t length, std::uint32_t* count, Overlapped* overlapped,
                            std::uint32_t timeout)
{
    std::uint32_t local = 0;
    std::uint32_t& received = count ? *count : local;
    received = 0;
    if (const std::uint32_t error = CheckWaitArguments(overlapped, timeout)) return SetLastError(error);

    return TransferBytes(POLLIN, length, received, GetDeadline(timeout), [&](std::uint32_t done) {
        return read(m_handle.Get(), static_cast<std::uint8_t*>(buffer) + done, length - done);
    });
}

// Discards both unread input and unsent output. CPortWrapper calls this before each request, so
// that late bytes from an earlier exchange are not taken for the response.
std::uint32_t CSerial::Purge() { return IoControl(TCFLSH, reinterpret_cast<void*>(TCIOFLUSH)); }

bool CSerial::IsConnected() const
{
    // With no events requested, poll() reports only errors and hang-ups, so 0 means that the
    // device is still there.
    pollfd port{m_handle.Get(), 0, 0};
    return m_handle && poll(&port, 1, 0) == 0;
}

std::uint32_t CSerial::IoControl(unsigned long request, void* argument)
{
    if (!m_handle) return SetLastError(ERROR_INVALID_HANDLE);
    int result = 0;
    do
        result = ioctl(m_handle.Get(), request, argument);
    while (result != 0 && errno == EINTR);
    return SetLastError(result == 0 ? 0 : static_cast<std::uint32_t>(errno));
}

// Applies `change` to the current settings, so flags that it does not touch keep their values. If
// the driver does not come close to the wanted baud rate, restores the old settings and returns
// EINVAL.
std::uint32_t CSerial::ChangeSettings(const std::function<void(termios2&)>& change)
{
    termios2 old{};
    if (const std::uint32_t error = IoControl(TCGETS2, &old)) return error;
    termios2 wanted = old;
    change(wanted);
    if (const std::uint32_t error = IoControl(TCSETS2, &wanted)) return error;

    // A driver may silently choose another baud rate, so read the settings back.
    termios2 actual{};
    if (const std::uint32_t error = IoControl(TCGETS2, &actual)) return error;
    // Use a signed 64-bit type, because an unsigned difference would wrap around when the actual
    // rate is lower.
    const std::int64_t difference = std::int64_t{actual.c_ospeed} - wanted.c_ospeed;
    // Allow a deviation of 2%. For 1200 baud the limit is 24, so 1180 is accepted and 1230 is not.
    if (std::abs(difference) <= wanted.c_ospeed / 50) return SetLastError(0);
    IoControl(TCSETS2, &old);
    return SetLastError(EINVAL);
}

// Returns -1 if the settings cannot be read; the last error then contains the reason.
std::int32_t CSerial::GetSetting(const std::function<std::int32_t(const termios2&)>& get)
{
    termios2 settings{};
    return IoControl(TCGETS2, &settings) == 0 ? get(settings) : -1;
}

// Does not record the error itself; the callers pass it to SetLastError().
std::uint32_t CSerial::CheckWaitArguments(const Overlapped* overlapped, std::uint32_t timeout) const
{
    if (!m_handle) return ERROR_INVALID_HANDLE;
    const bool allowed = !overlapped && (m_acceptsTimeouts || timeout == c_noTimeout);
    return allowed ? 0 : ERROR_INVALID_FUNCTION;
}

// Calls `transferMore` until `count` reaches `length` or a limit ends the wait. Reaching `end` or
// `nextByte` is a normal end: the result is 0 and `count` tells how much was transferred. Reaching
// the caller's deadline or the silence limit first gives ERROR_TIMEOUT.
std::uint32_t CSerial::TransferBytes(short direction, std::uint32_t length, std::uint32_t& count, TimePoint deadline,
                                     const std::function<std::ptrdiff_t(std::uint32_t)>& transferMore)
{
    const Timeouts& limits = direction == POLLIN ? m_readTimeouts : m_writeTimeouts;
    const std::uint64_t total = std::uint64_t{limits.multiplier} * length + limits.constant;
    const bool returnsImmediately = limits.interval == c_noTimeout && total == 0;

    const TimePoint end = total != 0 || returnsImmediately ? GetTimeAfter(total) : c_never;
    // Stays at c_never until a byte has been transferred, so the interval does not limit the wait
    // for the first byte.
    TimePoint nextByte = c_never;
    TimePoint lastByte = steady_clock::now();
    while (count < length) {
        const std::ptrdiff_t transferred = transferMore(count);
        if (transferred > 0) {
            count += static_cast<std::uint32_t>(transferred);
            lastByte = steady_clock::now();
            if (limits.interval != 0 && !returnsImmediately) nextByte = GetTimeAfter(limits.interval);
            continue;
        }
        // 0 bytes means that the device was unplugged. Trying again would cause an endless loop.
        if (transferred == 0) return SetLastError(EIO);
        if (errno == EINTR) continue;
        if (errno != EAGAIN) return SetLastError(static_cast<std::uint32_t>(errno));
        // Load this again on every pass, because StopWorker() can set it from another thread while
        // the worker is reading. It takes effect within about c_maximumSleep.
        const std::uint32_t silence = direction == POLLIN ? m_silenceTimeout.load() : c_noTimeout;
        const TimePoint failureTime =
            silence == c_noTimeout ? deadline : std::min(deadline, lastByte + milliseconds(silence));
        if (WaitUntilReady(m_handle.Get(), direction, std::min({failureTime, end, nextByte}))) continue;
        // For example, a 5-byte read with a total limit of 6000 ms and a silence limit of 2000 ms
        // returns ERROR_TIMEOUT if nothing arrives, because 2000 ms pass first. A read that
        // returns immediately reports 0 even without data.
        return SetLastError(!returnsImmediately && failureTime < std::min(end, nextByte) ? ERROR_TIMEOUT : 0);
    }
    return SetLastError(0);
}
