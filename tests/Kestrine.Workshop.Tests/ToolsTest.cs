using Kestrine.Screens.Tests;

namespace Kestrine.Workshop.Tests;

/// <summary>The shipped game at home, with its makers' tools.</summary>
public abstract class ToolsTest(DateTime? now = null) : MenusTest(now)
{
    static ToolsTest() => DeveloperRun.Begin(typeof(Bot).Assembly);
}
