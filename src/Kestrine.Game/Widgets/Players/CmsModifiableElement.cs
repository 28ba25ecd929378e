using Quillon.UI.Flow;

namespace Kestrine.Game.Widgets.Players;

/// <summary>A part of a banner whose colours the configuration can set for each banner.</summary>
public abstract class CmsModifiableElement : UIElement
{
    [Authored] string elementTag = "";

    public void Modify(CmsVisualModifier modifier)
    {
        if (modifier.tag == elementTag) ApplyModification(modifier);
    }

    protected abstract void ApplyModification(CmsVisualModifier modifier);
}

public sealed class CmsModifiableGradientElement : CmsModifiableElement
{
    [Authored] GradientCore? backgroundGradient = null;

    protected override void ApplyModification(CmsVisualModifier modifier)
    {
        if (backgroundGradient && modifier is CmsGradientModifier { gradient: { } gradient })
            backgroundGradient.Gradient = gradient.ToGradient();
    }
}

public sealed class CmsModifiableGraphicElement : CmsModifiableElement
{
    [Authored] Graphic? graphic = null;

    protected override void ApplyModification(CmsVisualModifier modifier)
    {
        if (modifier is CmsGraphicModifier coloured) graphic.TrySetColor(coloured.colour.ToColor());
    }
}
