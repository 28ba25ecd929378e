namespace Kestrine.Game.App;

/// <summary>The device's time, moved by what a developer has skipped: also before a player is there whose profile says how much.</summary>
public sealed class KestrineAppTime
{
    const string CheatOffsetKey = "AppTimeCheatOffsetInMinutes";

    TimeSpan? cheatOffset;

    /// <summary>Later runs of the game know its whole minutes.</summary>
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
