using Kestrine.Game.Developer;

namespace Kestrine.Workshop.Overlay;

/// <summary>A panel that starts scripted tests.</summary>
public sealed class QAOverlayTrialwickElement : QAOverlayElement
{
    [Inject(Optional = true)] readonly ITestRuns? testRuns = null;

    TamberText downloadDate = null!;
    ToolDropDown configs = null!;
    Routine? reading;

    protected override void Setup(ToolList controls)
    {
        downloadDate = controls.Status();
        configs = controls.DropDown([]);
        controls.Button("Read the tests anew", () =>
        {
            cheats.Say("Reading");
            List();
        });
        controls.Button("Run the test", Run);
        List();
    }

    void List()
    {
        reading?.Stop();
        reading = Routine.Start(Read());
    }

    /// <summary>Reads the list of tests, which may have to be downloaded first.</summary>
    System.Collections.IEnumerator Read()
    {
        downloadDate.SetLocalisedText(testRuns == null ? "This run has no scripted tests." : "Reading the tests…");
        if (testRuns == null) yield break;
        yield return testRuns.Refresh();
        if (!configs) yield break;
        configs.Setup(testRuns.Names);
        downloadDate.SetLocalisedText($"Tests of {testRuns.CreationTime:R}");
    }

    void Run()
    {
        if (testRuns == null || configs.Selected < 0) cheats.Say("There is no test to run.");
        else if (testRuns.IsActive) cheats.Say("A test is running already.");
        else
        {
            Close();
            testRuns.Start(testRuns.Names[configs.Selected]);
        }
    }
}
