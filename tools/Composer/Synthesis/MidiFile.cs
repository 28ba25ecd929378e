/*
 * Turns timed events into a MIDI file with a single track. Write puts each event on a grid of
 * ticks, sorts them and stores before each the time since the previous one, which WriteLength
 * packs into bytes. The track is built in memory first, because its size precedes its content in
 * the file.
 */
using System.Buffers.Binary;

namespace Composer.Synthesis;

public readonly record struct MidiEvent(double Beat, double Late, byte Status, byte First, byte? Second);

public static class MidiFile
{
    const int TicksPerBeat = 9600;

    /// <summary>
    /// Beat counts beats but Late counts seconds: at 0.5 seconds per beat, beat 2 and 0.01 late
    /// give tick 19392.
    /// </summary>
    public static void Write(string path, IEnumerable<MidiEvent> events, double secondsPerBeat)
    {
        using var track = new MemoryStream();
        var microseconds = (int)Math.Round(secondsPerBeat * 1e6);
        track.Write([0, 0xFF, 0x51, 3, (byte)(microseconds >> 16), (byte)(microseconds >> 8), (byte)microseconds]);
        long now = 0;
        // If one note ends when the next begins, the end comes first: otherwise, a repeated note would be cut off at once.
        foreach (var (tick, happening) in events
            .Select(e => (Tick: (long)Math.Round((e.Beat + e.Late / secondsPerBeat) * TicksPerBeat), e))
            .OrderBy(e => e.Tick).ThenBy(e => (e.e.Status & 0xF0) == 0x90))
        {
            WriteLength(track, tick - now);
            now = tick;
            track.WriteByte(happening.Status);
            track.WriteByte(happening.First);
            if (happening.Second is { } second) track.WriteByte(second);
        }
        // Eight silent beats before the end of the track leave the last notes time to fade.
        WriteLength(track, TicksPerBeat * 8);
        track.Write([0xFF, 0x2F, 0]);

        using var file = File.Create(path);
        file.Write("MThd"u8);
        file.Write([0, 0, 0, 6, 0, 0, 0, 1, TicksPerBeat >> 8, TicksPerBeat & 0xFF]);
        file.Write("MTrk"u8);
        Span<byte> size = stackalloc byte[4];
        BinaryPrimitives.WriteInt32BigEndian(size, (int)track.Length);
        file.Write(size);
        file.Write(track.GetBuffer().AsSpan(0, (int)track.Length));
    }

    /// <summary>
    /// Each byte takes seven bits, highest first, and all but the last have the top bit set: 200
    /// becomes 0x81 0x48.
    /// </summary>
    static void WriteLength(Stream stream, long value)
    {
        for (var shift = 28; shift > 0; shift -= 7)
            if (value >> shift > 0) stream.WriteByte((byte)(value >> shift & 0x7F | 0x80));
        stream.WriteByte((byte)(value & 0x7F));
    }
}
