/*
 * Keeps the sync reward mark and the Apple Music playlist id in the profile, and creates their
 * record on construction if the profile has none.
 */
namespace Kestrine.Rules.Player;

/// <summary>The link to the player's own music library.</summary>
public sealed class UserMusicKit(MyProfileTO profileTO)
{
    public AppleMusicTO Data { get; } = profileTO.musicKit ??= new(profileTO.Root);

    public bool HasReceivedSyncReward => Data.syncRewardGiven;
    /// <summary>
    /// A null id and an empty one both count as no playlist.
    /// </summary>
    public bool HasSetAppleMusicPlaylist => !string.IsNullOrEmpty(AppleMusicPlaylistId);
    public string AppleMusicPlaylistId => Data.appleMusicPlaylistId;

    public void Cmd_SetSyncRewardGiven(bool received) => Data.syncRewardGiven = received;
    public void Cmd_SetAppleMusicPlaylistId(string playlistId) => Data.appleMusicPlaylistId = playlistId;
}
