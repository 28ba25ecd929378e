using System.Runtime.CompilerServices;

namespace Quillon.UI.Animation;

/// <summary>
/// Fades and colours whatever shows an object. A group fades as a whole and has no colour; then come a graphic, a sprite, and
/// anything else with a material.
/// </summary>
public class MaterialHelper(SceneObject target)
{
    static readonly ConditionalWeakTable<Graphic, Material> OwnMaterials = [];

    readonly CanvasGroup? group = target.Get<CanvasGroup>();
    readonly Graphic? graphic = target.Get<Graphic>();
    readonly Renderer? renderer = target.Get<Renderer>();

    protected bool IsGraphicOrSprite => graphic != null || renderer is SpriteRenderer;
    public virtual bool HasColor => graphic != null || renderer != null;
    public virtual bool HasAlpha => group != null || HasColor;
    /// <summary>A group would take along what hangs below.</summary>
    internal bool FadesWithoutChildren => group == null && graphic != null && target.Children.Count > 0;

    /// <summary>What keeps the object from being coloured.</summary>
    internal (string Title, string Message)? FindProblem()
    {
        if (!HasColor) return ("No Renderer or Graphic!", "Missing renderer or graphic.");
        if (!IsColoredByMaterial) return null;
        if (renderer!.SharedMaterial is not { } material || !material)
            return ("No Material!", "You need to add a material to this renderer.");
        return material.Shader is { } shader && shader && !shader.Has("_Color")
            ? ("No Color Property!", "This material has no '_Color' property.") : null;
    }

    protected virtual bool IsColoredByMaterial => renderer != null && !IsGraphicOrSprite;

    public virtual Color Color
    {
        get =>
            graphic != null
                ? graphic.Color : renderer is SpriteRenderer sprite ? sprite.Color : renderer != null
                ? renderer.Material!.Color : Color.White;
        set
        {
            if (graphic != null) graphic.Color = value;
            else if (renderer is SpriteRenderer sprite) sprite.Color = value;
            else if (renderer != null) renderer.Material!.Color = value;
        }
    }

    public virtual float Alpha
    {
        get => group != null ? group.Alpha : HasColor ? Color.A : 0;
        set
        {
            // Overshooting eases leave the range.
            value = Math.Clamp(value, 0, 1);
            if (group != null) group.Alpha = value;
            else if (HasColor) Color = Color.WithAlpha(value);
        }
    }

    public virtual bool HasFillAmount => graphic is Image && graphic != null;

    public virtual float FillAmount
    {
        get => graphic is Image image && image != null ? image.FillAmount : 0;
        set
        {
            if (graphic is Image image && image != null) image.FillAmount = value;
        }
    }

    /// <summary>The shared material or, on request, one for this object alone. A graphic without a material of its own has none.</summary>
    public virtual Material? GetMaterial(bool createInstance)
    {
        if (graphic == null) return renderer == null ? null : createInstance ? renderer.Material : renderer.SharedMaterial;
        if (graphic.Material == null || !createInstance) return graphic.Material;
        if (!OwnMaterials.TryGetValue(graphic, out var own)) OwnMaterials.Add(graphic, own = new(graphic.Material));
        return graphic.Material = own;
    }
}
