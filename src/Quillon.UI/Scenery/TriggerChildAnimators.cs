namespace Quillon.UI.Scenery;

/// <summary>Plays the clip with the trigger's name on all animated objects below this one.</summary>
public sealed class TriggerChildAnimators : Component
{
    [Authored] string trigger = "";

    ClipPlayer[]? anim;

    public void Trigger()
    {
        // Searched once: objects that are inactive at the first trigger never take part.
        if (anim is not { Length: > 0 }) anim = GetAllInChildren<ClipPlayer>();
        foreach (var player in anim)
            if (player) player.Play(trigger);
    }
}
