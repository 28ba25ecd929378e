using System.Collections;

namespace Kestrine.Game.Developer;

/// <summary>Scripted tests that can be started by hand.</summary>
public interface ITestRuns
{
    bool IsActive { get; }
    /// <summary>When the tests were made.</summary>
    DateTime CreationTime { get; }
    /// <summary>Of those that there are.</summary>
    IReadOnlyList<string> Names { get; }
    /// <summary>Reads them anew, where a run would find them.</summary>
    IEnumerator Refresh();
    void Start(string name);
}
