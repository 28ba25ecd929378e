using Kestrine.Game.Ads;

namespace Kestrine.Game.Events;

public readonly record struct ShopSongListChangedEvent(BeatmapTemplate NewBeatmap);
public readonly record struct IAPSystemInitialisedEvent;
public readonly record struct VideoAdShownEvent;
public readonly record struct VideoAdPaidRevenueEvent(string AdUnitId, AdImpression? ImpressionData);
