using Topten.RichTextKit;
using Vantor.Tests.Core;
using Vantor.Text;
using Vantor.UI;

namespace Vantor.Tests.Text;

public sealed class FontRunsTests : EngineTest
{
    const int Count = 300;

    [Fact]
    public void Fonts_used_for_text_layout_are_freed_without_the_finaliser()
    {
        SceneObject canvas = new("Canvas");
        canvas.Add<Canvas>();
        var label = new SceneObject("Label", canvas).Add<TextLabel>();
        label.Rect.SizeDelta = new(150, 40);
        label.Overflow = TextOverflow.Ellipsis;
        string[] texts = ["Forced\nbreaks", "<b>bold</b> and not", "اضغط على البلاط مع الموسيقى", "音楽に合わせてタイルをタップしよう"];

        var left = CountLeft(i =>
        {
            label.Text = texts[i % texts.Length] + i;
            Frames();
        });
        // Lays out text with the library alone, which leaves its fonts to the finaliser. This proves that the test would notice such fonts.
        var leftByLibrary = CountLeft(static i =>
        {
            TextBlock block = new();
            block.AddText($"text {i}", new Style());
            block.Layout();
        });
        Assert.InRange(left, 0, Count / 2);
        Assert.InRange(leftByLibrary, Count, int.MaxValue);
    }

    static long CountLeft(Action<int> layOut)
    {
        for (var i = 0; i < 8; i++) layOut(i);
        GC.Collect();
        GC.WaitForPendingFinalizers();
        for (var i = 0; i < Count; i++) layOut(i);
        GC.Collect();
        return GC.GetGCMemoryInfo(GCKind.Any).FinalizationPendingCount;
    }
}
