namespace Kestrine.Game.Sound;

/// <summary>Plays sounds when a button is pressed and released. They are events of the sound project, by name.</summary>
public sealed class AudioButton : Component, IPointerDown, IPointerUp
{
    [Authored] string? downSound = null;
    [Authored] string? releaseSound = null;
    [Authored] string? downSoundDisabled = null;
    [Authored] string? releaseSoundDisabled = null;
    /// <summary>The button whose state counts; without one, the sounds are those of a working button.</summary>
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
