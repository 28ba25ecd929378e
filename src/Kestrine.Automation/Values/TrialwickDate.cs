/*
 * Holds a date operand from a script and parses its text only on request, so that variables in it
 * are read at that moment.
 */
using System.Globalization;

namespace Kestrine.Automation.Values;

/// <summary>A date in the game's time, written as "31/12/2024 23:59:59".</summary>
public sealed class TrialwickDate(DateContext context, TrialwickValueFactory valueFactory)
{
    readonly ITrialwickValue dateValue = valueFactory.CreateFromContext(context.value());

    public override string ToString() => dateValue.GetStringValue();

    public DateTime ToDateTime()
    {
        // Day and month need two digits: "1/2/2024 08:00:00" throws, "01/02/2024 08:00:00" is the
        // first of February.
        if (DateTime.TryParseExact(ToString(), "dd/MM/yyyy HH:mm:ss", CultureInfo.InvariantCulture, DateTimeStyles.None, out var date))
            return date;
        throw new FormatException($"\"{this}\" isn't a date like \"31/12/2024 23:59:59\"");
    }
}
