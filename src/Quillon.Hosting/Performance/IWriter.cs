namespace Quillon.Hosting.Performance;

/// <summary>Reports a recorder's measurements. It is called on pool threads.</summary>
public interface IWriter
{
    Task WriteAsync(List<IRecorderEvent> recorderEvents, Action? onComplete, Dictionary<string, string>? gameData);
}

/// <summary>Shows a recorder's measurements.</summary>
public interface IViewer
{
    void View(IRecorder recorder);
}
