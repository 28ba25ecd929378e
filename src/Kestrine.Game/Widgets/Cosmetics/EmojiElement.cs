using Kestrine.Game.Delivery.Queue;
using Kestrine.Game.UI.Images;

namespace Kestrine.Game.Widgets.Cosmetics;

/// <summary>Shows an emoji, animated or still, scaled to fit its parent.</summary>
public sealed class EmojiElement : UIElement
{
    /// <summary>The side of the square in which emojis' templates are drawn.</summary>
    const float FullSize = 256;

    [Inject] readonly VantorFactory factory = null!;
    [Inject] readonly VantorAssetAssetLoader assetLoader = null!;

    [Authored] UIRect? emojiParent = null;
    [Authored] UIButton? button = null;
    [Authored] EmojiElementState? states = null;
    [Authored] KestrineVantorAssetLoaderProgressElement? downloadProgressElement = null;

    ShownAsset<Template>? shown;
    EmojiVisualElement? emojiVisuals;
    Action<EmojiTemplate>? onSelected;
    EmojiTemplate? emoji;
    bool animating = true;

    public VantorAsset? PrefabAsset => emoji?.prefab;

    protected override void OnStarted() => button.TryAddListener(() =>
    {
        if (emoji != null) onSelected?.Invoke(emoji);
    });

    public void Setup(EmojiTemplate? emoji, Action<EmojiTemplate>? onSelected = null, bool animating = true)
    {
        if (emoji == this.emoji) return;
        this.emoji = emoji;
        this.onSelected = onSelected;
        this.animating = animating;
        (shown ??= new(Object, assetLoader, states, Show, downloadProgressElement, AssetLoadingPriority.EMOJI_PRIORITY))
            .Load(emoji?.prefab, OnLoadComplete);
        // Called here, too, since Show isn't called if the new emoji has the same template as the last one.
        SetAnimating(animating);
    }

    void Show(Template? template)
    {
        if (emojiVisuals) emojiVisuals.Object.Destroy();
        emojiVisuals = template && emojiParent
            ? factory.InstantiateFromPrefab<EmojiVisualElement>(template.Original, emojiParent.Object) : null;
        OnRectChanged();
        SetAnimating(animating);
    }

    void OnLoadComplete()
    {
        if (emoji != null && !emojiVisuals) shown!.Reject();
    }

    protected override void OnRectChanged()
    {
        if (emojiVisuals && emojiParent)
            emojiVisuals.Object.LocalScale = new(emojiParent.Width / FullSize, emojiParent.Height / FullSize, 1);
    }

    public void SetAnimating(bool animating)
    {
        this.animating = animating;
        if (emojiVisuals) emojiVisuals.SetAnimating(animating);
    }

    public void ToggleAnimating() => SetAnimating(!animating);

    public void CleanupLoadedAsset()
    {
        shown?.Release();
        emoji = null;
    }
}

public sealed class EmojiElementState : TypedFlowMultiToggle<ShownAssetState>;

/// <summary>The root of an emoji's template.</summary>
public sealed class EmojiVisualElement : UIElement
{
    /// <summary>The emoji's looping animation.</summary>
    [Authored] FlowMotion? animator = null;

    bool isAnimating;

    public void SetAnimating(bool animating)
    {
        isAnimating = animating;
        if (!animator) return;
        if (animating) animator.PlayForward();
        else animator.Pause();
    }

    /// <summary>Resumes the animation, which was paused when the emoji was hidden.</summary>
    protected override void OnEnabled()
    {
        if (isAnimating) SetAnimating(true);
    }
}
