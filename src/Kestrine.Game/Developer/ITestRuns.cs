using System.Collections;

namespace Kestrine.Game.Developer;

/// <summary>Scripted tests that can be started by hand.</summary>
public interface ITestRuns
{
    bool IsActive { get; }
    /// <summary>When the tests were created.</summary>
    DateTime CreationTime { get; }
    /// <summary>Names of all tests that were found.</summary>
    IReadOnlyList<string> Names { get; }
    /// <summary>Loads the list of tests again, from the same place as a test run does.</summary>
    IEnumerator Refresh();
    void Start(string name);
}
