namespace Kestrine.Rules.Ads;

public readonly record struct StartedWatchingAdEvent(VideoAdInProgressType WatchType);
public readonly record struct EndedWatchingAdEvent(VideoAdInProgressType WatchType);
/// <param name="Transaction">The reward that the ad gave. Null for ads that give something else, such as a shorter wait.</param>
public readonly record struct VideoAdWatchResultEvent(VideoAdInProgressType WatchType, Transaction? Transaction);
public readonly record struct VideoAdsProfileUpdatedEvent(
    VideoAdsProfileTemplate? previousProfile, VideoAdsProfileTemplate? newProfile, VideoAdsProfilePickerTemplate? picker);
public readonly record struct AdTotaliserUpdatedEvent;
