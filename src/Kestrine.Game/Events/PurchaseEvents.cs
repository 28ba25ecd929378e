namespace Kestrine.Game.Events;

public readonly record struct ShopSongListChangedEvent(BeatmapTemplate NewBeatmap);
public readonly record struct IAPSystemInitialisedEvent;
public readonly record struct VideoAdShownEvent;
public readonly record struct VideoAdPaidRevenueEvent(string AdUnitId, AdImpression? ImpressionData);

/// <summary>An ad that was seen, and what it earned.</summary>
/// <param name="Revenue">In US dollars.</param>
public sealed record AdImpression(double Revenue, string NetworkName, string AdUnitIdentifier, string AdFormat);
