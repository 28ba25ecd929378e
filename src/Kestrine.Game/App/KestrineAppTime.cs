namespace Kestrine.Game.App;

/// <summary>The device's time, plus the time that a developer has skipped. It can be used before the player's profile is loaded.</summary>
public sealed class KestrineAppTime
{
    const string CheatOffsetKey = "AppTimeCheatOffsetInMinutes";

    TimeSpan? cheatOffset;

    /// <summary>The time that a developer has skipped. Its whole minutes are saved for later runs.</summary>
    public TimeSpan CheatOffset
    {
        get => cheatOffset ??= TimeSpan.FromMinutes(Prefs.GetInt(CheatOffsetKey));
        set
        {
            if (value == CheatOffset) return;
            cheatOffset = value;
            Prefs.SetInt(CheatOffsetKey, (int)value.TotalMinutes);
        }
    }

    public void SetCheatOffset(TimeSpan span) => CheatOffset = span;

    public DateTime UTCNow => Time.UtcNow + CheatOffset;
    public DateTime Now => UTCNow.ToLocalTime();
}
