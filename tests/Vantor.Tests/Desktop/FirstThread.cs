namespace Vantor.Tests.Desktop;

/// <summary>
/// Skips tests that open a window on systems where only the process's first thread may do that, such as macOS. Tests run on other threads.
/// </summary>
static class FirstThread
{
    public static bool IsNeeded => OperatingSystem.IsMacOS();
    public static void SkipWhereNeeded() => Assert.SkipWhen(IsNeeded, "macOS opens windows on a program's first thread only.");
}
