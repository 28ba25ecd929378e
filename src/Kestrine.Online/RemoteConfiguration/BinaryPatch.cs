using System.Buffers.Binary;
using ICSharpCode.SharpZipLib.BZip2;

namespace Kestrine.Online.RemoteConfiguration;

/// <summary>
/// Makes new content from old. A patch has three blocks, compressed with bzip2: the steps to take, the differences that are added to
/// stretches of the old content, and the new bytes in between.
/// </summary>
public static class BinaryPatch
{
    const int HeaderLength = 32;
    /// <summary>
    /// A patch with more steps per byte than this is rejected as damaged. In an intact patch, a step takes several bytes, even when it is
    /// compressed.
    /// </summary>
    const int MostSteps = 50;

    /// <exception cref="InvalidDataException">The patch is damaged, or would take more time or memory than allowed.</exception>
    public static byte[] Apply(byte[] old, byte[] patch, int maxLength, CancellationToken token = default)
    {
        if (patch.Length < HeaderLength || !patch.AsSpan().StartsWith("BSDIFF40"u8)) throw new InvalidDataException("No patch");
        var controlLength = ReadNumber(patch.AsSpan(8));
        var differenceLength = ReadNumber(patch.AsSpan(16));
        var length = ReadNumber(patch.AsSpan(24));
        var body = patch.Length - HeaderLength;
        if (controlLength < 0 || controlLength > body || differenceLength < 0 || differenceLength > body - controlLength)
            throw new InvalidDataException("The patch is cut");
        if (length < 0 || length > maxLength) throw new InvalidDataException($"The patch makes {length} bytes of it");

        using var control = Open(HeaderLength, (int)controlLength);
        using var differences = Open(HeaderLength + (int)controlLength, (int)differenceLength);
        var extraAt = HeaderLength + (int)(controlLength + differenceLength);
        using var extra = Open(extraAt, patch.Length - extraAt);

        var result = new byte[length];
        Span<byte> step = stackalloc byte[24];
        long from = 0, stepsLeft = Math.Min(result.Length, (long)MostSteps * patch.Length);
        for (var at = 0; at < result.Length;)
        {
            token.ThrowIfCancellationRequested();
            stepsLeft--;
            if (stepsLeft < 0) throw new InvalidDataException("The patch takes too many steps");
            control.ReadExactly(step);
            var changed = ReadNumber(step);
            var added = ReadNumber(step[8..]);
            var skipped = ReadNumber(step[16..]);
            if (changed < 0 || added < 0 || changed > result.Length - at || added > result.Length - at - changed)
                throw new InvalidDataException("The patch writes beyond the end");
            var stretch = result.AsSpan(at, (int)changed);
            differences.ReadExactly(stretch);
            // Outside the old content, the differences themselves are the new bytes.
            for (var i = (int)Math.Clamp(-from, 0, changed); i < changed && from + i < old.Length; i++) stretch[i] += old[from + i];
            at += (int)changed;
            extra.ReadExactly(result.AsSpan(at, (int)added));
            at += (int)added;
            from = checked(from + changed + skipped);
        }
        return result;

        Stream Open(int start, int count) => new BZip2InputStream(new MemoryStream(patch, start, count));
    }

    /// <summary>Reads a number whose highest bit is the sign, and whose other bits are the absolute value.</summary>
    static long ReadNumber(ReadOnlySpan<byte> bytes)
    {
        var number = BinaryPrimitives.ReadInt64LittleEndian(bytes);
        return number < 0 ? -(number & long.MaxValue) : number;
    }
}
