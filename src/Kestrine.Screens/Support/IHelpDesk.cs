namespace Kestrine.Screens.Support;

public enum HelpDeskStatus { NotInitialised, InProgress, Initialised, Failed }

/// <summary>A player's request to the help desk, and the number of its new answers.</summary>
public readonly record struct HelpDeskRequest(string id, int newComments);

/// <summary>
/// A component of an outside help desk's library, which has screens of its own. The configuration names its template; the game as it ships
/// has none, and its players write a mail or keep a report.
/// </summary>
public interface IHelpDesk
{
    /// <summary>Raised when the help desk's own screens cover the game.</summary>
    event Action? Opened;
    event Action? Left;
    HelpDeskStatus Status { get; }
    string CurrentLocale { get; }

    /// <summary>Sets the language by the library's own number. <see cref="CurrentLocale"/> changes with it.</summary>
    void SetLocale(int language);
    /// <summary>Sets the token that identifies the player. Without it, their requests can't be found.</summary>
    void SetPlayer(string token);
    void SetHelpCentreLocale(string locale);
    /// <summary>Calls back with the requests that have unread answers, or with null if that isn't known.</summary>
    void AskForUpdates(Action<IReadOnlyList<HelpDeskRequest>?> callback);
    /// <summary>Sets facts that customer support sees with each request.</summary>
    void SetInvisibleCustomFields(IReadOnlyDictionary<long, string?> fields);
    void OpenSupport();
    void OpenHelpCentre();
    /// <summary>Forgets the player and what they wrote.</summary>
    void ClearStorage();
}
