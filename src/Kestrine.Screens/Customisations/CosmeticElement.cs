using System.Collections;
using Kestrine.Game.UI.Images;
using Kestrine.Game.Widgets.Cosmetics;
using Kestrine.Game.Widgets.Players;

namespace Kestrine.Screens.Customisations;

/// <summary>A cosmetic item. It is darkened while the player doesn't have it.</summary>
public sealed class CosmeticElement : UIElement
{
    [Authored] StreamableImageUI? streamableImageUI = null;
    [Authored] EmojiElement? emojiElement = null;
    [Authored] CallingCardElement? callingCardElement = null;
    /// <summary>Selects the item. Null if the item can't be selected.</summary>
    [Authored] UIToggle? toggle = null;
    [Authored] FlowMultiToggle? state = null;
    /// <summary>Plays when the item is unlocked.</summary>
    [Authored] FlowMotion? unlockAnimation = null;

    /// <summary>The item's name in the configuration.</summary>
    public string Label { get; private set; } = "";

    /// <summary>Ignores taps from now on.</summary>
    public void ShowOnly()
    {
        if (toggle) toggle.Interactable = false;
    }

    public IEnumerator Unlock()
    {
        SetState(isLocked: false, isNew: true);
        if (unlockAnimation) yield return unlockAnimation.PlayCoroutine(SequenceEventActions.PlayFromStart);
    }

    public void ShowPicture(StreamableImage? image)
    {
        if (streamableImageUI) streamableImageUI.Load(image);
    }

    /// <param name="owned">The player's own card with its progress. Null if they don't have it.</param>
    public void ShowCallingCard(CallingCardTemplate card, CallingCardTO? owned)
    {
        if (callingCardElement) callingCardElement.Setup(card, owned);
    }

    public void Setup(string label, ToggleGroup? group, bool isWorn, Action select, Action lockedTapped)
    {
        Label = label;
        if (!toggle) return;
        toggle.AddLockedListener(lockedTapped);
        toggle.SetGroup(group);
        toggle.IsOn = isWorn;
        toggle.AddToggleChangedEvent(change =>
        {
            if (change is { LastOn: false, NowOn: true }) select();
            if (emojiElement) emojiElement.SetAnimating(change.NowOn);
        });
    }

    public void ShowEmoji(EmojiTemplate emoji)
    {
        if (emojiElement) emojiElement.Setup(emoji, animating: false);
    }

    public void SetState(bool isLocked, bool isNew)
    {
        if (state)
        {
            state["locked"] = isLocked;
            state["new"] = isNew;
        }
        if (toggle) toggle.Locked = isLocked;
    }
}
