/*
 * Checks the text helpers by short examples, including their edge cases.
 */
using Kestrine.Game.UI.Texts;

namespace Kestrine.Game.Tests.UI;

public sealed class StringExtensionsTests
{
    [Fact]
    public void Strings_can_be_searched_and_formatted_and_encrypted_and_checked_for_a_URL()
    {
        // Matches don't overlap, so index 1 is left out.
        Assert.Equal([0, 2], "aaaa".AllIndexesOf("aa"));
        Assert.Throws<ArgumentException>(static () => "aaaa".AllIndexesOf(""));
        Assert.Equal("one\n\ttwo", @"one\n\ttwo".ApplyTextFormatting());
        // The dot matches an "o", so the search text is a regular expression.
        Assert.Equal("-, -", "Song, SONG".ReplaceInsensitive("s.ng", "-"));
        Assert.NotEqual("Glass Tides", "Glass Tides".XOR("key"));
        // The same key applied twice restores the text.
        Assert.Equal("Glass Tides", "Glass Tides".XOR("key").XOR("key"));
        Assert.Equal((true, false, false), ("https://example.com/a".IsValidURL(), "a/b".IsValidURL(), "".IsValidURL()));
    }
}
