using System.Runtime.CompilerServices;

/// <summary>Shared by all tests: ends the process when one of them hangs. The runner's own time limit only asks, and who hangs doesn't listen.</summary>
static class Patience
{
    static readonly TimeSpan Limit = TimeSpan.FromMinutes(15);

    [ModuleInitializer]
    internal static void Watch() => new Thread(static () =>
    {
        Thread.Sleep(Limit);
        Environment.FailFast($"{typeof(Patience).Assembly.GetName().Name} hasn't ended after {Limit.TotalMinutes} minutes: a test hangs.");
    }) { IsBackground = true }.Start();
}
