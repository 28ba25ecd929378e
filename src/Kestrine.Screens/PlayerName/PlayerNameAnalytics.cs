using static Kestrine.Rules.Execution.KestrineAnalyticsConstants;

namespace Kestrine.Screens.PlayerName;

/// <summary>Sends the analytics events about the player's name, wherever it was entered.</summary>
public sealed class PlayerNameAnalytics(KestrineAppAnalytics analytics, FeatureFlags featureFlags)
{
    public void TrackSent()
    {
        if (featureFlags.SendNextGenAnalyticsTestEvent)
            analytics.TrackEvent(testNextGenStructureEvent, AnalyticsUtils.CreateTestEventAttributes(Config.Root, fromServer: false));
    }

    public void TrackFirstName() => analytics.TrackEvent(analytics.GetEvent(TutorialProgressEvent).Add(TutorialFlow, "FTUE")
        .Add(TutorialPhaseId, 45).Add(TutorialPhaseName, "dialog-social+setplayername-complete"));
}
