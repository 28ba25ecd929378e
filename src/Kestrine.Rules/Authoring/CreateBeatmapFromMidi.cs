/*
 * Parses the text of a note track once, sorts the records by type and hands each kind to the
 * builder that reads it. Format errors are collected in the caller's result instead of being
 * thrown. Create returns a value even then, so the caller must look at result to know whether the
 * chart is usable.
 */
namespace Kestrine.Rules.Authoring;

/// <summary>Builds a chart and its song's settings from the text of a note track.</summary>
public sealed class CreateBeatmapFromMidi(GameConfig? game = null, SongConfig? songs = null)
{
    readonly MidiValueConverter values = new(game);

    public BeatmapBuilderData Create(string? reaperMidiString, MidiBuildResult result)
    {
        List<IMidiData> data;
        try
        {
            data = MidiCommandsParser.ParseMidiCommandsString(reaperMidiString);
        }
        catch (FormatException error)
        {
            result.AddError(error.Message);
            if (error is NoteTrackException { Line: var line }) result.Line = line;
            // The builders below still run on no records and give an empty chart. The error is
            // already in result, which keeps GetTempo from also reporting a missing tempo.
            data = [];
        }

        var settings = GetMidiData<MidiCCData>(data);
        var tempos = GetMidiData<TempoMidiData>(data);
        var song = new GenerateBeatmapSongProperties(values, songs);
        return new BeatmapBuilderData
        {
            Interactions = new InteractionsBuilder(values).Generate(GetMidiData<MidiNoteData>(data), settings, result),
            SilentBeats = song.GetSilentBeat(settings),
            Tempo = song.GetTempo(tempos, result),
            TimeSignature = song.GetTimeSignature(tempos),
            Lyrics = song.GetLyrics(GetMidiData<LyricsMidiData>(data)),
            SongDifficulty = song.GetDifficulty(settings),
        };
    }

    public static List<T> GetMidiData<T>(IEnumerable<IMidiData> data) where T : IMidiData => [.. data.OfType<T>()];
}
