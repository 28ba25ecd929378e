using System.Diagnostics.Tracing;

namespace Quillon.Hosting.Performance;

/// <summary>
/// Marks a named section of code for profilers: all that runs until this object is disposed. Costs nothing while no profiler is attached.
/// </summary>
public readonly struct ProfilerHelper : IDisposable
{
    public ProfilerHelper(string name) => ProfilerEvents.Source.SampleStart(name);

    public void Dispose() => ProfilerEvents.Source.SampleStop();
}

/// <summary>Reports samples to .NET's own tools, which show a start and its stop as one section.</summary>
[EventSource(Name = "Quillon-Samples")]
sealed class ProfilerEvents : EventSource
{
    public static readonly ProfilerEvents Source = new();

    [Event(1)]
    public void SampleStart(string name)
    {
        if (IsEnabled()) WriteEvent(1, name);
    }

    [Event(2)]
    public void SampleStop()
    {
        if (IsEnabled()) WriteEvent(2);
    }
}
