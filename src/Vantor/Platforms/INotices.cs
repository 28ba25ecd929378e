namespace Vantor.Platforms;

/// <summary>Short messages that the system shows outside the game's window.</summary>
public interface INotices
{
    /// <summary>Returns whether notices are allowed. Some systems ask the player at the first call.</summary>
    bool AskPermission();
    /// <summary>Shows a notice, and returns its number; 0 if it can't be shown.</summary>
    uint Show(string title, string text);
    void Remove(uint notice);
    /// <summary>The number of the notice that the player clicked last, which brought the window forward; 0 if there is none.</summary>
    uint LastClicked { get; }
}
