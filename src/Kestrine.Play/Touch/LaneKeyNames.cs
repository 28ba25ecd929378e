namespace Kestrine.Play.Touch;

/// <summary>Has a label name the lanes' keys as the player's own keyboard does.</summary>
public sealed class LaneKeyNames : Component
{
    [Authored] TamberText label = null!;
    /// <summary>All that it shows. Without one, the keys stand in its text.</summary>
    [Authored] Key key = Key.None;

    protected override void OnEnabled()
    {
        if (key == Key.None) LaneKeys.Show(label, label.LocalisedKey);
        else label.SetText(LaneKeys.NameOf(key));
    }
}
