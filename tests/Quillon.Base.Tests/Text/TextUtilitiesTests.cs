/*
 * Checks static text helpers with literal inputs: name validation, replacement of surrogates,
 * names of Unicode blocks, splitting at commas and Base64. The tests share no state.
 */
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
    public void A_player_name_may_contain_only_letters_digits_and_single_blanks(string name, bool valid) =>
        Assert.Equal(valid, CharUtils.IsValidNameInput(name));

    [Fact]
    public void Surrogate_pairs_and_lone_surrogates_are_replaced()
    {
        // The pair takes up two chars but yields one "?". In the next line the low surrogate comes
        // first, so the two form no pair and each is replaced.
        Assert.Equal("a?b", CharUtils.RemoveSurrogatePairs("a\uD83D\uDE00b", "?"));
        Assert.Equal("??", CharUtils.RemoveSurrogatePairs("\uDE00\uD83D", "?"));
        Assert.Equal("a?", CharUtils.RemoveSurrogatePairs("a\uD83D", "?"));
    }

    [Theory]
    [InlineData('A', "Basic Latin")]
    [InlineData('\uD83D', "High Surrogates")]
    [InlineData('\uFFFD', "Specials")]
    [InlineData('\u0870', null)]
    public void The_name_of_a_characters_Unicode_block_is_found(char c, string? expected) =>
        Assert.Equal(expected, CharUtils.GetCharacterRangeName(c));

    [Fact]
    public void Splitting_removes_the_spaces_around_separators()
    {
        // Blanks inside an item and empty items are kept, so the comma at the end yields a last
        // "".
        Assert.Equal(["a", "b c", "", "d", ""], StringUtils.SplitByComma(" a , b c,, d, "));
        Assert.Equal([], StringUtils.SplitByComma(""));
        Assert.Equal([1, 2, 3], StringUtils.SplitToIntByComma("1, 2 ,3"));
        // The empty item isn't skipped but parsed as a number, which fails.
        Assert.Throws<FormatException>(() => StringUtils.SplitToIntByComma("1,,2"));
        Assert.Equal("grüße \U0001F600", StringUtils.FromBase64(StringUtils.ToBase64("grüße \U0001F600")));
    }
}
