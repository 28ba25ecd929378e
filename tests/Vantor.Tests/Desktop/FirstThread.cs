namespace Vantor.Tests.Desktop;

/// <summary>Tests run on other threads, and macOS ends a program that opens a window on one of those.</summary>
static class FirstThread
{
    public static bool IsNeeded => OperatingSystem.IsMacOS();
    public static void SkipWhereNeeded() => Assert.SkipWhen(IsNeeded, "macOS opens windows on a program's first thread only.");
}
