using System.Collections;

namespace Kestrine.Game.Developer;

/// <summary>Scripted tests that can be started by hand.</summary>
public interface ITestRuns
{
    bool IsActive { get; }
    /// <summary>When the tests were made.</summary>
    DateTime CreationTime { get; }
    /// <summary>Names of all tests that were found.</summary>
    IReadOnlyList<string> Names { get; }
    /// <summary>Reloads the list of tests from where a run would load them.</summary>
    IEnumerator Refresh();
    void Start(string name);
}
