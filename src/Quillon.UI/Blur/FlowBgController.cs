namespace Quillon.UI.Blur;

public sealed class FlowBgBlurSettings
{
    [Authored] public int MaxBlurCount = 4;
    /// <summary>Keeps one picture for the next dialog; all others go with theirs.</summary>
    [Authored] public bool DisposeOfAdditionalBlurrers = true;
    /// <summary>Without one, that of the name.</summary>
    [Authored] public Shader? BlurShader;
    [Authored] public string BlurShaderName = "blur";
    [Authored] public string RadiusParameter = "_Radius";
    [Authored] public int BlurPasses = 3;
    [Authored] public float BlurRadius = 1.5f;
    /// <summary>The picture is this much smaller than the screen.</summary>
    [Authored] public int DivideResolutionBy = 4;
}

/// <summary>Lies on the root canvas and puts blurred pictures of the screen behind whatever has a <see cref="FlowBgBlurrer"/>.</summary>
public class FlowBgController : Component
{
    /// <summary>Each pass reaches this much of the radius further than the one before, so that their patterns don't add up.</summary>
    const float Widening = 2f / 3;

    /// <summary>Those that are shown, and the first one, which is kept.</summary>
    readonly List<RawImage> blurrers = [];
    readonly HashSet<RawImage> inUse = [];
    Material? blurMaterial;

    [Authored(Inline = true)] public FlowBgBlurSettings Settings { get; set; } = new();
    /// <summary>Without it dialogs come without blur.</summary>
    [Authored] public virtual bool IsEnabled { get; set; } = true;
    /// <summary>The latest one.</summary>
    public static FlowBgController? Instance { get; private set; }

    protected override void OnCreated()
    {
        if (Instance) Log.Warning("FlowBgController instance already exists. We should only ever have 1 instance");
        Instance = this;
    }

    protected override void OnEnabled()
    {
        if (IsEnabled && blurrers.Count == 0 && Settings.MaxBlurCount > 0) CreateNewBlurrer();
    }

    /// <summary>The picture lies directly behind the target. Null when there are as many as there may be.</summary>
    /// <param name="view">Only what this camera sees is shown; without it, what <see cref="GetCamera"/> says.</param>
    public virtual RawImage? StartBlur(SceneObject target, Camera? view = null)
    {
        if (!IsEnabled || !target.Parent || !FindBlurMaterial()) return null;
        var image = blurrers.Find(b => !inUse.Contains(b));
        if (!image && blurrers.Count < Settings.MaxBlurCount) image = CreateNewBlurrer();
        if (!image) return null;
        inUse.Add(image);
        if (!view) view = GetCamera();
        PreCameraRender(view ? view : Camera.Main);
        Capture(FitToScreen(image), view);
        PostCameraRender(view ? view : Camera.Main);
        PutBehind(image, target);
        ActivateBlur(image);
        return image;
    }

    public virtual void EndBlur(RawImage? image)
    {
        if (!image) return;
        inUse.Remove(image);
        // One whose whole layer is going, or being hidden, can't be taken out of it just now.
        var canMove = image.Object.ActiveInHierarchy;
        DeactivateBlur(image);
        if (image != blurrers.FirstOrDefault() && Settings.DisposeOfAdditionalBlurrers)
        {
            blurrers.Remove(image);
            image.Object.Destroy();
        }
        else if (canMove) image.Object.SetParent(Object, false);
    }

    /// <summary>False without the shader that the settings name: dialogs come without blur then.</summary>
    bool FindBlurMaterial()
    {
        var shader = Settings.BlurShader ? Settings.BlurShader : Assets.Load<Shader>(Settings.BlurShaderName);
        if (!shader) return false;
        if (!blurMaterial || blurMaterial.Shader != shader) blurMaterial = new(shader);
        return true;
    }

    internal static void PutBehind(RawImage image, SceneObject target)
    {
        image.Object.SetParent(target.Parent, false);
        image.Rect.StretchToParent();
        var (own, index) = (image.Object.SiblingIndex, target.SiblingIndex);
        image.Object.SiblingIndex = own < index ? index - 1 : index;
    }

    protected virtual RawImage? CreateNewBlurrer()
    {
        if (GetCanvas() is not { } canvas || !canvas)
        {
            Log.Warning("Background blurrer was not given a valid canvas. Do you really want a background blurrer? "
                + "Or make sure the FlowBgInitialiser is on your root UI object.");
            return null;
        }
        var image = new SceneObject("BlurredImage", canvas.Object, active: false).Add<RawImage>();
        image.Touchable = false;
        image.Object.Destroyed += _ => Forget(image);
        SetupBlurObject(image.Object);
        blurrers.Add(image);
        return image;
    }

    /// <summary>A picture also goes with the layer that it lies on.</summary>
    void Forget(RawImage image)
    {
        blurrers.Remove(image);
        inUse.Remove(image);
        DestroyTexture(image);
    }

    /// <summary>The window may have another size since the last dialog.</summary>
    RenderTexture FitToScreen(RawImage image)
    {
        var divisor = Math.Max(1, Settings.DivideResolutionBy);
        var (width, height) = (Math.Max(1, Display.Width / divisor), Math.Max(1, Display.Height / divisor));
        if (image.Texture is RenderTexture kept && kept && kept.Width == width && kept.Height == height) return kept;
        DestroyTexture(image);
        var texture = new RenderTexture(width, height, depth: false);
        image.Texture = texture;
        return texture;
    }

    static void DestroyTexture(RawImage image)
    {
        if (image.Texture is { } texture && texture) texture.Destroy();
    }

    // For games that want more than a blurred picture.

    /// <summary>Without one, all that was on the screen is blurred.</summary>
    protected virtual Camera? GetCamera() => null;
    protected virtual Canvas? GetCanvas() => Get<Canvas>();
    protected virtual void ActivateBlur(RawImage image) => image.Object.Active = true;
    protected virtual void DeactivateBlur(RawImage image) => image.Object.Active = false;
    /// <summary>Once for each picture's object, while it is hidden.</summary>
    protected virtual void SetupBlurObject(SceneObject blurObject) { }
    protected virtual void PreCameraRender(Camera? camera) { }
    protected virtual void PostCameraRender(Camera? camera) { }

    /// <summary>Fills a texture with the picture that was drawn last, or with a camera's, blurred.</summary>
    protected virtual void Capture(RenderTexture into, Camera? view)
    {
        var other = new RenderTexture(into.Width, into.Height, depth: false);
        var screen = view ? Photograph(view, into) : Drawing.CaptureScreen();
        Drawing.Blit(screen, into);
        var radius = Shader.Property(Settings.RadiusParameter);
        for (var pass = 0; pass < Settings.BlurPasses; pass++)
        {
            blurMaterial!.Properties.Set(radius, Settings.BlurRadius * (1 + pass * Widening));
            Drawing.Blit(into, other, blurMaterial);
            Drawing.Blit(other, into, blurMaterial);
        }
        screen.Destroy();
        other.Destroy();
    }

    static RenderTexture Photograph(Camera view, RenderTexture size)
    {
        var picture = new RenderTexture(size.Width, size.Height);
        var target = view.Target;
        view.Target = picture;
        view.Render();
        view.Target = target;
        return picture;
    }
}

/// <summary>Blurs what lies behind this object, or behind one above it, while it is enabled.</summary>
public class FlowBgBlurrer : Component
{
    /// <summary>How many parents up the dialog's root is.</summary>
    [Authored] int parentsToDialog;
    /// <summary>The picture goes back to where it came from, even if another controller has come since.</summary>
    FlowBgController? controller;
    RawImage? image;

    public virtual RawImage? GetRawImage() => image;

    /// <summary>Moves the object together with the picture behind it.</summary>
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
        if (image && GetTargetBlurrer() is var target && target.Parent) FlowBgController.PutBehind(image, target);
    }

    public virtual SceneObject GetTargetBlurrer()
    {
        var target = Object;
        for (var i = 0; i < parentsToDialog && target.Parent; i++) target = target.Parent;
        return target;
    }

    protected override void OnEnabled()
    {
        controller = FlowBgController.Instance;
        if (controller) image = controller.StartBlur(GetTargetBlurrer());
    }

    protected override void OnDisabled()
    {
        if (controller) controller.EndBlur(image);
        image = null;
    }
}
