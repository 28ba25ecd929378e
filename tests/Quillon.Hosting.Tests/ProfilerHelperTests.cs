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
    public void Profilers_see_where_work_with_a_name_begins_and_ends()
    {
        using Profiler profiler = new();
        using (new ProfilerHelper("offers")) profiler.Heard.Add("work");
        Assert.Equal(["SampleStart Start offers", "work", "SampleStop Stop"], profiler.Heard);
    }
}
