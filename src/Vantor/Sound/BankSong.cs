namespace Vantor.Sound;

/// <summary>A song with everything that the music system needs: its sound, its tempo and metre, and its named segments.</summary>
public sealed class BankSong(
    string name, Music music, BandLevels levels, double bpm, Metre metre, IReadOnlyDictionary<string, SongSegment> segments)
{
    public string Name => name;
    public uint Id { get; } = SoundId.Of(name);
    public Music Music => music;
    public double FramesPerBeat { get; } = ISoundOutput.Rate * 60 / bpm;
    public Metre Metre => metre;
    public BandLevels Levels => levels;

    /// <summary>Returns the segment with this name. If the song doesn't have it, the whole song is returned as a segment.</summary>
    public SongSegment Segment(string segment) => segments.GetValueOrDefault(segment);
}

/// <summary>
/// The start and end of a segment, in frames of the song. A segment with an end loops. A segment without an end continues to the song's
/// end.
/// </summary>
public readonly record struct SongSegment(long From, long To);
