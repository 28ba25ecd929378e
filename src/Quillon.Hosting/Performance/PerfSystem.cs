namespace Quillon.Hosting.Performance;

/// <summary>A recorder, with the writers and viewers for its measurements.</summary>
public sealed class PerfSystem(IRecorder recorder, IEnumerable<IWriter> writers, IEnumerable<IViewer>? viewers = null)
{
    public IRecorder Recorder { get; } = recorder;
    public List<IWriter> Writers { get; } = [.. writers];
    public List<IViewer> Viewers { get; } = [.. viewers ?? []];
}
