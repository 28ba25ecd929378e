using Kestrine.Game.UI.Looks;

namespace Kestrine.Screens.Boxes;

/// <summary>A crate on the stage. It falls, shakes, bursts open, and leaves.</summary>
public sealed class GachaBoxOpeningSequence : UIElement
{
    [Inject] readonly VantorFactory vantorFactory = null!;

    [Authored] Graphic[] bodies = [], trims = [];
    [Authored] Image decal = null!;
    [Authored] Color plainBody = Color.White, plainTrim = Color.White;
    [Authored] Sprite? plainDecal = null;
    [Authored] FlowMotion dropDown = null!, unlock = null!, flingOpen = null!, leave = null!;

    public FlowMotion DropDown => dropDown;
    public FlowMotion Unlock => unlock;
    public FlowMotion FlingOpen => flingOpen;
    public FlowMotion Leave => leave;

    /// <summary>Closed, in the colours of that kind of box.</summary>
    public void Setup(BoxOpeningVisual? visual)
    {
        foreach (var motion in (FlowMotion[])[leave, flingOpen, unlock, dropDown]) motion.RestoreToOriginalState();
        Tint(bodies, visual?.Tint1, plainBody);
        Tint(trims, visual?.Tint2, plainTrim);
        decal.Sprite = plainDecal;
        decal.Color = visual is { DecalTint: not 0 } ? Color.FromRgba((uint)visual.DecalTint) : plainTrim;
        if (visual.GetDecalVantorAsset() is { } asset)
            vantorFactory.LoadAsync<Sprite>(asset, sprite =>
            {
                if (this && sprite) decal.Sprite = sprite;
            });
    }

    static void Tint(Graphic[] graphics, int? colour, Color otherwise)
    {
        foreach (var graphic in graphics) graphic.Color = colour is null or 0 ? otherwise : Color.FromRgba((uint)colour);
    }
}
