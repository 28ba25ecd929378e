namespace Quillon.UI.Blur;

public interface ICanvasCameraProvider
{
    /// <summary>Returns the camera whose view is blurred. Null to blur the whole screen.</summary>
    Camera? GetCamera();
    Canvas? GetCanvas();
}

/// <summary>Shows and hides the blurred pictures behind dialogs. A game can implement this interface to fade them, for example.</summary>
public interface IBlurActivator
{
    void ActivateBlur(RawImage image);
    void DeactivateBlur(RawImage image);
    /// <summary>Called after a blurred picture was created. <paramref name="blurObject"/> is its object, which is still hidden.</summary>
    void SetupBlurObject(SceneObject blurObject);
    void PreCameraRender(Camera? camera);
    void PostCameraRender(Camera? camera);
}

/// <summary>A component of the root canvas, which provides the blurred pictures of the screen behind dialogs.</summary>
public class FlowBgController : Component, ICanvasCameraProvider, IBlurActivator
{
    /// <summary>The blurred pictures in use, and the first one that was created, which is kept even while no dialog uses it.</summary>
    readonly List<InternalFlowBgBlur> blurrers = [];

    [Authored(Inline = true)] public FlowBgBlurSettings Settings { get; set; } = new();
    /// <summary>Whether dialogs are shown with a blur.</summary>
    [Authored] public virtual bool IsEnabled { get; set; } = true;
    /// <summary>The last controller that was created.</summary>
    public static FlowBgController? Instance { get; private set; }

    protected override void OnCreated()
    {
        if (Instance) EngineLog.Warning("FlowBgController instance already exists. We should only ever have 1 instance");
        Instance = this;
    }

    protected override void OnEnabled()
    {
        if (IsEnabled && blurrers.Count == 0 && Settings.MaxBlurCount > 0) CreateNewBlurrer();
    }

    /// <summary>
    /// Returns an unused picture for the blurred background of a dialog. Null if the limit is reached, or if blurring is disabled or its
    /// shader is missing: the dialog then has no blur.
    /// </summary>
    public static InternalFlowBgBlur? GetFree()
    {
        if (!Instance || !Instance.IsEnabled || !Instance.Settings.FindShader()) return null;
        if (Instance.blurrers.Find(static blurrer => !blurrer.Active) is { } free && free) return free;
        return Instance.blurrers.Count < Instance.Settings.MaxBlurCount ? Instance.CreateNewBlurrer() : null;
    }

    public static void Return(InternalFlowBgBlur blurrer)
    {
        if (!Instance || !Instance.IsEnabled) return;
        var blurrers = Instance.blurrers;
        if (Instance.Settings.DisposeOfAdditionalBlurrers && blurrers.Count > 0 && blurrer != blurrers[0])
        {
            blurrers.Remove(blurrer);
            blurrer.Object.Destroy();
        }
        // While the whole layer is being destroyed or hidden, its picture can't be moved to another parent.
        else if (blurrer.Object.Parent is { } layer && layer && layer.ActiveInHierarchy) blurrer.SetParent(Instance.Object);
    }

    public virtual InternalFlowBgBlur? CreateNewBlurrer()
    {
        if (!Instance || InternalFlowBgBlur.Create(this, this, Settings) is not { } blurrer || !blurrer) return null;
        blurrers.Add(blurrer);
        // The picture can be destroyed together with the dialog's layer that it lies on. Then it mustn't stay in the list.
        blurrer.Object.Destroyed += _ => blurrers.Remove(blurrer);
        return blurrer;
    }

    public virtual Camera? GetCamera() => null;
    public virtual Canvas? GetCanvas() => Get<Canvas>();
    public virtual void ActivateBlur(RawImage image) => image.Object.Active = true;
    public virtual void DeactivateBlur(RawImage image) => image.Object.Active = false;
    public virtual void SetupBlurObject(SceneObject blurObject) { }
    public virtual void PreCameraRender(Camera? camera) { }
    public virtual void PostCameraRender(Camera? camera) { }
}
