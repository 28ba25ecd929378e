using Quillon.Base.Logging;
using Vantor;
using Xunit;
using Xunit.v3;

[assembly: AssemblyFixture(typeof(EngineCleanup))]

/// <summary>
/// Shuts down engines that a test has left running. Shared by all tests that start one. A test or fixture whose constructor failed is never
/// disposed: its engine would go on, and every later test would fail.
/// </summary>
sealed partial class EngineCleanup : INotifyTestCollectionLifecycle, INotifyTestLifecycle
{
    /// <summary>
    /// For each running test, and for its collection: whether an engine was already running before. If so, several tests share that engine,
    /// and it isn't shut down.
    /// </summary>
    readonly Stack<bool> shared = [];

    /// <summary>A test collection usually contains one class. This is called before the class's shared fixture is created.</summary>
    public void OnTestCollectionStarting(IXunitTestCollection collection) => Begin();
    public void OnTestCollectionFinished(IXunitTestCollection collection) => End();
    public void OnTestStarting(IXunitTest test) => Begin();
    public void OnTestFinished(IXunitTest test) => End();

    void Begin() => shared.Push(Engine.IsRunning);

    void End()
    {
        // A failed test may have left the logger, the content folder and the game's state behind, even if its engine never started.
        if (shared.Pop() || !Engine.IsRunning && TestContext.Current.TestState?.Result != TestResult.Failed) return;
        Engine.Shutdown();
        Logger.Destroy();
        Assets.ContentFolder = null!;
        ForgetGame();
    }

    partial void ForgetGame();
}
