namespace Kestrine.Play.Notes;

/// <summary>Sounds for those who write charts, from an emitter of its own. The sound is an event of the sound project, by name.</summary>
public sealed class NoteSoundSource : Component
{
    [Inject] readonly QuillAudio quillAudio = null!;

    [Authored] string sound = null!;

    public void Play() => quillAudio.PostEvent(sound, Object);
}
