using Kestrine.Game.Social;

namespace Kestrine.Game.Events;

public readonly record struct SocialConnectionListChanged;
public readonly record struct LoadAllSocialFriendsEvent(bool OnlyIfRequired, bool JustRetrieveClides, Action Callback);
public readonly record struct LoadAllSocialFriendsCommsEvent(bool OnlyIfRequired, Action Callback);
public readonly record struct FriendNudgeSent(SocialPlayer Target);
public readonly record struct FriendShareEvent(BeatmapTemplate Beatmap, BeatmapScore Score);
public readonly record struct FriendScoreShareSent;
public readonly record struct SocialFeedDisplayListChanged;
public readonly record struct PlayerSearchResultsClearEvent;
