namespace Kestrine.Game.Widgets.Players;

/// <summary>An emote, as large as its place. It can be chosen where there is a button.</summary>
public sealed class EmojiElement : UIElement
{
    [Inject] readonly VantorFactory vantorFactory = null!;

    [Authored] UIButton? button = null;
    [Authored] UIRect emojiParent = null!;

    EmojiTemplate? emoji;
    Action<EmojiTemplate>? onSelected;
    Graphic? visuals;

    protected override void OnStarted()
    {
        if (button) button.AddListener(() =>
        {
            if (emoji != null) onSelected?.Invoke(emoji);
        });
    }

    public void Setup(EmojiTemplate? emoji, Action<EmojiTemplate>? onSelected = null)
    {
        this.onSelected = onSelected;
        if (emoji == this.emoji) return;
        CleanupLoadedAsset();
        this.emoji = emoji;
        if (emoji?.prefab != null) vantorFactory.InstantiateFromVantorAssetAsync<Graphic>(emoji.prefab, loaded => Show(loaded, emoji), emojiParent.Object);
    }

    void Show(Graphic? loaded, EmojiTemplate shown)
    {
        // Another may have taken its place meanwhile, or this one may have come twice.
        if (!loaded) return;
        if (!this || shown != emoji || visuals)
        {
            loaded.Object.Destroy();
            return;
        }
        visuals = loaded;
        loaded.Rect.Fill();
    }

    public void CleanupLoadedAsset()
    {
        if (visuals) visuals.Object.Destroy();
        (emoji, visuals) = (null, null);
    }
}
