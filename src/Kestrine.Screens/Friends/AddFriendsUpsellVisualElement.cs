using Kestrine.Game.Widgets.Cosmetics;

namespace Kestrine.Screens.Friends;

/// <summary>Shows the emojis that friends could send. The animation restarts each time it is shown.</summary>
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
