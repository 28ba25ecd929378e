using System.Reflection;
using System.Runtime.CompilerServices;
using Xunit.v3;

[assembly: HangTimeout]

/// <summary>
/// Ends the process when a test hangs, and names that test. The runner's own time limit only requests cancellation, which a hanging test
/// ignores. Shared by all tests.
/// </summary>
[AttributeUsage(AttributeTargets.Assembly)]
sealed class HangTimeoutAttribute : BeforeAfterTestAttribute
{
    static readonly TimeSpan Limit = TimeSpan.FromMinutes(5);
    static readonly Timer Watch = new(static _ => Environment.FailFast(
        $"{typeof(HangTimeoutAttribute).Assembly.GetName().Name} hangs: for {Limit.TotalMinutes} minutes no other test has begun since {latest}."));
    static volatile string latest = "its start";

    [ModuleInitializer]
    internal static void Begin() => Watch.Change(Limit, Timeout.InfiniteTimeSpan);

    public override void Before(MethodInfo methodUnderTest, IXunitTest test)
    {
        latest = test.TestDisplayName;
        Begin();
    }
}
