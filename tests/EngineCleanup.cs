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
    /// Whether an engine was running before each test or collection: then it is shared by all tests of a class, or of several.
    /// </summary>
    readonly Stack<bool> shared = [];

    /// <summary>A collection usually contains one class. This is called before its shared fixture is created.</summary>
    public void OnTestCollectionStarting(IXunitTestCollection collection) => Begin();
    public void OnTestCollectionFinished(IXunitTestCollection collection) => End();
    public void OnTestStarting(IXunitTest test) => Begin();
    public void OnTestFinished(IXunitTest test) => End();

    void Begin() => shared.Push(Engine.IsRunning);

    void End()
    {
        // A test that failed before its engine had started may have left the rest.
        if (shared.Pop() || !Engine.IsRunning && TestContext.Current.TestState?.Result != TestResult.Failed) return;
        Engine.Shutdown();
        Logger.Destroy();
        Assets.ContentFolder = null!;
        ForgetGame();
    }

    partial void ForgetGame();
}
