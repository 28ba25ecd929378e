using Composer.Scores;

namespace Composer.Synthesis;

/// <summary>Turns notes into sound, as one kind of instrument.</summary>
public interface IPlayer
{
    Stereo Play(IReadOnlyList<Note> notes, double secondsPerBeat, int samples);
}
