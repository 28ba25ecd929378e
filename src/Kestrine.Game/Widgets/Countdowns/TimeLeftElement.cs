namespace Kestrine.Game.Widgets.Countdowns;

/// <summary>A sentence with the time that is left in it: "Ends in 3h 10m". Hidden when there is no end.</summary>
public sealed class TimeLeftElement : UIElement
{
    [Inject] readonly KestrineTime kestrineTime = null!;

    [Authored] TamberText label = null!;
    /// <summary>The label's colour when only little time is left.</summary>
    [Authored] Color hurryColour = Color.White;
    /// <summary>An object that is shown, with its animations, only while little time is left.</summary>
    [Authored] SceneObject? expiringGO = null;

    /// <summary>The label's colour in the template.</summary>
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
        // Read just before the colour first changes. That may happen before this component was ever active, so OnCreated would be too late.
        usualColour ??= label.Color;
        label.Color = left < hurry ? hurryColour : usualColour.Value;
        GameObjectUtils.SetActiveIfExists(expiringGO, left < hurry);
    }
}
