namespace Quillon.UI.Scenery;

/// <summary>Plays the same clip on its object and on all children that have a <see cref="ClipPlayer"/>.</summary>
public sealed class TriggerChildAnimators : Component
{
    [Authored] string trigger = "";

    ClipPlayer[]? anim;

    public void Trigger()
    {
        // The clip players are searched for only once. Objects that are inactive at the first trigger are never animated.
        if (anim is not { Length: > 0 }) anim = GetAllInChildren<ClipPlayer>();
        foreach (var player in anim)
            if (player) player.Play(trigger);
    }
}
