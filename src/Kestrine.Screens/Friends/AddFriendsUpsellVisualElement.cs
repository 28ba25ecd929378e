using Kestrine.Game.Widgets.Cosmetics;

namespace Kestrine.Screens.Friends;

/// <summary>What friends could send: it begins anew each time it is seen.</summary>
public sealed class AddFriendsUpsellVisualElement : UIElement
{
    [Authored] FlowChain emojiAnimations = null!;
    [Authored] EmojiVisualElement[] emojis = [];

    protected override void OnEnabled()
    {
        emojiAnimations.Play();
        foreach (var emoji in emojis) emoji.SetAnimating(true);
    }

    protected override void OnDisabled()
    {
        emojiAnimations.Reset();
        foreach (var emoji in emojis) emoji.SetAnimating(false);
    }
}
