using Composer.Scores;

namespace Composer.Synthesis;

/// <summary>Whoever can turn notes into sound.</summary>
public interface IPlayer
{
    Stereo Play(IReadOnlyList<Note> notes, double secondsPerBeat, int samples);
}
