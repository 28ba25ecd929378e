using Vantor.Text;

namespace Quillon.UI.Scenery;

/// <summary>Shows the player's name in a scene.</summary>
public sealed class NameText : Component
{
    const string NameKey = "CachedPlayerUsername";

    protected override void OnStarted()
    {
        if (Object.Get<WorldText>() is { } text) text.Text = Prefs.GetString(NameKey);
    }
}
