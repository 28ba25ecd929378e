using Kestrine.Game.UI.Texts;

namespace Kestrine.Game.Tests.UI;

public sealed class TagReaderTests
{
    const string Tag = """[[{"tagType":"button","data":[]}]]""";

    /// <summary>Words stand in quotes, a tag as its kind.</summary>
    [Theory]
    [InlineData("Press " + Tag + " now", "'Press ' button ' now'")]
    [InlineData(Tag, "button")]
    [InlineData("Press " + Tag + " now", "button", true)]
    [InlineData("[[nothing]] here", "- ' here'")]
    [InlineData("[[nothing]] here", "' here'", false, true)]
    [InlineData("[[not a\ntag]]", "'[[not a\ntag]]'")]
    [InlineData("One\n\n" + Tag + "\n\ntwo", "'One\n' button '\ntwo'", false, false, true)]
    [InlineData("\n" + Tag + "\n", "'' button", false, false, true)]
    [InlineData("\n" + Tag + "\n", "button", false, true, true)]
    public void A_text_falls_into_words_and_tags(
        string text, string expected, bool justTags = false, bool removeInvalid = false, bool removeNewlines = false) =>
        Assert.Equal(expected, string.Join(' ', TagReader.SplitIntoSections(text, new(justTags, removeInvalid, removeNewlines))
            .Select(static section => section is TagSplitSection_Text words ? $"'{words.Text}'" : ((TagSplitSection_Tag)section).TagType ?? "-")));
}
