using System.Runtime.CompilerServices;

namespace Quillon.UI.Animation;

/// <summary>
/// Changes the alpha and colour of an object, whichever component draws it: a graphic, a sprite, or another renderer with a material. A
/// canvas group fades as a whole and has no colour.
/// </summary>
public class MaterialHelper(SceneObject target)
{
    static readonly ConditionalWeakTable<Graphic, Material> OwnMaterials = [];

    readonly CanvasGroup? group = target.Get<CanvasGroup>();
    readonly Graphic? graphic = target.Get<Graphic>();
    readonly Renderer? renderer = target.Get<Renderer>();

    public bool IsCanvasGroup => group != null;
    public bool IsGraphic => graphic != null;
    public bool IsImage => IsGraphic && graphic is Image;
    public bool IsRenderer => !IsGraphic && renderer != null;
    public bool IsSpriteRenderer => IsRenderer && renderer is SpriteRenderer;
    public virtual bool HasColor => IsGraphic || IsRenderer;
    public virtual bool HasAlpha => IsCanvasGroup || HasColor;
    /// <summary>Whether a fade leaves out the object's children, which a canvas group would include.</summary>
    internal bool FadesWithoutChildren => !IsCanvasGroup && IsGraphic && target.Children.Count > 0;

    /// <summary>Returns the reason why the object can't be coloured, or null.</summary>
    internal (string Title, string Message, EngineObject Target)? FindProblem()
    {
        if (!HasColor) return ("No Renderer or Graphic!", "Missing renderer or graphic.", target);
        if (!IsColoredByMaterial) return null;
        if (renderer!.SharedMaterial == null) return ("No Material!", "You need to add a material to this renderer.", renderer);
        return HasValidColorMaterial ? null : ("No Color Property!", "This material has no '_Color' property.", renderer.SharedMaterial);
    }

    /// <summary>
    /// Whether the object can be coloured. This is false only if it is coloured through a material whose shader has no colour.
    /// </summary>
    public bool HasValidColorMaterial =>
        !IsColoredByMaterial || renderer!.SharedMaterial is not { Shader: { } shader } || !shader || shader.Has("_Color");

    protected virtual bool IsColoredByMaterial => IsRenderer && !IsSpriteRenderer;

    public virtual Color Color
    {
        get
        {
            if (graphic != null) return graphic.Color;
            if (renderer is SpriteRenderer sprite) return sprite.Color;
            return renderer != null ? renderer.Material!.Color : Color.White;
        }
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
            // An ease that overshoots gives values outside 0 to 1.
            value = Math.Clamp(value, 0, 1);
            if (group != null) group.Alpha = value;
            else if (HasColor) Color = Color.WithAlpha(value);
        }
    }

    public virtual bool HasFillAmount => IsImage;

    public virtual float FillAmount
    {
        get => graphic is Image image && image != null ? image.FillAmount : 0;
        set
        {
            if (graphic is Image image && image != null) image.FillAmount = value;
        }
    }

    // Tweens from the current value. Null if the object has no such value.

    public ValueTween<float>? DOFade(float alpha, float duration) =>
        HasAlpha ? Tweens.To(() => Alpha, now => Alpha = now, alpha, duration) : null;

    public ValueTween<Color>? DOColor(Color color, float duration) =>
        HasColor ? Tweens.To(() => Color, now => Color = now, color, duration) : null;

    public ValueTween<float>? DOFillAmount(float amount, float duration) =>
        HasFillAmount ? Tweens.To(() => FillAmount, now => FillAmount = now, amount, duration) : null;

    /// <summary>Animates the colour through the whole gradient, starting with its first colour.</summary>
    public ValueTween<float> DOGradient(Gradient gradient, float duration)
    {
        var progress = 0f;
        var tween = Tweens.To(() => progress, now => Color = gradient.Evaluate(progress = now), 1, duration);
        tween.StartValue = 0;
        return tween;
    }

    /// <summary>Returns the shared material or, on request, one for this object alone.</summary>
    public virtual Material? GetMaterial(bool createInstance)
    {
        if (graphic == null)
        {
            if (renderer == null) return null;
            return createInstance ? renderer.Material : renderer.SharedMaterial;
        }
        if (!createInstance) return graphic.DrawnMaterial;
        if (!OwnMaterials.TryGetValue(graphic, out var own))
        {
            own = new(graphic.DrawnMaterial);
            OwnMaterials.Add(graphic, own);
        }
        graphic.Material = own;
        return own;
    }
}
