using System.Buffers.Binary;
using NVorbis;
using NVorbis.Contracts;
using IPacketProvider = NVorbis.Contracts.IPacketProvider;

namespace Vantor.Sound;

/// <summary>
/// Reads the packets of an Ogg Vorbis file, and finds the sample at which each begins. The library's own reader is wrong by ten
/// milliseconds at some positions, and may hang near the end.
/// </summary>
sealed class VorbisPackets : IPacketProvider
{
    const int Headers = 3, PageHeader = 27;

    sealed class Packet(NativeBytes data, int start, int length) : DataPacket
    {
        int read;

        protected override int TotalBits => length * 8;
        protected override int ReadNextByte() => read < length ? data[start + read++] : -1;

        public override void Reset()
        {
            read = 0;
            base.Reset();
        }
    }

    readonly NativeBytes data;
    /// <summary>The position in the data at which each packet ends.</summary>
    readonly List<int> ends = [];
    /// <summary>
    /// The first sample that the decoder returns for each packet. It returns no samples for the first packet, which only prepares the
    /// second.
    /// </summary>
    readonly List<long> samples = [];
    int next;

    public VorbisPackets(ReadOnlySpan<byte> ogg)
    {
        data = new(ogg.Length);
        var packed = data.Span;
        var written = 0;
        while (ogg.Length >= PageHeader && ogg.StartsWith("OggS"u8))
        {
            Frames = BinaryPrimitives.ReadInt64LittleEndian(ogg[6..]);
            var count = ogg[26];
            ogg = ogg[PageHeader..];
            if (ogg.Length < count) throw Cut();
            var pieces = ogg[..count];
            ogg = ogg[count..];

            foreach (var length in pieces)
            {
                if (ogg.Length < length) throw Cut();
                ogg[..length].CopyTo(packed[written..]);
                written += length;
                ogg = ogg[length..];
                // A packet consists of pieces of 255 bytes, and ends with a shorter one. It may continue in the next page.
                if (length < 255) ends.Add(written);
            }
        }

        if (ends.Count <= Headers) throw new InvalidDataException("The music isn't Ogg Vorbis.");
        FindSamples();
    }

    static InvalidDataException Cut() => new("The music ends within a page.");

    public long Frames { get; private set; }
    public bool CanSeek => true;
    public int StreamSerial => 0;

    public long GetGranuleCount() => Frames;

    /// <summary>Returns a copy for another decoder. It starts again at the first packet.</summary>
    public VorbisPackets FromStart()
    {
        var copy = (VorbisPackets)MemberwiseClone();
        copy.next = 0;
        return copy;
    }

    public IPacket? GetNextPacket() => next < ends.Count ? Get(next++) : null;

    public IPacket? PeekNextPacket() => next < ends.Count ? Get(next) : null;

    public long SeekTo(long granulePos, int preRoll, GetPacketGranuleCount getPacketGranuleCount)
    {
        var found = samples.BinarySearch(granulePos);
        // If several packets begin with the same sample, the last one is used: the others contain no sound.
        if (found < 0) found = ~found - 1;
        while (found + 1 < samples.Count && samples[found + 1] <= granulePos) found++;
        // Reading starts with the previous packet, which the decoder needs to prepare this one.
        next = Headers + Math.Max(0, found - 1);
        return samples[found];
    }

    Packet Get(int index)
    {
        var start = index == 0 ? 0 : ends[index - 1];
        return new(data, start, ends[index] - start);
    }

    /// <summary>
    /// Finds the sample at which each packet begins. Blocks have two lengths, and each overlaps the next by half of the shorter one. The
    /// decoder returns the samples before that overlap.
    /// </summary>
    void FindSamples()
    {
        long centre = 0, first = 0, end = 0;
        for (var i = Headers; i < ends.Count; i++)
        {
            int length = GetLength(i), nextLength = i + 1 < ends.Count ? GetLength(i + 1) : length;
            var begin = end;
            end = centre + (length - Math.Min(length, nextLength)) / 4;
            if (i == Headers)
            {
                begin = end;
                first = end;
            }
            samples.Add(begin - first);
            centre += (length + nextLength) / 4;
        }
        if (Frames < 0 || end - first < Frames) throw new InvalidDataException("The music's blocks don't add up to its length.");
    }

    /// <summary>Returns the length of a packet's block. The encoder's first mode has short blocks, its second long ones.</summary>
    int GetLength(int packet) => 1 << ((data[ends[packet - 1]] & 2) == 0 ? data[28] & 15 : data[28] >> 4);
}
