namespace Kestrine.Game.Sound;

/// <summary>Plays sounds when a button is pressed and released. The fields contain the names of events in the sound project.</summary>
public sealed class AudioButton : Component, IPointerDown, IPointerUp
{
    [Authored] string? downSound = null;
    [Authored] string? releaseSound = null;
    [Authored] string? downSoundDisabled = null;
    [Authored] string? releaseSoundDisabled = null;
    /// <summary>While this control is disabled, the sounds for disabled buttons are played.</summary>
    [Authored] Control? standardButton = null;

    public bool IsDisabled => standardButton && !standardButton.IsInteractable;

    public void OnPointerDown(PointerEvent e) => PostEvent(IsDisabled ? downSoundDisabled : downSound);

    public void OnPointerUp(PointerEvent e) => PostEvent(IsDisabled ? releaseSoundDisabled : releaseSound);

    protected override void OnValidate()
    {
        if (!standardButton) standardButton = GetInChildren<Button>(includeInactive: true);
    }

    void PostEvent(string? sound)
    {
        var audio = QuillAudio.Instance;
        if (sound != null && audio) audio.PostEvent(sound, Object);
    }
}
