namespace Quillon.UI.Scenery;

/// <summary>Has everything below it play the clip of the same name.</summary>
public sealed class TriggerChildAnimators : Component
{
    [Authored] string trigger = "";

    ClipPlayer[]? anim;

    public void Trigger()
    {
        // Those that are hidden at first stay out of it.
        if (anim is not { Length: > 0 }) anim = GetAllInChildren<ClipPlayer>();
        foreach (var player in anim)
            if (player) player.Play(trigger);
    }
}
