namespace Kestrine.Play.Notes;

/// <summary>Plays a sound for chart authors. The sound's name is that of an event in the sound project.</summary>
public sealed class NoteSoundSource : Component
{
    [Inject] readonly QuillAudio quillAudio = null!;

    [Authored] string sound = null!;

    public void Play() => quillAudio.PostEvent(sound, Object);
}
