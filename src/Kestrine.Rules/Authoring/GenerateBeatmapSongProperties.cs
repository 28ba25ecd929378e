namespace Kestrine.Rules.Authoring;

/// <summary>Finds the song's settings among the records of a note track.</summary>
public sealed class GenerateBeatmapSongProperties(MidiValueConverter values, SongConfig? songs = null)
{
    public int GetSilentBeat(IEnumerable<MidiCCData>? continuousControllers) =>
        continuousControllers?.FirstOrDefault(c => values.IsSilentBeat(c.Channel)) is { } silence ? WholeNumber(silence) : 0;

    public float GetTempo(IEnumerable<TempoMidiData> tempos, MidiBuildResult result)
    {
        var tempo = tempos.FirstOrDefault()?.Tempo ?? 0;
        if (tempo > 0 && !float.IsInfinity(tempo)) return tempo;
        if (float.IsInfinity(tempo)) result.AddError("BPM is set to Infinity");
        // A text that couldn't be parsed has no tempo either, but its error was already reported.
        else if (result.Success) result.AddError("The track has no tempo");
        return 0;
    }

    public int GetTimeSignature(IEnumerable<TempoMidiData> tempos) =>
        tempos.FirstOrDefault()?.TimeSignature ?? MidiValueConverter.DefaultTimeSignature;

    public string GetLyrics(IEnumerable<LyricsMidiData> lyrics) =>
        lyrics.FirstOrDefault()?.Lyrics.Replace("\t", "").Replace("\r", "") ?? "";

    public SongDifficulty? GetDifficulty(IEnumerable<MidiCCData> continuousControllers)
    {
        var id = continuousControllers.FirstOrDefault(c => values.IsDifficulty(c.Channel)) is { } difficulty ? WholeNumber(difficulty) : -1;
        return songs?.SongDifficulties.FirstOrDefault(d => d.id == id);
    }

    /// <summary>Converts a setting that is a count or an id back to a whole number, since the parser divides every value by 100.</summary>
    static int WholeNumber(MidiCCData setting) => (int)MathF.Round(setting.Value * 100);
}
