using System.Collections;
using Kestrine.Screens.Boxes;

namespace Kestrine.Workshop.Bots;

/// <summary>Opens a chosen box, and all others in the slots, slowly enough to be filmed. The home screen has to be open.</summary>
public sealed class MarketingGachaAutoRunner : RecordBoxRunner
{
    const float LookAtContent = 10, BetweenPresses = 0.1f, LookAtHome = 3;

    /// <summary>The box that is filmed first, and the song in it. If BeatmapId is 0, the box chooses a song at random.</summary>
    public readonly record struct RunningSettings(int GachaBoxId, int BeatmapId);

    /// <summary>Starts filming. Stops the bot first if it is running.</summary>
    public void StartTest(RunningSettings settings = default)
    {
        if (Running) Stop();
        ClearPicture();
        ForceGachaBox(settings);
        Start();
    }

    public static void ForceGachaBox(RunningSettings settings) =>
        Resolve<CheatRunner>()!.Run(CheatType.ForceGachaBox, settings.GachaBoxId, settings.BeatmapId);

    public override IEnumerator Run()
    {
        yield return OpenAllSlots();
        Stop();
    }

    protected override IEnumerator LookAtBox()
    {
        yield return WaitUntilScreenActive<OpenCaseFlow>(30);
        yield return new WaitSeconds(LookAtContent);
        for (var end = Time.Now + Patience; FindOpen<OpenCaseFlow>() is { } show && Time.Now < end;)
        {
            // The opening sequence may ask for a press on any of its buttons.
            if (FindAny(show) is { } button) yield return Finger.Tap(button);
            yield return new WaitSeconds(BetweenPresses);
        }
        yield return WaitUntilScreenInactive<OpenCaseFlow>();
        yield return new WaitSeconds(LookAtHome);
    }
}
