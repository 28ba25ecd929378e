using Kestrine.Game.UI.Looks;

namespace Kestrine.Screens.Boxes;

/// <summary>A crate in the colours of its kind, with the kind's sign on it.</summary>
public sealed class GachaBox2DElement : UIElement
{
    [Inject] readonly VantorFactory vantorFactory = null!;

    [Authored] Graphic[] bodies = [], trims = [];
    [Authored] Image decal = null!;
    [Authored] Color plainBody = Color.White, plainTrim = Color.White;
    [Authored] Sprite? plainDecal = null;

    BoxOpeningVisual? shown;

    public void Setup(GachaBoxTemplate? box) => Setup(box?.boxOpeningVisualRef?.OpeningVisual);

    public void Setup(BoxOpeningVisual? visual)
    {
        shown = visual;
        foreach (var body in bodies) body.Color = ToColour(visual?.Tint1, plainBody);
        foreach (var trim in trims) trim.Color = ToColour(visual?.Tint2, plainTrim);
        decal.Color = ToColour(visual?.DecalTint, plainTrim);
        decal.Sprite = plainDecal;
        if (visual.GetDecalVantorAsset() is { } asset)
            vantorFactory.LoadAsync<Sprite>(asset, sprite =>
            {
                if (this && shown == visual && sprite) decal.Sprite = sprite;
            });
    }

    static Color ToColour(int? packed, Color otherwise) => packed is null or 0 ? otherwise : Color.FromRgba((uint)packed);
}
