using System.Globalization;

namespace Kestrine.Rules.Authoring;

/// <summary>Thrown when one of the records can't be parsed.</summary>
public sealed class NoteTrackException(int line, string reason) : FormatException(reason)
{
    public int Line => line;
}

/// <summary>
/// Parses a note track. Its records are separated by semicolons: the lyrics, tempo:signature, the number of notes, each note as
/// note:start:end:velocity, the number of settings, and each setting as beat:controller:value. Line breaks around records are ignored, so a
/// file may contain one record per line.
/// </summary>
public static class MidiCommandsParser
{
    /// <summary>The highest plausible tempo, in beats per minute.</summary>
    const float HighestTempo = 1000;

    /// <exception cref="FormatException">The text isn't a valid note track, for example because records are missing.</exception>
    public static List<IMidiData> ParseMidiCommandsString(string? midiCommandsString)
    {
        if (string.IsNullOrEmpty(midiCommandsString)) return [];
        var records = midiCommandsString.Split(';');
        if (records.Length < 3) throw new FormatException("A note track has at least lyrics, a tempo and a number of notes");

        var tempo = ReadTempo(records[1]);
        var data = new List<IMidiData> { new LyricsMidiData(records[0]), tempo };
        var notes = ReadCount(records, 2);
        var lastBeat = PlayableChart.LongestSong / 60 * (tempo.Tempo is > 0 and < HighestTempo ? tempo.Tempo : HighestTempo);
        for (var i = 3; i < 3 + notes; i++)
            try
            {
                if (ReadNote(records[i], lastBeat) is { } note) data.Add(note);
            }
            catch (FormatException error)
            {
                var before = string.Join(';', records[..(i + 1)]).AsSpan().TrimEnd();
                throw new NoteTrackException(before.Count('\n') + 1, error.Message);
            }

        if (records.Length == 3 + notes) return data;
        if (records[3 + notes].Contains(':'))
            throw new FormatException($"{notes} notes are announced, and there is another: {records[3 + notes].Trim()}");
        var settings = ReadCount(records, 3 + notes);
        foreach (var record in records.AsSpan(4 + notes, settings))
            if (ReadSetting(record) is { } setting) data.Add(setting);
        return data;
    }

    static int ReadCount(string[] records, int index)
    {
        _ = int.TryParse(records[index], CultureInfo.InvariantCulture, out var count);
        if (count < 0 || count > records.Length - index - 1)
            throw new FormatException($"{count} records are announced, {records.Length - index - 1} follow");
        return count;
    }

    static TempoMidiData ReadTempo(string record)
    {
        var parts = Split(record);
        return new TempoMidiData((float)Math.Round(NumberOrZero(0), 3), (int)Math.Round(NumberOrZero(1)));

        double NumberOrZero(int index) => index < parts.Length && TryNumber(parts[index], out var number) ? number : 0;
    }

    static MidiNoteData? ReadNote(string record, double lastBeat)
    {
        if (Split(record) is not [var id, var from, var to, var strength]) return null;
        if (!TryNumber(from, out var start) || !TryNumber(to, out var end) || !TryNumber(strength, out var velocity)) return null;
        if (!int.TryParse(id, CultureInfo.InvariantCulture, out var note)) throw new FormatException($"'{id}' is no note number");
        // Written so that NaN fails, too.
        if (!(start <= lastBeat && end <= lastBeat))
            throw new FormatException(
                $"'{record.Trim()}' lies outside the song: none is longer than {PlayableChart.LongestSong / 60} minutes");
        return new MidiNoteData(note, Beat(start), Beat(end), (int)velocity);
    }

    static MidiCCData? ReadSetting(string record)
    {
        if (Split(record) is not [var from, var controller, var sent]) return null;
        var whole = TryNumber(from, out var start) & TryNumber(controller, out var channel) & TryNumber(sent, out var value);
        return whole ? new MidiCCData(Beat(start), (int)channel, (float)(value / 100)) : null;
    }

    static string[] Split(string record) => record.Split(':', StringSplitOptions.RemoveEmptyEntries);

    static float Beat(double value) => (float)Math.Round(value, 3);

    /// <summary>Parses a number with a decimal point. The audio workstation writes numbers like this in every language.</summary>
    static bool TryNumber(string text, out double number) => !text.Contains(',')
        ? double.TryParse(text, NumberStyles.Float, CultureInfo.InvariantCulture, out number)
        : throw new FormatException($"'{text.Trim()}' is no number: decimals follow a point");
}
