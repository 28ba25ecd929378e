namespace Kestrine.Game.Widgets.Cosmetics;

/// <summary>Shows the emoji that the template names. It is only loaded while this object is active.</summary>
public sealed class EmojiAutoLoader : Component
{
    [Inject] readonly GameConfig gameConfig = null!;

    [Authored] EmojiElement? emojiElement = null;
    [Authored] uint emojiToLoad = 0;

    [Inject]
    void OnInject()
    {
        if (IsActiveAndEnabled) Show();
    }

    protected override void OnEnabled()
    {
        // Objects of a scene are enabled before their services are injected.
        if (gameConfig != null) Show();
    }

    protected override void OnDisabled()
    {
        if (emojiElement) emojiElement.CleanupLoadedAsset();
    }

    void Show()
    {
        if (emojiElement) emojiElement.Setup(Array.Find(gameConfig.Emojis, emoji => emoji.id == emojiToLoad));
    }
}
