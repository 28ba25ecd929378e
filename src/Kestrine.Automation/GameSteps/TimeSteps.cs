using System.Globalization;

namespace Kestrine.Automation.GameSteps;

/// <summary>A step that moves the game's clock forward. The time is rounded to whole minutes.</summary>
public abstract class ClockStep<T> : GameTrialwickStep<T> where T : ParserRuleContext
{
    protected DateTime Now => resolver.Need<KestrineTime>().Timestamp;

    protected void Skip(TimeSpan span, Func<double, double> round)
    {
        if (span == TimeSpan.Zero)
        {
            LogError("time skip step has 0 duration");
            return;
        }
        Log(string.Create(CultureInfo.InvariantCulture, $"Skipping ahead {span.TotalSeconds} seconds."));
        gameUtils.Cheat(CheatType.SkipTime, (int)round(span.TotalMinutes));
    }
}

/// <summary>Moves the clock forward to a moment, which is given as the time since the beginning of 1970.</summary>
public sealed class SetTimeStep : ClockStep<Set_time_stepContext>
{
    TrialwickTimespan targetTime = null!;

    protected override void Setup(Set_time_stepContext context) => targetTime = new(context.time(), valueFactory);
    protected override void RunAction()
    {
        var left = targetTime.ToTimespan() - (Now - DateTime.UnixEpoch);
        Skip(left > TimeSpan.Zero ? left : TimeSpan.Zero, Math.Round);
    }
}

public sealed class SkipTimeStep : ClockStep<Skip_time_stepContext>
{
    TrialwickTimespan skipAmount = null!;

    protected override void Setup(Skip_time_stepContext context) => skipAmount = new(context.time(), valueFactory);
    protected override void RunAction() => Skip(skipAmount.ToTimespan(), Math.Round);
}

/// <summary>Moves the clock forward to a date, or less than a minute past it.</summary>
public sealed class SkipToDateStep : ClockStep<Skip_to_date_stepContext>
{
    TrialwickDate dateToSkipToValue = null!;

    protected override void Setup(Skip_to_date_stepContext context) => dateToSkipToValue = new(context.date(), valueFactory);

    protected override void RunAction()
    {
        var left = dateToSkipToValue.ToDateTime() - Now;
        if (left <= TimeSpan.Zero)
        {
            LogError("time to date step is in the past - " + dateToSkipToValue);
            return;
        }
        Log($"Skipping to date {dateToSkipToValue}.");
        Skip(left, Math.Ceiling);
    }
}
