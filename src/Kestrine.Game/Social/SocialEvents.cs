namespace Kestrine.Game.Social;

// The friend list

public readonly record struct SocialConnectionListChanged;
/// <param name="OnlyIfRequired">Whether to skip the request if the list was loaded before.</param>
/// <param name="JustRetrieveClides">Whether the friends' ids are enough, without their profiles.</param>
public readonly record struct LoadAllSocialFriendsEvent(bool OnlyIfRequired, bool JustRetrieveClides, Action? Callback);
public readonly record struct LoadAllSocialFriendsCommsEvent(bool OnlyIfRequired, Action? Callback);
public readonly record struct LoadSocialFriendsDataEvent(string[]? Clides, bool LoadAllUnloaded);
public readonly record struct InvalidProfileFoundEvent(SocialPlayer Player);

// What the player does with friends

/// <summary>Sends a friend request to a player, or accepts the request that this player has sent.</summary>
public readonly record struct AddFriendEvent(SocialPlayer FriendToAdd, string SocialSource);
/// <summary>Removes a friend, or declines or withdraws a friend request.</summary>
public readonly record struct RemoveFriendEvent(SocialPlayer FriendToRemove);
public readonly record struct NudgeFriendEvent(SocialPlayer Target, BeatmapTemplate Beatmap, BeatmapScore ScoreToBeat, EmojiTemplate Emote);
public readonly record struct FriendNudgeSent(SocialPlayer Target);
public readonly record struct FriendShareEvent(BeatmapTemplate Beatmap, BeatmapScore Score);
public readonly record struct FriendScoreShareSent;
/// <param name="CustomCallback">Gets the results in place of the listeners to <see cref="SearchPlayersByNameResultsEvent"/>.</param>
public readonly record struct SearchPlayersByNameEvent(string name, Action<SearchPlayersByNameResultsEvent>? CustomCallback = null);
public readonly record struct SearchPlayersByNameResultsEvent(string searchTerm, List<SocialPlayer> results, bool error);
public readonly record struct PlayerSearchResultsClearEvent;
public readonly record struct SocialFeedDisplayListChanged;
