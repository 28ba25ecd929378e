/*
 * Checks how delimited keys in a text are replaced by bound values. The first test sends each case
 * through a CharReplacer and through a dictionary and expects the same output from both. The
 * others cover when a bound buffer is read, how many bindings fit and what a repeated run
 * allocates.
 */
namespace Quillon.Base.Tests.Text;

public sealed class CharReplacerTests
{
    [Theory]
    [InlineData("[a][b]", "12")]
    [InlineData("[a] [a]", "1 1")]
    [InlineData("[c]", "[c]")]
    [InlineData("[c] [a]", "[c] 1")]
    [InlineData("x] [a] [", "x] 1 [")]
    [InlineData("a [b [a] c", "a [b 1 c")]
    [InlineData("{a}", "{a}")]
    [InlineData("[]", "empty")]
    [InlineData("", "")]
    public void Bound_placeholders_are_replaced(string text, string expected)
    {
        // The later binding of "a" wins, so "[a][b]" gives "12". The empty key turns "[]" into a
        // placeholder as well.
        var replacer = CharReplacer.CleanShared.Bind("a", "old").Bind("a", 1).Bind("b", 2L).Bind("", "empty");
        Assert.Equal(expected, new CharArray().WriteReplaced(text, replacer).ToString());
        // A null value must act like a missing key: "[c]" stays in the text, just as with the
        // replacer, which has no "c".
        Dictionary<string, string?> texts = new() { ["a"] = "1", ["b"] = "2", ["c"] = null, [""] = "empty" };
        Assert.Equal(expected, new CharArray().WriteReplaced(text, texts).ToString());
    }

    [Fact]
    public void Bound_buffers_are_read_when_the_text_is_written_and_too_many_bindings_are_refused()
    {
        CharReplacer replacer = new();
        CharArray bound = new("old");
        replacer.Bind("k", bound);
        bound.Clear();
        bound.Write("new");
        CharArray text = new();
        replacer.WriteReplacedTo(text, "{k}", CharReplacer.DelimiterType.CurlyBracket);
        Assert.Equal("new", text.ToString());

        // Together with the first binding this makes 51 accepted calls with one and the same key,
        // so repeated keys use up room too.
        for (var i = 0; i < 50; i++)
            replacer.Bind("k", i);
        Assert.Throws<InvalidOperationException>(() => replacer.Bind("k", 51));
    }

    [Fact]
    public void Replacing_placeholders_allocates_nothing_after_the_first_time()
    {
        CharArray text = new(256);
        void Write()
        {
            // Both runs then write the same 14 characters, "Hello Ada: 1.5", from the start of the
            // buffer.
            text.Length = 0;
            CharReplacer.CleanShared.Bind("name", "Ada").Bind("score", 1.5f).WriteReplacedTo(text, "Hello [name]: [score]");
        }
        Write();
        Assert.Equal(0, AllocatedBytes.Of(Write));
    }
}
