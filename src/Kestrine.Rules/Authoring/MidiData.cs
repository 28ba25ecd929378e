namespace Kestrine.Rules.Authoring;

/// <summary>One record of a note track, the text that a chart is built from.</summary>
public interface IMidiData;

public sealed record LyricsMidiData(string Lyrics) : IMidiData;

public sealed record TempoMidiData(float Tempo, int TimeSignature) : IMidiData;

public sealed record MidiNoteData(int NoteId, float StartBeat, float EndBeat, int Velocity) : IMidiData;

/// <summary>
/// A setting that applies from its beat on. The channel is the controller's number. The value is a hundredth of the number in the note
/// track.
/// </summary>
public sealed record MidiCCData(float StartBeat, int Channel, float Value) : IMidiData;
