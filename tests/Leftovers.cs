using Quillon.Base.Logging;
using Vantor;
using Xunit;
using Xunit.v3;

[assembly: AssemblyFixture(typeof(Leftovers))]

/// <summary>
/// Shared by all tests that start an engine. Nobody disposes of a test whose constructor failed, or of what a class shares: its engine would
/// go on, and every test after it fail.
/// </summary>
sealed partial class Leftovers : INotifyTestCollectionLifecycle, INotifyTestLifecycle
{
    /// <summary>Whether an engine ran before: it belongs to all tests of a class, or of several.</summary>
    readonly Stack<bool> shared = [];

    /// <summary>Usually of one class, and before what its tests share is made.</summary>
    public void OnTestCollectionStarting(IXunitTestCollection collection) => Begin();
    public void OnTestCollectionFinished(IXunitTestCollection collection) => End();
    public void OnTestStarting(IXunitTest test) => Begin();
    public void OnTestFinished(IXunitTest test) => End();

    void Begin() => shared.Push(Engine.IsRunning);

    void End()
    {
        // Who failed before their engine began may have left the rest.
        if (shared.Pop() || !Engine.IsRunning && TestContext.Current.TestState?.Result != TestResult.Failed) return;
        Engine.Shutdown();
        Logger.Destroy();
        Assets.ContentFolder = null!;
        ForgetGame();
    }

    partial void ForgetGame();
}
