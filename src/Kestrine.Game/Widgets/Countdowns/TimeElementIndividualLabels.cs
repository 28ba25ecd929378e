using System.Globalization;

namespace Kestrine.Game.Widgets.Countdowns;

/// <summary>Days, hours, minutes and seconds, each in a label of its own. If a label has a text, the number is put into it.</summary>
public sealed class TimeElementIndividualLabels : BaseTimeElementExtension
{
    [Authored] TamberText? daysLabel = null;
    [Authored] TamberText? hoursLabel = null;
    [Authored] TamberText? minutesLabel = null;
    [Authored] TamberText? secondsLabel = null;

    public override void UpdateTime(TimeSpan left)
    {
        Show(daysLabel, "days", left.Days);
        Show(hoursLabel, "hours", left.Hours);
        Show(minutesLabel, "minutes", left.Minutes);
        Show(secondsLabel, "seconds", left.Seconds);
    }

    static void Show(TamberText? label, string unit, int value)
    {
        if (!label) return;
        if (label.HasLocalisedKey) label.SetLoc(TamberLang.GetTranslator(label.LocalisedKey).Bind(unit, value));
        else label.SetLocalisedText(value.ToString(CultureInfo.InvariantCulture));
    }
}
