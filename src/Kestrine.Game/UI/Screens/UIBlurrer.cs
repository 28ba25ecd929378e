using Quillon.UI.Blur;
using Vantor.Animation;

namespace Kestrine.Game.UI.Screens;

/// <summary>Fades in a blurred picture of the last frame behind a dialog, and fades it out again.</summary>
public sealed class UIBlurrer
{
    public const float FadeTime = 0.14f;

    [Inject] readonly GameCanvas gameCanvas = null!;
    [Inject] readonly VantorFactory vantorFactory = null!;
    [Inject(Optional = true)] readonly KestrineFeatureScaling? featureScaling = null;

    readonly Dictionary<SceneObject, RawImage> blurrersByObject = [];

    public bool UiBlurEnabled => featureScaling is not { CanUiBlur: false };

    public CanvasGroup? GetBlurrerCanvasGroup(SceneObject gameObjectToBeBehind) =>
        blurrersByObject.TryGetValue(gameObjectToBeBehind, out var image) && image ? image.Get<CanvasGroup>() : null;

    public void StartBlurBehindObject(SceneObject gameObjectToBeBehind, float fadeTime = FadeTime)
    {
        StopBlur(gameObjectToBeBehind);
        if (!UiBlurEnabled) return;
        var view = gameCanvas.ShouldUse3dSceneForBgBlur() && Camera.Main is { } main && main && main.IsActiveAndEnabled ? main : null;
        if (!gameObjectToBeBehind.Parent || FlowBgController.GetFree() is not { } blurrer || !blurrer) return;
        blurrer.StartBlur(gameObjectToBeBehind, view);
        var image = blurrer.RawImage;
        image.Object.AddMissingComponent<CanvasGroup>().Alpha = 0;
        var toEdges = vantorFactory.AddComponentIfMissing<UISafeRegionClampableElement>(image.Object)!;
        toEdges.ClampToTop = true;
        toEdges.ClampToLeft = true;
        toEdges.ClampToRight = true;
        toEdges.ClampToBottom = true;
        toEdges.ApplySafeRegion();
        blurrersByObject[gameObjectToBeBehind] = image;
        // The dialog may be destroyed without being closed.
        gameObjectToBeBehind.Destroyed += StopBlur;
        Fade(gameObjectToBeBehind, 1, fadeTime);
    }

    /// <summary>Moves every picture right behind its dialog in the order of siblings.</summary>
    public void RefreshBlurrerPositions()
    {
        foreach (var (before, image) in blurrersByObject)
        {
            if (!image) continue;
            if (image.Object.Parent != before.Parent) image.Object.SetParent(before.Parent, keepWorldPlacement: false);
            var own = image.Object.SiblingIndex;
            var index = before.SiblingIndex;
            image.Object.SiblingIndex = own < index ? index - 1 : index;
        }
    }

    /// <summary>Fades out the blurred picture behind a dialog. To be called when the dialog begins to close.</summary>
    public void FadeOut(SceneObject gameObjectToBeBehind) => Fade(gameObjectToBeBehind, 0, FadeTime);

    void Fade(SceneObject gameObjectToBeBehind, float alpha, float fadeTime)
    {
        if (GetBlurrerCanvasGroup(gameObjectToBeBehind) is not { } group || !group) return;
        Tweens.KillAll(group);
        var fade = Tweens.To(() => group.Alpha, now => group.Alpha = now, alpha, fadeTime);
        fade.Unscaled = true;
        fade.SetOwner(group);
    }

    public void StopBlur(SceneObject gameObjectToBeBehind)
    {
        if (!blurrersByObject.Remove(gameObjectToBeBehind, out var image)) return;
        gameObjectToBeBehind.Destroyed -= StopBlur;
        if (!image || image.Get<InternalFlowBgBlur>() is not { } blurrer || !blurrer) return;
        blurrer.EndBlur(gameObjectToBeBehind);
        FlowBgController.Return(blurrer);
    }
}
