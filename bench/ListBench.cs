/*
 * Scrolls a virtual canvas's list without a window and with a null graphics device, once with 100
 * rows and once with 10,000, and prints time and allocations per run. Measure builds the list from
 * a template, in which Filler supplies the texts and Row shows them. RunFrames moves the content
 * and runs the engine; a distance of zero gives the baseline of a list that stands still.
 */
using System.Diagnostics;
using Quillon.UI.Lists;
using Vantor;
using Vantor.Graphics;
using Vantor.Platforms;
using Vantor.Templates;
using Vantor.UI;

namespace Bench;

/// <summary>
/// Measures how long frames take while a list scrolls by half a row per frame. With 10,000 rows, they should take no longer than with 100.
/// </summary>
static class ListBench
{
    sealed class Row : BaseListItem<string>
    {
        public Image? Icon;
        public override void Refresh()
        {
            if (Icon) Icon.Color = Config is null ? Color.White : Color.Black;
        }
    }

    sealed class Filler : BaseListFiller<Row>
    {
        public string[] Data = [];
        public Row Template { set => prefab = value; }
        protected override int GetItemCount() => Data.Length;
        protected override void FillItem(int index, Row item) => item.Config = Data[index];
    }

    public static void Run(string[] options)
    {
        Measure(100);
        Measure(10_000);
    }

    static void Measure(int rows)
    {
        using var platform = new HeadlessPlatform(graphics: new NullDevice());
        Engine.Start(platform);
        Time.Step = 1 / 60.0;
        var canvas = new SceneObject("Canvas").Add<Canvas>();
        var list = Template.Parse("list", """
            <Template id="list" size="400 1200">
              <FlowListScroll content="#Content"/>
              <Object name="Content" at="fill"><Object name="Row" size="400 100"><Image/><Object name="Icon" size="80 80"><Image/></Object></Object></Object>
            </Template>
            """).Instantiate(canvas.Object, o =>
        {
            var row = o.Find("Content/Row")!.Add<Row>(r => r.Icon = r.GetInChildren<Image>(true));
            o.Add<Filler>(f => (f.Template, f.Data) = (row, [.. Enumerable.Range(0, rows).Select(i => $"{i}")]));
        }).Get<FlowListScroll>()!;
        // One frame passes before any timing, so the first frame after building the list isn't
        // part of the baseline.
        Engine.Frame();
        var idle = RunFrames(list, 0);
        // A warm-up whose time is dropped; the list then returns to its start, so the measured
        // pass covers the same way. 150 frames of 50 units move it by 7,500. A hundred rows of 100
        // units are 10,000 high in a view of 1,200, so even the short list has enough left to
        // scroll.
        RunFrames(list, 50);
        list.GoToStart();
        // Counts this thread's allocations only, and only during the second scrolling pass.
        var before = GC.GetAllocatedBytesForCurrentThread();
        var busy = RunFrames(list, 50);
        var bytes = GC.GetAllocatedBytesForCurrentThread() - before;
        Console.WriteLine(
            $"{rows:N0} rows: {busy * 1000:F0} µs a frame ({idle * 1000:F0} standing still), {bytes} bytes in {Frames} frames");
        Engine.Shutdown();
    }

    const int Frames = 150;

    static double RunFrames(FlowListScroll list, float by)
    {
        var start = Stopwatch.GetTimestamp();
        for (var i = 0; i < Frames; i++)
        {
            list.Content!.AnchoredPosition += new System.Numerics.Vector2(0, by);
            Engine.Frame();
        }
        return Stopwatch.GetElapsedTime(start).TotalMilliseconds / Frames;
    }
}
