namespace Kestrine.Screens.Friends;

/// <summary>Says something else where the others are people, and not the game's own.</summary>
public sealed class TextAmongPeople : Component
{
    [Inject] readonly FeatureFlags featureFlags = null!;

    [Authored] TamberText label = null!;
    [Authored] string text = "";

    protected override void OnStarted()
    {
        if (featureFlags.FriendListEnabled) label.SetLoc(text);
    }
}
