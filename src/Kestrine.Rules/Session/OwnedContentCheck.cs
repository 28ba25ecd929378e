namespace Kestrine.Rules.Session;

/// <summary>
/// Finds databases that failed to load, and therefore have no rows. The rules would treat their content as removed from the game, and take
/// it away from the player. So no session may start with such a database.
/// </summary>
sealed class OwnedContentCheck(
    MyProfileTO profileTO, GameConfig game, SongConfig songs, LiveOpsCallingCardsConfig callingCards, LiveOpsProfileIconConfig profileIcons,
    LiveOpsTrackSkinConfig trackSkins, LiveOpsDeeplinkRewardConfig deeplinkRewards)
{
    public string? FindEmptyDatabase()
    {
        (string Database, int Rows, int? Owned)[] contents =
        [
            (nameof(GameConfig), game.Currencies.Length, profileTO.currencies.Count),
            (nameof(SongConfig), songs.Beatmaps.Length, profileTO.beatmaps?.beatmaps.Count),
            (nameof(LiveOpsCallingCardsConfig), callingCards.CallingCards.Length, profileTO.callingCards?.unlockedCallingCards.Count),
            (nameof(LiveOpsProfileIconConfig), profileIcons.LiveOpsProfileIcons.Length,
                profileTO.FindSubProfileTO<PlayerProfileIconsTO>()?.owned_id.Count),
            (nameof(LiveOpsTrackSkinConfig), trackSkins.LiveOpsTrackSkins.Length,
                profileTO.FindSubProfileTO<PlayerTrackSkinsTO>()?.owned_id.Count),
            (nameof(LiveOpsDeeplinkRewardConfig), deeplinkRewards.LiveOpsDeeplinkRewards.Length,
                profileTO.deepLinkRewards?.liveOpsCollectedRewards_id.Count),
        ];
        return Array.Find(contents, content => content is { Rows: 0, Owned: > 0 }).Database;
    }
}
