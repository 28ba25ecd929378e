using Kestrine.Game.UI.Texts;

namespace Kestrine.Game.Tests.UI;

public sealed class StringExtensionsTests
{
    [Fact]
    public void Texts_are_searched_and_changed()
    {
        Assert.Equal([0, 2], "aaaa".AllIndexesOf("aa"));
        Assert.Throws<ArgumentException>(static () => "aaaa".AllIndexesOf(""));
        Assert.Equal("one\n\ttwo", @"one\n\ttwo".ApplyTextFormatting());
        Assert.Equal("-, -", "Song, SONG".ReplaceInsensitive("s.ng", "-"));
        Assert.NotEqual("Glass Tides", "Glass Tides".XOR("key"));
        Assert.Equal("Glass Tides", "Glass Tides".XOR("key").XOR("key"));
        Assert.Equal((true, false, false), ("https://example.com/a".IsValidURL(), "a/b".IsValidURL(), "".IsValidURL()));
    }
}
