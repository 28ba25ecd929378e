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
    public void Replaces_what_is_bound(string text, string expected)
    {
        var replacer = CharReplacer.CleanShared.Bind("a", "old").Bind("a", 1).Bind("b", 2L).Bind("", "empty");
        Assert.Equal(expected, new CharArray().WriteReplaced(text, replacer).ToString());
        Dictionary<string, string?> texts = new() { ["a"] = "1", ["b"] = "2", ["c"] = null, [""] = "empty" };
        Assert.Equal(expected, new CharArray().WriteReplaced(text, texts).ToString());
    }

    [Fact]
    public void Bound_buffers_are_read_at_replacement_and_bindings_are_limited()
    {
        CharReplacer replacer = new();
        CharArray bound = new("old");
        replacer.Bind("k", bound);
        bound.Clear();
        bound.Write("new");
        CharArray text = new();
        replacer.WriteReplacedTo(text, "{k}", CharReplacer.DelimiterType.CurlyBracket);
        Assert.Equal("new", text.ToString());

        for (var i = 0; i < 50; i++)
            replacer.Bind("k", i);
        Assert.Throws<InvalidOperationException>(() => replacer.Bind("k", 51));
    }

    [Fact]
    public void Allocates_nothing_once_warm()
    {
        CharArray text = new(256);
        void Write()
        {
            text.Length = 0;
            CharReplacer.CleanShared.Bind("name", "Ada").Bind("score", 1.5f).WriteReplacedTo(text, "Hello [name]: [score]");
        }
        Write();
        Assert.Equal(0, AllocatedBytes.Of(Write));
    }
}
