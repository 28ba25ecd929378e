using Vantor.Text;

namespace Kestrine.Play.Drawing;

/// <summary>A text that stands on the track. Its size is the same on every track.</summary>
public sealed class RhythmGameTextElement : Component
{
    static readonly int ColorId = Shader.Property("_Color");

    [Authored] Color tint = Color.White;
    [Authored] float alpha = 1;
    /// <summary>The template must have a <see cref="WorldText"/>.</summary>
    [Authored] Template? textPrefab = null;
    /// <summary>The font size in tenths of a unit.</summary>
    [Authored] float defaultFontSize = 4.5f;
    [Authored] float defaultPixelsPerUnit = 60;

    WorldText? text;

    public Color Tint
    {
        get => tint;
        set
        {
            tint = value;
            RefreshColor();
        }
    }

    public float Alpha
    {
        get => alpha;
        set
        {
            alpha = value;
            RefreshColor();
        }
    }

    public void Initialise(VantorFactory vantorFactory, float pixelsPerUnit)
    {
        if (text || !textPrefab) return;
        text = vantorFactory.InstantiateFromPrefab<WorldText>(textPrefab.Original, Object);
        if (!text) return;
        text.Object.SetLayerAndChildLayers(Object.Layer);
        text.Size = defaultFontSize / 10 * defaultPixelsPerUnit / pixelsPerUnit;
        RefreshColor();
    }

    // The colour is set as an override. If the text's own colour changed, the text would be laid out again each time the streak's colours
    // change.
    void RefreshColor()
    {
        if (text) (text.Overrides ??= new()).Set(ColorId, tint.WithAlpha(tint.A * alpha));
    }

    protected override void OnDestroyed()
    {
        if (text) text.Object.Destroy();
    }
}
