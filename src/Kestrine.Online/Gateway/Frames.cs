using System.Buffers.Binary;
using System.IO.Compression;
using System.Text;

namespace Kestrine.Online.Gateway;

/// <summary>
/// Reads and writes the frames between client and gateway. A frame consists of the length of all that follows, the header's length, the
/// header, and the payload. Both lengths are four bytes, big-endian, and are checked against limits.
/// </summary>
public static class Frames
{
    public const int MaxLength = 8 << 20;
    /// <summary>The maximum size of a payload after decompression.</summary>
    public const int MaxUnpacked = 32 << 20;
    const int LengthSize = 4;

    /// <summary>Creates a whole frame, ready to be sent.</summary>
    public static byte[] Write(ProtoItem header, ReadOnlySpan<byte> payload)
    {
        var head = header.ToBytes();
        var frame = GC.AllocateUninitializedArray<byte>(2 * LengthSize + head.Length + payload.Length);
        BinaryPrimitives.WriteInt32BigEndian(frame, frame.Length - LengthSize);
        BinaryPrimitives.WriteInt32BigEndian(frame.AsSpan(LengthSize), head.Length);
        head.CopyTo(frame, 2 * LengthSize);
        payload.CopyTo(frame.AsSpan(2 * LengthSize + head.Length));
        return frame;
    }

    /// <summary>Waits for a whole frame, and returns it without its leading length.</summary>
    /// <param name="lengthBuffer">Four bytes to read the length into. Reused by callers that read many frames.</param>
    /// <param name="arrived">Called whenever bytes have arrived.</param>
    public static async ValueTask<byte[]> Read(
        Stream stream, byte[] lengthBuffer, Action? arrived = null, CancellationToken token = default)
    {
        await Fill(stream, lengthBuffer.AsMemory(0, LengthSize), arrived, token).ConfigureAwait(false);
        var length = BinaryPrimitives.ReadInt32BigEndian(lengthBuffer);
        if (length is < 0 or > MaxLength) throw new InvalidDataException($"A frame can't be {length} bytes long");
        var body = new byte[length];
        await Fill(stream, body, arrived, token).ConfigureAwait(false);
        return body;
    }

    static async ValueTask Fill(Stream stream, Memory<byte> buffer, Action? arrived, CancellationToken token)
    {
        while (buffer.Length > 0)
        {
            var count = await stream.ReadAsync(buffer, token).ConfigureAwait(false);
            if (count == 0) throw new EndOfStreamException("Stream has disconnected");
            arrived?.Invoke();
            buffer = buffer[count..];
        }
    }

    /// <summary>Splits a received frame into its header and payload.</summary>
    public static (THeader Header, byte[] Payload) Split<THeader>(byte[] body) where THeader : ProtoItem
    {
        var length = body.Length < LengthSize ? -1 : BinaryPrimitives.ReadInt32BigEndian(body);
        if (length < 0 || length > body.Length - LengthSize) throw new InvalidDataException("A frame's header is longer than the frame");
        var payloadStart = LengthSize + length;
        return (ProtoItem.FromBytes<THeader>(body[LengthSize..payloadStart]), body[payloadStart..]);
    }

    public static byte[] Compress(byte[] bytes)
    {
        var result = new MemoryStream();
        using (var gzip = new GZipStream(result, CompressionLevel.Optimal)) gzip.Write(bytes);
        return result.ToArray();
    }

    public static byte[] Decompress(byte[] bytes)
    {
        using var gzip = new GZipStream(new MemoryStream(bytes), CompressionMode.Decompress);
        var result = new MemoryStream();
        var buffer = new byte[4096];
        for (int count; (count = gzip.Read(buffer)) > 0; result.Write(buffer, 0, count))
            if (result.Length + count > MaxUnpacked) throw new InvalidDataException($"A payload unpacks to more than {MaxUnpacked} bytes");
        return result.ToArray();
    }

    /// <summary>Compresses text, and encodes the result as Base64, so that it is text again.</summary>
    public static string Compress(string text) => Convert.ToBase64String(Compress(Encoding.UTF8.GetBytes(text)));

    public static string Decompress(string text) => Encoding.UTF8.GetString(Decompress(Convert.FromBase64String(text)));
}
