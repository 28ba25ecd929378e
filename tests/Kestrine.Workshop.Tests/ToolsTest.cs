using Kestrine.Screens.Tests;

namespace Kestrine.Workshop.Tests;

/// <summary>Opens the shipped game on its home screen, with the developers' tools.</summary>
public abstract class ToolsTest(DateTime? now = null) : MenusTest(now)
{
    static ToolsTest() => DeveloperRun.Begin(typeof(Bot).Assembly);
}
