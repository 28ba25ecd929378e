namespace Kestrine.Game.UI.Texts;

/// <summary>Helps people who translate the game: shows which text a label uses, and whether longer texts would fit into it.</summary>
static class LabelDebugging
{
    const int FixedSize = 100;

    public static LocTextOverrideType Texts { get; private set; }
    public static LocShowBoxSetting Boxes { get; private set; }

    /// <summary>Applies the settings to labels that are created, and texts that are written, from now on.</summary>
    public static void Apply(DeveloperSettings settings)
    {
        Texts = settings.DebugSettings_LocOverride.Value;
        Boxes = settings.DebugSettings_LocShowTextBoxes.Value;
    }

    public static string Override(string text, string key) => Texts switch
    {
        LocTextOverrideType.ShowLocalisationId => string.IsNullOrWhiteSpace(key) ? text : key,
        LocTextOverrideType.MaxTextDynamic => Stretch(text, (int)MathF.Round(text.Length * GetGrowth(text.Length))),
        LocTextOverrideType.MaxTextFixed => Stretch(text, FixedSize),
        _ => text,
    };

    /// <summary>Returns how much longer than the English text a translation can be. Short texts grow the most.</summary>
    static float GetGrowth(int length) => length switch
    {
        <= 10 => 3,
        <= 20 => 2,
        <= 30 => 1.8f,
        <= 50 => 1.6f,
        <= 70 => 1.4f,
        _ => 1.3f,
    };

    /// <summary>Repeats the text until it has the given length.</summary>
    static string Stretch(string text, int length)
    {
        if (text.Length == 0) return text;
        var stretched = text;
        while (stretched.Length < length) stretched += " " + text[..Math.Min(length - stretched.Length - 1, text.Length)];
        return stretched;
    }
}

/// <summary>Draws a border around the label on the same object: blue if the label grows with its text, red if it doesn't.</summary>
sealed class TamberTextDebugOutlineComponent : Component
{
    SceneObject? lines;

    protected override void OnStarted()
    {
        lines = new("Outline");
        lines.Add<UIRect>();
        lines.SetParent(Object, keepWorldPlacement: false);
        lines.Add<LayoutElement>().IgnoreLayout = true;
        lines.Rect!.Fill();

        var colour = Get<ContentFitter>() != null ? new Color(0, 0, 1) : new Color(1, 0, 0);
        foreach (var (min, max) in new[]
        {
            (Vector2.Zero, Vector2.UnitX), (Vector2.UnitY, Vector2.One), (Vector2.Zero, Vector2.UnitY), (Vector2.UnitX, Vector2.One),
        })
        {
            var line = new SceneObject("Line", lines).Add<Image>();
            line.Color = colour;
            line.Touchable = false;
            line.Rect.AnchorMin = min;
            line.Rect.AnchorMax = max;
            line.Rect.Pivot = (min + max) / 2;
            line.Rect.SizeDelta = Vector2.One - (max - min);
        }
    }

    protected override void OnLateUpdate()
    {
        if (!lines) return;
        lines.Active = LabelDebugging.Boxes == LocShowBoxSetting.ShowAll || LabelDebugging.Boxes == LocShowBoxSetting.ShowOverflowing
            && Get<TamberText>() is { } label && label
            && (label.PreferredSize(0) > label.Rect.Width || label.PreferredSize(1) > label.Rect.Height);
    }

    protected override void OnDestroyed()
    {
        if (lines) lines.Destroy();
    }
}
