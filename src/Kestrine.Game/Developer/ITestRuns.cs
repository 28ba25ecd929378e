namespace Kestrine.Game.Developer;

/// <summary>Scripted tests that can be started by hand.</summary>
public interface ITestRuns
{
    bool IsActive { get; }
    /// <summary>When the list was made.</summary>
    DateTime CreationTime { get; }
    /// <summary>The names of those that there are, read anew.</summary>
    IReadOnlyList<string> List();
    void Start(string name);
}
