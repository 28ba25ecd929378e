/*
 * Checks that frames and compressed data survive a round trip, and that Frames rejects lengths it
 * can't trust. Reading goes through a stream that returns single bytes, so a reader that expects a
 * full buffer from one call fails.
 */
using System.Buffers.Binary;
using Kestrine.Online.Gateway;

namespace Kestrine.Online.Tests.Gateway;

public sealed class FramesTests
{
    /// <summary>Returns one byte at a time, as a slow connection may.</summary>
    sealed class OneByteStream(byte[] bytes) : MemoryStream(bytes)
    {
        /// <summary>
        /// The slice would throw for an empty buffer, so the reader must not ask for zero bytes.
        /// </summary>
        public override ValueTask<int> ReadAsync(Memory<byte> buffer, CancellationToken token = default) =>
            base.ReadAsync(buffer[..1], token);
    }

    static Task<byte[]> Read(params byte[] bytes) => Frames.Read(new OneByteStream(bytes), new byte[4]).AsTask();

    [Fact]
    public async Task A_written_frame_is_read_back_unchanged()
    {
        var frame = Frames.Write(new ClientServerMessageHeader { service = "s", tokenid = "t-1" }, [1, 2, 3]);
        // The big-endian length at the front doesn't count its own four bytes.
        Assert.Equal(frame.Length - 4, BinaryPrimitives.ReadInt32BigEndian(frame));
        var (header, payload) = Frames.Split<ClientServerMessageHeader>(await Read(frame));
        Assert.Equal(("s", "t-1", ""), (header.service, header.tokenid, header.version));
        Assert.Equal([1, 2, 3], payload);
        // Two text fields are written even if they are empty. All other empty fields are left out.
        Assert.Equal([18, 0, 26, 0], new ClientServerMessageHeader().ToBytes());
        // The header length is zero here, so the 9 is payload and the status keeps its default.
        Assert.Equal(GatewayStatus.GW_OK, Frames.Split<ServerClientMessageHeader>([0, 0, 0, 0, 9]).Header.status);
    }

    [Fact]
    public async Task Invalid_or_excessive_lengths_are_refused()
    {
        // As a signed number this length is negative, and the next one is the largest possible.
        await Assert.ThrowsAsync<InvalidDataException>(() => Read(0x80, 0, 0, 0));
        await Assert.ThrowsAsync<InvalidDataException>(() => Read(0x7F, 0xFF, 0xFF, 0xFF));
        await Assert.ThrowsAsync<EndOfStreamException>(() => Read(0, 0, 0, 5, 1));
        // These bodies lack a full header length, announce nine header bytes but hold one, or
        // announce a negative number.
        foreach (var body in (byte[][])[[], [0, 0], [0, 0, 0, 9, 1], [255, 0, 0, 0, 1]])
            Assert.Throws<InvalidDataException>(() => Frames.Split<ServerClientMessageHeader>(body));
        var before = GC.GetAllocatedBytesForCurrentThread();
        Assert.Throws<InvalidDataException>(() => Frames.Decompress(Frames.Compress(new byte[Frames.MaxUnpacked + 1])));
        // The limit includes the input array, which alone takes MaxUnpacked + 1 bytes.
        Assert.True(GC.GetAllocatedBytesForCurrentThread() - before < 5 * Frames.MaxUnpacked);
        Assert.Equal("abc"u8, Frames.Decompress(Frames.Compress("abc"u8.ToArray())));
        Assert.Equal("Straße", Frames.Decompress(Frames.Compress("Straße")));
    }
}
