using System.Numerics;
using Vantor.Graphics;
using Vantor.Tests.Core;
using Vantor.Text;
using Vantor.UI;

namespace Vantor.Tests.Text;

public sealed class TextLabelTests : EngineTest
{
    readonly SceneObject canvas = new("Canvas");

    public TextLabelTests() => canvas.Add<Canvas>();

    TextLabel Label(string text, float width = 1000, float height = 200, Action<TextLabel>? dress = null)
    {
        var label = new SceneObject("Label", canvas).Add<TextLabel>();
        label.Rect.SizeDelta = new(width, height);
        label.Align = TextAlign.Left;
        dress?.Invoke(label);
        label.Text = text;
        return label;
    }

    [Fact]
    public void The_quick_layout_of_numbers_is_as_wide_as_the_full_text_layout()
    {
        // A character without width makes the whole text go through the shaper, which moves some pairs of characters closer together.
        var quick = Label("1 234,567.89").PreferredTextSize();
        var shaped = Label("1 234,567.89\u200B").PreferredTextSize();
        Assert.InRange(quick.X, shaped.X * 0.97f, shaped.X * 1.03f);
        Assert.Equal(shaped.Y, quick.Y, 2);
    }

    [Fact]
    public void A_number_that_changes_each_frame_allocates_nothing()
    {
        var label = Label("0");
        Span<char> digits = stackalloc char[12];
        for (var i = 0; i < 200; i++) Count(digits, i);
        var before = GC.GetAllocatedBytesForCurrentThread();
        for (var i = 200; i < 400; i++) Count(digits, i);
        Assert.Equal(0, GC.GetAllocatedBytesForCurrentThread() - before);
        Assert.Equal("7399", label.Text);

        void Count(Span<char> into, int i)
        {
            (7000 + i).TryFormat(into, out var length);
            label.SetText(into[..length]);
            Canvas.ForceUpdate();
        }
    }

    [Fact]
    public void A_long_text_is_wrapped_or_cut_with_an_ellipsis_or_shrunk_to_fit()
    {
        const string text = "Many words that need more room than one line has";
        Assert.Equal(1, Label(text, 2000).LineCount);
        Assert.True(Label(text, 300).LineCount > 2);
        Assert.Equal(1, Label(text, 300, dress: l => l.Wrap = false).LineCount);

        var cut = Label(text, 300, 45, l => l.Overflow = TextOverflow.Ellipsis);
        Assert.True(cut is { LineCount: 1, IsTruncated: true });
        // The sentence's full stop is removed, since it would look like the first of four dots.
        var sentence = Label(
            "One two. Three", Label("One two.…", 1000).PreferredTextSize().X + 1, 45, l => l.Overflow = TextOverflow.Ellipsis);
        Assert.Equal(CountGlyphs(Label("One two…", 1000)), CountGlyphs(sentence));

        var shrunk = Label(text, 400, 60, l => l.AutoSize = true);
        Assert.InRange(shrunk.DrawnFontSize, 12, 30);
        Assert.False(shrunk.IsTruncated);
        var filling = Label("Auntie Rocket & Forty Cousins", 224, 46, l => (l.AutoSize, l.Overflow) = (true, TextOverflow.Ellipsis));
        Assert.True(filling is { LineCount: 2, IsTruncated: false });
        // A long word is shrunk instead of broken.
        foreach (var longWord in (ReadOnlySpan<string>)["Unbelievable", "Headliner’s"])
            Assert.Equal(1, Label(longWord, 120, 200, l => l.AutoSize = true).LineCount);
        // A word's punctuation must not wrap to the next line alone.
        var word = Label("Unbelievable", 1000).PreferredTextSize().X + 1;
        foreach (var end in (ReadOnlySpan<string>)["!", "\u202F!"])
            Assert.Equal(1, Label("Unbelievable" + end, word, 200, l => l.AutoSize = true).LineCount);
        var preferred = Label(text, 300);
        preferred.Rect.SizeDelta = new(preferred.PreferredTextSize().X, 100);
        Assert.Equal(1, preferred.LineCount);
    }

    [Theory]
    [InlineData("<b>a</b><i>b</i><color=red>c</color><color=\"#FF0000\">d</color><size=50>e</size>", 5)]
    [InlineData("1 < 2 and 3 > 2 <unknown> </b>", 22)]
    [InlineData("<style=\"Loud\">hey</style>", 3)]
    [InlineData("<b", 2)]
    [InlineData("one\ntwo<br>\u200Bthree", 11)]
    public void Known_tags_are_hidden_and_unknown_ones_are_shown_as_text(string text, int glyphs)
    {
        TextTags.Styles["Loud"] = "<b><size=150%>";
        Assert.Equal(glyphs, CountGlyphs(Label(text)));
    }

    [Theory]
    [InlineData("Collect cards of one kind and <b>win</b> <link=1>a</link> song")]
    [InlineData("اجمع بطاقات من نوع واحد <link=1>واربح</link> أغنية")]
    [InlineData("同じカードを集めると曲が<link=1>もら</link>える")]
    public void The_last_line_of_a_centred_text_has_more_than_one_word(string text)
    {
        var width = Label(text).PreferredTextSize().X * 0.97f;
        Assert.Equal((2, false), Look(Label(text, width)));
        Assert.Equal((2, true), Look(Label(text, width, dress: l => l.Align = TextAlign.Center)));

        static (int Lines, bool EndsWithLink) Look(TextLabel label) =>
            (label.LineCount, label.GetLinkArea(0).Center.Y < label.Rect.ScreenArea.Center.Y);
    }

    [Theory]
    [InlineData("")]
    [InlineData("\u200B")]
    public void A_narrow_space_between_digits_is_visible(string shaped)
    {
        var space = Label("4\u202F900" + shaped).PreferredTextSize().X - Label("4900" + shaped).PreferredTextSize().X;
        Assert.InRange(space, 36 * 0.17f, 36 * 0.23f);
    }

    [Theory]
    [InlineData("News", TextAlign.Start, false)]
    [InlineData("الأخبار", TextAlign.Start, true)]
    [InlineData("الأخبار", TextAlign.Left, false)]
    public void Text_aligned_at_its_start_is_on_the_right_if_it_is_read_from_right_to_left(string text, TextAlign align, bool isRight) =>
        Assert.Equal(isRight, Label(text, dress: l => l.Align = align).CaretAt(0).X > 0);

    [Fact]
    public void Tags_do_not_count_as_visible_characters()
    {
        var label = Label("<b>ab</b> <color=red>cd</color>");
        label.MaxVisibleCharacters = 4;
        Assert.Equal(3, CountGlyphs(label));
    }

    [Fact]
    public void A_touch_finds_the_link_under_it()
    {
        var label = Label("Read <link=\"terms\">the terms</link> first");
        Frames();
        var area = label.Rect.ScreenArea;
        var before = label.PreferredTextSize().X;
        label.Text = "Read the";
        var inside = label.PreferredTextSize().X * area.Width / 1000;
        label.Text = "Read <link=\"terms\">the terms</link> first";
        Assert.Equal("terms", label.LinkAt(new(area.X + inside, area.Center.Y)));
        Assert.Null(label.LinkAt(new(area.X + 1, area.Center.Y)));
        Assert.Null(label.LinkAt(new(area.X + inside, area.Max.Y - 1)));
        Assert.True(before > inside);
    }

    /// <summary>
    /// The space at the end of the first line must not get an area of its own, since keyboard navigation would stop there, too.
    /// </summary>
    [Theory]
    [InlineData("Read <link=1>the terms</link> first")]
    [InlineData("اقرأ <link=1>شروط الخدمة</link> أولا")]
    public void A_link_that_spans_two_lines_has_exactly_one_clickable_area_in_each(string text)
    {
        var label = Label(text, Label(text).PreferredTextSize().X * 0.6f);
        Assert.Equal((2, 2), (label.LineCount, label.LinkCount));
        Assert.True(label.GetLinkArea(0).Min.Y >= label.GetLinkArea(1).Max.Y);
    }

    [Fact]
    public void Sprites_are_shown_within_the_text_and_removed_with_it()
    {
        TextTags.AddSprite("coin", new Sprite(new Texture(20, 10), new(0, 0, 20, 10), default));
        var plain = Label("Win  now").PreferredTextSize().X;
        var label = Label("Win <sprite=\"coin\"> now");
        var image = label.GetInChildren<Image>()!;
        Assert.Equal(2, image.Rect.Width / image.Rect.Height, 3);
        Assert.Equal(plain + image.Rect.Width, label.PreferredTextSize().X, 0);
        label.Text = "Win <sprite=0><sprite=0>";
        Assert.Equal(2, label.GetAllInChildren<Image>().Length);
        label.Text = "Nothing";
        Assert.False(label.GetInChildren<Image>());
    }

    [Fact]
    public void A_touch_moves_the_caret_to_the_touched_character()
    {
        var label = Label("Hello you");
        Frames();
        for (var i = 0; i <= 9; i++)
        {
            var caret = label.CaretAt(i);
            var screen = Vector3.Transform(new(caret.X + 0.5f, caret.Center.Y, 0), label.Object.LocalToWorld);
            Assert.Equal(i, label.IndexAt(new(screen.X, screen.Y)));
        }
    }

    [Fact]
    public void The_fonts_have_all_glyphs_of_every_language()
    {
        var body = Assets.Load<Font>("body")!;
        foreach (var c in "AžЖΩệאعไ楽璧乐음") Assert.True(body.Has(c) || body.FindFallback(c) != null, $"{c} has no glyph.");
        Font.Language = "ja";
        var japanese = body.FindFallback('直');
        Font.Language = "zh";
        Assert.NotSame(japanese, body.FindFallback('直'));
    }

    [Fact]
    public void A_broken_font_logs_a_warning_and_the_text_is_still_shown()
    {
        Assert.Null(Font.FromBytes("broken", [1, 2, 3]));
        var label = Label("Still here", dress: l => l.Font = null);
        Assert.Equal(9, CountGlyphs(label));
        Assets.ContentFolder = Path.GetTempPath();
        try
        {
            Assert.Null(Assets.Load<Font>("none"));
            Assert.Contains(Logged, e => e.Kind == LogKind.Warning);
        }
        finally { Assets.ContentFolder = null!; }
    }

    static int CountGlyphs(TextLabel label)
    {
        var counter = label.Object.Add<QuadCounter>();
        label.MarkMesh();
        Canvas.ForceUpdate();
        return counter.Count;
    }

    sealed class QuadCounter : Component, IMeshModifier
    {
        public int Count;
        public void Modify(MeshBuilder mesh) => Count = mesh.Vertices.Count / 4;
    }
}
