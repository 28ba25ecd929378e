/*
 * Keeps one raw image with a blurred capture and moves it behind the object that needs it. Create
 * must be used to make it, since it supplies the camera provider, the activator and the capture
 * component. StartBlur and EndBlur edit the list of targets, and ProcessBlurrers then moves,
 * captures, shows or hides the picture.
 */
namespace Quillon.UI.Blur;

/// <summary>
/// A blurred picture of the screen. It is placed directly behind the last object that requested it, and hidden if there is none.
/// </summary>
public class InternalFlowBgBlur : Component
{
    /// <summary>
    /// In order of request: when the last one ends, the picture goes back to the one before.
    /// </summary>
    readonly List<SceneObject> targets = [];
    ICanvasCameraProvider canvasCameraProvider = null!;
    IBlurActivator activator = null!;
    InternalFlowBgBlurCapture capture = null!;

    public virtual RawImage RawImage => Get<RawImage>()!;
    public virtual bool Active => targets.Count > 0;

    public static InternalFlowBgBlur? Create(ICanvasCameraProvider provider, IBlurActivator activator, FlowBgBlurSettings settings)
    {
        if (provider.GetCanvas() is not { } canvas || !canvas)
        {
            EngineLog.Warning("Background blurrer was not given a valid canvas. Do you really want a background blurrer? "
                + "Or make sure the FlowBgInitialiser is on your root UI object.");
            return null;
        }

        var picture = new SceneObject("BlurredImage", canvas.Object, active: false);
        picture.Add<RawImage>().Touchable = false;

        var blurrer = picture.Add<InternalFlowBgBlur>();
        blurrer.canvasCameraProvider = provider;
        blurrer.activator = activator;
        blurrer.capture = picture.Add<InternalFlowBgBlurCapture>();
        blurrer.capture.Init(settings);
        blurrer.Rect.StretchToParent();

        activator.SetupBlurObject(picture);
        return blurrer;
    }

    /// <param name="view">The camera whose view is blurred. If it is null, the provider's camera is used.</param>
    public virtual void StartBlur(SceneObject target, Camera? view = null)
    {
        if (!targets.Contains(target)) targets.Add(target);
        ProcessBlurrers(wasAdd: true, view);
    }

    public virtual void EndBlur(SceneObject target)
    {
        targets.Remove(target);
        ProcessBlurrers(wasAdd: false);
    }

    public virtual void SetParent(SceneObject? parent) => Object.SetParent(parent, false);

    void Capture(Camera? view)
    {
        activator.PreCameraRender(view ? view : Camera.Main);
        capture.CaptureBackground(view);
        activator.PostCameraRender(view ? view : Camera.Main);
    }

    protected virtual void ProcessBlurrers(bool wasAdd, Camera? view = null)
    {
        // Targets destroyed without an EndBlur call are dropped, so that the last entry is an
        // object that still exists.
        targets.RemoveAll(static target => !target);
        if (targets.Count == 0)
        {
            activator.DeactivateBlur(RawImage);
            return;
        }
        PutBehind(targets[^1]);
        // Only a new request takes a new capture. It comes before activation, so a picture that is
        // still hidden isn't part of it.
        if (wasAdd) Capture(view ? view : canvasCameraProvider.GetCamera());
        activator.ActivateBlur(RawImage);
    }

    internal void PutBehind(SceneObject target)
    {
        // The parent must be set first, because sibling indexes only compare under the same
        // parent.
        SetParent(target.Parent);
        Rect.StretchToParent();
        var own = Object.SiblingIndex;
        var index = target.SiblingIndex;
        // Taking the picture out from below the target shifts the target down by one. From 1 with
        // the target at 4, it goes to 3; from 5 with the target at 2, it goes to 2 and pushes the
        // target to 3.
        Object.SiblingIndex = own < index ? index - 1 : index;
    }
}
