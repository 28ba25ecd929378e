namespace Kestrine.Game.Social;

// The friend list

public readonly record struct SocialConnectionListChanged;
/// <param name="OnlyIfRequired">Not when it was loaded before.</param>
/// <param name="JustRetrieveClides">Who they are is enough; what is known of them may come later.</param>
public readonly record struct LoadAllSocialFriendsEvent(bool OnlyIfRequired, bool JustRetrieveClides, Action? Callback);
public readonly record struct LoadAllSocialFriendsCommsEvent(bool OnlyIfRequired, Action? Callback);
public readonly record struct LoadSocialFriendsDataEvent(string[]? Clides, bool LoadAllUnloaded);
public readonly record struct InvalidProfileFoundEvent(SocialPlayer Player);

// What the player does with friends

/// <summary>Asks a player, or accepts what they asked.</summary>
public readonly record struct AddFriendEvent(SocialPlayer FriendToAdd, string SocialSource);
/// <summary>Also declines a request, or takes one back.</summary>
public readonly record struct RemoveFriendEvent(SocialPlayer FriendToRemove);
public readonly record struct NudgeFriendEvent(SocialPlayer Target, BeatmapTemplate Beatmap, BeatmapScore ScoreToBeat, EmojiTemplate Emote);
public readonly record struct FriendNudgeSent(SocialPlayer Target);
public readonly record struct FriendShareEvent(BeatmapTemplate Beatmap, BeatmapScore Score);
public readonly record struct FriendScoreShareSent;
/// <param name="CustomCallback">Hears the answer in place of everybody.</param>
public readonly record struct SearchPlayersByNameEvent(string name, Action<SearchPlayersByNameResultsEvent>? CustomCallback = null);
public readonly record struct SearchPlayersByNameResultsEvent(string searchTerm, List<SocialPlayer> results, bool error);
public readonly record struct PlayerSearchResultsClearEvent;
public readonly record struct SocialFeedDisplayListChanged;
