/*
 * Checks how a text with JSON tags between double square brackets is cut into sections, and how
 * the data of one tag is read. The split test writes the sections as one line, so that each case
 * fits in a string.
 */
using Kestrine.Game.UI.Texts;

namespace Kestrine.Game.Tests.UI;

public sealed class TagReaderTests
{
    const string Counter = """[[{"tagType": "counter", "data": [{"Points": 7}]}]]""";

    sealed class CounterTag
    {
        public int Points = 0;
    }

    /// <summary>The expected text lists the parts: plain text in quotes, and each tag by its type.</summary>
    [Theory]
    [InlineData("You have # points", "", "'You have ' counter ' points'")]
    [InlineData("You have # points", "tags", "counter")]
    [InlineData("#", "", "counter")]
    [InlineData("", "", "")]
    [InlineData("a [[b]] c", "", "'a ' ? ' c'")]
    [InlineData("a [[b]] c", "valid", "'a ' ' c'")]
    [InlineData("a [[b\nb]] c", "", "'a [[b\nb]] c'")]
    [InlineData("a\n\n#\n\nb", "lines", "'a\n' counter '\nb'")]
    [InlineData("a\r\n#\r\nb", "lines", "'a' counter 'b'")]
    [InlineData("\n#\n#\n", "lines", "'' counter counter")]
    [InlineData("\n#\n#\n", "lines valid", "counter counter")]
    public void Texts_are_split_into_plain_text_and_tags(string text, string options, string expected)
    {
        // "tags" leaves out plain text, "valid" leaves out unreadable tags and empty texts, and
        // "lines" takes one line break from each side of a tag: "a\n\n#" keeps "a\n".
        var sections = TagReader.SplitIntoSections(
            text.Replace("#", Counter), new(options.Contains("tags"), options.Contains("valid"), options.Contains("lines")));
        Assert.Equal(expected, string.Join(' ', sections.Select(static section =>
            section is TagSplitSection_Text words ? $"'{words.Text}'" : ((TagSplitSection_Tag)section).TagType ?? "?")));
    }

    [Fact]
    public void The_data_of_a_tag_can_only_be_read_as_its_own_type()
    {
        TagSplitSection_Tag tag = new(Counter.RemoveTagMarkersIfNecessary());
        Assert.Equal(7, tag.GetData<CounterTag>()!.data![0].Points);
        // Asking for a type that doesn't belong to the tag gives null, not an exception.
        Assert.Null(tag.GetData<int>());
        Assert.Null(tag.GetData<Action>());
        Assert.Equal(("[[a]]", "[a]"), (" a ".AddTagMarkers(), "[a]".RemoveTagMarkersIfNecessary()));
    }
}
