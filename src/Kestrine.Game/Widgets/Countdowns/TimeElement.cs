namespace Kestrine.Game.Widgets.Countdowns;

/// <summary>A part of a time element, redrawn with it once a second.</summary>
public abstract class BaseTimeElementExtension : Component
{
    public abstract void UpdateTime(TimeSpan left);
}

/// <summary>The visual states of a time element: counting, shortly before the end, and after it.</summary>
public sealed class TimeElementState : TypedFlowMultiToggle<TimeElementState.State>
{
    public enum State { Counting, ExpiringSoon, Expired }
}

/// <summary>A sound that plays when a given number of seconds is left.</summary>
public sealed class TimeElementAudioTick
{
    [Authored] public int atSecondsLeft = 0;
    [Authored] public uint audioEventId = 0;
}

/// <summary>Shows a countdown, or a fixed duration.</summary>
public sealed class TimeElement : Component
{
    public enum TimeState { Invalid = -1, TimeTemplate = 0, Timespan = 1, CountdownTime = 2 }

    [Inject] readonly IMorvicTime time = null!;
    [Inject(Optional = true)] readonly KestrineTime? gameTime = null;
    [Inject(Optional = true)] readonly QuillAudio? quillAudio = null;

    [Authored] TamberText? timeText = null;
    [Authored] SceneObject? clockIcon = null;
    [Authored] bool showClock = false;
    /// <summary>The label's font size. -1 keeps the label's own.</summary>
    [Authored] float fontSize = -1;
    [Authored] int overrideShowMinutesWhenHoursLessThanThis = 0;
    [Authored] int overrideShowSecondsWhenMinutesLessThanThis = 0;
    [Authored] TimeElementAudioTick[] audioSecondsTick = [];
    [Authored] BaseTimeElementExtension[] extensions = [];
    /// <summary>Shown shortly before the countdown ends.</summary>
    [Authored] SceneObject? expiringGO = null;
    [Authored] TimeElementState? state = null;
    /// <summary>A text with a place for [time], such as "Ends in 3h". If empty, only the time is shown.</summary>
    [Authored] string sentence = "";
    /// <summary>The text when no time is left.</summary>
    [Authored] public string PastTimeStringLoc = "";

    TimeState timeState = TimeState.Invalid;
    DateTime countdownTime;
    /// <summary>How far developers have moved the game's clock forward. Null if the countdown doesn't follow that clock.</summary>
    TimeSpan? cheatAdjustment;
    TimeSpan timespan;
    DateTime? showExpiringAnimTime;
    double lastDrawnSecond = double.MaxValue;
    int audioTickLastSeconds = -1;

    protected override void OnCreated()
    {
        AutoUiScreenCanvasLink.EnsureAttachedToTarget(this);
        GameObjectUtils.SetActiveIfExists(clockIcon, showClock);
        if (timeText && fontSize > 0) timeText.FontSize = fontSize;
    }

    public void Initialise(DateTime countdownTime)
    {
        this.countdownTime = countdownTime;
        Begin(TimeState.CountdownTime);
    }

    /// <summary>Counts down to a time on the game's clock, which a developer may have moved forward.</summary>
    public void InitialiseWithDebugOffset(DateTime endTime)
    {
        cheatAdjustment = gameTime == null ? TimeSpan.Zero : gameTime.Timestamp - gameTime.TimestampWithoutCheatTime;
        Initialise(endTime);
    }

    public void SetCheatSkipAdjustment(TimeSpan adjustment)
    {
        cheatAdjustment = adjustment;
        lastDrawnSecond = double.MaxValue;
        Draw();
    }

    /// <summary>Called when a developer has moved the game's clock forward.</summary>
    public void OnCheatTimeChanged(TimeSpan difference)
    {
        if (cheatAdjustment is { } adjustment) SetCheatSkipAdjustment(adjustment + difference);
    }

    public void Initialise(TimeSpan span)
    {
        timespan = span;
        Begin(TimeState.Timespan);
    }

    void Begin(TimeState next)
    {
        lastDrawnSecond = double.MaxValue;
        timeState = next;
        GameObjectUtils.SetActiveIfExists(expiringGO, false);
        Draw();
    }

    public void SetShowExpiringAnimationTime(DateTime from) => showExpiringAnimTime = from;
    public void HideExpiringAnimationTime() => showExpiringAnimTime = null;

    protected override void OnUpdate() => Draw();

    void Draw()
    {
        if (timeState == TimeState.Timespan) SetTimeText(timespan);
        if (timeState != TimeState.CountdownTime) return;
        var now = time.ExecutionTimestamp + (cheatAdjustment ?? TimeSpan.Zero);
        var left = countdownTime - now;
        SetTimeText(left);
        var isExpiring = now >= showExpiringAnimTime;
        if (showExpiringAnimTime != null) GameObjectUtils.SetActiveIfExists(expiringGO, isExpiring);
        if (!state) return;
        state[(int)TimeElementState.State.ExpiringSoon] = isExpiring && left > TimeSpan.Zero;
        state[(int)TimeElementState.State.Expired] = left < TimeSpan.Zero;
        state[(int)TimeElementState.State.Counting] = left >= TimeSpan.Zero && !(isExpiring && left > TimeSpan.Zero);
    }

    /// <summary>Shows a duration. The label is updated at most once a second.</summary>
    public void SetTimeText(TimeSpan left)
    {
        if (Math.Abs(left.TotalSeconds - lastDrawnSecond) < 1) return;
        lastDrawnSecond = left.TotalSeconds;
        foreach (var extension in extensions)
            if (extension) extension.UpdateTime(left);

        if (!timeText) return;
        if (left <= TimeSpan.Zero)
        {
            timeText.SetLoc(
                TamberLang.GetTranslator(string.IsNullOrWhiteSpace(PastTimeStringLoc) ? "time-element-time-passed" : PastTimeStringLoc));
            return;
        }

        var shown = GenerateTextForTimeSpan(
            timeState, left, overrideShowMinutesWhenHoursLessThanThis, overrideShowSecondsWhenMinutesLessThanThis);
        timeText.SetLoc(sentence == "" ? shown : TamberLang.GetTranslator(sentence).Bind("time", shown.ToString()));
        PlayTicks((int)left.TotalSeconds);
    }

    void PlayTicks(int seconds)
    {
        if (seconds == audioTickLastSeconds) return;
        audioTickLastSeconds = seconds;
        foreach (var tick in audioSecondsTick)
            if (tick.atSecondsLeft == seconds && tick.audioEventId != 0 && quillAudio)
                quillAudio.PostEvent(tick.audioEventId, source: Object);
    }

    public static TamberLangTranslator GenerateTextForTimeSpan(TimeSpan span) => GenerateTextForTimeSpan(TimeState.Timespan, span, 0, 0);

    /// <summary>Returns a duration in the player's language, with only the units that matter for its length.</summary>
    public static TamberLangTranslator GenerateTextForTimeSpan(TimeState state, TimeSpan span, int minutesOverride, int secondsOverride)
    {
        if (span <= TimeSpan.Zero) return TamberLang.GetTranslator("time-element-invalid");
        if (span.Days >= 1 && TryGenerateWeekOrMonth(span) is { } weeks) return weeks;
        var showMinutes = ShowMinutesForTimeSpan(span, minutesOverride);
        var showSeconds = span.Days < 1 && (showMinutes || span.Minutes == 0) && ShowSecondsForTimespan(state, span, secondsOverride);

        var minutes = span.Minutes;
        // Minutes are rounded up, but never to 60.
        if (span.Hours < 1 && !showSeconds && span.Seconds != 0 && minutes != 59) minutes++;
        var seconds = span.Milliseconds > 0 ? Math.Min(59, span.Seconds + 1) : span.Seconds;
        var units = (span.Days >= 1 ? "d" : "") + (span.Hours >= 1 ? "h" : "") + (showMinutes ? "m" : "") + (showSeconds ? "s" : "");
        return TamberLang.GetTranslator("time-element-" + units).Bind("days", span.Days).Bind("hours", span.Hours)
            .Bind("minutes", showMinutes ? minutes : 0).Bind("seconds", showSeconds ? seconds : 0);
    }

    public static bool ShowMinutesForTimeSpan(TimeSpan span, int hoursLimit) =>
        span.Minutes >= 1 && (hoursLimit != 0 ? span.Hours < hoursLimit : span.TotalHours < 2);

    /// <summary>
    /// Whether seconds are shown: only if fewer than <paramref name="minutesLimit"/> minutes are left. The limit is 5 minutes for fixed
    /// durations, and if the parameter is 0.
    /// </summary>
    public static bool ShowSecondsForTimespan(TimeState state, TimeSpan span, int minutesLimit) =>
        (minutesLimit != 0 && state != TimeState.Timespan ? span.Minutes < minutesLimit : span.TotalMinutes < 5)
            && (span.Seconds >= 1 || span.Minutes == 0);

    /// <summary>Returns a text for a duration of whole weeks or 30 days, and null for any other.</summary>
    public static TamberLangTranslator? TryGenerateWeekOrMonth(TimeSpan span)
    {
        if (span.Hours != 0 || span.Minutes > 30) return null;
        if (span.Days == 30) return Write("time-month", "month", 1);
        if (span.Days > 21 || span.Days % 7 != 0) return null;
        return (span.Days == 7 ? Write("time-week", "week", 1) : null) ?? Write("time-weeks", "week", span.Days / 7);

        // Null when the language has no text for this unit.
        static TamberLangTranslator? Write(string id, string unit, int count) =>
            Lang.HasTran(id) ? TamberLang.GetTranslator(id).Bind(unit, count) : null;
    }
}
