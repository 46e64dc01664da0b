// A test fixture for the installed multiplexer DTM. It loads the DTM's library and creates the DTM by its ProgID, as a
// real frame does.
#pragma once

#include "fdt/IChannelDictionary.h"
#include "fdt/IDtmChannel.h"
#include "fdt/IFdtChannelSubTopology.h"
#include "peers/communication/ParentChannel.h"
#include "peers/frame/Frame.h"
#include "peers/instrument/ChildDtm.h"
#include "platform/ClassRegistry.h"
#include "platform/Clock.h"
#include "platform/Event.h"
#include "platform/Files.h"
#include "platform/Library.h"
#include "platform/Settings.h"
#include "platform/Xml.h"
#include "tests/core/SentCommands.h"

#include <gtest/gtest.h>

#include <fstream>
#include <iterator>
#include <optional>
#include <regex>
#include <string>
#include <vector>

inline constexpr std::u16string_view c_hartDocumentStart =
    u"<FDT xmlns='x-schema:FDTHARTCommunicationSchema.xml' xmlns:fdt='x-schema:FDTDataTypesSchema.xml'>";

// Returns the text of the first element or attribute that `path` selects, or "(none)" if there is none.
inline Text ValueOf(std::u16string_view xml, std::u16string_view path)
{
    const XmlNode node = LoadXml(xml).document.SelectOne(path);
    return node ? node.InnerText() : u"(none)";
}

// Returns how often `call` occurs in a call log. `call` can be just a part of a line.
inline int Count(std::u16string_view calls, std::u16string_view call)
{
    int count = 0;
    for (std::size_t i = calls.find(call); i != Text::npos; i = calls.find(call, i + 1))
        ++count;
    return count;
}

// A frame with the multiplexer DTM "T1", which is connected to a simulated KX20 with one instrument.
class InstalledDtm : public testing::Test
{
protected:
    using ResponseTiming = ParentChannel::ResponseTiming;

    // Pass false to use the real clock, for example in tests of windows with timers.
    explicit InstalledDtm(bool hasTestClock = true)
    {
        if (!hasTestClock) clock.reset();
        InstallDtm();
        plant.AddInstrument(
            {.loop = 4, .identity = {.manufacturer = 0xDE, .type = 0x11, .id = {1, 2, 3}}, .tag = "TEST1234"});
        frame->AddDtm({.systemTag = u"T1", .dtm = ClassRegistry::Create(u"Tavrel.DTMCore"), .communication = parent});
    }
    ~InstalledDtm() override { parent->ReleaseDtmReferences(); }

    // Installs the DTM in the test's home folder and enables the most detailed log level.
    static void InstallDtm()
    {
        namespace fs = std::filesystem;
        const fs::path buildFolder = LIBRARY_FOLDER;
        const fs::path folder = Settings::HomeFolder() / "installed";
        fs::remove_all(folder);
        fs::create_directories(folder);
        std::vector<Text> libraries;
        for (const fs::directory_entry& each : fs::directory_iterator(buildFolder)) {
            const fs::path name = each.path().filename();
            if (each.is_directory())
                fs::copy(each.path(), folder / name, fs::copy_options::recursive);
            else
                fs::create_symlink(each.path(), folder / name);
            // Libraries whose names start with "lib" contain no classes to register.
            if (name.extension() == ".so" && !name.string().starts_with("lib"))
                libraries.push_back(Files::ToText(name));
        }

        const fs::path file = folder / "XML" / "DTMSettings.xml";
        const std::string settings = ReadFile(file);
        std::ofstream(file) << std::regex_replace(settings, std::regex("\"LOG_LEVEL_\\w+\""), "\"LOG_LEVEL_TRACE\"");
        for (const Text& library : libraries)
            if (Failed(RegisterLibrary(library, folder)))
                throw std::runtime_error(ToUtf8(library) + " cannot register");
    }

    // Waits until the DTM's library has no objects or threads left. Returns false on timeout.
    static bool WaitUntilUnloadable()
    {
        const auto canUnload = reinterpret_cast<HRESULT (*)()>(
            LoadFunction(Settings::HomeFolder() / "installed" / "Tavrel.so", "DllCanUnloadNow"));
        Event never(Event::Reset::Manual);
        for (int i = 0; i < 1000 && canUnload() != S_OK; ++i)
            WaitForObjectPumpingMessages(never, std::chrono::milliseconds(10));
        return canUnload() == S_OK;
    }

    static std::string ReadFile(const std::filesystem::path& file)
    {
        std::ifstream source(file);
        return {std::istreambuf_iterator<char>(source), {}};
    }
    static std::string ReadLog(const char* name = "Multiplexer.log")
    {
        return ReadFile(Settings::ApplicationDataFolder() / "Zorvik/DTMlogging" / name);
    }

    // Returns a channel of the DTM. "Channel_005" belongs to loop 4, because loops are numbered from 0.
    ComPtr<IFdtChannel> GetChannel(std::u16string_view id)
    {
        ComPtr<IChannelDictionary> channels;
        ThrowIfFailed(frame->GetEntry(u"T1").dtm.As<IDtmChannel>()->GetChannels(channels.Out()));
        ComPtr<IFdtChannel> channel;
        ThrowIfFailed(channels->GetItem(&Variant(id).Get(), channel.Out()));
        return channel;
    }

    // Adds a new child DTM to a channel, as if the user had added it in the frame application. Returns null if the DTM
    // rejects the child.
    ComPtr<ChildDtm> AddChild(std::u16string_view name, std::u16string_view channelId)
    {
        const ComPtr<ChildDtm> child = MakeObject<ChildDtm>(frame->Log(), name);
        child->address = u"3"; // The DTM must change this polling address to 0.
        frame->AddDtm({.systemTag = Text(name), .dtm = child->Identity(), .channelPath = u"T1/" + Text(channelId)});
        const ComPtr<IFdtChannel> channel = GetChannel(channelId);
        const auto topology = channel.As<IFdtChannelSubTopology>();
        VARIANT_BOOL isAllowed = VARIANT_FALSE;
        topology->ValidateAddChild(Bstr(name).Get(), &isAllowed);
        if (isAllowed != VARIANT_TRUE) return nullptr;
        topology->OnAddChild(Bstr(name).Get());
        child->SetChannel(channel.As<IFdtCommunication>());
        return child;
    }

    // Connects the DTM to its parent and waits for the DTM's first command. `when` says when the parent responds.
    void GoOnline(ResponseTiming when = ResponseTiming::AfterReturn)
    {
        parent->SetResponseTiming(when);
        ExpectedCall request(*frame->Log(), u"parent.TransactionRequest");
        frame->AdvanceDtm(u"T1", DtmStage::CommunicationSet);
        request.Wait();
    }

    // Adds a new child DTM to a channel and connects it to the instrument on that channel.
    ComPtr<ChildDtm> ConnectChild(std::u16string_view name, std::u16string_view channelId)
    {
        const ComPtr<ChildDtm> child = AddChild(name, channelId);
        EXPECT_TRUE(child->Connect(u"c1"));
        frame->WaitForCall(Text(name) + u".OnConnectResponse2(c1");
        EXPECT_FALSE(child->ConnectionReference().empty());
        return child;
    }

    // Returns the numbers of the commands sent to `target` since the last call. Discards all other commands.
    std::vector<std::uint8_t> TakeCommandNumbers(int target)
    {
        std::vector<std::uint8_t> commands;
        for (const Multiplexer::ExchangeRecord& each : plant.TakeExchanges())
            if (each.target == target) commands.push_back(each.command);
        return commands;
    }

    // Returns the commands sent to the multiplexer itself since the last call. Discards commands sent to instruments.
    SentCommandList TakeMultiplexerCommands()
    {
        SentCommandList sent = TakeSentCommands(plant);
        std::erase_if(sent, [](const SentCommand& each) { return each.target != Multiplexer::c_self; });
        return sent;
    }

    // Calls `method` on the DTM and returns the string that the method writes to its last parameter.
    template <typename Interface, typename... Parameters>
    Text GetText(HRESULT (Interface::*method)(Parameters...), auto... arguments)
    {
        Bstr answer;
        EXPECT_EQ((frame->GetEntry(u"T1").dtm.As<Interface>().Get()->*method)(arguments..., answer.Out()), S_OK);
        return Text(answer);
    }

    std::optional<TestClock> clock{std::in_place}; // Makes Clock::Sleep() return immediately.
    // The simulated multiplexer. Must outlive the frame, because the DTM may still send commands while the frame is
    // being destroyed.
    Multiplexer plant;
    const FrameScope frame{FrameVersion::Fdt121};
    const ComPtr<ParentChannel> parent =
        MakeObject<ParentChannel>(frame->Log(), [this](auto&&... request) { return plant.Exchange(request...); });
};
