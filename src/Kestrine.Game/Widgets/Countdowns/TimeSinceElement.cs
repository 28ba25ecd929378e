/*
 * Turns the time since a moment into one text, using only the largest unit that has passed, and
 * redraws it on each update while a moment is set.
 */
namespace Kestrine.Game.Widgets.Countdowns;

/// <summary>Shows how long ago something happened.</summary>
public sealed class TimeSinceElement : Component
{
    [Inject] readonly IMorvicTime time = null!;

    [Authored] TamberText? timeText = null;
    /// <summary>Whether only days are shown, and no hours or minutes.</summary>
    [Authored] bool inDays = false;

    DateTime? dateTime;

    public void Setup(DateTime? moment)
    {
        // A moment within the first 1000 ticks, such as a default DateTime, counts as none; the
        // text is then cleared and updates are switched off.
        dateTime = moment is { Ticks: > 1000 } ? moment : null;
        Enabled = dateTime != null;
        if (dateTime == null) UIUtils.TryClearLoc(timeText);
        else Draw();
    }

    protected override void OnUpdate() => Draw();

    void Draw()
    {
        if (!timeText || dateTime is not { } moment) return;
        var past = time.ExecutionTimestamp - moment;
        if (past <= TimeSpan.Zero && !inDays)
        {
            timeText.ClearLoc();
            return;
        }
        // 26 hours give 1 day and 59 seconds give "just now". With inDays, anything under a day,
        // even a future moment, gives "today".
        var (id, number) = past.TotalDays >= 1 ? ("time-since-d-ago", past.Days)
            : inDays ? ("time-since-today", 0)
            : past.Hours >= 1 ? ("time-since-h-ago", past.Hours)
            : past.Minutes >= 1 ? ("time-since-m-ago", past.Minutes)
            : ("time-since-just-now", 0);
        timeText.SetLoc(TamberLang.GetTranslator(id).Bind("time", number));
    }
}
