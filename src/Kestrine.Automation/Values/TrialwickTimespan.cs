/*
 * Sums the parts of a duration, each a whole amount times its unit, and reads the amounts anew on
 * each call.
 */
namespace Kestrine.Automation.Values;

/// <summary>A duration, written as "1 minute 30 seconds".</summary>
public sealed class TrialwickTimespan(TimeContext context, TrialwickValueFactory valueFactory)
{
    readonly (ITrialwickValue Amount, TimeSpan Unit)[] values =
        [.. context.time_fragment().Select(part => (valueFactory.CreateFromContext(part.value()), GetUnit(part)))];

    static TimeSpan GetUnit(Time_fragmentContext part) =>
        part.MILLISECONDS() != null ? TimeSpan.FromMilliseconds(1)
        : part.SECONDS() != null ? TimeSpan.FromSeconds(1)
        : part.MINUTES() != null ? TimeSpan.FromMinutes(1)
        : part.HOURS() != null ? TimeSpan.FromHours(1) : TimeSpan.FromDays(1);

    /// <summary>
    /// For "1 minute 30 seconds" the sum is 1 × 60 s + 30 × 1 s = 90 s. Without parts it is zero.
    /// </summary>
    public TimeSpan ToTimespan() => values.Aggregate(TimeSpan.Zero, static (sum, part) => sum + part.Unit * part.Amount.GetLongValue());
}
