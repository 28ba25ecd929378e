namespace Kestrine.Game.Widgets.Countdowns;

/// <summary>A sentence with the time that is left in it: "Ends in 3h 10m". Hidden when there is no end.</summary>
public sealed class TimeLeftElement : UIElement
{
    [Inject] readonly KestrineTime kestrineTime = null!;

    [Authored] TamberText label = null!;
    /// <summary>The label's colour once little time is left.</summary>
    [Authored] Color hurryColour = Color.White;
    /// <summary>Shown once little time is left, together with its animations.</summary>
    [Authored] SceneObject? expiringGO = null;

    /// <summary>The label's own.</summary>
    Color? usualColour;
    string sentence = "";
    DateTime? end;
    TimeSpan hurry;
    TimeSpan? shown;

    /// <param name="sentence">A text with a place for [time].</param>
    /// <param name="hurry">How long before the end the colour changes.</param>
    public void Show(DateTime? end, string sentence, TimeSpan hurry = default)
    {
        this.end = end;
        this.sentence = sentence;
        this.hurry = hurry;
        shown = null;
        Object.Active = end != null;
        Draw();
    }

    protected override void OnUpdate() => Draw();

    void Draw()
    {
        if (end == null) return;
        var left = TimeSpan.FromSeconds(Math.Max(0, Math.Ceiling((end.Value - kestrineTime.Timestamp).TotalSeconds)));
        if (left == shown) return;
        shown = left;
        label.SetLoc(TamberLang.GetTranslator(sentence).Bind("time", left));
        // Read before the first change, which may happen before the label has ever been active.
        usualColour ??= label.Color;
        label.Color = left < hurry ? hurryColour : usualColour.Value;
        GameObjectUtils.SetActiveIfExists(expiringGO, left < hurry);
    }
}
