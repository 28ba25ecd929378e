using Quillon.Base.Logging;
using Vantor;
using Xunit.v3;

[assembly: AssemblyFixture(typeof(Leftovers))]

/// <summary>
/// Shared by all tests that start an engine. Nobody disposes of a test whose constructor failed: its engine would go on, and every test after
/// it fail.
/// </summary>
sealed partial class Leftovers : INotifyTestLifecycle
{
    bool isShared;

    /// <summary>An engine that runs before a test's constructor belongs to the whole class.</summary>
    public void OnTestStarting(IXunitTest test) => isShared = Engine.IsRunning;

    public void OnTestFinished(IXunitTest test)
    {
        if (isShared || !Engine.IsRunning) return;
        Engine.Shutdown();
        Logger.Destroy();
        ForgetGame();
    }

    partial void ForgetGame();
}
