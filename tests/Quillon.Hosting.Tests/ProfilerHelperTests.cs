using System.Diagnostics.Tracing;
using Quillon.Hosting.Performance;

namespace Quillon.Hosting.Tests;

public sealed class ProfilerHelperTests
{
    sealed class Profiler : EventListener
    {
        public readonly List<string> Heard = [];

        protected override void OnEventSourceCreated(EventSource source)
        {
            if (source.Name == "Quillon-Samples") EnableEvents(source, EventLevel.Verbose);
        }

        protected override void OnEventWritten(EventWrittenEventArgs e) =>
            Heard.Add($"{e.EventName} {e.Opcode} {string.Join(' ', e.Payload ?? (IEnumerable<object?>)[])}".TrimEnd());
    }

    [Fact]
    public void A_profiler_is_notified_when_a_named_section_starts_and_stops()
    {
        using Profiler profiler = new();
        using (new ProfilerHelper("offers")) profiler.Heard.Add("work");
        Assert.Equal(["SampleStart Start offers", "work", "SampleStop Stop"], profiler.Heard);
    }
}
