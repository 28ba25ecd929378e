/*
 * Decides whether a limited action may happen now, and counts it when it does. The class holds no
 * state of its own: callers pass in the counter's record together with its settings.
 * ApplyStateAtTime first brings the record up to the given time by starting a due interval and
 * ending an expired cooldown; then IsAvailable checks the state and both limits. Cmd_IncreaseCount
 * does both before it counts, while CalculateAvailableAtTime does them on a copy.
 * Cmd_SessionStarted must be called for each new session, since time alone doesn't reset the
 * session count.
 */
using System.Globalization;

namespace Kestrine.Rules.Tools;

/// <summary>
/// Limits how often something may happen: a number of times per interval and per session, with a cooldown after each time. Methods that
/// take the current time update the counter first.
/// </summary>
public sealed class CounterIntervalSystem
{
    const string Channel = "CounterIntervalSystem";

    public static DateTime NoValueSetDateTime => DateTime.UnixEpoch;

    /// <summary>
    /// The epoch marks an unset time; anything earlier, such as default(DateTime), counts as unset
    /// too.
    /// </summary>
    public static bool DateTimeHasValueSet(DateTime dateTime) => dateTime > NoValueSetDateTime;

    /// <summary>
    /// Changes the record in place, and does nothing if it is null.
    /// </summary>
    public void ApplyStateAtTime(CounterIntervalStateTO? stateIn, CounterIntervalTemplate settings, DateTime timeNow)
    {
        if (stateIn == null) return;
        if (stateIn.State == CounterIntervalState.NA) stateIn.State = CounterIntervalState.Available;
        // An unset reset time has already passed, so the first update of a record with a timer or
        // time of day opens its first interval. The new interval also ends a running cooldown,
        // even if its time isn't up.
        if (timeNow >= stateIn.CountResetTime && StartNextInterval(stateIn, settings, timeNow))
        {
            stateIn.Count = 0;
            EndCooldown(stateIn);
        }
        if (stateIn.State == CounterIntervalState.OnCooldown && settings.cooldown > TimeSpan.Zero && timeNow >= stateIn.CooldownResetTime)
            EndCooldown(stateIn);
    }

    /// <summary>
    /// Updates a copy, so that asking about a time doesn't change the player's record. Null gives
    /// null.
    /// </summary>
    public CounterIntervalStateTO? GenerateStateAtTime(CounterIntervalStateTO? stateIn, CounterIntervalTemplate settings, DateTime timeNow)
    {
        var state = (CounterIntervalStateTO?)stateIn?.DeepCopy();
        ApplyStateAtTime(state, settings, timeNow);
        return state;
    }

    /// <summary>
    /// Looks at the record as it stands, without regard to time, so it must be brought up to date
    /// first. A record still in state NA isn't available.
    /// </summary>
    public bool IsAvailable(CounterIntervalStateTO state, CounterIntervalTemplate settings) =>
        state.State == CounterIntervalState.Available
        && IsBelow(state.Count, settings.maxNumPerInterval) && IsBelow(state.CountThisSession, settings.maxNumPerSession);

    public bool CalculateAvailableAtTime(CounterIntervalStateTO? stateIn, CounterIntervalTemplate settings, DateTime timeNow) =>
        GenerateStateAtTime(stateIn, settings, timeNow) is { } state && IsAvailable(state, settings);

    /// <summary>Counts one more use. Returns false, and counts nothing, if the counter isn't available now.</summary>
    public bool Cmd_IncreaseCount(CounterIntervalStateTO state, CounterIntervalTemplate settings, DateTime timeNow)
    {
        // Must come before the check, or an interval or cooldown that has just run out would still
        // block this use.
        ApplyStateAtTime(state, settings, timeNow);
        if (!IsAvailable(state, settings)) return false;
        state.Count++;
        state.CountThisSession++;
        if (settings.cooldown > TimeSpan.Zero)
        {
            // With a cooldown of 5 minutes, a use at 12:00 blocks further ones until an update at
            // 12:05 or later, or until a new interval starts.
            state.State = CounterIntervalState.OnCooldown;
            state.CooldownResetTime = timeNow + settings.cooldown;
        }
        return true;
    }

    public void Cmd_SessionStarted(CounterIntervalStateTO? state)
    {
        if (state != null) state.CountThisSession = 0;
    }

    /// <summary>Describes the counter for the developers' screens.</summary>
    public string GenerateStatusString(string identifier, CounterIntervalStateTO? state, CounterIntervalTemplate? settings) =>
        state == null || settings == null ? "" :
        $"""
        {identifier}
        State: {GenerateStateString(state, settings)}
        Count: {state.Count}
        CountThisSession: {state.CountThisSession}
        CountResetTime: {GenerateTimeString(state.CountResetTime)}
        CooldownResetTime: {GenerateTimeString(state.CooldownResetTime)}

        Settings:
        ResetType: {settings.resetType}
        MaxNumPerInterval: {settings.maxNumPerInterval}
        MaxNumPerSession: {settings.maxNumPerSession}
        ResetTime: {settings.resetTime}
        Cooldown: {settings.cooldown}

        """;

    public string GenerateStateString(CounterIntervalStateTO state, CounterIntervalTemplate settings)
    {
        if (state.State == CounterIntervalState.NA) return "Not initialised yet";
        if (IsAvailable(state, settings)) return "Is Available";
        // If the state is Available but IsAvailable said no, one of the two limits has been
        // reached.
        return $"Not Available ({(state.State == CounterIntervalState.Available ? "Because of counter" : state.State)})";
    }

    public string GenerateTimeString(DateTime time) =>
        DateTimeHasValueSet(time) ? time.ToString("U", CultureInfo.InvariantCulture) : "{not set}";

    /// <summary>
    /// A negative limit means no limit, and 0 allows nothing. With a limit of 3, counts 0 to 2
    /// pass, which gives three uses.
    /// </summary>
    static bool IsBelow(int count, int limit) => limit < 0 || count < limit;

    static void EndCooldown(CounterIntervalStateTO state)
    {
        state.State = CounterIntervalState.Available;
        state.CooldownResetTime = NoValueSetDateTime;
    }

    /// <summary>Returns false if intervals never end.</summary>
    static bool StartNextInterval(CounterIntervalStateTO state, CounterIntervalTemplate settings, DateTime timeNow)
    {
        switch (settings.resetType)
        {
            case CounterIntervalResetType.None:
                return false;
            case CounterIntervalResetType.TimeOfDay:
                var time = settings.resetTime;
                // Whole days in the setting are dropped: just its hours, minutes and seconds are
                // used.
                state.CountResetTime = timeNow.Date.AddDays(1) + new TimeSpan(time.Hours, time.Minutes, time.Seconds);
                return true;
            case CounterIntervalResetType.Timer when !DateTimeHasValueSet(state.CountResetTime):
                state.CountResetTime = timeNow + settings.resetTime;
                return true;
            // Must stay ahead of the next case, where a reset time of zero would cause a division
            // by zero.
            case CounterIntervalResetType.Timer when settings.resetTime <= TimeSpan.Zero:
                Logger.ErrorCh(Channel, ErrorCodes.CounterIntervalSystemResetTypeTimerButTimerZero, "Trying to increase the timer by 0.");
                return true;
            case CounterIntervalResetType.Timer:
                // The reset time moves in whole steps, so that missed intervals don't shift it.
                var missed = (timeNow - state.CountResetTime).Ticks / settings.resetTime.Ticks;
                // With a reset due at 10:00, steps of 1 hour and the time now 12:30, missed is 2,
                // so 3 steps lead to 13:00. The extra step puts the new reset time after now.
                state.CountResetTime += (missed + 1) * settings.resetTime;
                return true;
            default:
                Logger.ErrorCh(Channel, ErrorCodes.CounterIntervalSystemInvalidResetType, "Invalid reset type.");
                return false;
        }
    }
}
