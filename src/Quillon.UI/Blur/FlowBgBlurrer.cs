namespace Quillon.UI.Blur;

/// <summary>Blurs everything behind this object, or behind one of its parents, while the component is enabled.</summary>
public class FlowBgBlurrer : Component
{
    /// <summary>The number of parents from this object up to the dialog's root.</summary>
    [Authored] int parentsToDialog;
    /// <summary>
    /// The object behind which the blur was started. The blur must be ended for the same object, even if this component has moved to
    /// another dialog.
    /// </summary>
    SceneObject blurred = null!;
    InternalFlowBgBlur? blurrer;

    public virtual RawImage? GetRawImage() => blurrer ? blurrer.RawImage : null;

    /// <summary>Moves the object to another parent, together with the blurred picture behind it.</summary>
    public virtual void SetParent(SceneObject parent)
    {
        Object.SetParent(parent, false);
        Follow();
    }

    public virtual void SetSiblingIndex(int index)
    {
        Object.SiblingIndex = index;
        Follow();
    }

    void Follow()
    {
        if (blurrer && GetTargetBlurrer() is var target && target.Parent) blurrer.PutBehind(target);
    }

    public virtual SceneObject GetTargetBlurrer()
    {
        var target = Object;
        for (var i = 0; i < parentsToDialog && target.Parent; i++) target = target.Parent;
        return target;
    }

    protected override void OnEnabled()
    {
        blurred = GetTargetBlurrer();
        blurrer = blurred.Parent ? FlowBgController.GetFree() : null;
        if (blurrer) blurrer.StartBlur(blurred);
    }

    protected override void OnDisabled()
    {
        if (!blurrer) return;
        blurrer.EndBlur(blurred);
        FlowBgController.Return(blurrer);
        blurrer = null;
    }
}
