using Kestrine.Rules.Ads;

namespace Kestrine.Workshop.Overlay;

/// <summary>Shows how many ads the player was offered and has watched, over some days.</summary>
public sealed class QAOverlayVideoAdsAdQuery : QAOverlayElement
{
    [Inject] readonly UserVideoAds userVideoAds = null!;
    [Inject] readonly KestrineTime time = null!;

    ToolNumberField dayDuration = null!, dayOffset = null!;
    TamberText answer = null!;

    protected override void Setup(ToolList controls)
    {
        controls.Status("Ads, offered and watched");
        dayDuration = controls.NumberField("Days", 1);
        dayOffset = controls.NumberField("Days ago", 0);
        var row = controls.Row();
        row.Button("Total", () => Ask("In total", (days, offset) =>
        {
            var total = userVideoAds.GetAdDataOverPeriod(days, offset);
            return (total.numberOfAdsOffered, total.numberOfAdsWatched);
        }));
        row.Button("A day", () => AskAverage("On a day", AverageType.dailyAverage));
        row.Button("An active day", () => AskAverage("On a day with a session", AverageType.activeSessionAverage));
        controls.Button("Each day to the log", LogDays);
        answer = controls.Status(DescribeSaved(0));
    }

    void LogDays()
    {
        var days = userVideoAds.Data.AdsWatchedAndOfferedOverPeriod;
        Logger.LogCh("Debug", "Ad data " + string.Concat(days.Select((day, i) =>
            $"{i + 1} {time.Timestamp.AddDays(i + 1 - days.Count):d} - "
            + $"Ads Offered: {day.numberOfAdsOffered}, Ads Watched: {day.numberOfAdsWatched}\n")));
        cheats.Say("The log has them.");
    }

    void AskAverage(string what, AverageType type) => Ask(what, (days, offset) => (
        userVideoAds.GetAverageNumberOfAdsOfferedOverPeriod(days, offset, type),
        userVideoAds.GetAverageNumberOfAdsWatchedOverPeriod(days, offset, type)));

    void Ask(string what, Func<int, int, (float Offered, float Watched)> ask)
    {
        if (!dayDuration.TryRead(out var days) || !dayOffset.TryRead(out var offset)) return;
        if (days < 1 || offset < 0)
        {
            cheats.Say("At least one day, and none that is still to come.");
            return;
        }
        var (offered, watched) = ask(days, offset);
        answer.SetLocalisedText($"{what}: offered {MathF.Round(offered, 2)}, watched {MathF.Round(watched, 2)}\n"
            + DescribeSaved((long)days + offset));
    }

    string DescribeSaved(long asked)
    {
        var saved = gameConfig.VideoAdsSettings.numberOfDaysToSaveWatchedAdData;
        return saved < asked ? $"<color=red>WARNING: Asking for more data than days currently saved: {saved}</color>"
            : $"Days of data currently being saved: {saved}";
    }
}
