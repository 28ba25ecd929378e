using Kestrine.Online.RemoteConfiguration;
using Kestrine.Tests;

namespace Kestrine.Online.Tests.RemoteConfiguration;

public sealed class BinaryPatchTests
{
    const int Limit = 1000;

    static readonly byte[] old = "The quick brown fox"u8.ToArray();

    [Theory]
    [InlineData("The quick brown fox jumps")]
    [InlineData("A dog")]
    [InlineData("")]
    public void A_patch_turns_the_old_content_into_the_new_content(string wanted) =>
        Assert.Equal(wanted, Apply(BinaryDiff.Create(old, System.Text.Encoding.UTF8.GetBytes(wanted))));

    [Fact]
    public void A_patch_can_copy_from_any_position_and_reads_zeros_outside_the_old_content() =>
        // The steps copy "quick", add a blank, go back to copy "The", and then copy from before the beginning.
        Assert.Equal(">quick The\0\0T", Apply(BinaryDiff.Join(
            13, [(0, 1, 4), (5, 1, -9), (3, 0, -5), (3, 0, 0)], new byte[11], ">"u8.ToArray().Concat(" "u8.ToArray()).ToArray())));

    /// <summary>
    /// The patch in this test was made by the usual tool for its format. It swaps the two halves of the content, adds a word between them
    /// and changes a byte.
    /// </summary>
    [Fact]
    public void Patches_made_by_other_tools_can_be_applied()
    {
        var before = new byte[2000];
        uint state = 1;
        for (var i = 0; i < before.Length; i++) before[i] = (byte)((state = state * 1103515245 + 12345) >> 16);
        byte[] after = [.. before[1200..], .. "moved"u8, .. before[..1100]];
        after[100]++;
        Assert.Equal(after, BinaryPatch.Apply(before, Convert.FromBase64String(
            "QlNESUZGNDBBAAAAAAAAADAAAAAAAAAAcQcAAAAAAABCWmg5MUFZJlNZ3q0F7wAAA1RKfpRAAAAEQABAAEAAIAAxAAAGhMRjSPMNK5CAJa4VvXDHpGn4u5Ip"
            + "woSG9WgveEJaaDkxQVkmU1kPMzPHAAAAwQDgEEAAAAggADDNAIkyawbVHRDxdyRThQkA8zM8cEJaaDkxQVkmU1lW3I1JAAABAYAGAoEAIAAhg0GaCFxxdyRT"
            + "hQkFbcjUkA=="), 2000, TestContext.Current.CancellationToken));
    }

    [Fact]
    public void Damaged_or_oversized_patches_are_refused()
    {
        var patch = BinaryDiff.Create(old, "The quick brown cat"u8.ToArray());
        foreach (var damaged in new[]
        {
            [], patch[..20], patch[..60], [0, .. patch[1..]],
            BinaryDiff.Join(Limit + 1, [(0, Limit + 1, 0)], [], new byte[Limit + 1]),
            BinaryDiff.Join(long.MaxValue, [(0, 1, 0)], [], [1]), BinaryDiff.Join(4, [(5, 0, 0)], new byte[5], []),
            BinaryDiff.Join(4, [(-1, 5, 0)], [], new byte[5]), BinaryDiff.Join(4, [(0, 4, 0)], [], [1]),
            // These 100,000 empty steps take only some hundred bytes when compressed, but would keep a processor busy for long.
            BinaryDiff.Join(4, [.. Enumerable.Repeat((0L, 0L, 0L), 100_000), (4, 0, 0)], new byte[4], []),
        })
            Assert.ThrowsAny<Exception>(() => Apply(damaged));
    }

    static string Apply(byte[] patch) => System.Text.Encoding.UTF8.GetString(BinaryPatch.Apply(old, patch, Limit));
}
