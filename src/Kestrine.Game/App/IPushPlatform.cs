namespace Kestrine.Game.App;

/// <summary>
/// A phone's service for push notifications, with analytics of its own. It isn't part of the game, and is missing unless something binds
/// it.
/// </summary>
public interface IPushPlatform
{
    /// <summary>Checks and repairs the system services that the platform needs. Returns 0 for success.</summary>
    Task<int> CheckAndFixDependenciesAsync();
    void SetAnalyticsCollectionEnabled(bool isEnabled);
    void SetUserId(string clide);
    /// <summary>Sends an analytics event. The parameters' values are strings or numbers.</summary>
    void LogEvent(string name, params (string Name, object Value)[] parameters);
}
