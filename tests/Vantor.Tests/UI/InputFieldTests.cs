using Vantor.Platforms;
using Vantor.UI;

namespace Vantor.Tests.UI;

public class InputFieldTests : UIFixture
{
    readonly InputField field;

    public InputFieldTests()
    {
        field = Add<Image>("Field", 0, 0, 400, 60).Object.Add<InputField>();
        field.Label = Add<TextLabel>("Label", 10, 0, 380, 60, field.Rect);
        field.Label.Wrap = false;
        Tap(100, 30);
    }

    void Type(string text)
    {
        Platform.Send(new(PlatformEventKind.Text, 0, Text: text));
        Frames(1);
    }

    static void Strike(Key key, params Key[] held)
    {
        foreach (var k in held) Input.Inject(k, true);
        Input.Inject(key, true);
        Frames(1);
        Input.Inject(key, false);
        foreach (var k in held) Input.Inject(k, false);
        Frames(1);
    }

    [Fact]
    public void Text_is_typed_where_the_caret_is()
    {
        Assert.True(field.IsFocused && Platform.IsTextInputOn);
        Type("hélo 🎵");
        Strike(Key.Backspace);
        Strike(Key.Home);
        Strike(Key.Right);
        Strike(Key.Right);
        Type("l");
        Strike(Key.Delete, Key.Shift);
        Assert.Equal("hélo ", field.Text);
        Assert.Equal("hélo ", field.Label!.Text);
        Dispatcher.Enabled = false;
        Type("locked");
        Assert.Equal("hélo ", field.Text);
    }

    [Fact]
    public void A_held_key_repeats_after_a_moment()
    {
        Type(new('x', 100));
        Input.Inject(Key.Backspace, true);
        for (var end = Time.Unscaled + 0.4; Time.Unscaled < end;) Frames(1);
        Assert.Equal(99, field.Text.Length);
        for (var end = Time.Unscaled + 0.7; Time.Unscaled < end;) Frames(1);
        Assert.InRange(field.Text.Length, 70, 95);
        // The number of repeats depends on the time, not on the number of frames.
        var before = field.Text.Length;
        Time.Step = 0.35f;
        Frames(1);
        Assert.InRange(before - field.Text.Length, 8, 12);
    }

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void Text_typed_just_before_editing_ends_is_kept(bool byEnter)
    {
        List<string> ended = [];
        field.Ended += ended.Add;
        Type("Mi");
        Platform.Send(new(PlatformEventKind.Text, 0, Text: "lo"));
        if (byEnter) Strike(Key.Enter);
        else Tap(900, 900);
        Assert.Equal(["Milo"], ended);
        Assert.Equal("Milo", field.Text);
    }

    void Compose(string text)
    {
        Platform.Send(new(PlatformEventKind.Composition, 0, Text: text));
        Frames(1);
    }

    [Fact]
    public void The_unfinished_text_of_an_input_method_is_shown_at_the_caret()
    {
        Type("ab");
        Strike(Key.Left);
        Compose("か");
        Assert.Equal(("ab", "aかb"), (field.Text, field.Label!.Text));
        Assert.True(field.Label.Rect.ScreenArea.Contains(Platform.TextInputPlace.Center));
        Compose("");
        Assert.Equal("ab", field.Label.Text);
        Type("蚊");
        Assert.Equal("a蚊b", field.Label.Text);
    }

    /// <summary>The last syllable of a Korean word is still being composed when the player touches something else.</summary>
    [Theory]
    [InlineData("tap")]
    [InlineData("enter")]
    [InlineData("window")]
    [InlineData("caret")]
    public void An_interrupted_input_method_adds_its_unfinished_text_exactly_once(string end)
    {
        Compose("수");
        Type("민");
        if (end == "tap") Tap(900, 900);
        else if (end == "enter") Strike(Key.Enter);
        else if (end == "window") Platform.Send(new(PlatformEventKind.FocusLost, 0));
        else Tap(390, 30);
        Frames(1);
        Assert.Equal("민수", field.Text);
        // Some input methods still type the text afterwards, which must be ignored.
        Type("수");
        Assert.Equal(("민수", ""), (field.Text, Input.TypedText));
        field.Focus();
        Strike(Key.End);
        Compose("수");
        Compose("");
        Type("수");
        Assert.Equal(("민수수", "민수수"), (field.Text, field.Label!.Text));
    }

    /// <summary>Some input methods pass the Escape key to the game before they cancel the composition.</summary>
    [Fact]
    public void Escape_removes_the_unfinished_text_of_an_input_method()
    {
        Input.TextInputAwaited = true;
        Compose("수");
        Input.Inject(Key.Escape, true);
        Compose("");
        Type("수");
        Assert.Equal(("", "", false), (field.Text, Input.TypedText, field.IsFocused));
    }

    [Fact]
    public void Selected_text_can_be_cut_and_pasted_or_overwritten()
    {
        Type("one two");
        Strike(Key.Left, Key.Shift, Key.Control);
        Assert.Equal("two", field.SelectedText);
        Strike(Key.X, Key.Control);
        Assert.Equal(("one ", "two"), (field.Text, Platform.ClipboardText));
        Strike(Key.Home);
        Platform.ClipboardText = "a\nb";
        var told = new List<string>();
        field.Changed += told.Add;
        Strike(Key.V, Key.Control);
        Assert.Equal(["a bone "], told);
        Strike(Key.A, Key.Control);
        Type("x");
        Assert.Equal("x", field.Text);
    }

    [Fact]
    public void A_filter_and_a_limit_apply_to_typed_and_pasted_text()
    {
        field.CharacterLimit = 4;
        field.Filter = (_, _, c) => char.IsDigit(c) ? c : '\0';
        Type("1a2");
        Platform.ClipboardText = "b3456";
        Strike(Key.V, Key.Control);
        Assert.Equal("1234", field.Text);
        field.Filter = null;
        Strike(Key.Backspace);
        Type("🎵");
        Assert.Equal("123", field.Text);
        // Selected text doesn't count towards the limit, since it is about to be replaced.
        field.Filter = (text, _, c) => text.Length < 3 ? c : '\0';
        Strike(Key.A, Key.Control);
        Type("4");
        Assert.Equal("4", field.Text);
    }

    [Fact]
    public void Editing_ends_after_Enter_or_Escape_or_a_touch_elsewhere()
    {
        var heard = new List<string>();
        field.Submitted += t => heard.Add($"submitted {t}");
        field.Ended += t => heard.Add($"ended {t}");
        Type("a");
        Strike(Key.Enter);
        Assert.False(Platform.IsTextInputOn);
        // A further Enter doesn't reach the field.
        Strike(Key.Enter);
        Assert.False(Platform.IsTextInputOn);
        Tap(100, 30);
        Type("b");
        Strike(Key.Escape);
        Tap(100, 30);
        field.CaretIndex = 1;
        Type("c");
        Tap(600, 600);
        Assert.Equal(["submitted a", "ended a", "ended a", "ended ac"], heard);
    }
}
