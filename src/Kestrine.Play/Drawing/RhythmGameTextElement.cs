using Vantor.Text;

namespace Kestrine.Play.Drawing;

/// <summary>A text that stands on the track, as large on every track.</summary>
public sealed class RhythmGameTextElement : Component
{
    static readonly int ColorId = Shader.Property("_Color");

    [Authored] Color tint = Color.White;
    [Authored] float alpha = 1;
    /// <summary>With a <see cref="TamberText3D"/>.</summary>
    [Authored] Template? textPrefab = null;
    /// <summary>In tenths of a unit.</summary>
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

    // An override, since a change of the text's own colour would lay it out again whenever the streak's colours change.
    void RefreshColor()
    {
        if (text) (text.Overrides ??= new()).Set(ColorId, tint.WithAlpha(tint.A * alpha));
    }

    protected override void OnDestroyed()
    {
        if (text) text.Object.Destroy();
    }
}
