namespace Quillon.Base.Tests.Text;

public sealed class TextUtilitiesTests
{
    [Theory]
    [InlineData("", true)]
    [InlineData("Ada Lovelace", true)]
    [InlineData("Ada ", true)]
    [InlineData(" Ada", false)]
    [InlineData("Ada  L", false)]
    [InlineData("Ada-L", false)]
    [InlineData("Ada\uD83D\uDE00", false)]
    public void Checks_names(string name, bool valid) => Assert.Equal(valid, CharUtils.IsValidNameInput(name));

    [Fact]
    public void Replaces_surrogate_pairs_and_lone_surrogates()
    {
        Assert.Equal("a?b", CharUtils.RemoveSurrogatePairs("a\uD83D\uDE00b", "?"));
        Assert.Equal("??", CharUtils.RemoveSurrogatePairs("\uDE00\uD83D", "?"));
        Assert.Equal("a?", CharUtils.RemoveSurrogatePairs("a\uD83D", "?"));
    }

    [Theory]
    [InlineData('A', "Basic Latin")]
    [InlineData('\uD83D', "High Surrogates")]
    [InlineData('\uFFFD', "Specials")]
    [InlineData('\u0870', null)]
    public void Names_the_Unicode_block(char c, string? expected) => Assert.Equal(expected, CharUtils.GetCharacterRangeName(c));

    [Fact]
    public void Splitting_removes_the_spaces_around_separators()
    {
        Assert.Equal(["a", "b c", "", "d", ""], StringUtils.SplitByComma(" a , b c,, d, "));
        Assert.Equal([], StringUtils.SplitByComma(""));
        Assert.Equal([1, 2, 3], StringUtils.SplitToIntByComma("1, 2 ,3"));
        Assert.Throws<FormatException>(() => StringUtils.SplitToIntByComma("1,,2"));
        Assert.Equal("grüße \U0001F600", StringUtils.FromBase64(StringUtils.ToBase64("grüße \U0001F600")));
    }
}
