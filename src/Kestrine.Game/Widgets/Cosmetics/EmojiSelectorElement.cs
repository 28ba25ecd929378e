/*
 * Wraps an EmojiElement with a lock: a click on the emoji reports to onSelected, a click on
 * lockedButton to onLockedSelected, and IsLocked switches the look between the two.
 */
namespace Kestrine.Game.Widgets.Cosmetics;

/// <summary>An emoji that the player can choose, or has to win first.</summary>
public sealed class EmojiSelectorElement : UIElement
{
    [Authored] string LockedState = "Locked";
    [Authored] EmojiElement emojiElement = null!;
    [Authored] FlowMultiToggle? state = null;
    [Authored] UIButton? lockedButton = null;

    EmojiTemplate? emoji;
    Action<EmojiTemplate>? onLockedSelected;

    public bool IsLocked
    {
        get => state && state[LockedState];
        set
        {
            if (state) state[LockedState] = value;
        }
    }

    protected override void OnStarted() => lockedButton.TryAddListener(() =>
    {
        if (emoji != null) onLockedSelected?.Invoke(emoji);
    });

    public void Setup(EmojiTemplate emoji, Action<EmojiTemplate>? onSelected, Action<EmojiTemplate>? onLockedSelected = null)
    {
        this.emoji = emoji;
        this.onLockedSelected = onLockedSelected;
        emojiElement.Setup(emoji, onSelected);
        // Setup leaves the element unlocked, so a caller that wants it locked sets IsLocked
        // afterwards.
        IsLocked = false;
    }
}
