// Compares the speed of our XML classes with libxml2. The counter "ratio" is our time divided by libxml2's time.
#include "platform/Xml.h"

#include <benchmark/benchmark.h>
#include <libxml/parser.h>
#include <libxml/xpathInternals.h>

#include <chrono>
#include <string>

namespace {
// Returns a document of slightly more than 100,000 bytes, because the size is checked before each
// channel is added. The ids count up from 0, so each one is unique.
std::string Document()
{
    std::string xml = "<FDT xmlns='x-schema:DTMParameterSchema.xml' xmlns:fdt='x-schema:FDTDataTypesSchema.xml'>";
    for (int i = 0; xml.size() < 100'000; ++i) {
        const std::string id = std::to_string(i);
        xml += "<Channel id='" + id + "' fdt:tag='Tag &amp; " + id +
               "' readAccess='1'>\n"
               "  <fdt:ChannelReference idref='{E4F31A10-45BF-11D4-BBB3-0060080993FF}'/>\n"
               "  <Label>Loop " +
               id + "</Label>\n</Channel>";
    }
    return xml + "</FDT>";
}

// Runs both functions in every iteration, so that changes in the machine's speed affect both
// totals alike. If ours takes 30 ms in total and theirs 20 ms, the ratio is 1.5.
template <typename Ours, typename Theirs>
void Compare(benchmark::State& state, Ours ours, Theirs theirs)
{
    using Clock = std::chrono::steady_clock;
    Clock::duration oursTotal{};
    Clock::duration theirsTotal{};
    for (auto _ : state) {
        const auto start = Clock::now();
        ours();
        const auto middle = Clock::now();
        theirs();
        oursTotal += middle - start;
        theirsTotal += Clock::now() - middle;
    }
    state.counters["ratio"] = static_cast<double>(oursTotal.count()) / static_cast<double>(theirsTotal.count());
}

// The caller must free the result with xmlFreeDoc().
xmlDoc* LoadTheirs(const std::string& xml)
{
    return xmlReadMemory(xml.data(), static_cast<int>(xml.size()), nullptr, nullptr, 0);
}

void LoadDocument(benchmark::State& state)
{
    const std::string xml = Document();
    // Convert the text before the loop, so that the conversion does not count as loading time.
    const Text text = FromUtf8(xml);
    // Both functions also destroy the document that they load, so both times include the cleanup.
    Compare(
        state, [&] { benchmark::DoNotOptimize(LoadXml(text)); }, [&] { xmlFreeDoc(LoadTheirs(xml)); });
}
BENCHMARK(LoadDocument)->Unit(benchmark::kMicrosecond);

// Selects the last channel, so that neither our XML classes nor libxml2 can stop searching early.
void SelectByAttribute(benchmark::State& state)
{
    const std::string xml = Document();
    const XmlDocument ours = LoadXml(FromUtf8(xml)).document;
    const std::string last = ToUtf8(ours.Select(u"//Channel/@id").back().InnerText());
    const Text ourPath = FromUtf8("//Channel[@id='" + last + "']");
    if (ours.Select(ourPath).size() != 1) state.SkipWithError("not found in our tree");

    xmlDoc* theirs = LoadTheirs(xml);
    xmlXPathContext* context = xmlXPathNewContext(theirs);
    // In XPath 1.0, a name without a prefix means "no namespace". libxml2 therefore needs a prefix
    // for the document's default namespace, while our path does without one.
    xmlXPathRegisterNs(context, BAD_CAST "p", BAD_CAST "x-schema:DTMParameterSchema.xml");
    const std::string theirPath = "//p:Channel[@id='" + last + "']";
    const auto selectTheirs = [&] {
        xmlXPathObject* found = xmlXPathEvalExpression(BAD_CAST theirPath.c_str(), context);
        // Checking the count in every iteration costs next to nothing compared with the search.
        if (found->nodesetval->nodeNr != 1) state.SkipWithError("not found in libxml2's tree");
        xmlXPathFreeObject(found);
    };
    Compare(
        state, [&] { benchmark::DoNotOptimize(ours.Select(ourPath)); }, selectTheirs);
    // The context refers to the document, so free the context first.
    xmlXPathFreeContext(context);
    xmlFreeDoc(theirs);
}
BENCHMARK(SelectByAttribute)->Unit(benchmark::kMicrosecond);
} // namespace
