using Vantor.Platforms;

namespace Vantor.Tests.Core;

/// <summary>Runs each test in a new headless engine whose frames last 1/60 s. A test fails if an error was logged.</summary>
public abstract class EngineTest : IDisposable
{
    protected readonly HeadlessPlatform Platform = new();
    protected readonly List<EngineLogEntry> Logged = [];

    protected EngineTest()
    {
        Engine.Start(Platform);
        Time.Step = 1 / 60.0;
        EngineLog.Written += e =>
        {
            lock (Logged) Logged.Add(e);
        };
    }

    protected static void Frames(int count = 1)
    {
        for (var i = 0; i < count; i++) Engine.Frame();
    }

    protected static void FramesUntil(Func<bool> condition) => Eventually.Await(condition, Engine.Frame);

    /// <summary>Returns the logged errors, which the test expects, and removes them from the log.</summary>
    protected List<EngineLogEntry> TakeErrors()
    {
        lock (Logged)
        {
            var errors = Logged.FindAll(e => e.Kind is not (LogKind.Info or LogKind.Warning));
            Logged.RemoveAll(errors.Contains);
            return errors;
        }
    }

    public virtual void Dispose()
    {
        Engine.Shutdown();
        Platform.Dispose();
        GC.SuppressFinalize(this);
        Assert.Empty(TakeErrors());
    }
}
