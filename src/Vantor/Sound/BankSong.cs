namespace Vantor.Sound;

/// <summary>A song as the music system plays it: its sound, its tempo and metre, and the stretches that have a name.</summary>
public sealed class BankSong(
    string name, Music music, BandLevels levels, double bpm, Metre metre, IReadOnlyDictionary<string, SongSegment> segments)
{
    public string Name => name;
    public uint Id { get; } = SoundId.Of(name);
    public Music Music => music;
    public double FramesPerBeat { get; } = ISoundOutput.Rate * 60 / bpm;
    public Metre Metre => metre;
    public BandLevels Levels => levels;

    /// <summary>Returns the segment of that name. A song without it plays from its start.</summary>
    public SongSegment Segment(string segment) => segments.GetValueOrDefault(segment);
}

/// <summary>In frames of the song. A segment with an end loops; one without plays on to the song's end.</summary>
public readonly record struct SongSegment(long From, long To);
