using System.Collections;
using Kestrine.Game.UI.Images;
using Kestrine.Game.Widgets.Cosmetics;
using Kestrine.Game.Widgets.Players;

namespace Kestrine.Screens.Customisations;

/// <summary>Something to wear. What the player doesn't have yet lies in the dark.</summary>
public sealed class CosmeticElement : UIElement
{
    [Authored] StreamableImageUI? streamableImageUI = null;
    [Authored] EmojiElement? emojiElement = null;
    [Authored] CallingCardElement? callingCardElement = null;
    /// <summary>Without one, it is only looked at.</summary>
    [Authored] UIToggle? toggle = null;
    [Authored] FlowMultiToggle? state = null;
    /// <summary>As it comes out of the dark.</summary>
    [Authored] FlowMotion? unlockAnimation = null;

    /// <summary>What the configuration calls it.</summary>
    public string Label { get; private set; } = "";

    /// <summary>It takes no taps.</summary>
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

    /// <param name="owned">The player's own, which may show how far it has come.</param>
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
        if (state) (state["locked"], state["new"]) = (isLocked, isNew);
        if (toggle) toggle.Locked = isLocked;
    }
}
