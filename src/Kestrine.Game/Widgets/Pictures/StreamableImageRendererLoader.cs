using Kestrine.Game.Delivery.Files;

namespace Kestrine.Game.Widgets.Pictures;

/// <summary>Shows a streamed picture on an object in the scene, which gets the picture's proportions.</summary>
public sealed class StreamableImageRendererLoader : Component
{
    static readonly int albedo = Shader.Property("_albedo"), albedoArea = Shader.Property("_albedo_ST");

    [Inject] readonly IStreamableImageController streamableImageController = null!;

    [Authored] Renderer? renderer = null;
    /// <summary>Has the states IsLoading, IsLoaded and IsBroken.</summary>
    [Authored] FlowMultiToggle? state = null;

    StreamableImage? streamableImage;
    Vector3? fullScale;

    public Renderer? Renderer => renderer;

    protected override void OnCreated()
    {
        if (!renderer) return;
        fullScale ??= renderer.Object.LocalScale;
        if (streamableImage == null) renderer.Enabled = false;
    }

    public void Load(StreamableImage? image)
    {
        if (image == streamableImage) return;
        Cleanup();
        streamableImage = image;
        SetState(isLoading: false, isLoaded: false, isBroken: false);
        if (image?.IsValidURL() != true) return;
        SetState(isLoading: true, isLoaded: false, isBroken: false);
        streamableImageController.LoadImage(image, OnImageLoad);
    }

    void OnImageLoad(Texture? texture)
    {
        if (!this) return;
        if (renderer) renderer.Enabled = texture;
        if (renderer && texture)
        {
            (renderer.Overrides ??= new()).Set(albedo, texture);
            ShowArea(streamableImage!.GetUVArea());
        }
        SetState(isLoading: false, isLoaded: renderer && texture, isBroken: !renderer || !texture);
    }

    void ShowArea(Rect area)
    {
        if (!renderer) return;
        (renderer.Overrides ??= new()).Set(albedoArea, new Vector4(area.Width, area.Height, area.X, area.Y));
        fullScale ??= renderer.Object.LocalScale;
        renderer.Object.LocalScale = fullScale.Value * new Vector3(area.Width, area.Height, 1);
    }

    void SetState(bool isLoading, bool isLoaded, bool isBroken)
    {
        if (!state) return;
        state["IsLoading"] = isLoading;
        state["IsLoaded"] = isLoaded;
        state["IsBroken"] = isBroken;
    }

    void Cleanup()
    {
        if (streamableImage == null) return;
        streamableImageController.RemoveInterestInImage(streamableImage, OnImageLoad);
        streamableImage = null;
        // The texture is unloaded as soon as nothing uses it. The renderer would then draw a white area.
        if (renderer && renderer.Overrides?.Has(albedo) == true) renderer.Enabled = false;
        ShowArea(new(0, 0, 1, 1));
    }

    protected override void OnDestroyed() => Cleanup();
}
