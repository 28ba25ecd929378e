namespace Quillon.Hosting.Performance;

/// <summary>Reports what a recorder measured. It runs on pool threads.</summary>
public interface IWriter
{
    Task WriteAsync(List<IRecorderEvent> recorderEvents, Action? onComplete, Dictionary<string, string>? gameData);
}

/// <summary>Shows what a recorder holds.</summary>
public interface IViewer
{
    void View(IRecorder recorder);
}
