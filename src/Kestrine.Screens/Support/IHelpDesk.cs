namespace Kestrine.Screens.Support;

public enum HelpDeskStatus { NotInitialised, InProgress, Initialised, Failed }

/// <summary>What a player wrote to the help desk, and how much came back.</summary>
public readonly record struct HelpDeskRequest(string id, int newComments);

/// <summary>
/// A component of an outside help desk's library, which has screens of its own. The configuration names its template; the game as it ships
/// has none, and its players write a mail or keep a report.
/// </summary>
public interface IHelpDesk
{
    /// <summary>Its own screens cover the game.</summary>
    event Action? Opened;
    event Action? Left;
    HelpDeskStatus Status { get; }
    string CurrentLocale { get; }

    /// <summary>By the library's own number; <see cref="CurrentLocale"/> follows.</summary>
    void SetLocale(int language);
    /// <summary>Without it, nobody knows whose requests these are.</summary>
    void SetPlayer(string token);
    void SetHelpCentreLocale(string locale);
    /// <summary>Calls back with the requests that have unread answers; with null when nobody knows.</summary>
    void AskForUpdates(Action<IReadOnlyList<HelpDeskRequest>?> callback);
    /// <summary>What those who help get to see with each request.</summary>
    void SetInvisibleCustomFields(IReadOnlyDictionary<long, string?> fields);
    void OpenSupport();
    void OpenHelpCentre();
    /// <summary>Forgets the player and what they wrote.</summary>
    void ClearStorage();
}
