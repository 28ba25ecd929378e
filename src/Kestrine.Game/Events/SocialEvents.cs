using Kestrine.Game.Social;

namespace Kestrine.Game.Events;

public readonly record struct SocialConnectionListChanged;
public readonly record struct RequestSocialPlayerLoadEvent(SocialPlayer Player);
public readonly record struct InvalidProfileFoundEvent(SocialPlayer Player);
public readonly record struct LoadSocialFriendsDataEvent(string[] Clides, bool LoadAllUnloaded);
public readonly record struct LoadAllSocialFriendsEvent(bool OnlyIfRequired, bool JustRetrieveClides, Action Callback);
public readonly record struct LoadAllSocialFriendsCommsEvent(bool OnlyIfRequired, Action Callback);
public readonly record struct NudgeFriendEvent(SocialPlayer Target, BeatmapTemplate Beatmap, BeatmapScore ScoreToBeat, EmojiTemplate Emote);
public readonly record struct FriendNudgeSent(SocialPlayer Target);
public readonly record struct FriendShareEvent(BeatmapTemplate Beatmap, BeatmapScore Score);
public readonly record struct FriendScoreShareSent;
public readonly record struct SocialFeedDisplayListChanged;
public readonly record struct PlayerSearchResultsClearEvent;
/// <summary>Asks for a part of a ranking, with its players.</summary>
public readonly record struct GetLeaderboardWithViewsEvent(
    LeaderboardInfo Leaderboard, int StartIndex, int Count, Action<LeaderboardWithViews_Resp>? ResultCallback);
/// <summary>Asks for a whole ranking.</summary>
public readonly record struct GetLeaderboardEvent(LeaderboardInfo Leaderboard, Action<Leaderboard_Resp>? ResultCallback);
public readonly record struct LeaderboardListChangedEvent(
    LeaderboardInfo Leaderboard, List<LeaderboardDataEntry> Entries, LeaderboardDataEntry? PlayerEntry);
